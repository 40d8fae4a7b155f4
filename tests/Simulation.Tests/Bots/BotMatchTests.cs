using Kiv.Protocol;
using Kiv.Simulation.Events;
using Kiv.Simulation.Referee;
using Kiv.Simulation.World;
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

    [Theory]
    [InlineData(1)]
    [InlineData(5)]
    public void Matches_of_casting_bots_can_be_played_again(int firstCharacter)
    {
        TestTables.Load();
        using LocalMatch first = Start(), second = Start();
        var casts = 0;
        first.Core.Events.RegisterEventCallback<SkillStateChangeEventData>(change =>
            casts += change.ToStateType == ESkillStateType.kCast ? 1 : 0);
        for (var tick = 0; tick < 60 * 60; tick++)
        {
            first.Update(1 / 60f);
            second.Update(1 / 60f);
            if (StateHash.Of(first.Core) != StateHash.Of(second.Core))
                Assert.Fail($"The matches differ from tick {tick} on.");
        }
        Assert.True(casts > 4, $"{casts} skills were used.");

        LocalMatch Start() => new(new()
        {
            Mode = GameMode.GM_STANDARD,
            MapID = 4,
            Seed = 11,
            Players = [.. Enumerable.Range(0, 8).Select(i => new MatchPlayer(firstCharacter + i, i % 2) { AI = new(1, 0, 8) })],
            Log = (message, error) => throw new InvalidOperationException(message, error),
        });
    }
}
