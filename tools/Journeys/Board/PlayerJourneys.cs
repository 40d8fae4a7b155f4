/*
 * Checks what is drawn for a player: clothes, colours, bubbles, emoji, name signs, vehicles,
 * shapes, animations and effects. Most journeys line the players up or stand them on chosen cells,
 * change the simulation through roles, events or view tasks, and read the result from stage.Shown,
 * the view's counterpart of stage.Player. Because the view follows the simulation only as frames
 * run, a change is followed by a Run or Until before it is judged. Where a journey is about looks
 * alone, it takes pictures and asserts nothing.
 */
using System.Numerics;
using Kiv.Client.Figures;
using Kiv.Client.Match;
using Kiv.Client.Util;
using Kiv.Common;
using Kiv.Protocol;
using Kiv.Simulation.Board;
using Kiv.Simulation.Events;
using Kiv.Simulation.Movement;
using Kiv.Simulation.Players;
using Kiv.Simulation.Referee;
using Kiv.Simulation.Skills;
using Kiv.Tables.Characters;

namespace Kiv.Journeys.Board;

/// <summary>Shows the players' figures and the signs that float over them.</summary>
internal static class PlayerJourneys
{
    /// <summary>
    /// The first of a row of part IDs: player i wears Hat + i, so eleven of the twelve players are
    /// dressed differently.
    /// </summary>
    private const int Hat = 120001;
    /// <summary>
    /// Given to player 11 alone, as the tall piece that has to push the name sign up.
    /// </summary>
    private const int TallHood = 120103;

    [Journey("Board")]
    private static void Wears_its_things_and_colours(Driver game)
    {
        var stage = game.Board(Boards.Open, players: 12, options: new MatchViewOptions
        {
            TeamColorData = new StTeamColorData(null, new Dictionary<int, int> { [0] = 6, [1] = 13 }),
            Slots = [.. Enumerable.Range(0, 12).Select(i => new StSlotInfo((uint)i) { PartIDs = [i == 11 ? TallHood : Hat + i, -1] })],
        });
        stage.LineUp(3);
        stage.Bubble(0, 3, 4, 1, 2);
        stage.Bubble(1, 5, 4, 1, 2);
        game.Run(0.5f);
        // The slot also lists -1, which must count as an empty place, or Single would find a
        // second part.
        game.Equal(Hat, stage.Shown(0).Figure.Worn.Single());
        // The colour data maps team 0 to 6 and team 1 to 13, so the figures must carry the mapped
        // numbers and not those of their teams.
        game.Equal((6, 13), (stage.Shown(0).Figure.Character!.CurrentTeamIndex, stage.Shown(1).Figure.Character!.CurrentTeamIndex));
        game.Check(stage.Shown(11).Figure.ExtraHeight is > 0.1f and < 0.2f && stage.Shown(5).Figure.ExtraHeight == 0, "a name above tall ears");
        game.Shot("dressed");
    }

    [Journey("Board")]
    private static void Uses_its_bubbles_in_turn_and_shows_emoji(Driver game)
    {
        const int Melon = 121001, Kitten = 121003, Lifebuoy = 124003;
        // The -1 between the two looks is an empty place that the turn has to skip.
        var stage = game.Board(Boards.Open, options: new MatchViewOptions { Slots = [new StSlotInfo(0) { BalloonIDs = [Melon, -1, Kitten] }] });
        stage.LineUp(3);
        var bubbles = Enumerable.Range(0, 3).Select(i => stage.Bubble(0, 3 + 2 * i, 5, 1, 2)).ToList();
        stage.Core.Events.SendEvent(new SendInGameEmojiEventData(0, emojiID: 1, characterID: 1, withSound: true));
        stage.Core.Events.SendEvent(new SendInGameEmojiEventData(2, 0, 3, Lifebuoy, true));
        game.Run(0.5f);
        var (view, first) = (stage.View.Bubbles, stage.View.Bubbles.SkinOf(Melon));
        // Three bubbles must show melon, kitten and melon again, which proves both the skipping
        // and the wrap to the start. Without the null check, looks that all failed to load would
        // compare as equal.
        game.Check(first != null && bubbles.Select(view.LookOf).SequenceEqual([first, view.SkinOf(Kitten), first]), "the looks in turn");
        // Player 1 sent nothing, so an emoji over that head would mean that the events reach the
        // wrong player.
        game.Check(stage.Shown(0).Sign.Emoji.IsShown && stage.Shown(2).Sign.Emoji.IsShown && !stage.Shown(1).Sign.Emoji.IsShown);
        game.Shot("emoji");
        game.Run(3);
        game.Check(!stage.Shown(0).Sign.Emoji.IsShown);
    }

    [Journey("Board")]
    private static void Finds_themselves_in_a_crowd(Driver game)
    {
        var stage = game.Board(Boards.Open, players: 12);
        stage.Stand(0, 7, 5);
        // Squeezes eleven rivals into three columns around the user: player 1 stands at (7, 4.25)
        // and player 11 at (8, 6.75), rows being a quarter of a cell apart.
        for (var i = 1; i < 12; i++)
            stage.Stand(i, 6 + i % 3, 4 + i / 4f);
        game.Run(1);
        game.Shot("crowd");
        // Taken after a second of settling. The 20 samples below are compared with these places
        // and not with the sample before, so a slow drift fails as surely as a tremble.
        var crowd = Enumerable.Range(0, 12).Select(i => stage.Shown(i).Head.X).ToList();
        for (var i = 0; i < 20; i++)
        {
            game.Run(0.05f);
            game.Check(crowd.Index().All(place => MathF.Abs(stage.Shown(place.Index).Head.X - place.Item) < 0.02f), "nobody in the crowd trembles");
        }
        stage.Stand(1, 2, 8);
        stage.Stand(2, 2, 8);
        game.Run(1);
        game.Shot("two on one cell");
        var places = (stage.Shown(1).Head.X, stage.Shown(2).Head.X);
        // Both were put on exactly the same spot, so the whole distance comes from the view. It
        // must be enough to tell them apart, yet less than half a cell.
        game.Check(MathF.Abs(places.Item1 - places.Item2) is > 0.3f and < 0.5f, "players on one cell are drawn apart, but stay on it");
        game.Check(stage.Shown(1).Sign.IsShown && stage.Shown(2).Sign.IsShown, "with their names");
        // Only the second sign moves, by nearly a full line, so that the names can be read one
        // above the other.
        game.Check(stage.Shown(1).Sign.Lift == 0 && stage.Shown(2).Sign.Lift > 0.9f * PlayerSign.LineHeight, "and one name is above the other");
        stage.Stand(0, 4, 5);
        stage.Stand(1, 4, 4);
        stage.Trap(1);
        game.Run(1);
        game.Shot("trapped above the user");
        // Column 4 has its centre at 4.5. The user stands right below, and still the trapped
        // figure may not be shifted sideways as in a crowd.
        game.Check(MathF.Abs(stage.Shown(1).Head.X - 4.5f) < 0.05f, "a trapped player is drawn on their cell");
    }

    [Journey("Board")]
    private static void Sees_the_bubble_behind_their_own_name(Driver game)
    {
        var stage = game.Board(Boards.Open);
        stage.Stand(0, 7, 5);
        stage.Stand(1, 10, 5);
        // Rows count from the top, so this bubble is one cell above the user, where the name
        // floats, while the next one lies one cell below player 1 for comparison.
        stage.Bubble(1, 7, 4, 1, 2);
        stage.Bubble(0, 10, 6, 1, 2);
        game.Run(0.5f);
        game.Shot("bubble above");
    }

    [Journey("Board")]
    private static void Sees_the_faces_in_a_crowd(Driver game)
    {
        var map = Stage.CreateMap("forest", Boards.Open);
        var stage = game.Board(new LocalMatchSettings { Mode = GameMode.GM_21_BOUNTY_4V4, Map = map, Players = Boards.Players(8) });
        // i / 3 is an integer division and makes rows of three: player 5 stands at (6 + 2 * 1.1, 4
        // + 1 * 0.9) = (8.2, 4.9). The spacing of about one cell lets the faces nearly touch.
        for (var i = 0; i < 8; i++)
            stage.Stand(i, 6 + i % 3 * 1.1f, 4 + i / 3 * 0.9f);
        game.Run(1);
        game.Shot("faces");
    }

    [Journey("Board")]
    private static void Is_sad_when_popped(Driver game)
    {
        const int Sad = 4;
        var stage = game.Board(Boards.Open);
        stage.LineUp();
        game.Run(0.1f);
        // Players 1 and 2 die by the user's hand, and each sends the sad emoji only after entering
        // the dead state, so it must still appear over a popped figure.
        foreach (var player in stage.Core.Players.Skip(1).Take(2))
        {
            stage.Core.ReportDeath(player, stage.Player(0));
            player.Role!.ProceedNext<Player.PlayerDeadState>();
            stage.Core.Events.SendEvent(new SendInGameEmojiEventData(player.UID, Sad, player.CharacterType, withSound: true));
        }
        game.Run(0.6f);
        game.Shot("popped");
        game.Run(0.9f);
        // After 0.6 + 0.9 = 1.5 seconds the figure is still fully opaque with its emoji; 0.6
        // seconds later it must be gone.
        game.Check(stage.Shown(1) is { IsVisible: true, Alpha: 1, Sign.Emoji.IsShown: true });
        game.Shot("popped-late");
        game.Run(0.6f);
        game.Check(!stage.Shown(1).IsVisible);
    }

    [Journey("Board")]
    private static void Poses_and_shows_feelings(Driver game)
    {
        var stage = game.Board(Boards.Open, players: 2);
        var (me, mesh) = (stage.Shown(0), stage.Shown(0).Figure.Character!);
        stage.Stand(0, 3, 4, EDirectionType.kUp);
        game.Run(0.2f);
        stage.View.AnimateCharacterByEmotion(0, JOVMeshCharacter.EState.kSurprised);
        game.Run(0.2f);
        game.Equal(JOVMeshCharacter.EState.kSurprised, mesh.MeshAnimatorState);
        stage.Walk(0, 90);
        game.Run(0.2f);
        // Read while walking at the normal level, because the check below compares the animation
        // speed with this one and needs no fixed number.
        var pace = mesh.MeshAnimator.PlayingSpeed;
        stage.Player(0).SpeedLevel += 3;
        game.Run(0.1f);
        game.Check(mesh.MeshAnimatorState == JOVMeshCharacter.EState.kWalk && mesh.MeshAnimator.PlayingSpeed > pace, "a faster walk");
        // The walk to the right is never stopped, so the pose has to win over it and turn the
        // figure to the front.
        me.Pose = EPlayerAnimState.kWin;
        game.Run(0.2f);
        game.Equal(StFacingAngle.Down, me.Figure.Facing);
    }

    [Journey("Board")]
    private static void Rides_and_changes_shape(Driver game)
    {
        const int Robe = 2020011;
        var stage = game.Board(new LocalMatchSettings
        {
            Mode = GameMode.GM_STANDARD, Map = Stage.CreateMap("beach", Boards.Open),
            Players = [.. Boards.Players(6).Select(player => player with { PetID = player.IsMe ? 1 : null })],
        });
        stage.LineUp();
        foreach (var rider in new[] { 1, 2, 3 })
            stage.Player(rider).SetVehicle(Vehicle.Create(rider, 0, 0));
        game.Run(0.5f);
        // The model name is kept from before the change of shape, to prove later that the king's
        // figure was not exchanged.
        var (king, model) = (stage.Shown(5).Figure, stage.Shown(5).Figure.Character!.ModelName);
        stage.Core.PushViewTask(new PlayerViewPolymorphTask(2, 0, false, stage.Core.CurrentTimestamp));
        stage.Core.PushViewTask(new PlayerViewPolymorphTask(5, (int)ECharacterIds.kRezozero, false, stage.Core.CurrentTimestamp));
        stage.Core.PushViewTask(new PlayerViewPolymorphTask(3, (int)ECharacterIds.kZombie, false, stage.Core.CurrentTimestamp));
        stage.Core.PushViewTask(new PlayerViewCamouflageTask(stage, 4, 1, PlayerViewCamouflageTask.ECamouflageStepType.kStart, 0));
        stage.Shown(0).Keep(EEffect.ArrowToCharacter, true);
        game.Run(0.1f);
        game.Shot("new shapes");
        // Mounted after the king's change of shape, whereas players 2 and 3 were already riding
        // when they changed; both orders are covered.
        stage.Player(5).SetVehicle(Vehicle.Create(1, 0, 0));
        game.Run(0.4f);
        // Player 1 is the unchanged rider to compare with. Player 2 took on shape 0, which hides
        // the vehicle until the polymorph ends.
        game.Check(stage.Shown(1).Figure.Vehicle != null && stage.Shown(2).Figure.Vehicle == null);
        game.Check(king.Vehicle != null && stage.Shown(3).Figure.Vehicle != null, "kings and hunters are seen to ride");
        game.Equal(stage.View.Art.Object("rock"), stage.Shown(4).Disguise);
        game.Check(king.Character!.ModelName == model, "a king keeps their own face");
        game.Shot("shapes");
        stage.Core.PushViewTask(new PlayerViewPolymorphEndTask(2, 0));
        var far = stage.Player(0).Position + new Vector2(3, 0);
        stage.Core.Events.SendEvent(new WarpStartEventData(stage.Player(0), stage.Player(0).Position, far, stage.Core.CurrentTimestamp));
        game.Run(2 * Driver.Frame);
        // Two frames are too few to walk 3 cells, so the pet must have jumped to the far end of
        // the warp along with its owner.
        game.Check(stage.Shown(2).Figure.Vehicle != null && Vector2.Distance(stage.View.Pets.Find(0)!.Position, far) < 1);
        // This time the player is moved without a warp event, and the pet must still be on the
        // owner's cell two frames later.
        stage.Stand(0, 14, 5);
        game.Run(2 * Driver.Frame);
        game.Equal(stage.Player(0).TargetCoord, new StCellCoord(stage.View.Pets.Find(0)!.Position));
        stage.Core.Events.SendEvent(new EffectOfSkillEventData(1, Robe, 1, stage.Player(1).TargetCoord, ScopeAreaData.EmptyAreaData));
        game.Run(0.5f);
        // Only the rider is hidden. The figure's root has to stay active, because the vehicle has
        // to remain in sight.
        game.Check(stage.Shown(1) is { IsVisible: false, Figure: { Vehicle: not null, Root.ActiveSelf: true } }, "an invisible rider on a visible vehicle");
        game.Shot("invisible rider");
    }

    [Journey("Board")]
    private static void Is_gone_until_the_other_end_of_a_swirl(Driver game)
    {
        var stage = game.Board([.. Boards.Open]);
        stage.LineUp();
        game.Run(0.3f);
        var (player, shown) = (stage.Player(0), stage.Shown(0));
        var start = shown.Motion.Position;
        (player.WarpTarget, player.WarpTs, player.CanWarp) = (stage.Cell(8, 8), stage.Core.CurrentTimestamp, true);
        // Target, time and permission are set just above, before the state that works with them is
        // entered; the response is then marked as received by hand, since no server answers here.
        player.Role!.ProceedNext<Player.PlayerWarpReadyState>();
        player.Role.IsReceiveResponseWarp = true;
        // Gives the figure time to enter the portal state; otherwise the first poll below would
        // find it at the old place in another state and fail.
        game.Run(2 * Driver.Frame);
        // The check sits inside the condition and so runs at every poll, not just at the end:
        // until the figure has moved, it has to be in the portal state.
        game.Until(() =>
        {
            game.Check(shown.Figure.State == EPlayerAnimState.kPortal || shown.Motion.Position != start, "the figure doesn't come back at the old place");
            return shown.Motion.Position != start;
        });
        game.Run(2 * Driver.Frame);
        game.Check(!shown.Figure.IsBusy);
    }

    [Journey("Board")]
    private static void Mounts_on_the_run_and_lands_on_their_feet(Driver game)
    {
        const int GhostWalk = 2009011, FastTurtle = 4;
        var map = Stage.CreateMap("beach", Boards.Open);
        var stage = game.Board(new LocalMatchSettings { Mode = GameMode.GM_STANDARD, Map = map, Players = Boards.Players(2) });
        stage.LineUp();
        var (rider, figure) = (stage.Player(0), stage.Shown(0).Figure);
        stage.Walk(0, 90);
        rider.SetVehicle(Vehicle.Create(FastTurtle, 0, 0));
        game.Run(3 * Driver.Frame);
        // The walk began before mounting and goes on being asked for, but neither running nor dust
        // may show until the rider has control.
        game.Check(!stage.Shown(0).IsRunning && !stage.Shows(EEffect.Footdust), "the vehicle stands while the rider gets on");
        game.Until(() => rider.CanHandleControl);
        game.Run(3 * Driver.Frame);
        // No second Walk is given, so the first one must have survived the mounting.
        game.Equal(EPlayerAnimState.kWalk, figure.State);
        stage.Core.Events.SendEvent(new EffectOfSkillEventData(0, GhostWalk, 1, rider.TargetCoord, ScopeAreaData.EmptyAreaData));
        game.Run(0.2f);
        // The effect changes the rider's animation to skywalk while the vehicle keeps its own
        // walk, so the two states are compared separately.
        game.Equal((EPlayerAnimState.kSkywalk, JOVMeshVehicle.EState.kWalk), (figure.State, (JOVMeshVehicle.EState)figure.Vehicle!.MeshAnimator.CurrentState));
        rider.Role!.ProceedNext<Player.PlayerOutVehicleState>();
        game.Run(3 * Driver.Frame);
        game.Equal(JOVMeshCharacter.EState.kOutVehicle, figure.Character!.MeshAnimatorState);

        // Dies in the middle of getting off and comes back. The walk must show within five frames,
        // which fails if the animation of getting off is still held.
        rider.Role.ProceedNext<Player.PlayerDeadState>();
        game.Run(0.2f);
        rider.Role.ProceedNext<Player.PlayerRespawnState>();
        stage.Walk(0, 90);
        game.Run(5 * Driver.Frame);
        game.Equal(EPlayerAnimState.kWalk, figure.State);
    }

    [Journey("Board")]
    private static void Reads_scores_over_heads(Driver game)
    {
        var map = Stage.CreateMap("sea", Boards.Open);
        var stage = game.Board(new LocalMatchSettings { Mode = GameMode.GM_SCORING_INDIV, Map = map, Players = Boards.Players(6, teams: 6) });
        stage.LineUp();
        // Uses each position in the list as a user ID and also as a team number, which agree on
        // the first board, where six players form six teams. It captures the variable stage and
        // not its value, so after the reassignment below it sends to the second board.
        void Score(ScoreChangeReason reason, params uint[] scores) => stage.Core.Events.SendEvent(new ScoreInfoEventData
        {
            UserScoreMap = new(scores.Select((score, uid) => KeyValuePair.Create((uint)uid, score))),
            TeamScoreMap = new(scores.Select((score, team) => KeyValuePair.Create((uint)team, score))),
            Timestamp = stage.Core.CurrentTimestamp, ScoreChangeReason = reason,
        });
        Score(ScoreChangeReason.SCR_UNKNOWN, 7, 12, 4, 3, 1, 0);
        game.Run(1.2f);
        // Only the three best get a rank: 12 is first, 7 second and 4 third, and the rest show 0.
        game.Equal("2 1 3 0 0 0", string.Join(' ', stage.View.Players.All.Select(player => player.Sign.Worth.Rank)));
        // The signs show differences from the scores before: player 0 goes from 7 to 9 and player
        // 5 from 0 to 2, so both read +2, while player 3 falls from 3 to 1 and reads -2.
        Score(ScoreChangeReason.SCR_SAVE, 9, 12, 4, 1, 1, 2);
        stage.Core.Events.SendEvent(new AcquiredItemEventdata(0, 1001, 5));
        game.Run(0.3f);
        game.Equal(("-2", "Rescue +2"), (stage.Shown(3).Sign.Points.Text, stage.Shown(5).Sign.Deed.Text));
        // The rescue and the item arrive together and must be shown side by side, neither
        // replacing the other.
        game.Equal(("Rescue +2", " +5"), (stage.Shown(0).Sign.Deed.Text, stage.Shown(0).Sign.Item.Text));
        game.Shot("scores");
        stage.View.Players.ShowsSigns = false;
        game.Check(!stage.Shown(0).Sign.IsShown);
        // The first view is released before the variable is given a new stage, after which it
        // could no longer be reached from here.
        stage.View.Dispose();

        stage = game.Board(new LocalMatchSettings { Mode = GameMode.GM_21_TEAM_EAT_DUMPLING, Map = map, Players = Boards.Players(8) });
        stage.LineUp();
        Score(ScoreChangeReason.SCR_UNKNOWN, 7, 12, 4, 3, 110, 0, 1, 2);
        game.Run(1.2f);
        game.Shot("scores of teams");
    }

    [Journey("Board")]
    private static void Keeps_its_own_effects_apart_from_those_on_the_board(Driver game)
    {
        // An effect addressed by its number, cast to the enum.
        const EEffect Wave = (EEffect)1022;
        var stage = game.Board(Boards.Open, players: 2);
        stage.Stand(0, 3, 4, EDirectionType.kRight);
        game.Run(0.1f);
        var (me, from) = (stage.Shown(0), stage.Cell(3, 4));
        me.Keep(EEffect.Shield, true);
        var wave = me.PlayEffect(Wave)!;
        // The wave is told its cells at the start, from column 4 to column 8 in row 4, so its end
        // is a place on the board and not a distance from the player.
        wave.Custom!.CustomizeFromSkillCast(new SkillCast(stage.View.Effects, EDirectionType.kRight, from, [stage.Cell(4, 4), stage.Cell(8, 4)]));
        stage.Stand(0, 2, 3);
        game.Run(0.3f);
        // The player has moved to (2, 3) in the meantime, but the end must stay at the centre of
        // (8, 4). Z is set to 0 on both sides, so depth does not count.
        game.Check(Vector3.Distance(wave.Root.FindName("End")!.Transform.WorldPosition with { Z = 0 }, new Vector3(stage.Cell(8, 4).Center, 0)) < 0.01f);
        game.Shot("wave");
        stage.Core.PushViewTask(new RemoveAllViewParticlesTask(0));
        game.Run(0.1f);
        // Clearing the player's particles must remove the wave that was played once and spare the
        // shield that was asked for with Keep.
        game.Check(stage.Shows(EEffect.Shield) && !stage.Shows(Wave));
    }
}
