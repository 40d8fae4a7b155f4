using Kiv.Client.App;
using Kiv.Client.Stages;
using Kiv.Engine.Scene;

namespace Kiv.Lab.Match;

/// <summary>The whole game as it is played.</summary>
internal static class PlayScene
{
    [LabScene("Match/Play")]
    private static void Play(Host host) => Start(host, MatchPlan.Default);

    /// <summary>Over after a few seconds: who won, then the table.</summary>
    [LabScene("Match/End")]
    private static void End(Host host) => Start(host, MatchPlan.Default with { Duration = 2 });

    /// <summary>Sixteen on a large board, with its map.</summary>
    [LabScene("Match/PlayLarge")]
    private static void PlayLarge(Host host) => Start(host, MatchPlan.Default with { Map = 18 });

    private static void Start(Host host, MatchPlan plan)
    {
        GameStart.Prepare(host, ["en"]);
        new LocalGame(host, plan with { Seed = 7 }).Start();
    }
}
