using Kiv.Engine.Drawing;
using Kiv.Engine.Ui;

namespace Kiv.Client.Ui;

/// <summary>Methods that do nothing if their target is null or destroyed.</summary>
public static class EngineUIExtensions
{
    public static void SafeSetActive(this SceneObject? obj, bool active)
    {
        if (obj.IsAlive())
            obj.ActiveSelf = active;
    }

    /// <summary>Shows or hides the component's object.</summary>
    public static void SafeSetActive(this Component? obj, bool active)
    {
        if (obj.IsAlive())
            obj.Object.ActiveSelf = active;
    }

    public static void SafeSetSprite(this Image? obj, Sprite? image)
    {
        if (obj.IsAlive())
            obj.Sprite = image;
    }

    public static void SafeSetText(this Label? obj, string? text)
    {
        if (obj.IsAlive())
            obj.Text = text ?? "";
    }
}
