/*
 * Runs small match scripts with a bot and checks how exercises are repeated and how beginner hints
 * are shown. A journey prepares the game and plays a script, mostly through Play, which also
 * checks that nothing is left behind. Idle lays out the board, puts the trainee on it and adds the
 * hints; Collector, Witness and Exercise derive from it. Handlers on Stepping watch the view in
 * each step, because a hint may come and go while the script is still running.
 */
using System.Collections;
using Kiv.Client.Match;
using Kiv.Client.Results;
using Kiv.Client.Tutorials;
using Kiv.Simulation.Events;
using Kiv.Tables.Characters;
using Kiv.Tables.Guides;
using Kiv.Tables.Match;
using static Kiv.Protocol.MatchResult;

namespace Kiv.Journeys.Tutorials;

/// <summary>Tests the parts and hints of lessons, each in a small script.</summary>
internal static class LessonJourneys
{
    /// <summary>
    /// Two texts that stand for the task and the comfort, different so that they can be told apart
    /// in what the bot was asked.
    /// </summary>
    private const string Task = "TRAINING:MSG_MAGNET_SCRIPT_9", Comfort = "TRAINING:MSG_FREEZER_SCRIPT_3";

    [Journey("Tutorials")]
    private static void Lost_exercise_is_put_back_and_then_won_by_its_own_rules(Driver game)
    {
        game.Prepare();
        // Remembered because the lesson fills this same setting with 20000 in its own rules. The
        // last check proves that the shared table has kept its value.
        var usual = InGameConfigTable.Get()!.InGame.BubbleDurationInMs[0];
        var bot = Play<Exercise>(game);
        // The first Task is lost, Comfort follows the loss, the second Task is won, and the touch
        // answers the explanation at the end.
        game.Equal($"{Task} {Comfort} {Task} touch", string.Join(' ', bot.Asked));
        // SaveMatchResult stores the result under the name of the script, so the lesson must have
        // come that far.
        game.Equal(1, ((MatchResultData)TutorialManager.Instance.StepOverStorage[nameof(Exercise)]).MyPlayerInfo.ModeScore);
        game.Equal(usual, InGameConfigTable.Get()!.InGame.BubbleDurationInMs[0]);
    }

    [Journey("Tutorials")]
    private static void Each_hint_is_shown_once_and_a_match_without_any_ends_none(Driver game)
    {
        game.Prepare();
        Play<Idle>(game);
        game.Check(!game.Host.Preferences.Has(BeginnerTipsUISystem.PLAYERPREF_KEY));
        var seen = new List<string>();
        // Adds a hint the first time it is seen. ToList finishes the query, which reads seen,
        // before AddRange changes that list.
        game.Stepping += () => seen.AddRange(new[] { "BEGINNER:MSG_POWER", "BEGINNER:MSG_SPEED" }.Except(seen).Where(game.View.Shows).ToList());
        Play<Collector>(game);
        game.Equal("BEGINNER:MSG_POWER BEGINNER:MSG_SPEED", string.Join(' ', seen));
        // The handler stays attached, so the emptied list shows whether the second play brings any
        // hint again.
        seen.Clear();
        Play<Collector>(game);
        game.Equal(0, seen.Count);
    }

    [Journey("Tutorials")]
    private static void Hints_wait_in_line_and_stay_for_their_full_time(Driver game)
    {
        game.Prepare();
        game.ShootsNewScreens = false;
        string[] hints = ["BEGINNER:MSG_POWER", "BEGINNER:MSG_RIVAL_TRAPPED"];
        var shown = new Dictionary<string, float>();
        game.Stepping += () =>
        {
            // Adds up the clock's time over all frames in which a hint is visible. A hint shown
            // twice would double its sum and miss the time in its table row.
            foreach (var hint in hints.Where(game.View.Shows))
                shown[hint] = shown.GetValueOrDefault(hint) + game.Host.Clock.Delta;
        };
        game.Play(TutorialScript.Factory.Create(typeof(Witness), ETutorialType.kUndefined));
        game.Equal(string.Join(' ', hints), string.Join(' ', shown.Keys));
        foreach (var (hint, seconds) in shown)
        {
            // Single throws unless exactly one row holds the hint, so the time can't come from the
            // wrong row.
            var row = BeginnerInGameTipsTable.Get()!.Rows.Single(row => row.TipTexts.Contains(hint));
            game.Check(Math.Abs(seconds - row.Second) < 0.1f, $"{hint} stays for {row.Second} s and not for {seconds} s");
        }
    }

    private static PlayerBot Play<T>(Driver game)
    {
        game.ShootsNewScreens = false;
        var bot = game.Play(TutorialScript.Factory.Create(typeof(T), ETutorialType.kUndefined));
        game.CheckTidy();
        return bot;
    }

    private class Idle : MatchScript
    {
        /// <summary>
        /// With nine rows, row 4 is the middle one from whichever end they are counted. The trainee
        /// starts at (2, 4), so the straight way to (5, 4) crosses the marks in columns 3 and 4.
        /// Moving them changes what Collector and Witness meet.
        /// </summary>
        protected override LetterBoard Board => new("sea", """
            ...............
            ...............
            ...............
            .......#.......
            ...!*..#.......
            .......#.......
            ...............
            ...............
            ...............
            """);

        /// <summary>
        /// There is no yield in here, so the body runs as soon as the method is called, and the
        /// returned routine only waits a second. The trainee is therefore the first player by the
        /// time a derived script adds others.
        /// </summary>
        protected override IEnumerator MainRoutine()
        {
            Trainee(ECharacterIds.kPemmo, (2, 4));
            GameCon.Presentation.Hud.Add<BeginnerTipsUISystem>();
            GameCon.ShowCharactersManually();
            return Seconds(1);
        }
    }

    private sealed class Collector : Idle
    {
        protected override IEnumerator MainRoutine() => InTurn(base.MainRoutine(), Ask(Task, Reach((5, 4))), Seconds(8));
    }

    /// <summary>A lesson in which a rival is trapped, and freed at once, while another hint is shown. Later the same happens again.</summary>
    private sealed class Witness : Idle
    {
        protected override IEnumerator MainRoutine()
        {
            yield return base.MainRoutine();
            Summon(ECharacterIds.kVop, team: 1, (2, 7));
            yield return Ask(Task, Reach((4, 4)));
            for (var round = 0; round < 2; round++)
            {
                // The rival was summoned after the trainee and so is the second player.
                ForceIntoBubble(Players[1]);
                Core.Events.SendEvent(new InBubbledEventData(Array.Empty<uint>(), Players[1], Core.CurrentTimestamp));
                yield return Seconds(0.5f);
                Restore(Players[1]);
                yield return Seconds(10);
            }
        }
    }

    private sealed class Exercise : Idle
    {
        protected override LessonSetup Setup => new() { Rules = static rules => Array.Fill(rules.BubbleDurationInMs, 20000) };

        protected override IEnumerator MainRoutine()
        {
            Levels(Trainee(ECharacterIds.kPemmo, (2, 2)), speed: 8, power: 6);
            var vop = Summon(ECharacterIds.kVop, team: 1, (5, 4));
            GameCon.SetGameTypeForUI(EGameModeType.kRevival);
            GameCon.StartStatView();
            GameCon.TimeUIActivate(90);
            yield return Countdown();
            // The bubble is removed before the block ends, so none is left to burst when bursts
            // are allowed again.
            using (HoldBursts())
            {
                GameCon.CreateBubble(Me, (7, 2));
                yield return Until(GameCon.CheckAnyBubbleExist);
                yield return GameCon.Travel(vop, (9, 4));
                GameCon.RemoveAllBubbles();
            }
            // By tells the bot how to lose on purpose. The way back is a lambda because a routine
            // can be run only once, and each lost try needs a new one.
            yield return Repeat(Task, win: Pop(vop).Opening(GamepadComponentType.kLaunchBubble),
                lose: When(() => IsTrapped(Me)).By(new Deed.Press(GamepadComponentType.kLaunchBubble), new Deed.Rest(5)),
                again: () => InTurn(Do(() => Rescue(Me)), Seconds(1)), comfort: Comfort);
            GameCon.AddMedal(isLeft: true);
            GameCon.SaveMatchResult([new("Me", Me, MatchResultType.MRT_WIN, 0, 1), new("Vop", vop, MatchResultType.MRT_LOSE, 1, 1)], nameof(Exercise));
            yield return UICon.Explain(UICon.FocusToGameView(GameCon.SpriteView, Me.Position, Comfort, new() { Scale = 1.5f }));
            // Checks that the lost try has changed neither the rival's place nor the trainee's
            // power nor the score. If one of them is off, the lesson never ends.
            yield return Until(() => vop.TargetCoord == (9, 4) && Me.Power == 6 && GameCon.MyScore == 1);
        }
    }
}
