/*
 * Plays single training lessons with a PlayerBot and checks the scores, bubbles and clock that a
 * player meets on the way. Most journeys call Begin, which starts the lesson's MatchScript
 * directly without the lobby, and read the match through script.GameCon. The two journeys about
 * leaving a lesson start it from the lobby instead, because they check where the player ends up.
 * PlayUntil drives the game in all of them, and its condition marks the moment at which the
 * journey looks.
 */
using Kiv.Client.Stages;
using Kiv.Client.Tutorials;
using Kiv.Journeys.Lobby;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using static Kiv.Client.Tutorials.ETutorialType;

namespace Kiv.Journeys.Tutorials;

/// <summary>Tests what the modes' lessons show, in addition to whether they can be completed.</summary>
internal static class ModeTrainingJourneys
{
    /// <summary>
    /// Builds one journey for each lesson in the array and cuts the first letter of the type for
    /// its name, so kDumplingBasic becomes Scores_in_DumplingBasic.
    /// </summary>
    [Journeys]
    private static IEnumerable<Journey> Scoreboards_follow_the_lesson_and_can_be_lit() =>
        from lesson in new (ETutorialType Type, string Scores, string[] Tags)[]
        {
            (kDumplingBasic, "0:0 1:0 1:1 1:2 1:3 2:1", ["SCORE_BUBBLE_ME", "CLOVER_SCORE_BUBBLE_LEFT", "SCORE_BUBBLE"]),
            (kTrainingDumplingFlag, "0:0 1:0 2:0", ["FLAG_SCORE_LEFT", "PAD_BUBBLE", "PAD_ALL"]),
        }
        select new Journey(new("Trainings"), $"Scores_in_{$"{lesson.Type}"[1..]}", game =>
        {
            using var script = Begin(game, lesson.Type);
            List<string> scores = [];
            Bot(game).PlayUntil(() =>
            {
                // The score is noted each time the condition is evaluated, so the list holds long
                // runs of the same value. Distinct later keeps the first of each, which gives the
                // order of first appearance. A score that went back to an earlier value would not
                // show up.
                scores.Add($"{script.GameCon.MyScore}:{script.GameCon.OppScore}");
                return script.IsEnded;
            });
            game.Equal(lesson.Scores, string.Join(' ', scores.Distinct()));
            // Collects the tags that can't be found, so a failure names them. The script must
            // still be alive here, which the using declaration ensures.
            game.Equal("", string.Join(' ', lesson.Tags.Where(static tag => TutorialController_UI.Find(tag) == null)));
        });

    [Journey("Trainings")]
    private static void Leaving_a_frozen_spotlight_lets_the_clock_run_again(Driver game)
    {
        game.EnterLobby();
        game.StartTraining(kTrainingDumplingFlag);
        // The journey has to leave while the clock is paused, since the return to the launcher
        // must undo exactly that.
        Bot(game).PlayUntil(() => game.Host.Clock.IsPaused);
        NetworkUIComponent.ReturnToLauncher();
        game.UntilStage(StageEnum.kLaunch);
        game.CheckTidy();
    }

    [Journey("Trainings")]
    private static void Back_button_also_works_while_an_explanation_covers_it(Driver game)
    {
        game.EnterLobby();
        game.StartTraining(kTrainingDumplingFlag);
        Bot(game).PlayUntil(() => game.Host.Clock.IsPaused);
        // The pause is still on at this point, so the click has to get through while the lesson is
        // explaining something.
        game.ClickInOneFrame(game.Find("TopUserInfo/Back"));
        game.See("TRAINING:MSG_RETURN_CONFIRM");
        game.Click("OkCancel/Confirm");
        game.UntilStage(StageEnum.kLobby);
        game.CheckTidy();
    }

    [Journey("Trainings")]
    private static void Each_attempt_against_the_spitters_begins_on_a_clear_board_with_the_same_wave(Driver game)
    {
        using var script = Begin(game, kZoreVuro);
        var (bot, match) = (Bot(game), script.GameCon.GameLogic);
        List<string> openings = [];
        foreach (var isFirst in new[] { true, false })
        {
            // This reads as (Failure != null) == isFirst. The first pass waits for a request that
            // has a Failure, the second for one whose Failure is null, which is how the repeated
            // attempt asks.
            bot.PlayUntil(() => OpenRequest.Current is GoalRequest { What: "" } asked && asked.Failure != null == isFirst);
            game.Check(match.GetAllBubbles().Count == 0 && match.MyPlayer!.State is Player.PlayerNeutralState);
            game.Run(3);
            // Sorting the coordinates makes the comparison independent of the order in which the
            // match lists its bubbles.
            openings.Add(string.Join(' ', match.GetAllBubbles().Select(static bubble => $"{bubble.Coordinate}").Order()));
        }
        // Without this check, two empty boards would count as the same wave.
        game.Check(openings[0] != "");
        game.Equal(openings[0], openings[1]);
    }

    [Journey("Trainings")]
    private static void Bubbles_of_the_spitters_wait_for_a_player_who_stands_in_their_way(Driver game)
    {
        using var script = Begin(game, kZoreVuro);
        var (bot, match) = (Bot(game), script.GameCon.GameLogic);
        // Stops at the request and then lets time pass without the bot. The three bubbles must
        // still be there and the player unharmed, although nobody has moved away.
        bot.PlayUntil(IsAsked);
        game.Run(5);
        game.Check(IsAsked() && match.GetAllBubbles().Count == 3 && match.MyPlayer!.State is Player.PlayerNeutralState);
        bot.PlayUntil(() => !IsAsked());
        game.Run(4);
        game.Check(match.MyPlayer!.State is Player.PlayerNeutralState);

        static bool IsAsked() => OpenRequest.Current is GoalRequest { What: "TRAINING:MSG_SPOUT_COMMON_1" };
    }

    [Journey("Trainings")]
    private static void Tide_pops_who_stays_and_goes_back_for_the_next_attempt(Driver game)
    {
        using var script = Begin(game, kSurvival);
        var (bot, match, shore) = (Bot(game), script.GameCon.GameLogic, 0);
        bot.PlayUntil(static () => OpenRequest.Current is GoalRequest);
        // The callback keeps only the latest right edge in shore. It is registered before the
        // player is popped, so the value at that moment is known: 7 at the pop, and at least 14
        // once the next attempt asks.
        using var tide = match.Events.RegisterEventCallback<MagneticFieldShrinkEventData>(field => shore = field.TopRight.X);
        bot.PlayUntil(() => match.MyPlayer!.State is Player.PlayerDeadState);
        game.Equal(7, shore);
        bot.PlayUntil(static () => OpenRequest.Current is GoalRequest { Failure: null });
        game.Check(shore >= 14 && match.Players.TrueForAll(static player => player is { State: not Player.PlayerDeadState, MagneticFieldStepProgress: < 1 }));
    }

    private static PlayerBot Bot(Driver game) => new(game) { ShootsLines = false, ShootsTasks = false };

    /// <summary>
    /// Takes the script of the last step of the tutorial. The tutorial must exist and have at least
    /// one step.
    /// </summary>
    internal static Type ScriptOf(ETutorialType type) => Tutorial.Factory.Create(type, isForce: true)!.Steps[^1].ScriptType;

    /// <summary>
    /// Starts a lesson without the lobby. The caller owns the returned script and disposes it,
    /// which is why the journeys hold it in a using declaration.
    /// </summary>
    internal static MatchScript Begin(Driver game, ETutorialType type)
    {
        game.Prepare();
        game.ShootsNewScreens = false;
        var script = (MatchScript)TutorialScript.Factory.Create(ScriptOf(type), type);
        script.StartRoutine(script.Run());
        return script;
    }
}
