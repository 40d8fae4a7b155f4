using Kiv.Protocol;
using Kiv.Server;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Simulation.Referee;

namespace Kiv.Bench;

/// <summary>
/// Plays rows of team matches from an empty account, as five kinds of new players. After each match, the computer players follow the player's form,
/// as on the server. The figures leave out the first two matches, which beginners should win. KIV_MODES=moles,duel plays only modes with such a name, and
/// KIV_FORM=4 only against the rivals for this form.
/// </summary>
internal static class RowBench
{
    private const int Rows = 64, Length = 16, FirstMatches = 2;

    /// <summary>The level at which each kind of player plays, and for how many seconds out of five they move.</summary>
    internal static readonly (string Label, int Level, int Acts)[] Players =
        [("still", 2, 0), ("clumsy", 2, 4), ("average", 4, 5), ("good", 7, 5), ("best", 10, 5)];

    [Bench("row")]
    private static void Run(Report report)
    {
        Tournament.LoadTables();
        var modes = BotsBench.ChosenModes.Where(static mode => mode.Teams == 2).ToList();
        int? onlyForm = int.TryParse(Environment.GetEnvironmentVariable("KIV_FORM"), out var number) ? number : null;
        foreach (var (label, level, acts) in Players)
        {
            var ends = Enumerable.Range(0, Rows).AsParallel().SelectMany(row => PlayRow(row, level, acts, onlyForm, modes)).ToList();
            Console.WriteLine($"{label}, match by match: {string.Join("; ", ends.GroupBy(end => end.Number).OrderBy(match => match.Key).Select(Describe))}");
            foreach (var mode in ends.Where(end => end.Number >= FirstMatches).GroupBy(end => end.Mode).OrderBy(mode => mode.Key, StringComparer.Ordinal))
            {
                Console.WriteLine($"{label}, {mode.Key}: {Describe(mode)}, {string.Join(' ', mode.Take(12).Select(end => $"{end.Own}:{end.Other}"))}");
                Console.WriteLine($"  {DescribePace(mode)}");
            }
            var late = ends.Where(end => end.Number >= FirstMatches).ToList();
            report.Add($"row.{label}.wins", 100 * late.Average(end => end.Success), "% of the matches");
            report.Add($"row.{label}.margin", 100 * Median(late, end => end.Margin), "% of the winner's points");
            report.Add($"row.{label}.kept_leads", 100 * late.Where(end => end.LateLead is >= 3 and <= 5).Select(end => end.Success).DefaultIfEmpty().Average(),
                "% of the leads of 3 to 5 points at the beginning of the last phase");
            report.Add($"row.{label}.trapped_by_mates", ends.Average(end => end.ByMates), "times a match");
        }
    }

    /// <summary>Whether only water of team-mates trapped the new player.</summary>
    internal static bool IsByMates(InBubbledEventData trap, IReadOnlyList<Player> players) => trap.TargetPlayer == players[0]
        && trap.BurstInvokePlayers.Any()
        && trap.BurstInvokePlayers.All(uid => players.Any(mate => mate.UID == uid && mate != players[0] && mate.Team == players[0].Team));

    private static string Describe(IEnumerable<End> ends) =>
        $"{100 * ends.Average(end => end.Success):0} % won by {100 * Median(ends, end => end.Margin):0} %, {Median(ends, end => end.Quiet):0} s without a point";

    private static string DescribePace(IEnumerable<End> ends)
    {
        var minutes = ends.Sum(end => end.Seconds) / 60;
        return $"{ends.Sum(end => end.Pops) / minutes:0.0} pops a minute, trapped every {60 * minutes / Math.Max(1, ends.Sum(end => end.Traps)):0} s, "
            + $"mates bring {100 - 100.0 * ends.Sum(end => end.OwnPoints) / Math.Max(1, ends.Sum(end => end.Own)):0} % of the points, "
            + $"the better side {ends.Average(end => end.Highest):0.0} of {ends.First().Goal}, "
            + $"{100.0 * ends.Count(end => end.Goal > 0 && end.Highest >= end.Goal) / ends.Count():0} % reach it, {ends.Average(end => end.Seconds):0} s long";
    }

    private static double Median(IEnumerable<End> ends, Func<End, double> get) => ends.Select(get).Order().ElementAt(ends.Count() / 2);

    private static List<End> PlayRow(int row, int level, int acts, int? onlyForm, List<(string Name, GameMode Mode, int Players, int Teams, int[] Maps)> modes)
    {
        var ends = new List<End>();
        var form = onlyForm ?? 0;
        for (var number = 0; number < Length; number++)
        {
            var (name, mode, players, teams, maps) = modes[(row + number * 5) % modes.Count];
            var seed = row * Length + number;
            var isFirst = onlyForm == null && Bots.NeedsHelp(number, form);
            using var match = new LocalMatch(NewcomerBench.Create(mode, maps[seed % maps.Length], players, teams, level, form, isFirst, (ulong)seed + 1));
            // The computer players do for this player what they do for people.
            match.Core.Players[0].SetAIPattern(isAI: false, 0, 0, 0);
            var (last, quiet) = (0f, 0f);
            int? lateLead = null;
            match.Core.Events.RegisterEventCallback<ScoreInfoEventData>(_ => Score());
            var byMates = 0;
            var (pops, traps) = (0, 0);
            match.Core.Events.RegisterEventCallback<InBubbledEventData>(trap =>
            {
                byMates += IsByMates(trap, match.Core.Players) ? 1 : 0;
                traps += trap.TargetPlayer.UID == 0 ? 1 : 0;
            });
            match.Core.Events.RegisterEventCallback<PlayerDeathEventData>(_ => pops++);
            while (!match.IsOver)
            {
                NewcomerBench.Hold(match, acts);
                match.Update(1 / 60f);
                if (match.Core.EnabledFeverMode)
                    lateLead ??= match.GetDecidingScore(0) - match.GetDecidingScore(1);
            }
            Score();
            var outcome = match.Ranks.First(rank => rank.Player.UID == 0).Outcome;
            var success = outcome == MatchOutcome.Draw ? 0.5 : outcome == MatchOutcome.Win ? 1 : 0;
            var end = new End(number, name, success, match.GetDecidingScore(0), match.GetDecidingScore(1), quiet, byMates, lateLead)
            {
                Seconds = match.Core.PlayTime,
                Pops = pops,
                Traps = traps,
                Goal = ModeRules.Get(mode, players).GoalScore,
                OwnPoints = match.Ranks.First(static rank => rank.Player.UID == 0).Score,
            };
            ends.Add(end);
            form = onlyForm ?? Math.Clamp(form + Bots.StepAfter(success, [end.Own, end.Other]), 0, Bots.BestForm);

            void Score() => (last, quiet) = (match.Core.PlayTime, Math.Max(quiet, match.Core.PlayTime - last));
        }
        return ends;
    }

    private sealed record End(int Number, string Mode, double Success, int Own, int Other, float Quiet, int ByMates, int? LateLead)
    {
        public float Seconds { get; init; }

        public int Pops { get; init; }

        /// <summary>How often the new player was trapped.</summary>
        public int Traps { get; init; }

        public int Goal { get; init; }

        /// <summary>The points that the new player brought to the team.</summary>
        public int OwnPoints { get; init; }

        public int Highest => Math.Max(Own, Other);

        public double Margin => Math.Abs(Own - Other) / (double)Math.Max(1, Math.Max(Own, Other));
    }
}
