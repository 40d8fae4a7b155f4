using Kiv.Client.App;
using Kiv.Client.Stages;
using Kiv.Engine.Scene;

namespace Kiv.Lab.Match;

/// <summary>The whole game as it is played.</summary>
internal static class PlayScene
{
    [LabScene("Match/Play")]
    private static void Play(Host host) => Start(host, MatchPlan.Default);

    /// <summary>The same board for every option of ./play, such as <c>--mode 2205 --players 8 --watch yes</c>.</summary>
    [LabScene("Match/Plan")]
    private static void Plan(Host host) => Start(host, null);

    /// <summary>Over after a few seconds: who won, then the table.</summary>
    [LabScene("Match/End")]
    private static void End(Host host) => Start(host, MatchPlan.Default with { Duration = 2 });

    private static void Start(Host host, MatchPlan? plan)
    {
        GameStart.Prepare(host, ["en"]);
        new LocalGame(host, (plan ?? MatchPlan.Default.With(LabOptions.OfScene)) with { Seed = 7 }).Start();
    }
}
