using Kiv.Protocol;
using Kiv.Server;
using Kiv.Simulation.Bots;
using Kiv.Simulation.Referee;

namespace Kiv.Bench;

/// <summary>How a clumsy newcomer fares in each mode with the computer players that he gets: in his first match, and at the form he then reaches.</summary>
internal static class NewcomerBench
{
    private const int Matches = 80, OwnLevel = 2;

    /// <summary>Seconds for which he acts, and then looks for the right key.</summary>
    private const int Acts = 4, Hesitates = 1;

    [Bench("newcomer")]
    private static void Run(Report report)
    {
        Tournament.LoadTables();
        foreach (var (name, mode, players, teams, maps) in BotsBench.Modes)
        {
            foreach (var form in new[] { 0, 3 })
            {
                var successes = Enumerable.Range(0, Matches).AsParallel().Select(i => Play(mode, maps[i % maps.Length], players, teams, form, (ulong)i + 1));
                report.Add($"newcomer.{name.Replace(' ', '_')}.form_{form}", 100 * successes.Average(), "% of the other sides beaten");
            }
        }
    }

    private static double Play(GameMode mode, int map, int players, int teams, int form, ulong seed)
    {
        var (rivals, mates) = Bots.LevelsAtForm(form);
        using var match = new LocalMatch(BotsBench.Create(mode, map, players, teams,
            player => player == 0 ? OwnLevel : teams > 0 && player % teams == 0 ? mates : rivals, seed));
        while (!match.IsOver)
        {
            ((AIView)match.Core.AIViews[0]).IsActive = match.Core.CurrentTime % (Acts + Hesitates) < Acts;
            match.Update(1 / 60f);
        }
        var me = match.Ranks.First(rank => rank.Player.UID == 0);
        var others = match.Ranks.Where(rank => rank.Player.Team != me.Player.Team).DistinctBy(rank => rank.Player.Team).ToList();
        return me.Outcome == MatchOutcome.Draw ? 0.5
            : others.Count == 0 ? me.Outcome == MatchOutcome.Win ? 1 : 0
            : others.Average(other => other.Place > me.Place ? 1 : 0);
    }
}
