using Kiv.Common;
using Kiv.Simulation.Bubbles;
using Xunit;

namespace Kiv.Simulation.Tests.Bubbles;

/// <summary>Tests how far the water of a bubble reaches. 1 is the bubble that bursts, and 2 is a bubble of a team-mate.</summary>
public class BurstShapeTests
{
    /// <summary>In the result, w is water, x is an object that the water breaks, and ! is one that stops it.</summary>
    [Theory]
    [InlineData(2, """
        .......
        .......
        ...1..A
        .......
        .......
        B......
        """, """
        ...w...
        ...w...
        .wwwww.
        ...w...
        ...w...
        .......
        """)]
    [InlineData(0, "A1B", ".w.")]
    [InlineData(-1, "A1B", "...")]
    // The water breaks boxes and ends there. Walls stop it, and bushes let it through.
    [InlineData(3, """
        ...+...
        ...+...
        .#.1*+A
        ...=...
        B......
        """, """
        .......
        ...x...
        .!wwwx.
        ...x...
        .......
        """)]
    // If a team-mate's bubble is next to this one, the water breaks through boxes in that direction.
    [InlineData(4, """
        ..+....A
        ..+.....
        +.12++..
        B.......
        """, """
        ........
        ..x.....
        xwwwxxw.
        ..w.....
        """)]
    // Water that enters one pipe leaves the other one, and flows as far as its remaining range allows.
    [InlineData(3, """
        .1.<...A
        ........
        .>......
        B.......
        """, """
        www.....
        .w......
        .!ww....
        ........
        """)]
    public void Water_reaches(int power, string board, string expected)
    {
        var match = TestMatch.On(board.Replace('1', '.').Replace('2', '.'), teams: "AB");
        var bubble = match.AddBubble('A', FindCell(board, '1'), power);
        if (board.Contains('2'))
            match.AddBubble('B', FindCell(board, '2'), power);

        List<StBurst> bursts = [];
        bubble.AppendBurst(match.Core, 0, null, bursts);

        Assert.Equal(Lines(expected), Draw(match, bursts));
    }

    [Fact]
    public void Water_that_could_run_round_through_pipes_for_ever_ends()
    {
        var match = TestMatch.On("A1-----B".Replace('1', '.'));
        var bubble = match.AddBubble('A', TestMatch.Cell(1, 0), power: 4);

        List<StBurst> bursts = [];
        bubble.AppendBurst(match.Core, 0, null, bursts);

        Assert.Contains(bursts, burst => burst.Coordinate == TestMatch.Cell(7, 0));
    }

    private static string[] Draw(TestMatch match, List<StBurst> bursts)
    {
        var picture = new char[match.Core.Height][];
        for (int y = 0; y < picture.Length; y++)
            picture[y] = new string('.', match.Core.Width).ToCharArray();
        foreach (var burst in bursts)
        {
            if (match.Core.InBounds(burst.Coordinate))
                picture[^(burst.Coordinate.Y + 1)][burst.Coordinate.X] = Letter(burst.BurstType);
        }
        return [.. picture.Select(row => new string(row))];
    }

    private static char Letter(EBurst type) => type switch
    {
        EBurst.kHasBroken => 'x',
        EBurst.kBlocked => '!',
        _ => 'w',
    };

    private static StCellCoord FindCell(string board, char letter)
    {
        string[] rows = Lines(board);
        int row = Array.FindIndex(rows, line => line.Contains(letter));
        return TestMatch.Cell(rows[row].IndexOf(letter), rows.Length - 1 - row);
    }

    private static string[] Lines(string text) =>
        text.Split('\n', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries);
}
