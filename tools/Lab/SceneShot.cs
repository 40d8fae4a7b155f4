using Kiv.Common;
using Kiv.Engine.Content;
using Kiv.Engine.Platform;
using Kiv.Engine.Scene;

namespace Kiv.Lab;

/// <summary>Draws a scene without a window. The picture is the same each time: every frame counts for a sixtieth of a second.</summary>
public static class SceneShot
{
    /// <returns>How many errors the scene logged.</returns>
    public static int Draw(LabOptions options, Action<Host> build, string file)
    {
        var window = new GameWindow(new WindowOptions
        {
            Title = options.Scene, Width = options.Width, Height = options.Height, Offscreen = true, SmoothEdges = true,
        });
        var time = new SteppedTime();
        using var host = new Host(new HostOptions(window, Resources.OfProgram(), new Preferences()) { Time = time });
        using var errors = new ErrorLog();
        build(host);
        var count = Math.Max(1, (int)Math.Round(options.After * 60));
        for (var frames = count; frames > 0; frames--)
        {
            // Draw the last two frames: a popup's backdrop uses up the first one drawn.
            host.Graphics.IsDrawing = frames <= 2;
            if (frames == 1)
                host.On(FramePhase.End, () => File.WriteAllBytes(file, host.Graphics.Capture().ToPng()));
            time.Advance(TimeSpan.FromSeconds(1 / 60.0));
            host.RunFrame();
        }
        return errors.Take().Length;
    }
}
