using System.Numerics;

namespace Kiv.Client.Match;

/// <summary>Calculates where names and other signs have room in the camera's picture, so that the interface doesn't cover them.</summary>
public static class SignRoom
{
    /// <summary>The width of the frame's coast.</summary>
    private const float Rim = 0.15f;

    /// <summary>The space that a name, or the arrow above it, needs below the frame.</summary>
    private const float NameHeight = 0.4f;

    /// <summary>
    /// Returns how far a name at this x position must move to the side so that the frame doesn't cut it off. The name of a player who leaves
    /// the picture follows smoothly.
    /// </summary>
    public static float ShiftInside(this MatchCamera camera, float x, float width)
    {
        var (half, window) = (width / 2 + Rim, camera.Window);
        return MathF.Max(0, half - MathF.Abs(x - window.Left)) - MathF.Max(0, half - MathF.Abs(x - window.Right));
    }

    /// <summary>Whether the frame, the clock, the scores or the card with the goal would cover a player's name at this point.</summary>
    public static bool IsUnderClock(this MatchCamera camera, Vector2 point)
    {
        var (area, unit) = (camera.Camera.Area, camera.CanvasUnit);
        return camera.IsFramed && point.Y > camera.Window.Top - NameHeight
            || (IsBelowClock(camera, point.X) || point.X < area.Left + CameraSize.GoalWidth * unit)
            && point.Y > area.Top - (CameraSize.ClockRow + CameraSize.ScoreGauges) * unit;
    }

    /// <summary>Returns the upper limit of the area that the frame, the clock and the scores leave free at this x position.</summary>
    public static float FreeTopAt(this MatchCamera camera, float x) =>
        MathF.Min(camera.Window.Top, camera.Camera.Area.Top - (IsBelowClock(camera, x) ? CameraSize.ClockRow * camera.CanvasUnit : 0));

    private static bool IsBelowClock(MatchCamera camera, float x) =>
        MathF.Abs(x - camera.Camera.Area.Center.X) < CameraSize.ClockRowWidth * camera.CanvasUnit / 2;
}
