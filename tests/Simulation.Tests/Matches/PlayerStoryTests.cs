using Xunit;

namespace Kiv.Simulation.Tests.Matches;

/// <summary>
/// Short matches, one for each thing that players know about themselves. The ticks are worked out from the rules:
/// tick n sees the time (n - 1) / 60 s, a state that is decided in one tick begins in the next, an end counts in the
/// first tick after it. Speed is 3.5 cells a second, and bodies touch at 0.6 cells.
/// </summary>
public class PlayerStoryTests
{
    [Theory]
    // Caught after 0.5 s, free by itself 5 s later, safe for 1 s.
    [InlineData("A..B", "", 400, "1 B water 0.5",
        "32 B trapped\n333 B gets out\n395 B free")]
    // 2.4 cells to go from the first step in tick 41.
    [InlineData("A..B", "AB", 180, "1 B water 0.5\n40 A right",
        "32 B trapped\n83 B gets out\n145 B free")]
    [InlineData("A..B", "", 180, "1 B water 0.5\n40 A right",
        "32 B trapped\n83 B popped")]
    // Friend and rival arrive in the same tick: the one who joined first counts, alone.
    [InlineData("A..B..C", "AB", 100, "1 B water 0.5\n40 A right\n40 C left",
        "32 B trapped\n83 B gets out")]
    [InlineData("A..B..C", "BC", 100, "1 B water 0.5\n40 A right\n40 C left",
        "32 B trapped\n83 B popped")]
    // Back at 3.3 s and safe for 2 s: the water at 4.6 s does nothing, that at 5.48 s traps.
    [InlineData("A..B", "", 420, "1 B water 0.5\n40 A right\n90 A left\n200 B respawn\n201 B water 1.3\n300 B water 0.51",
        "32 B trapped\n83 B popped\n200 B back\n201 B free\n331 B trapped")]
    public void Players_are_trapped_freed_and_popped(string board, string teams, int ticks, string script, string expected) =>
        Assert.Equal(expected, Story.Play(TestMatch.On(board, teams), script, ticks));
}
