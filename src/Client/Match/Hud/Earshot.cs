using System.Numerics;

namespace Kiv.Client.Match;

/// <summary>
/// How a full board sounds: the user's own sounds at full level, all others softer the farther away they are and from their side. A watched
/// player counts as the user.
/// </summary>
public sealed class Earshot(MatchView view)
{
    /// <summary>The part of the view beyond its edges that is still heard.</summary>
    private const float Margin = 0.125f;

    /// <summary>What happens nearer than this, in cells, counts as the user's own.</summary>
    private const float Own = 1;
    private const float Near = 6;
    private const float OthersDecibels = -4;
    private const float MostPan = 0.5f;

    public Vector2 Ear => view.Watcher is { } watcher && view.Players.Find(watcher.UID) is { } player ? player.Motion.Position : view.Camera.Camera.Area.Center;

    public bool Hears(Vector2 position)
    {
        var place = view.Camera.Camera.ToView(position);
        return place.X is >= -Margin and <= 1 + Margin && place.Y is >= -Margin and <= 1 + Margin;
    }

    /// <param name="decibels">How much softer others are than the user.</param>
    public SoundPlace Place(Vector2 position, float decibels = OthersDecibels)
    {
        var distance = Vector2.Distance(position, Ear);
        var pan = Math.Clamp(2 * view.Camera.Camera.ToView(position).X - 1, -1, 1) * MostPan;
        return new(distance < Own ? 1 : FromDecibels(decibels - MathF.Max(0, distance - Near)), pan);
    }

    public static float FromDecibels(float decibels) => MathF.Pow(10, decibels / 20);
}
