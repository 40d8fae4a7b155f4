using System.Numerics;
using Kiv.Client.Ui.Framework.Binding;
using Kiv.Client.View.Map;

namespace Kiv.Client.Hud;

public static class HudExtensions
{
    /// <summary>Loads the template behind a holder and returns its view model.</summary>
    public static T Open<T>(this ProxyData.GameControlHolderField holder) where T : ProxyData
    {
        holder.Load();
        return holder.GetProxyData<T>() ?? throw new InvalidOperationException($"the template of {typeof(T).Name} isn't there");
    }

    /// <summary>Converts a board position to UI units, relative to the center of the screen.</summary>
    public static Vector2 ToCanvas(this MatchView view, Vector2 place) =>
        (view.Camera.Camera.ToView(place) - new Vector2(0.5f)) * view.Host.Screen.CanvasSize;
}
