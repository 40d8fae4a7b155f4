using System.Numerics;
using static Kiv.Client.Tutorials.EHelpBoxPosition;

namespace Kiv.Client.Tutorials;

public enum EHelpBoxPosition { kNone, kTop, kBottom, kLeft, kRight, kLeftTop, kLeftBottom, kRightTop, kRightBottom, kCenter }

/// <summary>Where a help box stands beside what it explains, in units of the interface from its middle.</summary>
/// <param name="Side">From the target to the box; zero when there is no mark between them.</param>
public readonly record struct HelpBoxPlace(Vector2 Box, Vector2 Side, Vector2 Mark)
{
    public const float MarkSize = 40;

    private static readonly EHelpBoxPosition[] Preferred = [kTop, kBottom, kLeft, kRight, kRightBottom, kRightTop, kLeftTop, kLeftBottom];

    /// <summary>Degrees by which a mark that points down is turned to point at the target.</summary>
    public float MarkAngle => float.RadiansToDegrees(MathF.Atan2(-Side.X, Side.Y));

    /// <summary>High in the middle: for a text without a target, or without room beside it.</summary>
    public static HelpBoxPlace Alone(Vector2 view) => new(new Vector2(0, 0.3f * view.Y), default, default);

    /// <param name="wanted">None takes the first side with room.</param>
    /// <param name="shift">To the right, in halves of the box's width.</param>
    public static HelpBoxPlace Beside(Rect target, Vector2 box, Vector2 view, EHelpBoxPosition wanted = kNone, float shift = 0)
    {
        var toMark = (target.Size + new Vector2(MarkSize)) / 2;
        var toBox = toMark + (new Vector2(MarkSize) + box) / 2;
        foreach (var position in wanted == kNone ? Preferred : [wanted])
        {
            var side = SideOf(position);
            var middle = target.Center + side * toBox + new Vector2(shift * box.X / 2, 0);
            var room = (view - box) / 2 - Vector2.Abs(middle);
            // Beside its target a box may slide up or down to stay in view.
            if (side.Y == 0 && room.Y < 0)
                (middle.Y, room.Y) = (middle.Y + MathF.Sign(middle.Y) * room.Y, 0);
            // Above or below it a box slides sideways, if it has to be there.
            if (side.X == 0 && room.X < 0 && wanted != kNone)
                (middle.X, room.X) = (middle.X + MathF.Sign(middle.X) * room.X, 0);
            if (position == kCenter || room is { X: >= 0, Y: >= 0 })
                return new(middle, side, target.Center + side * toMark);
        }
        return Alone(view);
    }

    private static Vector2 SideOf(EHelpBoxPosition position) => new(
        position is kLeft or kLeftTop or kLeftBottom ? -1 : position is kRight or kRightTop or kRightBottom ? 1 : 0,
        position is kTop or kLeftTop or kRightTop ? 1 : position is kBottom or kLeftBottom or kRightBottom ? -1 : 0);
}
