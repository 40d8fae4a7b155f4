using Kiv.Common;
using Kiv.Engine.Content;
using Kiv.Engine.Platform;
using Kiv.Engine.Scene;

namespace Kiv.Lab;

/// <summary>Draws a scene without a window. The picture is always the same, since each frame counts as a sixtieth of a second.</summary>
public static class SceneShot
{
    /// <returns>The number of errors that the scene has logged.</returns>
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
            // Draws the last two frames, since the first frame that is drawn becomes the backdrop of a popup.
            host.Graphics.IsDrawing = frames <= 2;
            if (frames == 1)
                host.On(FramePhase.End, () => File.WriteAllBytes(file, host.Graphics.Capture().ToPng()));
            time.Advance(TimeSpan.FromSeconds(1 / 60.0));
            host.RunFrame();
        }
        return errors.Take().Length;
    }
}
