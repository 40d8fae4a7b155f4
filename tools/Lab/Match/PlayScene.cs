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
        new LocalGame(host, new MatchPlan
        {
            Seed = 7,
            Players = [new() { Team = 1 }, new() { Character = 2, Team = 1, AILevel = 3 }, new() { Character = 3, AILevel = 3, AIType = 2 }, new() { Character = 4, AILevel = 3, AIType = 3 }],
        }).Start();
    }
}
