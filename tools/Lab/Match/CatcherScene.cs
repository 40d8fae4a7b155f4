using System.Numerics;
using Kiv.Client.Launch;
using Kiv.Client.Match;
using Kiv.Engine.Drawing;
using Kiv.Engine.Scene;
using Kiv.Engine.Templates;

namespace Kiv.Lab.Match;

/// <summary>Shows the beginning of a match of sticky tag.</summary>
internal static class CatcherScene
{
    [LabScene("Match/Catcher")]
    private static void Build(Host host)
    {
        GameStart.Prepare(host, [LabOptions.Language]);
        var camera = new SceneObject("Camera").Add<Camera>();
        camera.Background = Color.Parse("#2A3C8C");
        camera.Height = 3;
        camera.Transform.Position = new Vector3(0, 0.6f, -10);
        var templates = new TemplateFactory(host.Resources, typeof(ZombieCutsceneStart).Assembly, typeof(SpriteRenderer).Assembly);
        templates.Create(ZombieCutsceneStart.TEMPLATE_PATH)!.Get<ZombieCutsceneStart>()!.StartCountdown();
    }
}
