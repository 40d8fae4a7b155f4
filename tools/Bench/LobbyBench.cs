using Kiv.Client.Launch;
using Kiv.Client.Lobby;
using Kiv.Client.Match;
using Kiv.Client.Stages;
using Kiv.Client.Util;
using Kiv.Journeys.Driving;

namespace Kiv.Bench;

/// <summary>
/// Measures the whole program with a stepped clock and without a window. Only the work of the client's frames counts, not the server's.
/// </summary>
internal static class LobbyBench
{
    private const int IdleFrames = 600, MostFrames = 3600;

    [Bench("lobby")]
    private static void Run(Report report)
    {
        using var game = new Driver();
        game.Launch();
        Rehearse(game);
        game.SignUp();
        game.Run(5);
        report.Add("lobby.alloc_with_music_bytes", Enumerable.Range(0, IdleFrames).Average(_ => RunFrame(game).Bytes), "bytes");
        // Stops the music. Without a sound device, it would be decoded during the frame.
        SoundClipController.Instance.StopBGM();
        game.Run(3);
        var idle = Enumerable.Range(0, IdleFrames).Select(_ => RunFrame(game)).ToList();
        report.Add("lobby.frame_ms", idle.Select(frame => frame.Ms).Order().ElementAt(IdleFrames / 2), "ms");
        report.Add("lobby.alloc_bytes", idle.Average(frame => frame.Bytes), "bytes");

        var (lobby, stages) = (GameStageLobby.Instance, GameStageContainer.Instance);
        lobby.LobbyUI!.LastMatchButtonField.Value!();
        var searching = LongestUntil(game, () => lobby.Matching.MembersToJoin.Count > 0);
        lobby.Matching.AcceptMatching();
        var toRoom = Math.Max(searching, LongestUntil(game, () => stages.CurrentStage == StageEnum.kScoringMatchingRoom));
        var toMatch = LongestUntil(game, () => stages.CurrentStageComponent is GameStageGamePlay { Match.Presentation.IsActivated: true });
        report.Add("lobby.longest_frame_to_room_ms", toRoom, "ms");
        report.Add("lobby.longest_frame_ms", Math.Max(toRoom, toMatch), "ms");
    }

    /// <summary>Prepares the screens in advance, as the program does behind its splash.</summary>
    public static void Rehearse(Driver game)
    {
        LauncherStartup.Instance.IsHeld = true;
        var warmup = Warmup.Start(game.Host);
        game.Until(static () => Bootstrap.IsBootDone);
        GameStart.Prepare(game.Host, ["en"]);
        Rehearsal.Run(game.Host, seconds => game.Time.Advance(TimeSpan.FromSeconds(seconds)));
        // The program doesn't wait for the warm-up, but its splash screen gives it real time to finish.
        while (!warmup.IsCompleted)
        {
            game.Run();
            Thread.Sleep(5);
        }
        LauncherStartup.Instance.IsHeld = false;
    }

    private static double LongestUntil(Driver game, Func<bool> isThere)
    {
        var longest = 0.0;
        for (var frames = 0; !isThere(); frames++)
        {
            game.Check(frames < MostFrames, "the way into the match goes on");
            longest = Math.Max(longest, RunFrame(game).Ms);
        }

        return longest;
    }

    private static (double Ms, long Bytes) RunFrame(Driver game)
    {
        game.Time.Advance(TimeSpan.FromSeconds(Driver.Frame));
        game.Server.Step();
        var (start, bytes) = (ThreadTime.Now, GC.GetAllocatedBytesForCurrentThread());
        game.Host.RunFrame();
        return (ThreadTime.Now - start, GC.GetAllocatedBytesForCurrentThread() - bytes);
    }
}
