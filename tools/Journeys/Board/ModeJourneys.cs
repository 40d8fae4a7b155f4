/*
 * Plays the parts of a match that belong to a mode or to a timed event: air drops, respawn marks,
 * the ball and its goal, acorn stacks, zones, the closing field, spitting molehills, the vaccine,
 * tag scores and monsters. Some journeys let the mode run until the moment comes, others send the
 * event or switch the state themselves, and then the view, its effects or the recorded sounds are
 * checked. Listeners and reference values have to be taken before the step that changes them.
 */
using System.Numerics;
using Kiv.Client.Match;
using Kiv.Common;
using Kiv.Protocol;
using Kiv.Simulation.Board;
using Kiv.Simulation.Events;
using Kiv.Simulation.Monsters;
using Kiv.Simulation.Players;
using static Kiv.Simulation.Events.MagneticFieldShrinkEventData.EMagnetFieldShrinkStatus;

namespace Kiv.Journeys.Board;

/// <summary>Shows the things that modes put on the board.</summary>
internal static class ModeJourneys
{
    [Journey("Board")]
    private static void Sees_an_air_drop(Driver game)
    {
        var stage = game.Board(Boards.Open);
        var (drops, heard, now) = (stage.View.Drops, stage.Sounds(), stage.Core.CurrentTime);
        // The last item is due only after the aeroplane has gone.
        AirPlaneStartEventData.StItemDrop[] items =
        [
            new(3009, stage.Cell(11, 4), now + 0.2f), new(3010, stage.Cell(8, 5), now + 0.7f),
            new(3011, stage.Cell(3, 3), now + 2), new(3016, stage.Cell(1, 5), now + 4),
        ];
        // The items fall due in columns 11, 8, 3 and 1, so the route runs from right to left. It
        // begins at X 15, the right edge of a board 15 cells wide, and ends 5 cells beyond the
        // left edge.
        game.Equal((new Vector2(15, 5.5f), new Vector2(-5, 5.5f)), drops.DetermineAirplaneRoute(items));
        stage.Core.Events.SendEvent(new AirPlaneStartEventData(items, stage.Core.CurrentTimestamp));
        game.Run(1.6f);
        game.Check(drops.Planes.Single().X is > 4 and < 7);
        // All four drops are listed by now, although those due at 2 and 4 seconds are still ahead
        // at 1.6.
        game.Equal(4, drops.Drops.Count);
        game.Shot("air-drop");
        game.Until(() => drops.Drops.Count == 0, 6);
        game.Equal(4, heard.Count(clip => clip == "airplane_item_drop"));
    }

    [Journey("Board")]
    private static void Sees_where_friends_come_back(Driver game)
    {
        var stage = game.Board(Boards.Open);
        stage.LineUp();
        game.Run(0.1f);
        // Started before the deaths with a delay of 1, so it is still pending when the user dies
        // and would be lost if that death cleared effects belonging to the board.
        stage.View.Effects.Play(EEffect.Landing, stage.Cell(7, 7), delay: 1);
        // Players 0 to 2 die, the user among them, and player 3 is named as the one who did it, so
        // player 3 stays alive.
        foreach (var player in stage.Core.Players.Take(3))
        {
            stage.Core.ReportDeath(player, stage.Player(3));
            player.Role!.ProceedNext<Player.PlayerDeadState>();
        }
        game.Run(0.3f);
        game.Check(stage.Shows(EEffect.MyRespawnPoint) && stage.Shows(EEffect.RespawnPoint));
        game.Until(() => stage.Shows(EEffect.Landing), 1, "an effect of the board that outlives the first player's death");
        // The user's own point gives way to the mark for the returning team, so both halves of the
        // condition must hold in the same moment.
        game.Until(() => stage.Shows(EEffect.RespawnMyTeam) && !stage.Shows(EEffect.MyRespawnPoint), 5);
        game.Shot("return-marks");
        game.Until(() => stage.Player(0).State is not Player.PlayerDeadState, 6);
        game.Run(0.2f);
        game.Check(stage.Shows(EEffect.RespawnBarrier) && !stage.Shows(EEffect.RespawnMyTeam));
    }

    [Journey("Board")]
    private static void Carries_the_ball_home(Driver game)
    {
        var stage = game.Board(GameMode.GM_21_TEAM_RUGBY_4V4, 16, 8);
        var (view, heard) = (stage.View, stage.Sounds());
        game.Until(() => view.Flags.Chased != null);
        game.Equal(view.Art.Item("ball"), view.Items.SpriteOf(ItemObject.FlagItemID));
        var ball = view.Flags.Chased!.Value;
        // The ball's place is a centre with Y counted upwards, while Stand takes a column and a
        // row counted from the top. On a board 9 high, a ball at (7.5, 4.5) gives row 9 - 4.5 -
        // 0.5 = 4 and column 7.5 - 2.5 = 5, two cells to its left.
        stage.Stand(0, ball.X - 2.5f, stage.Core.Height - ball.Y - 0.5f, EDirectionType.kRight);
        game.Run(1);
        game.Shot("ball");
        // Subtracting only 0.5 from X gives the ball's own column, so the user now stands on it
        // and picks it up.
        stage.Stand(0, ball.X - 0.5f, stage.Core.Height - ball.Y - 0.5f);
        game.Until(() => stage.Player(0).HasFlag, 2);
        game.Run(0.7f);
        game.Equal(ENavigationType.kRugbyTouchDown, view.Guides.Marks.Single().Kind);
        game.Shot("ball-carried");
        // Near the upper edge of the view there is no room for a ball over the head.
        stage.Player(1).SetFlag(true);
        stage.Stand(0, 3, 0);
        stage.Stand(1, 7, 0);
        game.Run(0.7f);
        game.Check(view.Camera.ContainsPoint(view.Flags.PlaceOn(stage.Shown(1))));
        game.Shot("ball in the first row");
        // With the user in row 7 and the carrier in row 1, the ball is tested against the edge of
        // the view instead of the first row of the board.
        stage.Stand(0, 3, 7);
        stage.Stand(1, 7, 1);
        game.Run(0.7f);
        game.Check(view.Camera.ContainsPoint(view.Flags.PlaceOn(stage.Shown(1))));
        game.Shot("ball at the edge of the view");
        // The rival's flag was only set for the two camera checks and must go before the goal is
        // played, so that the user is the one carrier left.
        stage.Player(1).SetFlag(false);
        var goal = view.Guides.Marks[0].Place;
        // Puts the user three cells left of the goal and the rival on the goal cell itself, by the
        // same conversion as for the ball.
        stage.Stand(0, goal.X - 3.5f, stage.Core.Height - goal.Y - 0.5f);
        stage.Stand(1, goal.X - 0.5f, stage.Core.Height - goal.Y - 0.5f);
        game.Run(0.7f);
        game.Shot("rival in the goal");
        // The rival is still on this cell, and the touchdown has to come all the same.
        stage.Stand(0, goal.X - 0.5f, stage.Core.Height - goal.Y - 0.5f);
        game.Until(() => stage.Shows(EEffect.Touchdown), 2);
        game.Run(0.4f);
        game.Shot("goal");
        game.Until(() => heard.Contains("flag_regen"), 10);
        game.Check(stage.Shows(EEffect.FlagWarning) && heard.Contains("flag_touchdown"));
    }

    [Journey("Board")]
    private static void Stacks_acorns(Driver game)
    {
        var stage = game.Board(GameMode.GM_21_TEAM_MOVE_DUMPLING, 4, 2, options: new MatchViewOptions { StartsWithWholeBoard = true });
        stage.Stand(0, 8, 6);
        stage.Stand(1, 8, 3);
        // Zip stops at the shorter side, so the first base is set to 5, the second to 14, and any
        // further base is left as it is.
        foreach (var (goal, count) in stage.Core.FlagBases.Zip([5, 14]))
            stage.Core.Events.SendEvent(new FlagBaseStateChangeReqEventData(null, goal.Coordinate, count));
        game.Run(0.5f);
        // The core must have taken over the count of 14, yet no touchdown may be shown, since
        // these acorns were not brought home before the user's eyes.
        game.Check(stage.Core.FlagBases.Exists(goal => goal.FlagCount == 14) && !stage.Shows(EEffect.Touchdown), "stacks of goals before the user came");
        game.Shot("stacks");
    }

    [Journey("Board")]
    private static void Takes_a_sandbar(Driver game)
    {
        var stage = game.Board(GameMode.GM_SCORING_TEAM, 11, 8);
        // The banner of the untaken zone is kept as a reference; the long wait below ends as soon
        // as the zone shows a different one.
        var (zones, free) = (stage.View.Zones, stage.View.Zones.BannerOf(0));
        var middle = zones.AreaOf(0).Center;
        // Floor turns the centre into a cell. With a height of 9 and a centre at (7.5, 4.5) the
        // user stands in column 6, row 9 - 4 - 1 = 4, one cell left of the middle.
        stage.Stand(0, MathF.Floor(middle.X) - 1, stage.Core.Height - MathF.Floor(middle.Y) - 1);
        game.Run(1);
        game.Shot("sandbar-taking");
        game.Until(() => zones.BannerOf(0) != free, 15);
        game.Shot("sandbar-held");
    }

    [Journey("Board")]
    private static void Hears_the_field_close(Driver game)
    {
        var stage = game.Board(Boards.Open);
        stage.LineUp();
        // The same step is announced twice. With 30 seconds left the view must not show it yet;
        // with 5 it must, and Left is then 2, the first column that stays inside.
        Announce(30);
        game.Check(stage.View.Field.Next == null);
        Announce(5);
        game.Check(stage.View.Field is { Next.Left: 2, IsClosing: false });
        game.Shot("the first step is near");
        stage.Core.Events.SendEvent(new MagneticFieldShrinkEventData(new StCellCoord(2, 1), new StCellCoord(12, 7), kStart));
        game.Run(0.1f);
        game.Check(stage.View.Field.IsWarning);
        game.Run(1);
        game.Check(stage.Shows(EEffect.MagneticField) && stage.View.Field.IsGlittering);
        game.Shot("field");
        stage.Core.IsBurstWarningEnabled = true;
        // Both bubbles stand in columns that the following step will take: 3 and 11 lie within the
        // present 2 to 12 but outside the next 4 to 10.
        stage.Bubble(0, 3, 1, 3, 1.2f);
        stage.Bubble(0, 11, 2, 3, 4);
        stage.Core.Events.SendEvent(new RecvMagneticFieldShrinkEventData(
            default, new StCellCoord(2, 1), new StCellCoord(12, 7), new StCellCoord(4, 3), new StCellCoord(10, 5), stage.Core.CurrentTimestamp + 60000, 5));
        game.Run(0.5f);
        game.Shot("water in the tide");
        stage.Core.Events.SendEvent(new MagneticFieldShrinkEventData(new StCellCoord(2, 1), new StCellCoord(12, 7), kEnd));
        game.Run(0.1f);
        game.Check(!stage.View.Field.IsWarning);

        // Sends the announcement of the first step, from the whole board of 15 by 9 cells to
        // columns 2 to 12 and rows 1 to 7, and runs briefly so that the view can react before the
        // caller checks it.
        void Announce(float seconds)
        {
            stage.Core.Events.SendEvent(new RecvMagneticFieldShrinkEventData(
                MagneticShrinkType.MST_INFORM, new(0, 0), new(14, 8), new(2, 1), new(12, 7), stage.Core.CurrentTimestamp, seconds));
            game.Run(0.1f);
        }
    }

    [Journey("Board")]
    private static void Sees_a_molehill_spit(Driver game)
    {
        var stage = game.Board(GameMode.GM_ZOREVURO, 19, 4);
        var (heard, spat) = (stage.Sounds(), (FireSpitBubbleEventData?)null);
        game.Until(() => heard.Contains("clover_spout_ready"), 60);
        // Registered only once the ready sound has been heard, and ??= keeps the first shot, so
        // later ones cannot change the duration used below.
        stage.Core.Events.RegisterEventCallback<FireSpitBubbleEventData>(fire => spat ??= fire);
        game.Until(() => spat != null, 3);
        // Stops a little before the shot's duration is over: a delay of 400 takes off 400 * 0.0005
        // = 0.2 seconds. The picture is therefore taken while the bubble is still on its way.
        game.Run(spat!.Duration - stage.Core.GameModeConfig.CloverSpoutBubbleDelay * 0.0005f);
        game.Shot("spat");
        game.Check(heard.Contains("clover_spout_fire"));
    }

    [Journey("Board")]
    private static void Is_led_to_a_vaccine_when_few_runners_are_left(Driver game)
    {
        var stage = game.Board(GameMode.GM_21_ZOMBIE, 17, 6, teams: 1);
        var core = stage.Core;
        game.Until(() => core.Players.Exists(player => player.HasZombiePolymorphBuff));
        stage.Stand(0, 1, 1);
        // The vaccine lies far from the user, who waits at (1, 1), so nobody the script controls
        // takes it up before the marks are checked.
        core.AddObjectIntoTile(core.TileAt(stage.Cell(20, 12)), ItemObject.Create(core, ItemObject.VaccineItemID, core.NewItemUID()));
        game.Run(0.5f);
        game.Check(stage.View.Items.Lying.Exists(stage.View.Items.IsVaccine) && !IsMarked());
        // FindAll copies the runners before the first is caught, and [1..] spares one. With four
        // free rivals three are caught, which leaves one runner beside the user. The list must
        // hold at least one rival, or the range fails.
        core.Players.FindAll(player => player is { IsMe: false, HasZombiePolymorphBuff: false })[1..].ForEach(Catch);
        game.Check(IsMarked());
        game.Shot("vaccine");
        // Once the user is a hunter the vaccine is no longer a goal for them, so the mark must go
        // although the item was never picked up.
        Catch(stage.Player(0));
        game.Check(!IsMarked());

        bool IsMarked() => stage.View.Guides.Marks.Exists(mark => mark.Kind == ENavigationType.kVaccine);

        void Catch(Player player)
        {
            stage.Catch(player);
            game.Run(0.5f);
        }
    }

    [Journey("Board")]
    private static void Sees_what_the_points_in_tag_are_for(Driver game)
    {
        var stage = game.Board(GameMode.GM_21_ZOMBIE, 17, 6, teams: 1);
        // Holds the reason of the latest score event; every new event overwrites it, and the waits
        // below look for one particular value.
        var reason = ScoreChangeReason.SCR_UNKNOWN;
        stage.Core.Events.RegisterEventCallback<ScoreInfoEventData>(scores => reason = scores.ScoreChangeReason);
        game.Until(() => reason == ScoreChangeReason.SCR_SURVIVE, 20);
        game.Run(0.3f);
        game.Shot("still free");
        var (catcher, runner) = (stage.Core.Players.Find(player => player.HasZombiePolymorphBuff)!,
            stage.Core.Players.Find(player => player is { IsMe: false, HasZombiePolymorphBuff: false })!);
        stage.Stand((int)catcher.UID, 8, 6);
        // The touch is reported straight to the core, so the runner does not have to stand near
        // the catcher, and the user is left out of the choice to remain a witness.
        stage.Core.TouchPlayer(catcher, runner, isByBody: true);
        game.Until(() => reason == ScoreChangeReason.SCR_BITE, 1);
        game.Run(0.3f);
        game.Shot("caught");
    }

    [Journey("Board")]
    private static void Meets_worms_in_every_state(Driver game)
    {
        var stage = game.Board(Boards.Open, players: 2);
        stage.Stand(0, 7, 6);
        EDirectionType[] ways = [EDirectionType.kDown, EDirectionType.kUp, EDirectionType.kLeft, EDirectionType.kRight];
        // Ten worms stand in two rows of five. Number 7, for example, gets ID 907, kind 1000, cell
        // (7, 4) and the direction right, while numbers 4 and 9 are of kind 2000. ToList makes the
        // spawning happen once; a lazy sequence would spawn them anew each time it is read.
        var worms = Enumerable.Range(0, 10)
            .Select(i => stage.Core.SpawnMonster(900 + (uint)i, i % 5 == 4 ? 2000 : 1000, stage.Cell(3 + 2 * (i % 5), 2 + 2 * (i / 5)), ways[i % 4],
                i < 5 ? 0 : 99999))
            .ToList();
        game.Run(1.6f);
        Monster.EMonsterState[] states = [Monster.EMonsterState.kLock, Monster.EMonsterState.kStun, Monster.EMonsterState.kDeath, Monster.EMonsterState.kSpawn];
        // Worms 5 to 8 are put into the lock, stun, death and spawn states in that order. Zip runs
        // out of states before worm 9, which keeps its own.
        foreach (var (worm, state) in worms.Skip(5).Zip(states))
            worm.SwitchState(state);
        game.Run(0.4f);
        var shown = worms.Select(worm => stage.View.Monsters.Find(worm)!).ToList();
        game.Equal(MonsterView.EAnimation.kLeftWalk, shown[2].Animation);
        // All ten pictures must exist and differ, since nulls are dropped and equal ones merged
        // before counting.
        game.Equal(worms.Count, shown.Select(worm => worm.Picture).OfType<object>().Distinct().Count());
        game.Shot("worms");
        // Worm 7 was the one sent into the death state, so its view has to be removed in the end.
        game.Until(() => stage.View.Monsters.Find(worms[7]) == null, 3);
    }
}
