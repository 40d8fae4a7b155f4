using System.Numerics;
using Kiv.Client.Match;
using Kiv.Common;
using Kiv.Engine.Scene;
using Kiv.Protocol;
using Kiv.Simulation.Events;
using Kiv.Simulation.Projectiles;
using Kiv.Simulation.Referee;
using Kiv.Tables.Characters;

namespace Kiv.Journeys.Board;

/// <summary>Shows what skills leave on the board, as friends and as rivals see it.</summary>
internal static class TrickJourneys
{
    private const int Decoy = 1021011, RainCloud = 1029011, WaterGun = 1022013, ClamTrap = 2007011, Magnet = 2010011, Bombing = 1004011;

    [Journey("Board")]
    private static void Takes_a_decoy_for_a_trapped_rival(Driver game)
    {
        var stage = Start(game, RainCloud, Decoy, WaterGun, Decoy);
        foreach (var player in stage.Core.Players)
            player.Bounty = 3;
        stage.Stand(2, 6, 2, EDirectionType.kRight);
        Cast(game, stage, 0, 1);
        stage.Trap(3);
        game.Run(0.5f);
        stage.Stand(1, 12, 6);
        Cast(game, stage, 2);
        game.Run(0.25f);
        var decoy = stage.View.SkillObjects.FindBomb(Laid(stage).Single().UID)!;
        game.Equal(stage.Shown(1).Figure.Worn.Single(), decoy.Figure.Worn.Single());
        game.Equal(stage.Shown(3).Figure.State, decoy.Figure.State);
        game.Check(decoy.IsConvincing && stage.Shown(0).Figure.IsOnCloud);
        game.Shot("decoy");
        game.Until(() => !decoy.Figure.Root.IsAlive(), atMost: 6, what: "the end of the decoy");
    }

    [Journey("Board")]
    private static void A_trapped_player_flies_in_their_bubble(Driver game)
    {
        var stage = Start(game, Decoy, Decoy);
        stage.Trap(1);
        game.Run(0.5f);
        var (bubble, top) = (stage.Shown(1), stage.Shown(1).Motion.Position + new Vector2(0, 0.75f));
        game.Shot("trapped");
        game.Check(bubble.HasBubbleAt(top));
        stage.Core.Events.SendEvent(new PlayerAirborneEventData(stage.Player(1), 0.9f));
        game.Until(() => bubble.Motion.Height > 0.7f, atMost: 1);
        game.Shot("thrown up in a bubble");
        game.Check(!bubble.HasBubbleAt(bubble.Motion.Position) && bubble.HasBubbleAt(top + new Vector2(0, 0.6f)));
    }

    [Journey("Board")]
    private static void A_decoy_deceives_spectators(Driver game)
    {
        var stage = Start(game, isSpectator: true, Decoy, Decoy);
        Cast(game, stage, 0);
        game.Run(0.5f);
        stage.Stand(0, 8, 6);
        game.Run(0.3f);
        game.Check(stage.View.SkillObjects.FindBomb(Laid(stage).Single().UID)!.IsConvincing);
        game.Shot("decoy for spectators");
    }

    [Journey("Board")]
    private static void Hardly_sees_the_traps_of_rivals(Driver game)
    {
        var stage = Start(game, Magnet, ClamTrap, ClamTrap, Magnet);
        Cast(game, stage, 1, 2);
        var (rivals, friends) = (Laid(stage).Single(trap => trap.Owner.UID == 1).UID, Laid(stage).Single(trap => trap.Owner.UID == 2).UID);
        game.Equal(1, stage.View.SkillObjects.AlphaOf(rivals));
        stage.Stand(1, 6, 6);
        stage.Stand(2, 10, 6);
        stage.Stand(0, 2, 6, EDirectionType.kRight);
        game.Run(2.2f);
        game.Check(stage.View.SkillObjects.AlphaOf(rivals) < stage.View.SkillObjects.AlphaOf(friends));

        Cast(game, stage, 0);
        game.Until(() => stage.Core.ProjectileList.Count > 0, atMost: 1, what: "the magnet");
        var magnet = stage.Core.ProjectileList[0].UID;
        game.Until(() => stage.View.Projectiles.ChainLength(magnet) > 1.8f, atMost: 1, what: "its chain");
        game.Shot("traps-and-chain");
        game.Until(() => stage.Core.ProjectileList.Count == 0, atMost: 1, what: "the catch");
        game.Check(stage.View.Projectiles.ChainLength(magnet) > 0, "the chain is drawn back");
        game.Until(() => stage.View.Projectiles.ChainLength(magnet) == 0, atMost: 1, what: "the end of the chain");
    }

    [Journey("Board")]
    private static void Charges_a_skill_and_is_wrapped_in_smoke(Driver game)
    {
        var stage = Start(game, Bombing, Bombing);
        stage.Core.Events.SendEvent(new UserSkillButtonDownEventData(0, EInputType.kSuperSkillButton, Bombing, 0));
        game.Run(1.7f);
        game.Check(stage.View.Tasks.ShowsChargingGuide);
        game.Equal(EPlayerAnimState.kBombingCharge, stage.Shown(0).Figure.State);
        game.Shot("charged");
        stage.Core.Events.SendEvent(new UserSkillButtonUpEventData(0, EInputType.kSuperSkillButton, Bombing, stage.Cell(9, 3)));
        game.Until(() => !stage.View.Tasks.ShowsChargingGuide, 1);
        game.Run(0.4f);
        game.Shot("falling");
        stage.Core.PushViewTask(new PlayerViewSmokeShowTask(0, stage.Core.CurrentTimestamp));
        stage.Stand(1, 12, 4);
        game.Run(1);
        game.Check(stage.Shown(0).Sign.IsShown && !stage.Shown(1).Sign.IsShown);
        game.Shot("smoke");
    }

    [Journey("Board")]
    private static void Is_shown_the_way_to_a_marked_player(Driver game)
    {
        var stage = game.Board([.. Enumerable.Repeat(new string('.', 40), 24)], players: 2);
        stage.Stand(0, 12, 12);
        stage.Stand(1, 38, 6);
        stage.Core.Events.SendEvent(new TargetNavigationChangedEventData(1, 0, Include: true));
        game.Run(1);
        game.Equal(ENavigationType.kTargetUser, stage.View.Guides.Marks.Single().Kind);
        game.Shot("guide");
        stage.View.Guides.Show(ENavigationType.kTargetUser, false);
        game.Run(0.1f);
        game.Equal(0, stage.View.Guides.Marks.Count);
        stage.View.Guides.Show(ENavigationType.kTargetUser, true);
        game.Run(0.1f);
        game.Equal(1, stage.View.Guides.Marks.Count);
        stage.View.Sight.IsOver = true;
        game.Run(0.1f);
        game.Equal(0, stage.View.Guides.Marks.Count);
    }

    [Journey("Board")]
    private static void Finds_the_arrow_of_a_hint_at_the_edge(Driver game)
    {
        var stage = game.Board([.. Enumerable.Repeat(new string('.', 40), 24)], players: 1);
        stage.Stand(0, 12, 12);
        var (view, goal) = (stage.View, stage.Cell(38, 6).Center);
        view.Guides.AddArrow(() => (goal + Vector2.UnitY, goal));
        game.Run(1);
        var edge = view.Guides.Arrows.Single().Tip;
        game.Check(view.Camera.Window.Contains(edge));
        game.Equal(goal, view.Guides.FindTarget(edge));
        game.Shot("arrow");
        stage.Stand(0, 36, 6);
        game.Run(2);
        game.Equal(goal + Vector2.UnitY, view.Guides.Arrows.Single().Tip);
    }

    /// <summary>Starts a match with players in a row. Each has a hat and one skill.</summary>
    private static Stage Start(Driver game, params int[] skills) => Start(game, isSpectator: false, skills);

    private static Stage Start(Driver game, bool isSpectator, params int[] skills)
    {
        var stage = game.Board(
            new LocalMatchSettings
            {
                Mode = GameMode.GM_STANDARD, Map = Stage.CreateMap("forest", Boards.Open),
                Players = [.. Boards.Players(skills.Length)
                    .Select((player, i) => player with { IsMe = i == 0 && !isSpectator, Skills = new(skills[i], 0, 0, 0) { CooltimeSpecified = true } })],
            },
            new MatchViewOptions { Slots = [.. skills.Select((_, i) => new StSlotInfo((uint)i) { PartIDs = [120001 + i] })] });
        stage.LineUp();
        game.Run(0.2f);
        return stage;
    }

    private static void Cast(Driver game, Stage stage, params int[] casters)
    {
        foreach (var player in casters.Select(stage.Player))
        {
            var skill = player.SuperSkillId;
            stage.Core.Events.SendEvent(new UserSkillButtonDownEventData(player.UID, EInputType.kSuperSkillButton, skill, 0));
            game.Run();
            stage.Core.Events.SendEvent(new UserSkillButtonUpEventData(player.UID, EInputType.kSuperSkillButton, skill, new StCellCoord(player.Position)));
            game.Until(() => player.PlayerSkillStatusInfos[skill].UseCount > 0, atMost: 1, what: $"the cast of {skill}");
        }
        game.Run(0.1f);
    }

    private static IEnumerable<SkillTileObject> Laid(Stage stage) =>
        stage.Core.AllTiles.ToArray().SelectMany(tile => tile.ObjectCaches.OfType<SkillTileObject>());
}
