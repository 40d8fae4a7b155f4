using System.Numerics;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Simulation.Referee;

namespace Kiv.Bench;

/// <summary>What happened in one match. It is read from the board and the event bus, so it doesn't depend on how computer players think.</summary>
internal sealed class PlayedMatch
{
    private const float Tick = 1 / 60f, LongRest = 3, RestRange = 0.3f;

    /// <summary>A player who has carried a flag for so many seconds when the match ends should have been home.</summary>
    private const float TimeToCarry = 10;

    private readonly LocalMatch _match;
    private readonly Dictionary<Player, Rest> _rests = [];
    private readonly Dictionary<Player, float> _carriers = [];
    private float _lastPop;

    private PlayedMatch(LocalMatch match)
    {
        _match = match;
        var events = match.Core.Events;
        events.RegisterEventCallback<InBubbledEventData>(OnTrap);
        events.RegisterEventCallback<PlayerEscapedEventData>(escape => _ = escape.Saviour != null ? Rescues++ : Escapes++);
        events.RegisterEventCallback<PlayerDeathEventData>(_ =>
        {
            Pops++;
            EndQuiet();
        });
        events.RegisterEventCallback<PlayerFlagStateChangedEventData>(carrier =>
        {
            if (!carrier.HasFlag)
                _carriers.Remove(carrier.Player);
            else if (_carriers.TryAdd(carrier.Player, Now))
                Carries++;
        });
        events.RegisterEventCallback<FlagBaseStateChangedEventData>(goal =>
        {
            if (goal.Player != null && _carriers.Remove(goal.Player, out var since))
                (CarriesHome, SecondsHome) = (CarriesHome + 1, SecondsHome + Now - since);
        });
    }

    public float Seconds { get; private set; }

    public int Pops { get; private set; }

    public int Rescues { get; private set; }

    public int Escapes { get; private set; }

    /// <summary>
    /// How often players were trapped by nobody's water but their own. Those who were held still couldn't get away, such as runners in tag whom a hunter has
    /// just caught, so they don't count.
    /// </summary>
    public int OwnTraps { get; private set; }

    /// <summary>How often players were trapped by water of their team-mates, but not of rivals.</summary>
    public int MatesTraps { get; private set; }

    public int RivalsTraps { get; private set; }

    /// <summary>How often team-mates' water trapped the first player.</summary>
    public int PersonTrapsByMates { get; private set; }

    /// <summary>When the first player was popped, or else the length of the match.</summary>
    public float FirstPop { get; private set; }

    /// <summary>The longest time without a pop.</summary>
    public float LongestQuiet { get; private set; }

    /// <summary>Whether the match ended before its time was over.</summary>
    public bool IsGoalReached { get; private set; }

    public double TrappedSeconds { get; private set; }

    /// <summary>For how long players could walk, summed up. So are the next two.</summary>
    public double FreeSeconds { get; private set; }

    public double StillSeconds { get; private set; }

    /// <summary>How long players rested without a reason after the first three seconds of each rest.</summary>
    public double RestSeconds { get; private set; }

    /// <summary>The longest time for which a player who could walk rested without a reason, and where to see it.</summary>
    public (float Seconds, string Place) LongestRest { get; private set; } = (0, "");

    /// <summary>How often somebody carried a flag, an acorn or a ball.</summary>
    public int Carries { get; private set; }

    /// <summary>How many carries ended because a rival trapped the player.</summary>
    public int CarriesEnded { get; private set; }

    public int CarriesHome { get; private set; }

    /// <summary>How long the carries took that ended at home, summed up.</summary>
    public double SecondsHome { get; private set; }

    /// <summary>1 if the first player's side won, and 0.5 after a draw.</summary>
    public double Success { get; private set; }

    public bool IsDraw { get; private set; }

    private float Now => _match.Core.PlayTime;

    public static PlayedMatch Play(LocalMatchSettings settings, Action<LocalMatch>? eachTick = null)
    {
        using var match = new LocalMatch(settings);
        var played = new PlayedMatch(match);
        while (!match.IsOver)
        {
            eachTick?.Invoke(match);
            match.Update(Tick);
            match.Core.Players.ForEach(played.Watch);
        }
        played.End(settings);
        return played;
    }

    private void OnTrap(InBubbledEventData trap)
    {
        var owners = trap.BurstInvokePlayers.Select(_match.Core.GetPlayerByUID).OfType<Player>().ToList();
        var isByRival = owners.Exists(owner => owner.Team != trap.TargetPlayer.Team);
        if (isByRival)
            RivalsTraps++;
        else if (owners.Exists(owner => owner != trap.TargetPlayer))
            (MatesTraps, PersonTrapsByMates) = (MatesTraps + 1, PersonTrapsByMates + (trap.TargetPlayer == _match.Core.Players[0] ? 1 : 0));
        else if (owners.Count > 0 && !trap.TargetPlayer.HasDisableMove)
            OwnTraps++;
        if (_carriers.Remove(trap.TargetPlayer) && isByRival)
            CarriesEnded++;
    }

    private void EndQuiet()
    {
        if (_lastPop == 0)
            FirstPop = Now;
        LongestQuiet = Math.Max(LongestQuiet, Now - _lastPop);
        _lastPop = Now;
    }

    private void Watch(Player player)
    {
        TrappedSeconds += player.IsInBalloonState ? Tick : 0;
        if (player.State is not Player.PlayerNeutralState || !player.CanHandleControl)
        {
            _rests.Remove(player);
            return;
        }
        FreeSeconds += Tick;
        var rest = _rests.GetValueOrDefault(player, new(player.Position, player.Position, Now));
        StillSeconds += rest.Last == player.Position ? Tick : 0;
        if (Vector2.Distance(rest.Position, player.Position) > RestRange || HasReasonToRest(player))
            rest = new(player.Position, player.Position, Now);
        _rests[player] = rest with { Last = player.Position };
        var seconds = Now - rest.Since;
        RestSeconds += seconds > LongRest ? Tick : 0;
        if (seconds > LongestRest.Seconds)
            LongestRest = (seconds, $"player {player.UID} at {Now:0} s");
    }

    /// <summary>Whether the player holds a zone, or a bubble's water could come to this cell or the next one.</summary>
    private bool HasReasonToRest(Player player)
    {
        var cell = player.TargetCoord;
        return _match.Core.GetAllBubbles().Any(bubble =>
            {
                var (x, y) = (Math.Abs(bubble.Coordinate.X - cell.X), Math.Abs(bubble.Coordinate.Y - cell.Y));
                return Math.Min(x, y) <= 1 && Math.Max(x, y) <= bubble.Power + 1;
            })
            || _match.Core.DominionInfo?.Zones.Any(zone =>
                cell.X >= zone.LeftBottom.X && cell.X <= zone.RightTop.X && cell.Y >= zone.LeftBottom.Y && cell.Y <= zone.RightTop.Y) == true;
    }

    private void End(LocalMatchSettings settings)
    {
        EndQuiet();
        Seconds = Now;
        IsGoalReached = _match.TimeLeft > 0.1f;
        Carries -= _carriers.Values.Count(since => Now - since < TimeToCarry);
        LongestRest = LongestRest with { Place = $"map {settings.MapID}, seed {settings.Seed}, {LongestRest.Place}" };
        var outcome = _match.Ranks.First(rank => rank.Player == _match.Core.Players[0]).Outcome;
        (IsDraw, Success) = (outcome == MatchOutcome.Draw, outcome switch { MatchOutcome.Win => 1, MatchOutcome.Draw => 0.5, _ => 0 });
    }

    /// <summary>Where a player rests, where they were in the last tick, and since when.</summary>
    private readonly record struct Rest(Vector2 Position, Vector2 Last, float Since);
}
