using Kiv.Protocol;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Simulation.Referee;
using Kiv.Simulation.World;

namespace Kiv.Bench;

/// <summary>
/// Measures how often the crown changes hands in the mode with a king, what happens to trapped kings, and how often a new player wins. The new
/// player is clumsy or able.
/// </summary>
internal static class KingBench
{
    private const int Matches = 120;

    [Bench("king")]
    private static void Run(Report report)
    {
        Tournament.LoadTables();
        var (_, mode, players, teams, maps) = BotsBench.Modes.Single(mode => mode.Mode == GameMode.GM_JUGGERNAUT);
        foreach (var (label, own, acts) in new[] { ("clumsy", 2, 4), ("able", 5, 5) })
        {
            foreach (var rivals in new[] { Server.Bots.GentleRival, 1, 3 })
            {
                var reigns = Enumerable.Range(0, Matches).AsParallel().Select(i =>
                    Play(BotsBench.Create(mode, maps[i % maps.Length], players, teams, player => player == 0 ? own : rivals, (ulong)i + 1), acts)).ToList();
                Console.WriteLine($"{label} player, rivals of level {rivals}: {reigns.Average(reign => reign.Kings):0.0} kings, longest reign "
                    + $"{reigns.Average(reign => reign.Longest):0} s, {reigns.Average(reign => reign.Scorers):0.0} players score, the player wins {100 * reigns.Average(reign => reign.Wins):0} %, is king "
                    + $"{reigns.Average(reign => reign.OwnSeconds):0} s, {100 * reigns.Average(reign => reign.OwnKings > 0 ? 1 : 0):0} % are king at all; "
                    + $"popped of trapped: {Share(false)} of computer players, {Share(true)} of the player");

                string Share(bool isOwn) => $"{reigns.Sum(reign => reign.Pops[isOwn ? 1 : 0])}/{reigns.Sum(reign => reign.Traps[isOwn ? 1 : 0])}";
            }
        }
    }

    private static Reigns Play(LocalMatchSettings settings, int acts)
    {
        using var match = new LocalMatch(settings);
        // The computer players do for this player what they do for people.
        match.Core.Players[0].SetAIPattern(isAI: false, 0, 0, (uint)settings.Players[0].AI!.Value.Level);
        var (core, reigns, since) = (match.Core, new Reigns(), 0f);
        uint last = GameCore.NoPlayerUID;
        core.Events.RegisterEventCallback<InBubbledEventData>(trap => Count(reigns.Traps, trap.TargetPlayer));
        core.Events.RegisterEventCallback<PlayerDeathEventData>(death => Count(reigns.Pops, death.DeadPlayer));
        while (!match.IsOver)
        {
            NewcomerBench.Hold(match, acts);
            match.Update(1 / 60f);
            var king = core.CurrentRezozeroPlayerUID;
            reigns.OwnSeconds += king == 0 ? 1 / 60f : 0;
            if (king != last)
            {
                (last, since) = (king, core.PlayTime);
                reigns.Kings += king == GameCore.NoPlayerUID ? 0 : 1;
                reigns.OwnKings += king == 0 ? 1 : 0;
            }
            if (king != GameCore.NoPlayerUID)
                reigns.Longest = Math.Max(reigns.Longest, core.PlayTime - since);
        }
        reigns.Scorers = match.Ranks.Count(rank => rank.Score > 0);
        var best = match.Ranks.Max(rank => rank.Score);
        var winners = match.Ranks.Where(rank => rank.Score == best).ToList();
        reigns.Wins = winners.Exists(rank => rank.Player.UID == 0) ? 1.0 / winners.Count : 0;
        return reigns;

        void Count(int[] counts, Player player)
        {
            if (player.UID == last)
                counts[player.UID == 0 ? 1 : 0]++;
        }
    }

    private sealed class Reigns
    {
        public int Kings { get; set; }

        public int OwnKings { get; set; }

        public float Longest { get; set; }

        public int Scorers { get; set; }

        public float OwnSeconds { get; set; }

        public double Wins { get; set; }

        /// <summary>How often a king was trapped: computer players first, then the new player.</summary>
        public int[] Traps { get; } = new int[2];

        public int[] Pops { get; } = new int[2];
    }
}
