using Kiv.Client.Ui;
using Kiv.Engine.Content;
using Kiv.Engine.Scene;
using Kiv.Engine.Ui;
using Kiv.Journeys.Driving;

// Only one host can run at a time in a process.
[assembly: Xunit.v3.Parallelization(Mode = Xunit.Sdk.ParallelMode.None)]

namespace Kiv.Client.Tests.Ui;

/// <summary>The whole interface without a window. The test writes the templates.</summary>
internal sealed class UiTest : Driver
{
    /// <param name="files">The templates by path. The game's own content isn't loaded.</param>
    public UiTest(params (string Path, string Text)[] files) : this(Write(files))
    {
    }

    private UiTest(string folder) : base(new DriverOptions { Content = () => new Resources(folder) })
    {
        Ended += () => Directory.Delete(folder, recursive: true);
        ShootsNewScreens = false;
        Root = KivUIs.Instance;
        Root.Initialize();
        Root.LoadPatchUIs();
    }

    public KivUIs Root { get; }
    public SceneObject Canvas => Root.UICamera.Object.Children[0];

    /// <summary>Creates a template and runs a frame, which lays it out.</summary>
    public T Open<T>(string lines) where T : ProxyData
    {
        var model = Make<T>(lines);
        Run();
        return model;
    }

    /// <summary>Creates a template, sets it up and binds it.</summary>
    public T Make<T>(string lines) where T : ProxyData
    {
        var top = UiTemplates.Current.CreateFromText($"template {typeof(T).Name}\n{lines}", Canvas);
        top.Get<JOVProxyRoot>()!.Init();
        top.Get<JOVProxyRoot>()!.UpdateBindingProxy();
        return top.Get<T>()!;
    }

    public T Find<T>(string name) where T : Component =>
        Canvas.FindName(name, includeInactive: true)?.Get<T>() ?? throw new InvalidOperationException($"There is no {typeof(T).Name} '{name}'.");

    /// <summary>Presses at the position of this object, even if something else covers it.</summary>
    public void PressAt(string name)
    {
        MovePointer(Looks.AreaOf(Find<UiRect>(name).Object).Center);
        PressPointer();
    }

    public void ClickAt(string name)
    {
        PressAt(name);
        Release();
    }

    private static string Write((string Path, string Text)[] files)
    {
        var folder = Directory.CreateTempSubdirectory("kiv-ui").FullName;
        foreach (var (path, text) in files)
        {
            var file = Path.Combine(folder, path + ".ui");
            Directory.CreateDirectory(Path.GetDirectoryName(file)!);
            File.WriteAllText(file, text);
        }
        return folder;
    }
}
