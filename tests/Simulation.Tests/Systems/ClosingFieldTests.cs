/*
 * Checks the closing field through what an outside observer gets: the events it publishes and the
 * progress stored on a player. Each test builds a TestMatch board, sends the shrink order as a
 * received event, advances the simulation in fixed ticks and compares the results. Watch collects
 * only events sent after it is called, so the first two tests subscribe before they send the
 * order.
 */
using Kiv.Protocol;
using Kiv.Simulation.Events;
using Xunit;
using static Kiv.Simulation.Events.MagneticFieldShrinkEventData.EMagnetFieldShrinkStatus;

namespace Kiv.Simulation.Tests.Systems;

/// <summary>Tests the events about the closing field that views receive.</summary>
public class ClosingFieldTests
{
    [Fact]
    public void The_zone_shrinks_cell_by_cell()
    {
        var match = TestMatch.On(string.Join('\n', Enumerable.Repeat("...............", 12).Append("A..............")));
        var steps = match.Watch<MagneticFieldShrinkEventData>();
        match.Core.Events.SendEvent(new RecvMagneticFieldShrinkEventData(
            MagneticShrinkType.MST_SHRINK, new(0, 0), new(14, 12), new(3, 3), new(11, 9), 0, 11));

        // Run turns 5.05 seconds into 303 ticks. By then the lower left corner has moved one cell
        // and the upper right corner two, so the corners needn't step at the same moment.
        match.Run(5.05f);
        Assert.Equal(kStart, steps[0].MagnetFieldShrinkStatus);
        Assert.Equal(new MagneticFieldShrinkEventData(new(1, 1), new(12, 10), kInProgress), steps[^1]);
        match.Run(5.1f);
        Assert.Equal(new MagneticFieldShrinkEventData(new(3, 3), new(11, 9), kEnd), steps[^1]);
        Assert.Equal(steps.Count, steps.Distinct().Count());
    }

    [Fact]
    public void An_edge_that_has_arrived_stands_still_while_the_others_close()
    {
        var match = TestMatch.On(string.Join('\n', Enumerable.Repeat(new string('.', 29), 28).Append("A............................")));
        var steps = match.Watch<MagneticFieldShrinkEventData>();
        // Only the columns differ between the two rectangles: 9 to 15 on the left and 23 to 17 on
        // the right. Rows 13 and 15 are already at their targets.
        match.Core.Events.SendEvent(new RecvMagneticFieldShrinkEventData(
            MagneticShrinkType.MST_SHRINK, new(9, 13), new(23, 15), new(15, 13), new(17, 15), 0, 10));
        match.Run(10);
        Assert.All(steps, static step => Assert.Equal((13, 15), (step.BottomLeft.Y, step.TopRight.Y)));
    }

    [Fact]
    public void A_player_outside_wears_down_and_recovers_half_as_fast()
    {
        var match = TestMatch.On("A...");
        match.Core.Events.SendEvent(new RecvMagneticFieldShrinkEventData(MagneticShrinkType.MST_SHRINK, new(0, 0), new(3, 0), new(2, 0), new(3, 0), 0, 1));
        Report(MagneticFieldStatus.MFS_START, 3);
        // Progress grows by 0.5 a second and falls by 0.25: 3 seconds give 1.5, then 2 seconds of
        // recovery leave 1. Another 20 seconds would add 10, but the value stops at exactly 3.
        Assert.Equal(1.5f, match['A'].MagneticFieldStepProgress, 0.03f);
        Report(MagneticFieldStatus.MFS_END, 2);
        Assert.Equal(1, match['A'].MagneticFieldStepProgress, 0.03f);
        Report(MagneticFieldStatus.MFS_START, 20);
        Assert.Equal(3, match['A'].MagneticFieldStepProgress);

        void Report(MagneticFieldStatus status, float seconds)
        {
            match.Core.Events.SendEvent(new MagneticFieldStatusEventData([new(match['A'], status)]));
            match.Run(seconds);
        }
    }
}
