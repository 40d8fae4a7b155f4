/*
 * Checks the board of monster mode and the map text it is built from. The first tests make a small
 * board from a sketch with Of, then ask it for ways, drifts and slides and compare cells or
 * positions. The others read the editor's JSON, write it back, and look at the messages for faulty
 * maps.
 */
using System.Numerics;
using Kiv.Simulation.MonsterMode;
using Xunit;

namespace Kiv.Simulation.Tests.MonsterMode;

public class BoardTests
{
    /// <summary>
    /// xUnit makes a new instance for each case, so the tables are loaded before a map is parsed.
    /// </summary>
    public BoardTests() => TestTables.Load();

    [Fact]
    public void Ways_cut_no_corners_and_only_flyers_cross()
    {
        // The last row of the sketch is y = 0, so the block is at (1, 0) and the water at (2, 0).
        // A diagonal from (0, 0) to (1, 1) would cut the block's corner, so the way goes through
        // (0, 1).
        var board = Of("...", "...", ".#~");
        Assert.Equal([new(0, 0), new(0, 1), new(1, 1), new StMMCellCord(2, 2)], board.GetShortestPath(new(0, 0), new(2, 2), EMMPassage.None));
        Assert.Empty(board.GetShortestPath(new(0, 0), new(2, 0), EMMPassage.Blocks));
        Assert.Equal(3, board.GetShortestPath(new(0, 0), new(2, 0), EMMPassage.All).Count);
    }

    [Fact]
    public void Currents_carry_to_their_end_and_no_further()
    {
        // The currents fill x from 0 to 2, so the body stops at 2 although time is left. Opposed
        // currents hold it on their border at 1.
        Assert.Equal(new(2, 0.5f), Of(">>.").CalcMovePos(new(0.5f, 0.5f), Vector2.Zero, 5));
        Assert.Equal(1, Of("><").CalcMovePos(new(0.5f, 0.5f), Vector2.Zero, 5).X, 0.001);
    }

    [Fact]
    public void A_body_slides_along_a_row_of_blocks_and_leaves_only_by_the_open_door()
    {
        var board = Of("#####", ".....", "#####");
        var end = board.Slide(new(0.5f, 1.5f), new(9, 9), 0.3f, EMMPassage.None, out _);
        // With a radius of 0.3 the body stops at 5 - 0.3 and 2 - 0.3. The open door lets it go two
        // cells further, to 6.7.
        Assert.Equal(0, Vector2.Distance(new(4.7f, 1.7f), end), 0.001);
        board.HasOpenedStair = true;
        Assert.Equal(6.7, board.Slide(end, new(9, 0), 0.3f, EMMPassage.None, out _).X, 0.001);
    }

    /// <summary>
    /// 40,000 is more than a signed 16-bit number holds, so a sign error in the packing would show.
    /// </summary>
    [Fact]
    public void A_packed_cell_can_be_read_again() => Assert.Equal(new(3, 40_000), StMMCellCord.FromHashCode(new StMMCellCord(3, 40_000).GetHashCode()));

    [Fact]
    public void The_editors_text_is_written_as_it_was_read()
    {
        const string Text =
            """{"cols":3,"rows":1,"tiles":[{"floor":2001,"object":101},{"floor":0,"monster":20001,"mangle":360},{"floor":2002,"tag":"start"}]}""";
        Assert.Equal(Text, MMMapFile.Parse(Text).ToJsonString());
        Assert.Null(MMMapFile.Parse(Text).Validate());
        Assert.Equal("MM_EDITOR:MSG_ROWS", MMMapFile.Parse("sketch forest\nS.\n..").Validate()?.Text);
    }

    [Theory]
    [InlineData("[]", "failed to parse")]
    [InlineData("""{"cols":1}""", "\"rows\" not found")]
    [InlineData("""{"cols":2,"rows":1,"tiles":[{"floor":0}]}""", "1 tiles don't make a map of 2x1")]
    [InlineData("""{"cols":1,"rows":1,"tiles":[{}]}""", "\"floor\" not found in tile at (0,0)")]
    [InlineData("""{"cols":1,"rows":1,"tiles":[{"floor":0,"tag":"Wheel"}]}""", "tag \"Wheel\" not supported in tile at (0,0)")]
    [InlineData("""{"cols":1,"rows":1,"tiles":[{"floor":0,"object":7}]}""", "failed to find ObjectInfo from table, type:7")]
    public void A_faulty_map_says_what_is_wrong(string text, string message) =>
        Assert.Equal(message, Assert.Throws<MMMapException>(() => MMMapFile.Parse(text)).Message);

    private static MMBoard Of(params string[] rows) => new(MMMapFile.Parse($"sketch forest\n{string.Join('\n', rows)}"));
}
