using System.Numerics;
using System.Reflection;
using Kiv.Client.Ui.Framework.Binding;
using Kiv.Client.Ui.Framework.Root;
using Kiv.Client.Ui.Framework.Templates;
using Kiv.Engine.Content;
using Kiv.Engine.Input;
using Kiv.Engine.Scene;
using Kiv.Engine.Templates;
using Kiv.Engine.Ui;
using Kiv.Tables.Texts;

namespace Kiv.Check;

/// <summary>Templates of the interface: every word means something, every path leads to a fitting field, every shape of window shows them.</summary>
internal sealed class TemplateCheck(Findings findings)
{
    private static readonly (int Width, int Height)[] _windows = [(1280, 720), (1280, 960), (1680, 720)];

    private readonly HeadlessPlatform _platform = new();
    private readonly Resources _resources = Resources.OfProgram();

    [Check("templates")]
    public static void Run(Findings findings)
    {
        // The lab has screens of its own.
        Assembly.Load("Kiv.Lab");
        new TemplateCheck(findings).Run();
    }

    private void Run()
    {
        using var host = new Host(new HostOptions(_platform, _resources, new Preferences()));
        KivUIs.Instance.Initialize();
        var templates = UiTemplates.Current;
        foreach (var path in _resources.PathsBelow("").Where(path => templates.Exists(path) && templates.Parse(path).Children is [{ Kind: "template" }, ..]))
        {
            var problems = templates.Check(path);
            foreach (var problem in problems)
                findings.Add(FileOf(problem.File), problem.Line, problem.Problem);
            LookAtKeys(FileOf(path), templates.Parse(path));
            if (problems.Count == 0)
                Show(host, templates, path);
        }
    }

    /// <summary>What stands in a scroll area may come into view later.</summary>
    private static bool IsOutside(Selectable control, Vector2 canvas)
    {
        var place = Vector2.Abs(new Vector2(control.Rect.WorldPosition.X, control.Rect.WorldPosition.Y));
        return (place.X > canvas.X / 2 || place.Y > canvas.Y / 2) && control.Object.FindAbove<Mask>() == null;
    }

    private static string FileOf(string path) => $"content/{path.ToLowerInvariant()}.ui";

    private void LookAtKeys(string file, TemplateElement element)
    {
        foreach (var token in element.Tokens)
            if (token.Type == TokenType.Key && !token.Name.Contains('$') && !I18N.Contains(token.Name))
                findings.Add(file, element.Line, $"no table of texts has the key '{token.Name}'");
        foreach (var child in element.Children)
            LookAtKeys(file, child);
    }

    private void Show(Host host, UiTemplates templates, string path)
    {
        try
        {
            var screen = templates.Create(path, KivUIs.Instance.UICamera.Object.Children[0])!;
            screen.Get<JOVProxyRoot>()?.Init();
            screen.Get<JOVProxyRoot>()?.UpdateBindingProxy();
            foreach (var (width, height) in _windows)
            {
                _platform.Events.Add(new ResizeEvent(width, height, 1));
                host.RunFrame();
                if (screen.FindAll<UiRect>().Find(static rect => !float.IsFinite(rect.Width + rect.Height + rect.WorldPosition.X)) is { } broken)
                    findings.Add(FileOf(path), 1, $"{broken.Object.Name} has no size in a window of {width}x{height}");
                if (screen.FindAll<Selectable>().Find(control => IsOutside(control, host.Screen.CanvasSize)) is { } lost)
                    findings.Add(FileOf(path), 1, $"{lost.Object.Name} lies outside of a window of {width}x{height}");
            }
            screen.Destroy();
        }
        catch (Exception error)
        {
            findings.Add(FileOf(path), 1, $"it can't be shown: {error.Message}");
        }
    }
}
