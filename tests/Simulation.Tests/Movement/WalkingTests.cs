using System.Numerics;
using Kiv.Simulation.Board;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Xunit;

namespace Kiv.Simulation.Tests.Movement;

/// <summary>In these tests, a player's body is a square of 0.6 cells, and the speed is 3.5 cells a second.</summary>
public class WalkingTests
{
    private const string Open = """
        ...
        ...
        A..
        """;

    [Theory]
    [InlineData("A.......", 0.5f, 0.5f, 90, 1, 4, 0.5f)]
    [InlineData("A..#....", 0.5f, 0.5f, 90, 2, 2.7f, 0.5f)]
    // The player walks against the corner of a wall. If a free row is close, the player slides into it in the last step.
    // Otherwise the player stays in front of the wall.
    [InlineData("...\nA#.", 0.5f, 0.95f, 90, 2, 2.7f, 1.333f)]
    [InlineData("...\nA#.", 0.5f, 0.8f, 90, 2, 0.7f, 0.8f)]
    // Half of the body hits a wall beside the free path, so the player moves sideways to get past it.
    [InlineData(".#.\nA..", 0.5f, 0.9f, 90, 2, 2.7f, 0.7f)]
    [InlineData("A..\n.#.", 0.5f, 1.1f, 90, 2, 2.7f, 1.3f)]
    [InlineData(".#\n..\nA.", 0.9f, 0.5f, 0, 2, 0.7f, 2.7f)]
    [InlineData(Open, 0.5f, 0.5f, 50, 2, 2.7f, 2.7f)]
    // The player walks 0.585 cells diagonally up to a wall, and then along the wall at full speed.
    [InlineData("#####\nA....", 0.5f, 0.5f, 70, 1, 3.965f, 0.7f)]
    // If the stick is within 20 degrees of an axis, the player walks along that axis.
    [InlineData(Open, 0.5f, 0.5f, 345, 0.4f, 0.5f, 1.9f)]
    [InlineData(Open, 0.5f, 0.5f, 73, 0.4f, 1.9f, 0.5f)]
    public void Players_walk_and_slide(string board, float x, float y, float angle, float seconds, float endX, float endY)
    {
        var match = TestMatch.On(board);
        match['A'].Position = new(x, y);
        Walk(match, angle, seconds);
        AssertNear(new(endX, endY), match['A'].Position);
    }

    [Fact]
    public void A_fence_beside_the_way_leads_back_to_the_middle()
    {
        var match = TestMatch.On("...\nA..");
        match.Core.TileAt(TestMatch.Cell(1, 0))!.OpenGround &= ~ECellGridSet.kUp;
        match['A'].Position = new(0.5f, 0.9f);
        Walk(match, 90, 2);
        AssertNear(new(2.7f, 0.7f), match['A'].Position);
    }

    [Fact]
    public void The_diagonal_way_is_as_fast_as_the_straight_one()
    {
        var match = TestMatch.On(Open);
        Walk(match, 50, 0.5f);
        Assert.Equal(1.75f, (match['A'].Position - new Vector2(0.5f, 0.5f)).Length(), 0.01f);
    }

    [Fact]
    public void A_crate_moves_after_half_a_second_of_pressing()
    {
        var match = TestMatch.On("A=..");
        // The player needs four ticks for the 0.2 cells to the crate, and begins to push in the fifth.
        Walk(match, 90, 0.5f);
        Assert.Equal("A=..\n", match.ToString());
        match.Run(0.1f);
        Assert.Equal("A.=.\n", match.ToString());
    }

    [Theory]
    [InlineData("A=#.")]
    [InlineData("A==.")]
    [InlineData("A=B.")]
    public void A_crate_stays_when_the_next_cell_is_taken(string board)
    {
        var match = TestMatch.On(board);
        Walk(match, 90, 2);
        Assert.Equal(board + "\n", match.ToString());
    }

    [Fact]
    public void The_popped_are_not_in_the_way_of_crates()
    {
        var match = TestMatch.On("A=B.");
        match.Core.ChangePlayerStateForcibly<Player.PlayerDeadState>(match['B']);
        Walk(match, 90, 0.6f);
        Assert.Equal("A.=.\n", match.ToString());
    }

    [Fact]
    public void A_player_leaves_its_own_bubble_but_does_not_come_back()
    {
        var match = TestMatch.On("A...").PressBubble('A').Run(0.1f);
        Walk(match, 90, 0.4f);
        Walk(match, 270, 0.5f);
        AssertNear(new(1.3f, 0.5f), match['A'].Position);
    }

    [Fact]
    public void A_player_who_can_kick_does_so_after_a_fifth_of_a_second()
    {
        var match = TestMatch.On("A......B");
        match.AddBubble('A', TestMatch.Cell(1, 0), power: 0);
        match['A'].CanKick = true;
        var kicks = match.Watch<ReqKickBubbleEventData>();
        Walk(match, 90, 0.2f);
        Assert.Empty(kicks);
        match.Run(0.1f);
        Assert.Single(kicks);
    }

    [Fact]
    public void A_stream_carries_the_players_on_it()
    {
        var match = OnGround("A.......", EMapSurfaceType.kFlowRight);
        match.Run(1);
        AssertNear(new(1.1f, 0.5f), match['A'].Position);
    }

    [Fact]
    public void Ice_halves_the_speed_and_lets_players_slide_on()
    {
        var match = OnGround("A.......", EMapSurfaceType.kIce);
        Walk(match, 90, 1);
        // On ice, a player reaches half of the speed after a second, and walks 0.5 x 3.5 / 2 cells in this time.
        Assert.Equal(0.5f + 0.875f, match['A'].Position.X, 0.05f);
        match.Release('A').Run(2);
        // After the release, the player loses 0.6 of the speed each second, and slides another 0.5 x 3.5 x 0.83 / 2 cells.
        Assert.Equal(0.5f + 0.875f + 0.73f, match['A'].Position.X, 0.08f);
    }

    private static TestMatch OnGround(string board, EMapSurfaceType surface)
    {
        var match = TestMatch.On(board);
        foreach (var tile in match.Core.Tiles)
            tile.Surface = surface;
        match.Core.SetPlayerPosition(match['A'], match['A'].Position);
        return match;
    }

    /// <summary>Runs one more tick than the time, since the player takes the first step in the tick after the input.</summary>
    private static void Walk(TestMatch match, float angle, float seconds)
    {
        match.Core.Events.SendEvent(new UserMoveInputEventData(match['A'].UID, true, angle));
        match.Run(TestMatch.Tick + seconds);
    }

    private static void AssertNear(Vector2 expected, Vector2 actual) =>
        Assert.True((expected - actual).Length() < 0.01f, $"expected {expected}, is at {actual}");
}
