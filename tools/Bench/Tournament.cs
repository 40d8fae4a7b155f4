using Kiv.Common;
using Kiv.Simulation.Board;
using Kiv.Simulation.Bots;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Simulation.Referee;
using Kiv.Tables;

namespace Kiv.Bench;

/// <summary>Plays matches between computer players, and collects figures about them.</summary>
internal sealed class Tournament
{
    private const float Tick = 1 / 60f;

    private readonly Lock _lock = new();

    public int Matches { get; private set; }

    public double Seconds { get; private set; }

    /// <summary>The seconds that players spent on the board, summed up.</summary>
    public double PlayedSeconds { get; private set; }

    public double TrappedSeconds { get; private set; }

    public int Traps { get; private set; }

    public int Pops { get; private set; }

    public int Rescues { get; private set; }

    public int Escapes { get; private set; }

    public double FirstPop { get; private set; }

    /// <summary>The longest time in seconds for which a player stood still although they could move.</summary>
    public float LongestRest { get; private set; }

    public string LongestRestMatch { get; private set; } = "";

    public int GoalsReached { get; private set; }

    /// <summary>The number of matches that the leader at half time didn't win.</summary>
    public int Turned { get; private set; }

    /// <summary>The shares of boxes that are left after one third and after two thirds of a match, summed up over all matches.</summary>
    public (double First, double Second) BoxesLeft { get; private set; }

    public int Draws { get; private set; }

    /// <summary>The number of matches that the first player's side won. A draw counts half.</summary>
    public double FirstSideWins { get; private set; }

    /// <summary>The points of the first player, of their team-mates and of the rivals, summed up.</summary>
    public (long Own, long Mates, long Rivals) Points { get; private set; }

    /// <summary>The number of matches in which the first player's team-mates, or the rivals, had no point.</summary>
    public (int Mates, int Rivals) Scoreless { get; private set; }

    public double Life => PlayedSeconds / Math.Max(1, Pops);

    public static void LoadTables()
    {
        GameTables.Load(FolderTextSource.OfProject());
    }

    /// <summary>Plays the matches on all processor cores. The results don't depend on the number of cores.</summary>
    public static Tournament Play(int matches, Func<int, LocalMatchSettings> create, Action<LocalMatch>? eachTick = null)
    {
        var tournament = new Tournament();
        Parallel.For(0, matches, i => tournament.Play(create(i), eachTick));
        return tournament;
    }

    public override string ToString() =>
        $"{Matches} matches, {Seconds / Matches:0} s: life {Life:0.0} s, trapped {100 * TrappedSeconds / PlayedSeconds:0.0} %, "
        + $"{60 * Traps / PlayedSeconds:0.00} traps/min, popped/rescued/free {Percent(Pops)}/{Percent(Rescues)}/{Percent(Escapes)} %, "
        + $"first pop {FirstPop / Matches:0.0} s, turned {100.0 * Turned / Matches:0} %, goal reached {100.0 * GoalsReached / Matches:0} %, "
        + $"boxes left after each third {100 * BoxesLeft.First / Matches:0}, {100 * BoxesLeft.Second / Matches:0} %, "
        + $"first side wins {100 * FirstSideWins / Matches:0.0} % with {100.0 * Draws / Matches:0} % draws, "
        + $"points of the first player {Mean(Points.Own)}, mates {Mean(Points.Mates)}, rivals {Mean(Points.Rivals)}, "
        + $"none for mates {100.0 * Scoreless.Mates / Matches:0} %, rivals {100.0 * Scoreless.Rivals / Matches:0} %, rest {LongestRest:0.0} s ({LongestRestMatch})";

    private string Percent(int ends) => $"{100.0 * ends / Math.Max(1, Pops + Rescues + Escapes):0}";

    private string Mean(long points) => $"{(double)points / Matches:0.0}";

    private void Play(LocalMatchSettings settings, Action<LocalMatch>? eachTick)
    {
        using var match = new LocalMatch(settings);
        var count = new Counter(match);
        var (halfTime, lastThird) = (match.TimeLeft / 2, match.TimeLeft / 3);
        var boxes = Math.Max(1.0, CountBoxes(match));
        (double? first, double? second) = (null, null);
        uint? leader = null;
        while (!match.IsOver)
        {
            eachTick?.Invoke(match);
            match.Update(Tick);
            count.Update();
            if (leader == null && match.TimeLeft <= halfTime)
                leader = FindWinner(match);
            if (match.TimeLeft <= 2 * lastThird)
                first ??= CountBoxes(match) / boxes;
            if (match.TimeLeft <= lastThird)
                second ??= CountBoxes(match) / boxes;
        }
        var winner = FindWinner(match);
        lock (_lock)
        {
            Matches++;
            Seconds += match.Core.CurrentTime;
            PlayedSeconds += count.Played;
            TrappedSeconds += count.Trapped;
            Traps += count.Traps;
            Pops += count.Pops;
            Rescues += count.Rescues;
            Escapes += count.Escapes;
            FirstPop += count.FirstPop ?? match.Core.CurrentTime;
            GoalsReached += match.TimeLeft > 0.1f ? 1 : 0;
            var atEnd = CountBoxes(match) / boxes;
            BoxesLeft = (BoxesLeft.First + (first ?? atEnd), BoxesLeft.Second + (second ?? atEnd));
            Turned += leader != null && winner != leader ? 1 : 0;
            Draws += match.Ranks[0].Outcome == MatchOutcome.Draw ? 1 : 0;
            var me = match.Core.Players[0];
            var (own, mates, rivals) = (SumPoints(player => player == me), SumPoints(player => player != me && player.Team == me.Team),
                SumPoints(player => player.Team != me.Team));
            Points = (Points.Own + own, Points.Mates + mates, Points.Rivals + rivals);
            Scoreless = (Scoreless.Mates + (mates == 0 ? 1 : 0), Scoreless.Rivals + (rivals == 0 ? 1 : 0));
            FirstSideWins += match.Ranks[0].Outcome == MatchOutcome.Draw ? 0.5 : winner == (uint)match.Core.Players[0].Team ? 1 : 0;
            if (count.LongestRest > LongestRest)
                (LongestRest, LongestRestMatch) = (count.LongestRest, $"{settings.Mode}, map {settings.MapID}, seed {settings.Seed}, {count.LongestRestAt}");
        }

        long SumPoints(Func<Player, bool> counts) => match.Core.Players.Where(counts).Sum(player => match.Core.GetUserScore(player.UID));
    }

    private static int CountBoxes(LocalMatch match) =>
        match.Core.GetTileObjects<TileObject>().Count(static thing => thing is { CanBreak: true, CanPass: false });

    private static uint? FindWinner(LocalMatch match) => (uint)match.Ranks[0].Player.Team;

    private sealed class Counter
    {
        private readonly LocalMatch _match;
        private readonly Dictionary<Player, (System.Numerics.Vector2 Position, float Since)> _rests = [];

        public Counter(LocalMatch match)
        {
            _match = match;
            match.Core.Events.RegisterEventCallback<InBubbledEventData>(_ => Traps++);
            match.Core.Events.RegisterEventCallback<PlayerEscapedEventData>(escape =>
            {
                if (escape.Saviour != null)
                    Rescues++;
                else
                    Escapes++;
            });
            match.Core.Events.RegisterEventCallback<PlayerDeathEventData>(_ =>
            {
                Pops++;
                FirstPop ??= match.Core.CurrentTime;
            });
        }

        public double Played { get; private set; }

        public double Trapped { get; private set; }

        public int Traps { get; private set; }

        public int Pops { get; private set; }

        public int Rescues { get; private set; }

        public int Escapes { get; private set; }

        public float? FirstPop { get; private set; }

        public float LongestRest { get; private set; }

        public string LongestRestAt { get; private set; } = "";

        public void Update()
        {
            var now = _match.Core.CurrentTime;
            foreach (var player in _match.Core.Players)
            {
                if (player.State is Player.PlayerDeadState)
                {
                    _rests.Remove(player);
                    continue;
                }
                Played += Tick;
                Trapped += player.IsInBalloonState ? Tick : 0;
                if (!_rests.TryGetValue(player, out var rest) || !player.CanHandleControl || player.IsInBalloonState || !HasActiveBrain(player)
                    || System.Numerics.Vector2.Distance(rest.Position, player.Position) > 0.3f)
                    _rests[player] = (player.Position, now);
                else if (now - rest.Since > LongestRest)
                    (LongestRest, LongestRestAt) = (now - rest.Since, $"player {player.UID} at {now:0} s");
            }
        }

        private bool HasActiveBrain(Player player) => _match.Core.AIViews.Any(view => view is AIView { IsActive: true } brain && brain.Player == player);
    }
}
