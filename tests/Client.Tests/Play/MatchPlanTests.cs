using Kiv.Client.App;
using Kiv.Client.Match;
using Kiv.Protocol;
using Kiv.Simulation.Referee;
using Xunit;

namespace Kiv.Client.Tests.Play;

public class MatchPlanTests
{
    [Fact]
    public void AgainBringsEveryBoardOfTheSettingsFileInTurn()
    {
        using var host = new ClientHost();
        GameStart.Prepare(host.Host, ["en"]);
        var plan = MatchOptions.Read(host.Host.Resources, Assert.Fail);
        Assert.NotEmpty(plan.Next);
        var boards = new HashSet<(GameMode, int)>();
        for (var match = 0; match <= plan.Next.Count; match++, plan = plan.Then())
        {
            Assert.True(boards.Add((plan.Mode, plan.Map)), "the same board came twice");
            Assert.Equal(1, plan.Players[plan.Me].Character);
            // Each board has room for the players of its mode.
            using var made = new LocalMatch(new LocalMatchSettings
            {
                Mode = plan.Mode, MapID = plan.Map, Players = [.. plan.Players.Select((player, i) => player.ToMatchPlayer(i == plan.Me))],
            });
            Assert.Equal(plan.Players.Count, made.Core.PlayerCount);
        }
        Assert.Contains((plan.Mode, plan.Map), boards);
    }

    [Theory]
    [InlineData("--mode 2002", 6, 0)]
    [InlineData("--players 3 --level 7 --map 7", 3, 0)]
    [InlineData("--watch yes", 4, -1)]
    [InlineData("--players 17", null, 0)]
    [InlineData("--players two", null, 0)]
    [InlineData("--mode 5", null, 0)]
    [InlineData("--colour red", null, 0)]
    [InlineData("--map", null, 0)]
    public void OptionsChangeSingleThings(string options, int? players, int me)
    {
        using var host = new ClientHost();
        GameStart.Prepare(host.Host, ["en"]);
        if (players == null)
        {
            Assert.Throws<FormatException>(() => MatchPlan.Default.With(options.Split(' ')));
            return;
        }
        var plan = MatchPlan.Default.With(options.Split(' '));
        Assert.Equal((players.Value, me), (plan.Players.Count, plan.Me));
        Assert.Empty(plan.Next);
    }
}
