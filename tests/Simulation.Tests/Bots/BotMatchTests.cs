using Kiv.Protocol;
using Kiv.Simulation.Referee;
using Xunit;

namespace Kiv.Simulation.Tests.Bots;

public class BotMatchTests
{
    [Fact]
    public void Bots_grow_trap_and_pop_each_other()
    {
        TestTables.Load();
        using var match = new LocalMatch(new()
        {
            Mode = GameMode.GM_21_STANDARD_2V2,
            MapID = 1,
            Seed = 3,
            Players = [.. Enumerable.Range(0, 4).Select(i => new MatchPlayer(i + 1, i % 2) { AI = new(1, 0, 8) })],
            Log = (message, error) => throw new InvalidOperationException(message, error),
        });
        var grown = 0;
        while (!match.IsOver)
        {
            match.Update(1 / 60f);
            grown = Math.Max(grown, match.Core.Players.Max(player => player.BubbleStatLevel - player.MinBubbleLevel));
        }
        Assert.True(grown > 0);
        Assert.Contains(match.Core.Players, player => player.State is not null && match.Core.GetPlayerMatchResult(player.UID).Captures > 0);
        Assert.Contains(match.Core.Players, player => match.Core.GetPlayerMatchResult(player.UID).Kills > 0);
    }
}
