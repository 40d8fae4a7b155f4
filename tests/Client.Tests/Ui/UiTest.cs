using System.Numerics;
using Kiv.Client.Ui.Framework.Binding;
using Kiv.Client.Ui.Framework.Root;
using Kiv.Client.Ui.Framework.Templates;
using Kiv.Engine.Content;
using Kiv.Engine.Input;
using Kiv.Engine.Scene;
using Kiv.Engine.Ui;

// One host runs at a time in a process.
[assembly: Xunit.v3.Parallelization(Mode = Xunit.Sdk.ParallelMode.None)]

namespace Kiv.Client.Tests.Ui;

/// <summary>The whole interface without a window, with templates written in the test.</summary>
internal sealed class UiTest : IDisposable
{
    private readonly SteppedTime _time = new();
    private readonly HeadlessPlatform _platform = new();
    private readonly string _folder = Directory.CreateTempSubdirectory("kiv-ui").FullName;
    private Vector2 _pointer;

    /// <param name="files">Templates by path, beside the game's own styles.</param>
    public UiTest(params (string Path, string Text)[] files)
    {
        foreach (var (path, text) in files)
        {
            var file = Path.Combine(_folder, path + ".ui");
            Directory.CreateDirectory(Path.GetDirectoryName(file)!);
            File.WriteAllText(file, text);
        }
        Host = new Host(new HostOptions(_platform, new Resources(_folder), new Preferences()) { Time = _time });
        Host.ErrorReported += Errors.Add;
        Root = KivUIs.Instance;
        Root.Initialize();
        Root.LoadPatchUIs();
    }

    public Host Host { get; }
    public KivUIs Root { get; }
    public List<Exception> Errors { get; } = [];
    public SceneObject Canvas => Root.UICamera.Object.Children[0];

    /// <summary>Makes a template, sets it up and binds it.</summary>
    public T Open<T>(string lines) where T : ProxyData
    {
        var top = UiTemplates.Current.CreateFromText($"template {typeof(T).Name}\n{lines}", Canvas);
        top.Get<JOVProxyRoot>()!.Init();
        top.Get<JOVProxyRoot>()!.UpdateBindingProxy();
        Run();
        return top.Get<T>()!;
    }

    public void Run(float seconds = 1 / 60f)
    {
        for (var frames = Math.Max(1, (int)MathF.Round(seconds * 60)); frames > 0; frames--)
        {
            _time.Advance(TimeSpan.FromSeconds(1 / 60.0));
            Host.RunFrame();
        }
    }

    public T Find<T>(string name) where T : Component =>
        Canvas.FindName(name, includeInactive: true)?.Get<T>() ?? throw new InvalidOperationException($"There is no {typeof(T).Name} '{name}'.");

    public void Press(string name)
    {
        var rect = Find<UiRect>(name);
        var center = Vector3.Transform(new Vector3(rect.Rect.Center, 0), rect.Transform.World);
        _pointer = (new Vector2(center.X, center.Y) + Host.Screen.CanvasSize / 2) * Host.Screen.CanvasScale;
        Send(new PointerMoveEvent(_pointer));
        Send(new PointerButtonEvent(PointerButton.Left, true, _pointer));
    }

    public void Tap(Key key)
    {
        Send(new KeyEvent(key, true));
        Send(new KeyEvent(key, false));
    }

    public void Release() => Send(new PointerButtonEvent(PointerButton.Left, false, _pointer));

    public void Click(string name)
    {
        Press(name);
        Release();
    }

    public void Drag(Vector2 by) => Send(new PointerMoveEvent(_pointer += by));

    public void Send(InputEvent input)
    {
        _platform.Events.Add(input);
        Run();
    }

    /// <summary>Errors that the frame survived fail the test all the same.</summary>
    public void Dispose()
    {
        Host.Dispose();
        Directory.Delete(_folder, recursive: true);
        Xunit.Assert.Empty(Errors);
    }
}
