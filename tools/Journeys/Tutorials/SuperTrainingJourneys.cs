/*
 * Plays trainings with a PlayerBot and checks that they can be done by mouse, and that a lost or
 * disturbed exercise is set up properly again. The journeys that look inside a match let the bot
 * play up to a certain OpenRequest, then read or change the match directly. They tell a first
 * attempt from its repeat by Failure, which is set on the first request and null on the repeat, or
 * by the bot's Losses.
 */
using Kiv.Client.Match;
using Kiv.Client.Tutorials;
using Kiv.Simulation.Board;
using Kiv.Simulation.Players;
using static Kiv.Client.Tutorials.ETutorialType;

namespace Kiv.Journeys.Tutorials;

internal static class SuperTrainingJourneys
{
    /// <summary>
    /// Makes one journey for each listed type. The range drops the leading k, so kTrainingWarp
    /// becomes Clicks_through_TrainingWarp.
    /// </summary>
    [Journeys]
    private static IEnumerable<Journey> Trainings_are_cleared_by_the_mouse_alone() =>
        from type in new[]
        {
            kTrainingShockwave, kTrainingWaterBeamAndArrow, kTrainingOctopus, kTrainingSkyfall, kTrainingBombing, kTrainingWarp, kTrainingGlove,
            kTrainingMagnet, kTrainingArrow, kTrainingSummonDevil, kTrainingAdvanced, kTrainingShoes, kTrainingCharge,
        }
        select new Journey(new("Trainings"), $"Clicks_through_{$"{type}"[1..]}", game =>
        {
            // The Shockwave training reports its guide to the server, but here it is played without one.
            game.AllowError("didn't answer that kGuideGainSkillAndTrainingMenu");
            // Without FailsOnce the bot plays each goal's solution at once, even where the request
            // describes a failure.
            game.PlayAlone(type, new(game) { PlaysByMouse = true, FailsOnce = false });
        });

    [Journey("Trainings")]
    private static void Lost_exercise_is_put_back_and_can_be_won(Driver game)
    {
        game.Prepare();
        game.ShootsNewScreens = false;
        using var script = (MatchScript)TutorialScript.Factory.Create(Tutorial.Factory.Create(kTrainingHippo, true)!.Steps[^1].ScriptType, kTrainingHippo);
        var (bot, lesson) = (new PlayerBot(game) { ShootsLines = false }, script.GameCon);
        script.StartRoutine(script.Run());
        // PlayUntil tests its condition before each step, so it returns before the bot has
        // answered the request. The values taken below therefore describe the board as the
        // exercise begins.
        bot.PlayUntil(static () => OpenRequest.Current is GoalRequest { Failure: not null });
        var (me, rival) = (lesson.Players[0], lesson.Players[2]);
        var (start, boxes) = (me.TargetCoord, lesson.GetCurrentBreakableBlocks());
        game.Check(me.PlayerSkillStatusInfos.Values.All(skill => skill.CanUseAfter <= lesson.GameLogic.CurrentTime),
            "the water gun, which was used a moment ago, is ready");

        // Changes the board as a failed attempt might leave it.
        lesson.KillPlayer(rival);
        lesson.Remove(lesson.GetTileObject(boxes.Keys.First())!);
        lesson.SetPosition(me, (7, 3));
        // The ride must be lost first, or the later check that the player rides again would prove
        // nothing.
        bot.PlayUntil(() => me.Riding is EmptyVehicle);
        // The current request still has a Failure, so this waits for the repeat, when the board
        // must be restored.
        bot.PlayUntil(static () => OpenRequest.Current is GoalRequest { Failure: null });
        game.Equal((start, boxes.Count, false), (me.TargetCoord, lesson.GetCurrentBreakableBlocks().Count, lesson.CheckAnyBubbleExist()));
        game.Check(me.Riding is not EmptyVehicle && rival.State is not Player.PlayerDeadState);
        bot.PlayUntil(() => script.IsEnded);
    }

    [Journey("Trainings")]
    private static void First_press_hits_the_rival_who_has_returned(Driver game)
    {
        using var script = ModeTrainingJourneys.Begin(game, kTrainingShockwave);
        var bot = new PlayerBot(game) { ShootsLines = false, ShootsTasks = false };
        bot.PlayUntil(static () => OpenRequest.Current is GoalRequest);
        var rival = script.GameCon.Players[1];
        bot.PlayUntil(() => rival.State is Player.PlayerDeadState);
        bot.PlayUntil(() => rival.State is not Player.PlayerDeadState);
        // The bot is left out from here. PlayUntil released its keys, so the press below is the
        // first one since the rival returned.
        game.Until(static () => OpenRequest.Current is GoalRequest);
        game.Until(() => rival.TargetCoord == (8, 1));
        game.Key(new GameKeys().SuperSkill[0]);
        game.Run(0.5f);
        game.Check(rival.HasStun);
    }

    [Journey("Trainings")]
    private static void Charge_that_stuns_one_rival_lays_the_bubbles_again(Driver game)
    {
        game.Prepare();
        game.ShootsNewScreens = false;
        using var script = (MatchScript)TutorialScript.Factory.Create(Tutorial.Factory.Create(kTrainingCharge, true)!.Steps[^1].ScriptType, kTrainingCharge);
        var (bot, lesson) = (new PlayerBot(game) { ShootsLines = false }, script.GameCon);
        script.StartRoutine(script.Run());
        bot.PlayUntil(static () => OpenRequest.Current is GoalRequest { Failure: not null });
        game.Equal(3, CountBubbles());
        // Losses goes up when the bot notices a goal that it has seen before. Without that
        // condition the wait would end at once, as the first request is still open.
        bot.PlayUntil(() => bot.Losses == 1 && OpenRequest.Current is GoalRequest);
        game.Equal(3, CountBubbles());

        // Looks at the cells (7, 4), (7, 5) and (7, 6), so 3 means that none of the bubbles is
        // missing.
        int CountBubbles() => Enumerable.Range(4, 3).Count(row => lesson.GetBubble((7, row)) != null);
    }

    [Journey("Trainings")]
    private static void Trapped_runner_is_not_freed_by_the_others_after_a_mistake(Driver game)
    {
        using var script = ModeTrainingJourneys.Begin(game, kTrainingRainCloud);
        var (bot, match) = (new PlayerBot(game) { ShootsLines = false, ShootsTasks = false }, script.GameCon.GameLogic);
        // The bot traps a runner who should stay free.
        bot.PlayUntil(static () => OpenRequest.Current is GoalRequest { What: "", Failure: not null });
        // The bot makes its mistake between these two waits, so the exercise is now in its second
        // attempt.
        bot.PlayUntil(static () => OpenRequest.Current is GoalRequest { What: "", Failure: null });
        var wanted = match.Players[^1];
        match.ChangePlayerStateForcibly<Player.PlayerInBalloonState>(wanted);
        // The bot presses nothing during this run, so it can't be the one who frees the runner.
        game.Run(10);
        game.Check(wanted.IsInBalloonState);
    }
}
