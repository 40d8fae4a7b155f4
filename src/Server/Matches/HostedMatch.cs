using Kiv.Simulation.Referee;
using Kiv.Simulation.World;
using Kiv.Tables.Match;

namespace Kiv.Server;

/// <summary>
/// Runs a <see cref="LocalMatch"/> for remote clients: who is connected, when the match begins, and what each client is sent. Times are the
/// server's wall clock.
/// </summary>
internal sealed partial class HostedMatch : IDisposable
{
    private const long LongestLoadingInMs = 30_000;

    /// <summary>How long a searched match waits for the last players once more than half of the people have loaded.</summary>
    private const long LongestWaitForLastInMs = 10_000;
    private const long PingIntervalInMs = 1000;
    private const long IdleStepInMs = 16;

    /// <summary>A snapshot waits for a tick in which no event is half done, but no longer than this.</summary>
    private const long LongestSnapshotWaitInMs = 1000;
    private const int QuietTicksForSnapshot = 2;
    private const long SnapshotIntervalInMs = 1000;

    private readonly KivServer _server;
    private readonly VerdictWriter _verdicts;
    private readonly MatchSnapshots _snapshots;
    private readonly MatchTally _tally;
    private readonly long _madeAt;
    private readonly bool _hadPeople;
    private readonly Dictionary<int, MatchResult.MatchResultType> _finishes = [];

    /// <summary>The time at which the match began, by the wall clock. Null until all players have loaded.</summary>
    private long? _zero;
    private long? _mostLoadedAt;
    private long _now;
    private long _nextStep;
    private long _nextPing;
    private int _quietTicks = QuietTicksForSnapshot;

    public HostedMatch(KivServer server, MatchOrder order, ulong seed)
    {
        (_server, Order) = (server, order);
        _now = _madeAt = server.WallclockInMs;
        var tables = server.Service<ServedTables>();
        ConfigText = tables.TextOf<InGameConfigTable>();
        ConfigHash = tables.HashOf<InGameConfigTable>();
        Judged = new(new()
        {
            Mode = order.Mode,
            MapID = order.Room.map_id,
            Players = [.. order.Seats.Select(seat => seat.Player with { Slot = (uint)seat.Slot, IsMe = false, IsRemote = !seat.IsBot })],
            Seed = seed,
            Duration = order.Duration,
            StartTime = (GameModesTable.GetTableRow((int)order.Mode)?.IntroDurationInMs ?? 0).MsToSec(),
            SkillSpeeds = order.SkillSpeeds,
            HasCoins = !order.Mode.IsCustomType(),
            Constants = tables.Get<InGameConfigTable>(),
            Log = (message, error) => Debug.LogError($"Match {order.Room.match_id}: {message}: {error}"),
        });
        Viewers.AddRange(order.Seats.Where(seat => !seat.IsBot).Select(seat => new Viewer(this, seat.OpenId, seat, server.FindClient(seat.OpenId))));
        _hadPeople = Viewers.Count > 0;
        Viewers.AddRange(order.Observers.Select(openId => new Viewer(this, openId, null, server.FindClient(openId))));
        _steerings = [.. order.Seats.Select(seat => new Steering(seat, Core.GetPlayerByUID((uint)seat.Slot)!))];
        _verdicts = new(Judged);
        _verdicts.Trapping += player => SteeringOf(player.UID)?.WalkOnInCell(Core, Core.CurrentTimestamp);
        _verdicts.Placed += player => SteeringOf(player.UID)?.Place(Core.CurrentTimestamp);
        _snapshots = new(Judged, order, _verdicts);
        _tally = new(Judged, order);
    }

    public MatchOrder Order { get; }
    public LocalMatch Judged { get; }
    public List<Viewer> Viewers { get; } = [];
    public byte[] ConfigText { get; }
    public byte[] ConfigHash { get; }
    public bool HasStarted => _zero != null;

    /// <summary>The match ends without a result, because of a fault or by <see cref="CallOff"/>.</summary>
    public bool IsBroken { get; private set; }

    /// <summary>A match also ends when only computer players are left.</summary>
    public bool IsOver => Judged.IsOver || !Viewers.Exists(viewer => viewer.Seat != null || !_hadPeople);

    private SingleGameCore Core => Judged.Core;

    private uint MatchTime => (uint)(_now - _zero ?? 0);

    public bool IsDue(long now) => now >= _nextStep;

    /// <summary>Runs the work. An exception ends this match but doesn't affect the others.</summary>
    public void Guard(Action work)
    {
        try
        {
            if (!IsBroken)
                work();
        }
        catch (Exception error)
        {
            IsBroken = true;
            Debug.LogException(error);
        }
    }

    /// <summary>Ends the match without a result, unless it is over already.</summary>
    public void CallOff() => IsBroken |= !IsOver;

    /// <summary>May run on any thread.</summary>
    public void Step(long now)
    {
        var elapsed = now - _now;
        (_now, _nextStep) = (now, now + IdleStepInMs);
        if (_zero == null && (!Viewers.Exists(static viewer => viewer.IsLoading) || HasWaitedEnough()))
        {
            _zero = _nextPing = now;
            Broadcast(DescribeLoading());
        }
        if (_zero is { } zero)
        {
            WatchPresence(elapsed);
            Judged.AdvanceTo(MatchTime.MsToSec(), AfterTick);
            SendMoves();
            if (now >= _nextPing)
                Ping();
            _nextStep = Math.Min(now + 2 * IdleStepInMs, zero + (long)MathF.Ceiling(Judged.NextTickTime * 1000));
        }
        SendSnapshots();
    }

    public SCMatchStart DescribeStart()
    {
        var start = new SCMatchStart
        {
            map_id = Order.Room.map_id, map_hash = MatchMaps.HashOf(Order.Room.map_id), game_config_hash = ConfigHash, duration = Core.GameDuration.SecToMs(),
        };
        start.user_to_slot.AddRange(Order.Seats.Select(seat => new UserToSlotIndex { open_id = seat.OpenId, slot_index = seat.Slot }));
        return start;
    }

    public SCMatchRoomJoined DescribeRoom(Viewer viewer)
    {
        var room = MessageFormat.Read<SCMatchRoomJoined>(MessageFormat.Write(Order.Room));
        (room.slot_index, room.start_soon) = (viewer.Seat?.Slot ?? -1, true);
        return room;
    }

    /// <inheritdoc cref="MatchEnded.SkillUses"/>
    public IReadOnlyDictionary<(uint Player, int SkillId), int> SkillUses => _tally.SkillUses;

    public MatchEnded DescribeEnd() => WithAbsentees(_tally.DescribeEnd(_server.WallclockInMs / 1000)) with { Finishes = _finishes };

    /// <summary>The result for a player who is out for good. Null while the player could still come back, and in a custom match.</summary>
    public MatchEnded? DescribeFinish(Viewer viewer)
    {
        MatchEnded? end = null;
        Guard(() => end = SteeringOf((uint?)viewer.Seat?.Slot) is { } steering && !Order.Mode.IsCustomType() && Judged.HasFinished(steering.Player)
            ? WithAbsentees(_tally.DescribeEnd(_server.WallclockInMs / 1000, viewer.Seat)) : null);
        if (end?.Finisher is { } seat)
            _finishes[seat.Slot] = end.Result.results[seat.Slot].result;
        return end;
    }

    public void AskForSnapshot(Viewer viewer, Client client)
    {
        if (viewer.HasSnapshot || viewer.Client != client)
            viewer.Attach(client);
        viewer.WantsSnapshotSince = _now;
        SteeringOf((uint?)viewer.Seat?.Slot)?.ForgetRequests();
    }

    public void ReportProgress(Viewer viewer, uint progress)
    {
        var before = viewer.Progress;
        viewer.Progress = Math.Clamp(progress, before, 100);
        if (HasStarted || viewer.Progress == before)
            viewer.Send(DescribeLoading());
        else
            Broadcast(DescribeLoading());
    }

    /// <summary>Sends the message to all clients that have their snapshot.</summary>
    public void Broadcast(object message)
    {
        var envelope = SessionEnvelope.Of(message);
        foreach (var viewer in Viewers)
        {
            if (viewer.HasSnapshot)
                viewer.Send(envelope);
        }
    }

    /// <summary>Removes the viewer for good. Returns the result for a player, or null for an observer.</summary>
    public SCMatchResult? Remove(Viewer viewer)
    {
        Viewers.Remove(viewer);
        if (SteeringOf((uint?)viewer.Seat?.Slot) is not { } steering)
            return null;
        _steerings.Remove(steering);
        SCMatchResult? result = null;
        Guard(() =>
        {
            Core.RemovePlayer(steering.Player);
            AssignControl();
            result = _tally.DescribeQuit(_server.WallclockInMs / 1000, steering.Player);
        });
        // If the match is broken, all its viewers are notified together later.
        if (IsBroken)
            Viewers.Add(viewer);
        return result;
    }

    /// <summary>
    /// The price of the next revival in gems. It rises with each one that the player buys in this match, up to the last price in the table.
    /// </summary>
    public int CostOfRevival(int bought) => Core.InGame.ReviveDiamondCost is { Length: > 0 } costs ? costs[Math.Min(bought, costs.Length - 1)] : 0;

    public void Dispose() => Judged.Dispose();

    private bool HasWaitedEnough()
    {
        var people = Viewers.Where(static viewer => viewer.Seat != null).ToList();
        if (!Order.Mode.IsCustomType() && 2 * people.Count(static viewer => viewer.Progress == 100) > people.Count)
            _mostLoadedAt ??= _now;
        return _now - _madeAt > LongestLoadingInMs || _now - _mostLoadedAt > LongestWaitForLastInMs;
    }

    private MatchEnded WithAbsentees(MatchEnded end)
    {
        var absent = Viewers.Where(viewer => viewer.Seat != null && !HasPlayed(viewer)).ToList();
        return end with { Absent = absent.ConvertAll(SlotOf), Excused = absent.FindAll(IsExcused).ConvertAll(SlotOf) };

        static int SlotOf(Viewer viewer) => viewer.Seat!.Slot;
    }

    private void AfterTick()
    {
        foreach (var steering in _steerings)
            steering.NoticePlacing(Core.CurrentTimestamp);
        var messages = _verdicts.Take();
        _quietTicks = messages.Count == 0 ? _quietTicks + 1 : 0;
        foreach (var message in messages)
            Announce(message);
        AnswerLateRequests();
        if (Judged.IsOver)
            _snapshots.Recap().OfType<SCMatchScoreInfo>().ToList().ForEach(Broadcast);
    }

    private void SendSnapshots()
    {
        foreach (var viewer in Viewers)
        {
            if (viewer.WantsSnapshotSince is not { } since || _now < viewer.NextSnapshotAt
                || _quietTicks < QuietTicksForSnapshot && _now - since < LongestSnapshotWaitInMs)
                continue;
            viewer.WantsSnapshotSince = null;
            viewer.HasSnapshot = true;
            viewer.NextSnapshotAt = _now + SnapshotIntervalInMs;
            var snapshot = _snapshots.Describe(Core.HasStarted ? Core.CurrentTimestamp : MatchTime);
            (snapshot.game_config_hash, snapshot.start_time_in_ms) = (ConfigHash, _zero ?? 0);
            foreach (var skill in snapshot.users.Find(user => user.slot_index == viewer.Seat?.Slot)?.active_skills ?? [])
                skill.is_free = viewer.FreeSkills.Contains(skill.skill_id);
            var init = new SCMatchInitData { match_snapshot = snapshot, started = HasStarted };
            if (viewer.RevivalsBought > 0)
                init.next_revive_cost = CostOfRevival(viewer.RevivalsBought);
            viewer.Send(init);
            foreach (var message in _snapshots.Recap())
                viewer.Send(message);
            if (!HasStarted)
                continue;
            viewer.Send(DescribeLoading());
            _nextPing = _now;
        }
    }

    private SCMatchLoadingComplete DescribeLoading()
    {
        var loading = new SCMatchLoadingComplete { completed = HasStarted };
        foreach (var viewer in Viewers.Where(viewer => !HasStarted && viewer is { Seat: not null, Progress: < 100 }))
        {
            loading.pending_clients.Add(viewer.Seat!.Slot);
            loading.progress.Add(viewer.Progress);
        }
        return loading;
    }

    private void Ping()
    {
        _nextPing = _now + PingIntervalInMs;
        var ping = new SCMatchPing { ts = MatchTime, time_reference_ms = (ulong)_zero!.Value };
        foreach (var viewer in Viewers.Where(static viewer => viewer.HasSnapshot))
        {
            viewer.NotePing(_now);
            if (viewer.Seat is { } seat)
                ping.latency.Add(new() { user_id = (uint)seat.Slot, latency_ms = (int)viewer.RoundTripInMs });
        }
        Broadcast(ping);
    }
}
