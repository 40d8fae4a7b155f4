using System.Numerics;
using static Kiv.Client.Tutorials.EHelpBoxPosition;

namespace Kiv.Client.Tutorials;

public enum EHelpBoxPosition { kNone, kTop, kBottom, kLeft, kRight, kLeftTop, kLeftBottom, kRightTop, kRightBottom, kCenter }

/// <summary>The position of a help box next to its target, in units of the interface from the middle of the screen.</summary>
/// <param name="Side">The direction from the target to the box. Zero if there is no arrow between them.</param>
public readonly record struct HelpBoxPlace(Vector2 Box, Vector2 Side, Vector2 Mark)
{
    public const float MarkSize = 40;

    private static readonly EHelpBoxPosition[] Preferred = [kTop, kBottom, kLeft, kRight, kRightBottom, kRightTop, kLeftTop, kLeftBottom];

    /// <summary>The rotation in degrees that makes an arrow point to the target. Without rotation it points down.</summary>
    public float MarkAngle => float.RadiansToDegrees(MathF.Atan2(-Side.X, Side.Y));

    /// <summary>The position for a text that has no target, or no room next to it: the upper middle of the screen.</summary>
    public static HelpBoxPlace Alone(Vector2 view) => new(new Vector2(0, 0.3f * view.Y), default, default);

    /// <param name="wanted">The side of the target on which the box should be. With kNone, the first side with enough room is used.</param>
    /// <param name="shift">Moves the box to the right. 1 is half of the box's width.</param>
    public static HelpBoxPlace Beside(Rect target, Vector2 box, Vector2 view, EHelpBoxPosition wanted = kNone, float shift = 0)
    {
        var toMark = (target.Size + new Vector2(MarkSize)) / 2;
        var toBox = toMark + (new Vector2(MarkSize) + box) / 2;
        foreach (var position in wanted == kNone ? Preferred : [wanted])
        {
            var side = SideOf(position);
            var middle = target.Center + side * toBox + new Vector2(shift * box.X / 2, 0);
            var room = (view - box) / 2 - Vector2.Abs(middle);
            // A box to the left or right of its target can move up or down to stay on the screen.
            if (side.Y == 0 && room.Y < 0)
                (middle.Y, room.Y) = (middle.Y + MathF.Sign(middle.Y) * room.Y, 0);
            // A box above or below its target can move sideways to stay on the screen, if this side was requested.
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
