using System.Numerics;
using Kiv.Client.Match;
using Kiv.Client.Util;
using Kiv.Common;
using Kiv.Protocol;
using Kiv.Simulation.Bubbles;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Simulation.Referee;

namespace Kiv.Journeys.Board;

/// <summary>Shows what players can distinguish on a board, and what is hidden.</summary>
internal static class SightJourneys
{
    [Journey("Board")]
    private static void Reads_the_forest(Driver game) => Read(game, "forest");

    [Journey("Board")]
    private static void Reads_the_beach(Driver game) => Read(game, "beach");

    [Journey("Board")]
    private static void Reads_the_sea(Driver game) => Read(game, "sea");

    [Journey("Board")]
    private static void Hides_in_bushes_and_shrubs(Driver game)
    {
        var stage = game.Board(["...............", "..UUU...VVV....", "...............", "..............."]);
        stage.Stand(0, 8, 1);
        stage.Stand(1, 9, 1);
        stage.Stand(2, 2, 1);
        stage.Stand(3, 4, 1);
        game.Run(0.1f);
        stage.Shown(1).Keep(EEffect.Shield, true);
        game.Run(0.5f);
        game.Check(!stage.Shown(1).IsVisible && !stage.Shows(EEffect.Shield), "a rival and its shield hidden in the next shrub");
        game.Check(stage.Shown(3) is { IsVisible: true, Alpha: 0.5f }, "a rival half seen in a friend's bush");
        game.Shot("bushes");
        stage.Bubble(0, 9, 3, 1, 3);
        stage.Bubble(1, 9, 1, 1, 3);
        stage.Bubble(3, 3, 1, 1, 3);
        game.Run(0.2f);
        var marks = stage.View.Danger;
        game.Check(marks.ShadeOf(stage.Cell(10, 1)).A == 0 && marks.ShadeOf(stage.Cell(2, 1)).A > 0, "marks only round the bubbles that are seen");
        game.Check(marks.ShadeOf(stage.Cell(9, 2)).A > 0, "a hidden bubble leaves no gap in the marks of another");
        stage.Stand(1, 9, 2);
        game.Run(0.1f);
        game.Check(stage.Shows(EEffect.Shield));
        stage.Core.ReportDeath(stage.Player(2), stage.Player(3));
        stage.Player(2).Role!.ProceedNext<Player.PlayerDeadState>();
        game.Run(0.5f);
        game.Check(stage.Shown(3).IsVisible, "the team sees who pops a friend in a bush");
        game.Shot("popped in a bush");
        game.Run(2);
        game.Check(!stage.Shown(3).IsVisible);
        stage.View.Sight.IsOver = true;
        game.Run(0.1f);
        game.Check(stage.Shown(3) is { IsVisible: true, Alpha: 1 }, "after the match everybody stands in front of the bushes");
        game.Shot("over");
    }

    [Journeys]
    private static IEnumerable<Journey> The_board_shows_whose_a_bubble_is() =>
        from theme in new[] { "forest", "beach", "sea" }
        select new Journey(new("Board"), $"Sees_whose_a_bubble_is_in_the_{theme}", game =>
        {
            int[][] skins = [[], [121001, 121002, 121003, 121004, 121005], [121006, 121007, 121008, 121009, 121010], [121001, 121004, 121009]];
            foreach (var isPlain in new[] { true, false })
            {
                var stage = game.Board([.. Enumerable.Repeat("...............", 7)], players: 4, theme, new()
                {
                    TeamColorData = StTeamColorData.BlueFirst,
                    Slots = isPlain ? [] : [.. Enumerable.Range(0, 4).Select(i => new StSlotInfo((uint)i) { BalloonIDs = skins[(i + 1) % 4] })],
                });
                stage.LineUp(6);
                for (var i = 0; i < 4; i++)
                    for (var turn = 0; turn < 5; turn++)
                        stage.Bubble(i, 1 + 3 * turn - i % 2, 1 + i, 1, 2.5f - 0.5f * turn);
                game.Run(0.1f);
                game.Shot(isPlain ? "plain" : "skins");
                stage.View.Dispose();
            }
        });

    [Journey("Board")]
    private static void Watches_without_a_player(Driver game)
    {
        var stage = game.Board(new LocalMatchSettings
        {
            Mode = GameMode.GM_STANDARD, Map = Stage.CreateMap("forest", ["...............", "..UUU...VVV....", "...............", "..............."]),
            Players = [.. Boards.Players(6, teams: 3).Select(player => player with { IsMe = false, PetID = player.Team + 1 })],
        });
        stage.LineUp(3);
        stage.Stand(1, 9, 1);
        stage.Stand(2, 3, 1);
        stage.Trap(4);
        stage.Bubble(5, 4, 1, 1, 3);
        foreach (var player in stage.Core.Players)
            (player.PetSkillCountMax, player.PetSkillCountLeft) = (player.Team + 1, player.Team);
        game.Run(0.5f);
        game.Check(stage.Shown(1) is { IsVisible: true, Alpha: 0.5f } && stage.View.Sight.SeesInto(stage.Cell(4, 1)), "all that bushes hide from players");
        game.Check(stage.View.Players.All.TrueForAll(player => stage.View.OutlineOf(player.Player) == null), "no rivals");
        game.Shot("spectator");
    }

    [Journey("Board")]
    private static void Goes_under_a_roof(Driver game)
    {
        var stage = game.Board(
        [
            "...............", ".RRR.......TTT.", ".RRR..RRR..RRR.", ".RRR..RRR..RRR.", "B.....RRR.....B", ".S.S.S...S.S.S.", "...............",
            "S..B...S...B..S", "...............",
        ]);
        var roofs = stage.View.Roofs;
        stage.Stand(0, 7, 6);
        stage.Stand(1, 12, 2);
        stage.Stand(2, 2, 2);
        stage.Stand(3, 9, 6);
        game.Run(0.2f);
        game.Check(!stage.Shown(1).IsVisible && stage.Shown(2).IsVisible && !roofs.IsDark(stage.Cell(0, 0)));
        game.Shot("roofs-outside");
        stage.Stand(0, 7, 3);
        game.Run(0.8f);
        game.Check(roofs.IsDark(stage.Cell(12, 2)) && roofs.IsDark(new StCellCoord(-2, 0)) && !roofs.IsDark(stage.Cell(2, 2)));
        game.Shot("roofs-inside");
        stage.Core.ReportDeath(stage.Player(0), stage.Player(1));
        stage.Player(0).Role!.ProceedNext<Player.PlayerDeadState>();
        game.Run(0.5f);
        game.Check(!roofs.Covers(stage.Cell(7, 3)), "players see how they are popped under a roof");
        game.Shot("popped under a roof");
    }

    [Journey("Board")]
    private static void Hides_in_the_wreck(Driver game)
    {
        var stage = game.Board(GameMode.GM_21_STANDARD_2V2, 13, 4);
        stage.Stand(1, 8, 4);
        game.Run(0.5f);
        game.Check(!stage.Shown(1).IsVisible);
        game.Shot("wreck");
        stage.Stand(0, 8, 5);
        game.Run(0.5f);
        game.Check(stage.Shown(1).IsVisible);
        game.Shot("in-the-wreck");
    }

    [Journey("Board")]
    private static void Feels_the_catcher_in_the_fog(Driver game)
    {
        const int Fog = 1013011;
        var stage = game.Board(GameMode.GM_21_ZOMBIE, 17, 6, teams: 1);
        game.Until(() => stage.Core.Players.Exists(player => player.HasZombiePolymorphBuff));
        var catcher = (int)stage.Core.Players.Find(player => player.HasZombiePolymorphBuff)!.UID;
        game.Check(catcher != 0, "somebody else as the catcher");
        stage.Stand(0, 1, 1);
        stage.Stand(catcher, 19, 13);
        game.Run(1);
        var calm = stage.View.Fog.Color;
        stage.Stand(catcher, 3, 1);
        game.Run(0.2f);
        var alarmed = stage.View.Fog.Color;
        game.Check(alarmed.R > calm.R + 0.2f && stage.View.IsRival(stage.Player(catcher)));
        game.Shot("fog");
        stage.Stand(catcher, 12, 7);
        game.Run(0.5f);
        game.Shot("fog from afar");
        // The catcher can't act at first.
        game.Run(4);
        var (rival, far) = (stage.Player(catcher), stage.Player(0).Position + new System.Numerics.Vector2(0, 5));
        game.Check(stage.View.Fog.Shows(far));
        stage.Core.SetupPlayerSkills(rival, new(Fog, 0, 0, 0));
        rival.ApplySkillCooltimeExpires(Fog, 0);
        rival.TryCastSkill(Fog);
        game.Until(() => !stage.View.Fog.Shows(far), atMost: 1);
        game.Shot("smoke in the fog");
    }

    [Journey("Board")]
    private static void Is_warned_of_water_and_spared_old_bursts(Driver game)
    {
        var stage = game.Board(Boards.Open, players: 2);
        var bubble = stage.Bubble(0, 7, 4, 2, 2.4f);
        game.Run(0.1f);
        game.Check(!stage.View.Danger.IsWarnedOf(bubble));
        stage.Core.IsBurstWarningEnabled = true;
        stage.Core.PublishWarning(bubble, stage.Core.CurrentTimestamp);
        game.Run(0.1f);
        game.Check(stage.View.Danger.IsWarnedOf(bubble));
        game.Until(() => stage.View.Water.IsFlowing, 3);
        game.Until(() => !stage.View.Water.IsFlowing, 0.7f);
        stage.Core.Events.SendEvent(new InvokeBurstEventData([StBurst.CreateCenter(stage.Cell(7, 4), bubble, stage.Core.CurrentTimestamp - 5500, false)]));
        game.Run(0.1f);
        game.Check(!stage.View.Water.IsFlowing);
    }

    private static void Read(Driver game, string theme)
    {
        var stage = game.Board(Stage.Busy, players: 8, theme);
        (float Column, float Row)[] places = [(7, 7), (2.7f, 7), (7, 6), (4, 7), (3.5f, 2), (9.6f, 2), (10, 8), (10.2f, 8)];
        for (var i = 0; i < places.Length; i++)
            stage.Stand(i, places[i].Column, places[i].Row, i % 2 == 0 ? EDirectionType.kRight : EDirectionType.kLeft);
        stage.Trap(3);
        game.Run(2);
        stage.Bubble(0, 5, 5, 3, 0.3f);
        stage.Bubble(6, 8, 5, 3, 2);
        stage.Bubble(4, 2, 2, 2, 2.1f);
        stage.Bubble(1, 11, 2, 2, 1.1f);
        stage.Bubble(0, 7, 7, 2, 2.4f);
        game.Run(0.55f);
        game.Check(stage.View.Water.IsFlowing && stage.View.Camera.SeesWholeBoard);
        game.Check(stage.View.Camera.ContainsPoint(Vector2.Zero) && stage.View.Camera.ContainsPoint(new Vector2(15, 11)));
        game.Shot(theme);
    }
}
