using System.Numerics;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Simulation.Referee;

namespace Kiv.Bench;

/// <summary>
/// Measures how soon the first player of a match meets a rival, and how pops are spread over the match. Each mode is played as a newcomer's first
/// match, by a newcomer who stands still, and by players of some levels. KIV_MODES=moles,duel plays only modes with such a name.
/// </summary>
internal static class PaceBench
{
    private const int Matches = 48, SpanSeconds = 30, Newcomer = 0;
    private const float MeetingRange = 4, AttackRange = 3, NearRange = 7;

    /// <summary>The levels of the computer players, and for how many seconds out of five the first player moves.</summary>
    private static readonly (string Label, int Level, int Acts)[] Players =
        [("first", Newcomer, 4), ("still", Newcomer, 0), ("level 1", 1, 5), ("level 3", 3, 5), ("level 5", 5, 5)];

    [Bench("pace")]
    private static void Run(Report report)
    {
        Tournament.LoadTables();
        var names = Environment.GetEnvironmentVariable("KIV_MODES")?.Split(',') ?? [""];
        foreach (var (name, mode, players, teams, maps) in BotsBench.Modes.Where(mode => names.Any(mode.Name.Contains)))
        {
            foreach (var (label, level, acts) in Players)
            {
                var paces = Enumerable.Range(0, Matches).AsParallel().Select(i => Play(acts, level == Newcomer
                    ? NewcomerBench.CreateFirst(mode, maps[i % maps.Length], players, teams, (ulong)i + 1)
                    : BotsBench.Create(mode, maps[i % maps.Length], players, teams, _ => level, (ulong)i + 1))).ToList();
                var pops = Enumerable.Range(0, paces.Max(pace => pace.Pops.Count)).Select(i => $"{paces.Average(pace => pace.Pops.ElementAtOrDefault(i)):0.0}");
                Console.WriteLine($"{name}, {label}: meets after {Median(pace => pace.Meeting)} s, is attacked after {Median(pace => pace.Attack)} s, "
                    + $"first trap {Median(pace => pace.Trap)} s, first pop {Median(pace => pace.Pop)} s, longest quiet {Median(pace => pace.Quiet)} s, "
                    + $"{paces.Average(pace => pace.Traps):0} traps, pops in each {SpanSeconds} s: {string.Join(" ", pops)}");

                string Median(Func<Pace, float?> get) => $"{paces.Select(get).Select(time => time ?? float.PositiveInfinity).Order().ElementAt(Matches / 2):0}";
            }
        }
    }

    private static Pace Play(int acts, LocalMatchSettings settings)
    {
        using var match = new LocalMatch(settings);
        var (core, pace, last) = (match.Core, new Pace(), 0f);
        var me = core.Players[0];
        core.Events.RegisterEventCallback<InBubbledEventData>(trap =>
        {
            pace.Traps++;
            pace.Trap ??= core.PlayTime;
            Happen(trap.TargetPlayer);
        });
        core.Events.RegisterEventCallback<PlayerDeathEventData>(death =>
        {
            pace.Pop ??= core.PlayTime;
            while (pace.Pops.Count <= core.PlayTime / SpanSeconds)
                pace.Pops.Add(0);
            pace.Pops[(int)(core.PlayTime / SpanSeconds)]++;
            Happen(death.DeadPlayer);
        });
        while (!match.IsOver)
        {
            NewcomerBench.Hold(match, acts);
            match.Update(1 / 60f);
            if (me.State is Player.PlayerDeadState)
            {
                last = core.PlayTime;
                continue;
            }
            if (core.Players.Exists(other => IsRival(other) && other.State is not Player.PlayerDeadState && IsNear(other.Position, MeetingRange)))
                pace.Meeting ??= core.PlayTime;
            if (!core.GetAllBubbles().Any(bubble => IsRival(core.GetPlayerByUID(bubble.OwnerUID)) && IsNear(bubble.Coordinate.Center, AttackRange)))
                continue;
            pace.Attack ??= core.PlayTime;
            Happen(me);
        }
        Happen(me);
        return pace;

        bool IsRival(Player? other) => other != null && other.Team != me.Team;

        bool IsNear(Vector2 place, float range) => Vector2.Distance(place, me.Position) <= range;

        void Happen(Player player)
        {
            if (!IsNear(player.Position, NearRange))
                return;
            pace.Quiet = Math.Max(pace.Quiet, core.PlayTime - last);
            last = core.PlayTime;
        }
    }

    private sealed class Pace
    {
        public float? Meeting { get; set; }

        public float? Attack { get; set; }

        public float? Trap { get; set; }

        public float? Pop { get; set; }

        /// <summary>The longest time in which nobody was trapped or popped near the first player, and no rival's bubble lay there.</summary>
        public float Quiet { get; set; }

        public int Traps { get; set; }

        public List<int> Pops { get; } = [];
    }
}
