using Kiv.Client.Launch;
using Kiv.Client.Ui;
using Kiv.Engine.Scene;
using Kiv.Engine.Ui;
using Kiv.Tables.Texts;

namespace Kiv.Lab.Ui;

internal static class UiScenes
{
    /// <summary>Creates the interface and returns the canvas for the scene's objects.</summary>
    public static SceneObject OpenCanvas(Host host)
    {
        host.Graphics.Background = Color.Parse("#2FB7F0");
        GameStart.Prepare(host, []);
        I18N.Locale = I18N.ToJOVType(LabOptions.Language);
        return UiRect.Create("Lab", KivUIs.Instance.UICamera.Object.Children[0]).Fill().Object;
    }

    /// <summary>Opens a template as a screen does: creates it, sets it up and binds it.</summary>
    public static T Open<T>(Host host, string path) where T : ProxyData => Open<T>(OpenCanvas(host), path);

    public static T Open<T>(SceneObject canvas, string path) where T : ProxyData
    {
        // Each new screen is in front of the earlier ones.
        var place = UiRect.Create(path, canvas).Fill().Object;
        place.Add<Canvas>().SortingOrder = canvas.Children.Count * 1000;
        var top = UiTemplates.Current.Create(path, place)!;
        top.Get<UiRect>()!.Fill();
        var root = top.Get<JOVProxyRoot>()!;
        root.Init();
        root.UpdateBindingProxy();
        return (T)root.ProxyData!;
    }

    /// <summary>Shows the template file that is named in KIV_TEMPLATE.</summary>
    [LabScene("Ui/Template")]
    private static void Template(Host host)
    {
        var canvas = OpenCanvas(host);
        var path = Environment.GetEnvironmentVariable("KIV_TEMPLATE") ?? "lab/parts";
        if (UiTemplates.Current.Create(path, canvas) is not { } top)
        {
            Console.Error.WriteLine($"There is no template '{path}': KIV_TEMPLATE names a file below content, such as UI/Shops/Timed/Daily.");
            host.Quit();
            return;
        }
        top.Get<JOVProxyRoot>()?.Init();
        top.Get<JOVProxyRoot>()?.UpdateBindingProxy();
    }
}
