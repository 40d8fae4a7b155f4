using Kiv.Client.Launch;
using Kiv.Client.Match;
using Kiv.Engine.Scene;
using Kiv.Simulation.Bots;

namespace Kiv.Lab.Match;

/// <summary>Shows the whole game as it is played.</summary>
internal static class PlayScene
{
    [LabScene("Match/Play")]
    private static void Play(Host host) => Start(host, MatchPlan.Default);

    /// <summary>Shows the board as the rules see it, with the game's figures.</summary>
    [LabScene("Match/Gizmos")]
    private static void Gizmos(Host host)
    {
        var stage = Start(host, MatchPlan.Default).Stage!;
        GameGizmosView.Create(stage.Match.Core);
        DeviceStatsView.Create();
        DebugPlayerStatsView.Create(stage.Match.Core.MyPlayer!);
        var speech = new GameSpeechBubbleController(stage.View.Camera.Camera);
        foreach (var player in stage.View.Players.All)
            speech.ShowTracingText(() => player.Head, $"I am number {player.Player.UID}");
    }

    /// <summary>Lets you adjust the stick on the screen. Drag it with the mouse.</summary>
    [LabScene("Match/PadEditor")]
    private static void PadEditor(Host host) => _ = new GamePadEditor(host, Start(host, MatchPlan.Default).Stage!.Presentation.Pad!);

    /// <summary>Draws the picture for the README. A computer player plays for the user.</summary>
    [LabScene("Match/Picture")]
    private static void Picture(Host host)
    {
        var core = Start(host, MatchPlan.Default).Stage!.Match.Core;
        _ = new AIView(core, core.MyPlayer!, 2, 0, 8);
    }

    /// <summary>Starts a match with the options of ./play match, such as <c>--mode 2205 --players 8 --watch yes</c>.</summary>
    [LabScene("Match/Plan")]
    private static void Plan(Host host) => Start(host, null);

    /// <summary>Shows the end of a match after a few seconds: first the winner, then the table.</summary>
    [LabScene("Match/End")]
    private static void End(Host host) => Start(host, MatchPlan.Default with { Duration = 2 });

    /// <summary>Shows sixteen players on a large board, with the small map.</summary>
    [LabScene("Match/PlayLarge")]
    private static void PlayLarge(Host host) => Start(host, MatchPlan.Default with { Map = 18 });

    private static LocalGame Start(Host host, MatchPlan? plan)
    {
        GameStart.Prepare(host, [LabOptions.Language]);
        var game = new LocalGame(host, (plan ?? MatchPlan.Default.With(LabOptions.OfScene)) with { Seed = 7 });
        game.Start();
        return game;
    }
}
