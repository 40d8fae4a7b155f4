using System.Numerics;

namespace Kiv.Client.Match;

/// <summary>
/// Decides how loud each sound of the board is and from which side it comes. The user's own sounds have full volume; sounds of others get
/// softer with distance. If the user watches another player, that player's sounds count as the user's own.
/// </summary>
public sealed class Earshot(MatchView view)
{
    /// <summary>Sounds are also heard this far outside the screen, as a fraction of its size.</summary>
    private const float Margin = 0.125f;

    /// <summary>A sound that is nearer to the player than this, in cells, counts as the user's own.</summary>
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

    /// <param name="decibels">The volume of other players' sounds compared to the user's own.</param>
    public SoundPlace Place(Vector2 position, float decibels = OthersDecibels)
    {
        var distance = Vector2.Distance(position, Ear);
        var pan = Math.Clamp(2 * view.Camera.Camera.ToView(position).X - 1, -1, 1) * MostPan;
        return new(distance < Own ? 1 : FromDecibels(decibels - MathF.Max(0, distance - Near)), pan);
    }

    public static float FromDecibels(float decibels) => MathF.Pow(10, decibels / 20);
}
