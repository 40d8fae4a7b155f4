/*
 * Plays short scenes with bubbles and checks one rule in each, such as chains, kicks, throws or
 * the breaking of boxes. A scene is drawn as text with row 0 at the bottom. AddBubble lays a
 * bubble with a chosen power and fuse, PressBubble places one as the player would, and Run lets
 * seconds pass. The result is read from the objects, or from the drawing that ToString gives.
 */
using Kiv.Common;
using Kiv.Simulation.Board;
using Kiv.Simulation.Events;
using Kiv.Simulation.Movement;
using Kiv.Simulation.Players;
using Xunit;

namespace Kiv.Simulation.Tests.Bubbles;

/// <summary>Short matches. Each one tests something that players know about bubbles.</summary>
public class BubbleMatchTests
{
    [Fact]
    public void Bubbles_that_reach_each_other_burst_in_the_same_tick()
    {
        // Only the first fuse is short. Its water reaches column 3 and that of the second bubble
        // reaches 5, but with power 1 the third gets only to 6, so the bubble at 7 stays. A single
        // event with three sources shows that nothing waits for the next tick.
        var match = TestMatch.On("""
            A......B
            ........
            """);
        match.AddBubble('A', TestMatch.Cell(1, 0), power: 2, fuse: 1);
        match.AddBubble('A', TestMatch.Cell(3, 0), power: 2, fuse: 9);
        match.AddBubble('B', TestMatch.Cell(5, 0), power: 1, fuse: 9);
        match.AddBubble('B', TestMatch.Cell(7, 0), power: 1, fuse: 9);
        var bursts = match.Watch<InvokeBurstEventData>();

        match.Run(1.1f);

        var burst = Assert.Single(bursts);
        Assert.Equal(3, burst.BurstList.Select(water => water.Explosive).Distinct().Count());
        Assert.Equal("""
            A......B
            .......o

            """, match.ToString());
    }

    [Fact]
    public void A_burst_bubble_comes_back_to_its_owner()
    {
        var match = TestMatch.On("""
            A..
            ..B
            """);
        match.Run(0.1f).PressBubble('A').Run(0.1f);
        Assert.Equal(0, match['A'].BubbleLeft);
        // A has no bubble left, so this press must place nothing.
        match.PressBubble('A').Run(0.1f);
        Assert.Single(match.Core.GetAllBubbles());

        match.Run(2.5f);
        Assert.Equal(1, match['A'].BubbleLeft);
        Assert.Empty(match.Core.GetAllBubbles());
    }

    [Fact]
    public void Water_breaks_the_nearest_box_and_its_item_appears()
    {
        // Power 4 would reach B at column 5, but the water ends at the first box it meets, so the
        // box at 3 stays.
        var match = TestMatch.On("A.++.B");
        var box = match.Core.GetTileObject<TileObject>(TestMatch.Cell(2, 0))!;
        box.Item = 3010;
        match.AddBubble('A', TestMatch.Cell(1, 0), power: 4, fuse: 0.5f);

        match.Run(0.7f);

        Assert.Equal("a.?+.B\n", match.ToString());
    }

    [Fact]
    public void Shared_hit_points_break_all_parts_at_once()
    {
        // The fort has two hit points. Water that hits one of the annexes beside it takes them from the fort.
        var match = TestMatch.On("""
            A....B
            .@&&..
            ......
            """);
        // This bubble hits the annex at (2, 1), and the later one the annex at (3, 1). Each takes
        // one of the two shared points, so nothing breaks before the second burst.
        match.AddBubble('A', TestMatch.Cell(2, 0), power: 1, fuse: 0.2f);
        match.Run(0.4f);
        Assert.Equal(4, match.Core.GetTileObjects<TileObject>().Count());
        match.AddBubble('A', TestMatch.Cell(3, 0), power: 1, fuse: 0.2f);
        match.Run(0.4f);
        Assert.Empty(match.Core.GetTileObjects<TileObject>());
    }

    [Fact]
    public void What_is_left_of_a_crushed_fort_breaks_piece_by_piece()
    {
        var match = TestMatch.On("A....\n.@&&.");
        // Without the fort its annexes no longer break together: water from column 4 breaks the
        // one at 3 and leaves the one at 2.
        match.Core.RemoveAllTileObjects(TestMatch.Cell(1, 0));
        match.AddBubble('A', TestMatch.Cell(4, 0), power: 1, fuse: 0.2f);
        match.Run(0.4f);
        Assert.Equal(TestMatch.Cell(2, 0), Assert.Single(match.Core.GetTileObjects<TileObject>()).Coordinate);
    }

    [Theory]
    [InlineData("A...o.....#.B", "A........o#.B")]
    [InlineData("A.o..B", "A...oB")]
    [InlineData("A.o#.B", "A.o#.B")]
    [InlineData("A.o...................B", "A...............o.....B")]
    public void A_kicked_bubble_slides_until_something_stops_it(string before, string after)
    {
        // The letter o marks only where the bubble starts and is not part of the board. The bubble
        // stops before a '#' or a player, and stays put when the next cell is taken. On free
        // ground it goes 14 cells, from 2 to 16, and does not get as far as B.
        var match = TestMatch.On(before.Replace('o', '.'));
        var bubble = match.AddBubble('A', TestMatch.Cell(before.IndexOf('o'), 0), power: 1);

        match.Core.PerformKickBubble(match['A'], bubble, EDirectionType.kRight);
        match.Run(0.1f);

        Assert.Equal(after + "\n", match.ToString());
    }

    [Fact]
    public void A_popped_player_who_waits_to_come_back_stops_no_kick()
    {
        var match = TestMatch.On("A....B..");
        Assert.True(match.Core.TryPop(match['B']));
        var bubble = match.AddBubble('A', TestMatch.Cell(2, 0), power: 1);
        match.Core.PerformKickBubble(match['A'], bubble, EDirectionType.kRight);
        // The bubble has to pass B's cell at 5 and go on to the edge at 7.
        match.Run(0.1f);
        Assert.Equal(TestMatch.Cell(7, 0), bubble.Coordinate);
    }

    [Fact]
    public void A_kick_lights_a_new_fuse()
    {
        var match = TestMatch.On("A.......B");
        var bubble = match.AddBubble('A', TestMatch.Cell(2, 0), power: 0, fuse: 1);
        // The old fuse would end at 1 s. The kick comes at 0.5 s, and the bubble is still there
        // 2.4 s after it, but gone after 2.6 s.
        match.Run(0.5f);
        match.Core.PerformKickBubble(match['A'], bubble, EDirectionType.kRight);
        match.Run(2.4f);
        Assert.Single(match.Core.GetAllBubbles());
        match.Run(0.2f);
        Assert.Empty(match.Core.GetAllBubbles());
    }

    [Theory]
    // The bubble flies five cells ahead. It flies on over occupied cells, and may cross the edge of the board once.
    [InlineData("A.........B", "A....o....B", EDirectionType.kRight)]
    [InlineData("A....++...B", "A......o..B", EDirectionType.kRight)]
    [InlineData("..A.......B", "..A.....o.B", EDirectionType.kLeft)]
    public void A_thrown_bubble_comes_down_on_a_free_cell(string board, string after, EDirectionType direction)
    {
        // Five cells from 0 is 5. When 5 and 6 are taken, the bubble lands on 7. Thrown left from
        // 2 it goes over the edge: 1, 0, 10, 9, 8.
        var match = TestMatch.On(board);
        var thrower = match['A'];
        thrower.CanThrow = true;
        match.AddBubble('A', thrower.TargetCoord, power: 1);
        thrower.SetFacingAngle(StFacingAngle.FromDirectionType(direction), stopped: true);

        Assert.True(PlayerHelper.TryThrowBubble(thrower));
        match.Run(0.3f);
        Assert.True(match.Core.GetAllBubbles()[0].BeingThrownState);
        match.Run(1);

        Assert.False(match.Core.GetAllBubbles()[0].BeingThrownState);
        Assert.Equal(after.Replace('+', '.'), match.ToString().Replace('+', '.').TrimEnd());
    }

    [Fact]
    public void A_bubble_set_off_in_flight_bursts_after_it_has_landed()
    {
        var match = TestMatch.On("A........");
        var thrower = match['A'];
        thrower.CanThrow = true;
        match.AddBubble('A', thrower.TargetCoord, power: 1);
        thrower.SetFacingAngle(StFacingAngle.Right, stopped: true);

        PlayerHelper.TryThrowBubble(thrower);
        match.Run(0.3f);
        match.Core.GetAllBubbles()[0].ExplodeNextFrame();
        match.Run(2);
        Assert.Single(match.Core.GetAllBubbles());
        match.Run(2);
        Assert.Empty(match.Core.GetAllBubbles());
    }

    [Fact]
    public void A_thrown_bubble_that_finds_no_place_is_lost_and_its_owner_gets_it_back()
    {
        var match = TestMatch.On("A########");
        var thrower = match['A'];
        thrower.CanThrow = true;
        match.AddBubble('A', thrower.TargetCoord, power: 1);
        // The other cells are occupied already. Closing the thrower's own cell as well keeps the
        // bubble from coming down there.
        match.Core.TileAt(thrower.TargetCoord)!.OpenGround = ECellGridSet.kNone;
        thrower.SetFacingAngle(StFacingAngle.Right, stopped: true);

        PlayerHelper.TryThrowBubble(thrower);
        match.Run(4);

        Assert.Empty(match.Core.GetAllBubbles());
        Assert.Equal(1, thrower.BubbleLeft);
    }

    [Fact]
    public void Water_pushes_a_raft_one_cell()
    {
        var match = TestMatch.On("A..r..B");
        // The raft goes from column 3 to 4 and no further, although 5 is free.
        match.AddBubble('A', TestMatch.Cell(2, 0), power: 1, fuse: 0.1f);
        match.Run(0.3f);
        Assert.Equal(TestMatch.Cell(4, 0), match.Core.GetTileObjects<TileObject>().Single().Coordinate);
    }
}
