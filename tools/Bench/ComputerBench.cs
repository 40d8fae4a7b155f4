/*
 * Lets one player of a chosen level play duels and team matches against computer players of each
 * difficulty, and reports the share of wins. Run builds the settings with BotsBench.Create, and
 * Play steps one match to its end and turns its outcome into a number.
 */
using Kiv.Protocol;
using Kiv.Server;
using Kiv.Simulation.Referee;

namespace Kiv.Bench;

/// <summary>Measures how often an average and a good player win against the computer on easy, normal and hard.</summary>
internal static class ComputerBench
{
    private const int Matches = 100;

    [Bench("computer")]
    private static void Run(Report report)
    {
        Tournament.LoadTables();
        foreach (var (name, mode, players, teams, maps) in BotsBench.Modes.Where(static mode => mode.Name is "duel" or "splash 3-3" or "splash 4-4"))
        {
            foreach (var difficulty in new[] { CustomAiMode.CAM_EASY, CustomAiMode.CAM_NORMAL, CustomAiMode.CAM_HARD })
            {
                foreach (var (label, level, acts) in RowBench.Players.Where(static player => player.Label is "average" or "good"))
                {
                    // Create deals players to teams in turn, so with two teams players 2, 4 and 6
                    // are mates of player 0. Their level comes from the same difficulty as that of
                    // the opponents.
                    var wins = Enumerable.Range(0, Matches).AsParallel().Average(i => Play(
                        BotsBench.Create(mode, maps[i % maps.Length], players, teams,
                            player => player == 0 ? level : Bots.LevelOf(difficulty, isMate: player % teams == 0), (ulong)i + 1), acts));
                    report.Add($"computer.{name.Replace(' ', '_')}.{difficulty}.{label}", 100 * wins, "% of the matches won");
                }
            }
        }
    }

    private static double Play(LocalMatchSettings settings, int acts)
    {
        using var match = new LocalMatch(settings);
        // The computer players do for this player what they do for people.
        match.Core.Players[0].SetAIPattern(isAI: false, 0, 0, 0);
        while (!match.IsOver)
        {
            NewcomerBench.Hold(match, acts);
            match.Update(1 / 60f);
        }
        var outcome = match.Ranks.First(static rank => rank.Player.UID == 0).Outcome;
        // A draw counts half: 40 wins and 20 draws in 100 matches make 50 %.
        return outcome == MatchOutcome.Draw ? 0.5 : outcome == MatchOutcome.Win ? 1 : 0;
    }
}
