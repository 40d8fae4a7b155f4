using Kiv.Protocol;
using Kiv.Simulation.Board;
using Kiv.Simulation.Bots;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Simulation.Referee;
using Kiv.Simulation.World;

namespace Kiv.Bench;

/// <summary>
/// Measures survival for one person against computer players: how long three kinds of new players last, and how evenly the field thins out around
/// them. The person counts as one for the match, so the tide doesn't wait after they are out.
/// </summary>
internal static class SurvivalBench
{
    private const int Matches = 80, Field = 16;

    /// <summary>Nobody should be popped so early.</summary>
    private const float Calm = 20;

    /// <summary>How long a new player should last at least in nine of ten matches.</summary>
    private const float LongEnough = 45;

    /// <summary>At the end, the bench measures how much of the dry ground no water threatens, for each span of so many seconds.</summary>
    private const int Spans = 9, SpanSeconds = 10;

    private static readonly float[] Quarters = [0.25f, 0.5f, 0.75f];

    /// <summary>
    /// The level at which each kind of player plays, for how many seconds out of five they move, and the level of their rivals. In a player's
    /// first matches of survival, the rivals have no common level.
    /// </summary>
    private static readonly (string Label, int Level, int Acts, int? Rivals)[] People =
    [
        ("slow", 1, 3, null), ("clumsy", 2, 4, null), ("average", 4, 5, null),
        ("clumsy", 2, 4, 2), ("average", 4, 5, 4), ("good", 7, 5, 7),
    ];

    [Bench("survival")]
    private static void Run(Report report)
    {
        Tournament.LoadTables();
        var (_, mode, players, teams, maps) = BotsBench.Modes.Single(mode => mode.Mode == GameMode.GM_21_INDIV_SURVIVAL_16);
        foreach (var (label, level, acts, rivals) in People)
        {
            var ends = Enumerable.Range(0, Matches).AsParallel().Select(i =>
            {
                var settings = BotsBench.Create(mode, maps[i % maps.Length], players, teams,
                    player => player == 0 ? level : rivals ?? Server.Bots.LevelInFirstSurvivals(player), (ulong)i + 1);
                return Play(rivals != null ? settings : settings with
                {
                    Players = [.. settings.Players.Select((player, i) => i == 0 ? player : player with { AI = player.AI!.Value with { Beginner = 0 } })],
                }, acts);
            }).ToList();
            var rivalry = rivals == null ? "in the first matches" : $"among players of level {rivals}";
            Console.WriteLine($"{label} {rivalry}: lasts {ends.Select(end => end.PersonLasted).Order().ElementAt(Matches / 2):0} s, "
                + $"{Share(end => end.PersonLasted >= LongEnough)} at least {LongEnough:0} s, {Share(end => end.Place <= Field / 2)} in the upper half, "
                + $"{Share(end => end.Place == 1)} wins, trapped {ends.Average(end => end.PersonTraps):0.0} times");
            Console.WriteLine($"  {string.Join(", ", Quarters.Select((share, i) => $"{Left(i):0.0} left at {share:P0}"))}; "
                + $"{ends.Average(end => end.Early):0.0} popped in the first {Calm:0} s, {ends.Average(end => end.Drowned):0.0} drowned, "
                + $"{Share(end => end.EndsWithPop)} end with a pop after {ends.Average(end => end.Seconds):0} s, {Share(end => end.IsTimeUp)} at the end of the time, "
                + $"the last three take {ends.Average(end => end.Seconds - end.ThreeLeft):0} s, "
                + $"the winner popped {ends.Average(end => end.WinnerPops):0.0}, {Share(end => end.IsDraw)} draws");
            Console.WriteLine($"  without a threat in the last {Spans * SpanSeconds} s: {string.Join(", ", Enumerable.Range(0, Spans).Select(SafeIn))}; "
                + $"of the last four, {ends.Sum(end => end.LatePops)} were popped and {ends.Sum(end => end.LateDrowned)} drowned");

            // How much of the ground is safe, and how often less than a third is.
            string SafeIn(int span)
            {
                var shares = ends.SelectMany(end => end.Safe[span]).ToList();
                return shares.Count == 0 ? "-" : $"{shares.Average():P0} ({shares.Count(static share => share < 1 / 3f) / (float)shares.Count:P0} below a third)";
            }

            string Share(Func<End, bool> isSo) => $"{100 * ends.Count(isSo) / Matches} %";

            // The player sees only the matches that they are still in.
            double Left(int quarter) => ends.Where(end => end.Left.Count > quarter).Select(end => end.Left[quarter]).DefaultIfEmpty().Average();
        }
    }

    private static End Play(LocalMatchSettings settings, int acts)
    {
        using var match = new LocalMatch(settings);
        var (core, end) = (match.Core, new End());
        core.Players[0].SetAIPattern(isAI: false, 0, 0, 0);
        core.Events.RegisterEventCallback<PlayerDeathEventData>(death =>
        {
            end.EndsWithPop = death.PlayerWhoKilled != null;
            end.Drowned += end.EndsWithPop ? 0 : 1;
            end.Early += core.PlayTime < Calm ? 1 : 0;
            var others = core.Players.Count(player => player != death.DeadPlayer && player.State is not Player.PlayerDeadState);
            if (others == 3)
                end.ThreeLeft = core.PlayTime;
            if (others <= 3)
                _ = end.EndsWithPop ? end.LatePops++ : end.LateDrowned++;
            if (death.DeadPlayer == core.Players[0])
                end.PersonOut = core.PlayTime;
        });
        core.Events.RegisterEventCallback<InBubbledEventData>(trap => end.PersonTraps += trap.TargetPlayer == core.Players[0] ? 1 : 0);
        for (var tick = 0; !match.IsOver; tick++)
        {
            NewcomerBench.Hold(match, acts);
            match.Update(1 / 60f);
            if (tick % 30 == 0 && end.PersonOut == null && Spans - 1 - (int)(match.TimeLeft / SpanSeconds) is >= 0 and var span)
                end.Safe[span].Add(GetSafeShare(core));
            if (end.PersonOut == null && end.Left.Count < Quarters.Length && core.PlayTime >= Quarters[end.Left.Count] * core.PlayDuration)
                end.Left.Add(core.Players.Count(static player => player.State is not Player.PlayerDeadState));
        }
        (end.Seconds, end.IsTimeUp) = (core.PlayTime, match.TimeLeft <= 0);
        end.Place = match.Ranks.First(rank => rank.Player.UID == 0).Place;
        end.WinnerPops = match.Ranks[0].Kills;
        end.IsDraw = match.Ranks[0].Outcome == MatchOutcome.Draw;
        return end;
    }

    /// <summary>Returns the share of the dry ground that water won't reach.</summary>
    private static float GetSafeShare(GameCore core)
    {
        var board = (AISystem)core.AICommonDataProvider!;
        var dry = Enumerable.Range(0, board.Cells.Length).Where(cell => !board.IsInsideMagneticField(board.CellAt(cell))
            && (board.Cells[cell].Ground != ECellGridSet.kNone || board.Cells[cell].HasBubble)).ToList();
        return dry.Count(cell => !board.IsThreatened(cell)) / (float)Math.Max(1, dry.Count);
    }

    private sealed class End
    {
        /// <summary>The share of the dry ground that no water threatens, in each span at the end, as long as the person plays.</summary>
        public List<float>[] Safe { get; } = [.. Enumerable.Range(0, Spans).Select(static _ => new List<float>())];

        /// <summary>How the last players went out.</summary>
        public int LatePops, LateDrowned;

        /// <summary>How many players were left after each quarter of the time, as long as the person was one of them.</summary>
        public List<int> Left { get; } = [];

        public int Early { get; set; }

        public int Drowned { get; set; }

        public bool EndsWithPop { get; set; }

        public float Seconds { get; set; }

        public bool IsTimeUp { get; set; }

        /// <summary>When only three players were left.</summary>
        public float ThreeLeft { get; set; }

        public float? PersonOut { get; set; }

        public float PersonLasted => PersonOut ?? Seconds;

        public int PersonTraps { get; set; }

        public int Place { get; set; }

        public int WinnerPops { get; set; }

        public bool IsDraw { get; set; }
    }
}
