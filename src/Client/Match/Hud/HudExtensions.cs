using System.Numerics;
using Kiv.Simulation.Players;

namespace Kiv.Client.Match;

public static class HudExtensions
{
    /// <summary>
    /// The size of the hints at the lower edge of the screen, in units of the interface. The slack keeps the hints from jumping up and
    /// down.
    /// </summary>
    private const float HintsHalfWidth = 420, HintsHeight = 50, Slack = 8;

    /// <summary>Loads the template of this holder and returns its view model.</summary>
    public static T Open<T>(this ProxyData.GameControlHolderField holder) where T : ProxyData
    {
        holder.Load();
        return holder.GetProxyData<T>() ?? throw new InvalidOperationException($"the template of {typeof(T).Name} isn't there");
    }

    /// <summary>Converts a board position to UI units, relative to the center of the screen.</summary>
    public static Vector2 ToCanvas(this MatchView view, Vector2 place) =>
        (view.Camera.Camera.ToView(place) - new Vector2(0.5f)) * view.Host.Screen.CanvasSize;

    /// <summary>Whether the watched player stands behind the hints at the lower edge of the screen.</summary>
    public static bool IsWatcherLow(this MatchView view, bool wasLow, float hintsHeight = HintsHeight) =>
        view.Watcher is { } player && view.IsBehindHints(player, 0, wasLow, hintsHeight);

    /// <summary>
    /// Whether a trapped player is behind the hints at the lower edge of the screen. That place must stay visible, because friends and
    /// rivals run there.
    /// </summary>
    public static bool IsAnyoneTrappedLow(this MatchView view, bool wasLow)
    {
        for (var i = 0; i < view.Players.All.Count; i++)
            if (view.Players.All[i] is { IsVisible: true, IsTrapped: true } other && view.IsBehindHints(other.Player, 0, wasLow))
                return true;
        return false;
    }

    /// <param name="height">The distance between the lower edge of the hints and the lower edge of the screen.</param>
    public static bool IsBehindHints(this MatchView view, Player player, float height, bool wasBehind, float hintsHeight = HintsHeight)
    {
        var place = view.ToCanvas(player.Position);
        var (above, slack) = (place.Y + view.Host.Screen.CanvasSize.Y / 2 - height, wasBehind ? Slack : 0);
        return Math.Abs(place.X) < HintsHalfWidth + slack && above < hintsHeight + slack && above > -hintsHeight / 2 - slack;
    }
}
