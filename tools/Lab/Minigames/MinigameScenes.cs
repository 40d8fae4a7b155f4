using Kiv.Client.Launch;
using Kiv.Client.Minigames;
using Kiv.Engine.Scene;

namespace Kiv.Lab.Minigames;

internal static class MinigameScenes
{
    /// <summary>The game whose name ends so, such as <c>--name SaveBox --difficulty 2</c>; the sample without a name.</summary>
    [LabScene("Minigames/Play")]
    private static void Play(Host host)
    {
        GameStart.Prepare(host, ["en"]);
        var name = LabOptions.OfScene.ElementAtOrDefault(1) ?? "Sample";
        var type = Enum.GetValues<Minigame.EMinigameType>().First(one => $"{one}".EndsWith(name, StringComparison.OrdinalIgnoreCase));
        var game = Minigame.Create(type, int.Parse(LabOptions.OfScene.ElementAtOrDefault(3) ?? "0"));
        game.OnMinigameFinished += _ => host.Quit();
        game.OnBroken += host.Report;
        game.Start();
    }

    /// <summary>The pairs of a level, such as <c>--level 2</c>.</summary>
    [LabScene("Minigames/Matching")]
    private static void Matching(Host host)
    {
        GameStart.Prepare(host, ["en"]);
        var game = new MinigameCharacterMatching { CurrentLevel = int.Parse(LabOptions.OfScene.ElementAtOrDefault(1) ?? "1") };
        game.OnMinigameLoadFinished += game.SpawnCharacterSet;
        game.OnMinigameLoadFinished += () => game.Run(game.MatchingRuler());
        game.OnBroken += host.Report;
        game.Start();
    }
}
