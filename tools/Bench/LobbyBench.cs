using System.Diagnostics;
using Kiv.Client.GamePlay;
using Kiv.Client.Lobby;
using Kiv.Client.Stages;
using Kiv.Engine.Input;
using Kiv.Journeys.Driving;

namespace Kiv.Bench;

/// <summary>The whole program on a stepped clock, without a window. The server runs between the frames, and is counted with them.</summary>
internal static class LobbyBench
{
    private const int IdleFrames = 600;

    [Bench("lobby")]
    private static void Run(Report report)
    {
        using var game = new Driver();
        game.LogIn();
        game.Run(5);
        report.Add("lobby.frame_ms", Report.MedianMs(IdleFrames, () => game.Step(Driver.Frame)), "ms");
        report.Add("lobby.alloc_bytes", Report.AllocatedBytes(IdleFrames, () => game.Step(Driver.Frame)), "bytes");

        var (longest, clock) = (0.0, Stopwatch.StartNew());
        game.Stepping += () =>
        {
            longest = Math.Max(longest, clock.Elapsed.TotalMilliseconds);
            clock.Restart();
        };
        game.Key(Key.Return);
        game.Until(static () => GameStageLobby.Instance.Matching.MembersToJoin.Count > 0);
        GameStageLobby.Instance.Matching.AcceptMatching();
        game.UntilStage(StageEnum.kScoringMatchingRoom);
        report.Add("lobby.longest_frame_to_room_ms", longest, "ms");
        game.Until(static () => GameStageContainer.Instance.CurrentStageComponent is GameStageGamePlay { Match.Presentation.IsActivated: true }, atMost: 60);
        report.Add("lobby.longest_frame_ms", longest, "ms");
    }
}
