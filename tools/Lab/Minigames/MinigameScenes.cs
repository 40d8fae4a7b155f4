using Kiv.Client.Launch;
using Kiv.Client.Match;
using Kiv.Client.Minigames;
using Kiv.Engine.Scene;

namespace Kiv.Lab.Minigames;

internal static class MinigameScenes
{
    /// <summary>
    /// Starts the minigame whose name ends with this word, such as <c>--name SaveBox --difficulty 2</c>, or the sample if there is no name.
    /// <c>--gizmos yes</c> also shows the board as the rules see it.
    /// </summary>
    [LabScene("Minigames/Play")]
    private static void Play(Host host)
    {
        GameStart.Prepare(host, [LabOptions.Language]);
        var type = LabOptions.Pick(LabOptions.Find("--name") ?? "Sample", Enum.GetValues<Minigame.EMinigameType>());
        var game = Minigame.Create(type, int.Parse(LabOptions.Find("--difficulty") ?? "0"));
        if (LabOptions.Find("--gizmos") != null)
            game.OnMinigameLoadFinished += () => GameGizmosView.Create(game.Core);
        game.OnMinigameFinished += _ => host.Quit();
        game.OnBroken += host.Report;
        game.Start();
    }
}
