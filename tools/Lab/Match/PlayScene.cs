using Kiv.Client.App;
using Kiv.Client.Stages;
using Kiv.Engine.Scene;

namespace Kiv.Lab.Match;

/// <summary>The whole game as it is played.</summary>
internal static class PlayScene
{
    [LabScene("Match/Play")]
    private static void Play(Host host)
    {
        GameStart.Prepare(host, ["en"]);
        new LocalGame(host, MatchPlan.Default with { Seed = 7 }).Start();
    }
}
