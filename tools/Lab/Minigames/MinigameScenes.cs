using Kiv.Client.Launch;
using Kiv.Client.Match;
using Kiv.Client.Minigames;
using Kiv.Engine.Scene;

namespace Kiv.Lab.Minigames;

internal static class MinigameScenes
{
    /// <summary>
    /// The game whose name ends so, such as <c>--name SaveBox --difficulty 2</c>; the sample without a name.
    /// <c>--gizmos yes</c> draws the rules' view over it.
    /// </summary>
    [LabScene("Minigames/Play")]
    private static void Play(Host host)
    {
        GameStart.Prepare(host, ["en"]);
        var type = LabOptions.Pick(LabOptions.Find("--name") ?? "Sample", Enum.GetValues<Minigame.EMinigameType>());
        var game = Minigame.Create(type, int.Parse(LabOptions.Find("--difficulty") ?? "0"));
        if (LabOptions.Find("--gizmos") != null)
            game.OnMinigameLoadFinished += () => GameGizmosView.Create(game.Core);
        game.OnMinigameFinished += _ => host.Quit();
        game.OnBroken += host.Report;
        game.Start();
    }
}
