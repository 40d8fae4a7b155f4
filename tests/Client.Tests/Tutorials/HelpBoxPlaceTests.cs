/*
 * Pins down where HelpBoxPlace.Beside puts a 400x100 box next to a target, in a 1280x720 view with
 * its origin in the centre and y pointing up.
 */
using System.Numerics;
using Kiv.Client.Tutorials;
using Kiv.Common;
using Xunit;
using static Kiv.Client.Tutorials.EHelpBoxPosition;

namespace Kiv.Client.Tests.Tutorials;

public class HelpBoxPlaceTests
{
    private static readonly Vector2 View = new(1280, 720), Box = new(400, 100);

    [Theory]
    [InlineData(0, 0, kNone, 0, 130, 0)]
    [InlineData(0, 300, kNone, 0, 170, 180)]
    [InlineData(600, 320, kNone, 320, 310, 90)]
    [InlineData(-600, -320, kNone, -320, -310, -90)]
    [InlineData(0, 0, kRightBottom, 280, -130, -135)]
    [InlineData(0, 300, kTop, 0, 216, null)]
    public void The_box_takes_the_first_side_with_room_and_its_mark_points_at_the_target(
        float x, float y, EHelpBoxPosition wanted, float boxX, float boxY, int? angle)
    {
        // The target reaches 40 from its centre. In the first case the box centre is at 130: those
        // 40, a gap of 40 and half the box height, 50.
        var place = HelpBoxPlace.Beside(Rect.Around(new Vector2(x, y), new Vector2(80)), Box, View, wanted);

        Assert.Equal(0, Vector2.Distance(new Vector2(boxX, boxY), place.Box), tolerance: 0.01);
        // Both angles are reduced to 0 to 359, so -90 and 270 count as equal. A null angle demands
        // that Side is zero.
        Assert.Equal((angle + 360) % 360, place.Side == Vector2.Zero ? null : ((int)MathF.Round(place.MarkAngle) + 360) % 360);
    }
}
