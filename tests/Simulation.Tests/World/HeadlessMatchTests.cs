/*
 * Plays short scripted matches in which A's bubble traps B, and checks B's state just before and
 * after each change. Calls on TestMatch are chained: Hold and PressBubble set what a player does,
 * and Run lets time pass. The times are chosen around the moments of change, so other durations in
 * the test constants would break these tests.
 */
using Kiv.Common;
using Kiv.Simulation.Players;
using Xunit;

namespace Kiv.Simulation.Tests.World;

public class HeadlessMatchTests
{
    [Fact]
    public void A_traps_B_and_pops_it()
    {
        var match = TestMatch.On("""
            ..
            ..
            AB
            """);
        // The bubble goes off between 2.4 and 2.6 s after it is placed. By then A is two cells up
        // and isn't caught.
        match.Run(0.1f).PressBubble('A').Hold('A', EDirectionType.kUp).Run(2.4f);
        Assert.Equal(TestMatch.Cell(0, 2), match['A'].TargetCoord);
        Assert.IsType<Player.PlayerNeutralState>(match['B'].State);

        match.Run(0.2f);
        Assert.IsType<Player.PlayerInBalloonState>(match['B'].State);
        Assert.Equal(1u, match.Core.GetPlayerMatchResult(match['A'].UID).Captures);

        // A goes round through the right column and down onto B's cell. The touch turns the
        // capture into a kill.
        match.Hold('A', EDirectionType.kRight).Run(0.5f).Hold('A', EDirectionType.kDown).Run(1);
        Assert.IsType<Player.PlayerDeadState>(match['B'].State);
        Assert.Equal(1u, match.Core.GetPlayerMatchResult(match['A'].UID).Kills);
    }

    [Fact]
    public void Left_alone_B_gets_out_by_itself()
    {
        var match = TestMatch.On("""
            ..
            ..
            AB
            """);
        match.PressBubble('A').Hold('A', EDirectionType.kUp).Run(2.6f);
        Assert.IsType<Player.PlayerInBalloonState>(match['B'].State);
        // B was caught by 2.6 s, is still caught at 7.4 s and is free at 8.8 s.
        match.Run(4.8f);
        Assert.IsType<Player.PlayerInBalloonState>(match['B'].State);
        match.Run(1.4f);
        Assert.IsType<Player.PlayerNeutralState>(match['B'].State);
    }
}
