/*
 * Checks what the client reports about tutorials and how it takes the answer. Two journeys install
 * the Refusing handler before they enter the lobby. It keeps each request in the shared list Heard
 * and answers with an error. The last journey does without that handler and cuts the line instead,
 * to see whether the reply still comes.
 */
using Kiv.Protocol;
using Kiv.Server;
using static Kiv.Client.Tutorials.ETutorialType;
using static Kiv.Journeys.Lobby.LobbyDriver;
using static Kiv.Journeys.Tutorials.TutorialDriver;

namespace Kiv.Journeys.Tutorials;

/// <summary>Tests what the client reports about tutorials, with a server that refuses every report.</summary>
internal static class ReportJourneys
{
    private static readonly List<CSTutorialLog> Heard = [];

    [Journey("Tutorials")]
    private static void Narration_whose_clear_is_refused_does_not_start_over(Driver game)
    {
        game.ServerHandlers = [typeof(Refusing)];
        game.EnterLobbyAsNewPlayer(level: 3);
        var bot = new PlayerBot(game) { ShootsLines = false, ShootsTasks = false };
        // The second condition ends the loop if the narration starts over, since the bot would
        // then be asked for more than the two things expected below.
        bot.PlayUntil(() => !Manager.IsRunning || bot.Asked.Count > 3);
        game.Run(2);
        game.Equal((2, false, true), (bot.Asked.Count, Manager.IsTutorialCleared(kTutorialNarration1), TheLobby.IsIdle));
        game.CheckTidy();
    }

    [Journey("Tutorials")]
    private static void Training_reports_its_seconds_and_counts_its_clears_until_it_is_quit(Driver game)
    {
        game.ServerHandlers = [typeof(Refusing)];
        game.EnterLobbyUnguided();
        // The list is static, so it may still hold reports from another journey.
        Heard.Clear();
        Clear(after: 1.7f);
        Clear(after: 2.2f);
        Manager.ReportTutorialForceQuitted(kTrainingFreezer, isTraining: true);
        Clear(after: 0.5f);
        var clears = Heard.Where(static log => log is { state: TutorialState.TUTORIAL_FINISH, is_trial: true });
        // Seconds are cut, not rounded: 1.7 gives 1. The quit starts the count again, so the third
        // clear is number 1.
        game.Equal("1 in 1 s, 2 in 2 s, 1 in 0 s", string.Join(", ", clears.Select(static log => $"{log.playcount} in {log.playtime} s")));

        void Clear(float after)
        {
            Manager.ReportTutorialStarted(kTrainingFreezer, isTraining: true);
            game.Run(after);
            Manager.ReportTutorialCleared(kTrainingFreezer);
            game.Run(0.3f);
        }
    }

    [Journey("Tutorials")]
    private static void A_cut_while_the_clear_is_reported_costs_no_reward(Driver game)
    {
        game.EnterLobbyUnguided();
        SCTutorialLog? heard = null;
        game.Line.IsDown = true;
        game.Host.StartRoutine(Manager.ReportCleared(kTrainingFreezer, reply => heard = reply));
        game.Run(20);
        game.Line.IsDown = false;
        // A null reply doesn't match the pattern, so this waits until an OK arrives over the
        // restored line.
        game.Until(() => heard is { result: ErrorCode.EC_OK }, atMost: 12);
    }

    private static class Refusing
    {
        [Handler(IsOpen = true)]
        private static SCTutorialLog Report(Call call, CSTutorialLog request)
        {
            Heard.Add(request);
            return new() { result = ErrorCode.EC_SERVER_ERROR };
        }
    }
}
