/*
 * Takes a room from readiness to the start of its match. Begin sets SecondsLeft and runs Tick,
 * which calls itself again every second until 0 is reached and StartMatch hands the match over.
 * SecondsLeft is null while no countdown runs. Each Begin also raises CountdownNumber, so a new
 * countdown replaces the old one, whose next tick finds another number and stops. Rooms of
 * searched matches begin by themselves and hurry when everybody is ready, while a custom room
 * begins when its owner asks.
 */
using Kiv.Simulation.Referee;
using Kiv.Tables.Match;

namespace Kiv.Server;

/// <summary>The players' readiness, the countdown to the start, and the start of the match.</summary>
internal static class Countdown
{
    /// <summary>
    /// From CommittedFrom seconds on, players can't take back their readiness, all computer players
    /// get ready, and clients are sent CDT_START instead of CDT_READY.
    /// </summary>
    private const int TimeToChoose = 20, TimeToChooseAlone = 12, CommittedFrom = 3;
    /// <summary>
    /// Drawn again on each tick for each computer player who isn't ready yet, so after two ticks
    /// about 64% are ready (1 - 0.6 * 0.6).
    /// </summary>
    private const double BotReadyChance = 0.4;

    /// <summary>Used for searched matches. A custom room waits for its owner instead.</summary>
    public static void BeginWhenAllAreThere(Call call, Room room)
    {
        if (room.IsCustom)
            return;
        // Only people are waited for. Until the last of them is present, the room is just told
        // that players are still joining.
        if (room.SecondsLeft == null && room.People.All(seat => seat.IsPresent))
            Begin(call, room, IsForOne(room) ? TimeToChooseAlone : TimeToChoose);
        else if (room.SecondsLeft == null)
            room.Tell(call, new SCCountDown { type = CountDownType.CDT_JOIN });
        HurryWhenAllAreReady(call, room);
    }

    public static void BeginWithoutTheOthers(Call call, Room room)
    {
        // Doesn't check who is present, but leaves a countdown that is already running alone.
        if (room.SecondsLeft == null)
            Begin(call, room, TimeToChoose);
    }

    /// <summary>A player who is alone with computer players gets more time after each choice, since nobody has to wait.</summary>
    public static void GiveTime(Room room)
    {
        // Changes the number without a new Begin, so the running ticks go on: with 7 seconds left
        // it becomes 12, and the next tick announces 11. In the last 3 seconds nothing is added,
        // and null matches neither bound.
        if (!room.IsCustom && IsForOne(room) && room.SecondsLeft is > CommittedFrom and < TimeToChooseAlone)
            room.SecondsLeft = TimeToChooseAlone;
    }

    public static void CallOff(Call call, Room room)
    {
        if (room.SecondsLeft == null)
            return;
        // The owner must still have a seat here. Start made the owner ready, so that is taken
        // back, and the null stops the tick that is still pending.
        var owner = room.Seats.Find(seat => seat.OpenId == room.Owner)!;
        (room.SecondsLeft, owner.IsReady) = (null, false);
        room.Tell(call, room.DescribeReadiness(owner));
        room.Tell(call, new SCCountDown { type = CountDownType.CDT_STAY });
    }

    [Handler]
    private static SCToggleMatchReady ToggleReady(Call call, CSToggleMatchReady request)
    {
        var (room, seat) = RoomLife.Waiting(call);
        Refusal.If(seat.OpenId == room.Owner, EC_GAME_MATCH_INVALID_SLOT);
        // Getting ready is still possible in the last seconds, but taking it back isn't. Without a
        // countdown the comparison with null is false, so players in a waiting room can change
        // their mind freely.
        Refusal.If(seat.IsReady && room.SecondsLeft <= CommittedFrom, EC_GAME_MATCH_ALREADY_STARTED);
        seat.IsReady = !seat.IsReady;
        room.Tell(call, room.DescribeReadiness(seat));
        HurryWhenAllAreReady(call, room);
        return new();
    }

    [Handler]
    private static SCMatchStart Start(Call call, CSMatchStart request)
    {
        var (room, owner) = CustomRooms.Owned(call);
        Refusal.Unless(room.Seats.TrueForAll(seat => seat.IsReady || seat == owner), EC_GAME_MATCH_NOT_READY);
        Refusal.Unless(StartCondition.IsMet(room.Mode, [.. room.Players.Select(seat => new StartCondition.Member(seat.Team, true, seat.Bot == null))]),
            EC_GAME_MATCH_NOT_ENOUGH_PARTICIPANTS);
        // A random map is drawn only in StartMatch, for the number of players at that time, so
        // there is no capacity to check yet.
        Refusal.If(room.MapId != CustomConfigTableExtension.CONST_RANDOMMAP_ID && room.Players.Count() > MatchMaps.CapacityOf(room.MapId),
            EC_CUSTOM_TOO_MANY_PLAYERS);
        owner.IsReady = true;
        room.Tell(call, room.DescribeReadiness(owner));
        Begin(call, room, CommittedFrom);
        return new() { result = EC_GAME_MATCH_READY_TO_START };
    }

    private static void HurryWhenAllAreReady(Call call, Room room)
    {
        // Without a countdown the comparison is false, so this can only shorten one that runs.
        // People who are lost or not present don't hold up the others.
        if (!room.IsCustom && room.SecondsLeft > CommittedFrom && room.People.All(seat => seat.IsReady || seat.IsLost || !seat.IsPresent))
            Begin(call, room, CommittedFrom);
    }

    private static bool IsForOne(Room room) => room.People.Count() == 1;

    private static void Begin(Call call, Room room, int seconds)
    {
        // Tick takes one off at once, hence the extra second: Begin with 3 stores 4, and the first
        // tick announces 3.
        room.SecondsLeft = seconds + 1;
        Tick(call, room.Id, ++room.CountdownNumber);
    }

    private static void Tick(Call call, string roomId, int number)
    {
        // The room is looked up again on every tick, because it may have been closed since the
        // last one, or its countdown called off or replaced.
        if (call.Data.Find<Room>(roomId) is not { SecondsLeft: not null } room || room.CountdownNumber != number)
            return;
        var left = (room.SecondsLeft -= 1).Value;
        var turning = room.Seats.FindAll(seat =>
            !seat.IsReady && seat.Bot != null && (left <= CommittedFrom || call.Random.NextDouble() < BotReadyChance));
        turning.ForEach(seat => seat.IsReady = true);
        if (turning.Count > 0)
            room.Tell(call, room.DescribeReadiness(turning));
        room.Tell(call, new SCCountDown { type = left <= CommittedFrom ? CountDownType.CDT_START : CountDownType.CDT_READY, count = (uint)left });
        // 0 is still announced, and the match starts in the same call.
        if (left > 0)
            call.Later(TimeSpan.FromSeconds(1), later => Tick(later, roomId, number));
        else
            StartMatch(call, room);
    }

    private static void StartMatch(Call call, Room room)
    {
        // A player who is in another match would stop the start for everybody.
        foreach (var busy in room.People.Where(seat => Matches.IsIn(new Account(call, seat.OpenId))).ToList())
            RoomLife.Remove(call, room, busy);
        // The removals above may have left nobody to play, or no countdown.
        if (!room.People.Any() || room.SecondsLeft == null)
            return;
        var described = room.Describe(call, Room.Observing);
        described.map_id = room.MapId != CustomConfigTableExtension.CONST_RANDOMMAP_ID ? room.MapId
            : RoomLife.DrawMap(call, room.Mode, room.Players.Count(), room.People.Select(seat => seat.OpenId));
        // Must follow the choice of the map, so that the hash belongs to the map that was drawn.
        described.map_hash = MatchMaps.HashOf(described.map_id);
        List<MatchSeat> seats = [.. room.Players.OrderBy(seat => seat.Slot).Select(seat => new MatchSeat(seat.Slot, seat.OpenId, Equip(call, room, seat))
        {
            Boosts = seat.Bot == null ? [.. HotTimes.BoostsFor(new Account(call, seat.OpenId))] : [],
        })];
        var order = new MatchOrder(described, seats) { IsBreaktime = room.IsBreaktime };
        // Play keeps a custom room for the return of its players and resets it before the match
        // starts. The room of a searched match is closed afterwards.
        Matches.Start(call, room.IsCustom ? CustomRooms.Play(room, order) : order);
        if (!room.IsCustom)
            RoomLife.Close(call, room);
    }

    private static MatchPlayer Equip(Call call, Room room, Seat seat) =>
        seat.Bot != null ? Bots.Equip(seat, room.Mode) : Equipment.Equip(new Account(call, seat.OpenId), seat, room);
}
