using Kiv.Tables.Match;

namespace Kiv.Server;

/// <summary>Creates and closes rooms, and lets players join and leave them.</summary>
internal static class RoomLife
{
    private static readonly TimeSpan LongestWay = TimeSpan.FromSeconds(15);

    /// <summary>
    /// How many seconds after losing the connection an owner loses the room, and how many seconds any player keeps the seat.
    /// </summary>
    private const double PatienceWithOwner = 15, PatienceWithGuest = 60;

    /// <summary>A player whose connection was lost in a match keeps the seat for at least this many seconds after it.</summary>
    private const double PatienceAfterMatch = 30;

    /// <summary>The room in which the sender of the request waits, and their seat.</summary>
    public static (Room Room, Seat Seat) Waiting(Call call)
    {
        var room = Room.Of(call.Me) ?? throw new Refusal(EC_GAME_MATCH_NOT_FOUND);
        Refusal.Unless(room.SeatOf(call.Me).IsPresent, EC_GAME_MATCH_ALREADY_STARTED);
        return (room, room.SeatOf(call.Me));
    }

    /// <summary>Gives the player a seat in the room, and redirects the session there.</summary>
    public static Seat Admit(Room room, Account account, int? team = null)
    {
        var slot = room.FreeSlot();
        var seat = new Seat { OpenId = account.OpenId, Slot = slot, Team = team ?? room.TeamFor(slot) };
        room.Seats.Add(seat);
        account.Get<Membership>().RoomId = room.Id;
        Bring(account);
        return seat;
    }

    /// <summary>Redirects the player's session. The room is sent when the client arrives.</summary>
    public static void Bring(Account account)
    {
        var openId = account.OpenId;
        if (account.Client?.Session is { Flavor: "pvp", IsRedirecting: false })
            account.Call.Later(TimeSpan.Zero, call => OnMoved(call, new Moved(new Account(call, openId), "pvp")));
        else
            account.Call.Redirect(account, "pvp");
    }

    /// <summary>Frees the seat, and cancels the countdown of a custom room. A room without people is closed.</summary>
    public static void Remove(Call call, Room room, Seat seat)
    {
        room.Seats.Remove(seat);
        call.Data.Remove<Membership>(seat.OpenId);
        if (seat.Bot == null && new Account(call, seat.OpenId) is { Client: null or { IsLost: true } } absent)
            call.Raise(new SeatLost(absent));
        if (!room.People.Any())
        {
            Close(call, room);
            return;
        }
        var left = new SCMatchRoomSlotLeft();
        if (seat.Slot != Room.Observing)
            (left.slot_index, left.slot) = ((uint)seat.Slot, room.DescribeState(seat.Slot));
        var heir = room.Owner == seat.OpenId ? room.FindHeir() : null;
        if (heir != null)
        {
            (room.Owner, heir.IsReady) = (heir.OpenId, false);
            left.leader_changed = (uint)heir.Slot;
        }
        room.Tell(call, left);
        // From the message above, only the new owner's client learns that the owner is no longer ready. This message is for all others.
        if (heir != null)
            room.Tell(call, room.DescribeReadiness(heir));
        if (call.Find(seat.OpenId)?.Get<Circle>().PartnerId is { } partner && room.Seats.Exists(other => other.OpenId == partner))
            room.Tell(call, DescribePartners(call, room));
        if (room.IsCustom)
            Countdown.CallOff(call, room);
        else
            Replace(call, room, seat);
    }

    public static void SendBack(Account account)
    {
        account.Push(new SCMatchRoomLeft());
        account.Call.Redirect(account, "game");
    }

    public static void Close(Call call, Room room)
    {
        foreach (var seat in room.People)
            call.Data.Remove<Membership>(seat.OpenId);
        call.Data.Remove<Room>(room.Id);
    }

    /// <summary>
    /// Draws a map of this mode for this many players. If there is a choice, it is one on which these people haven't played lately.
    /// </summary>
    public static int DrawMap(Call call, GameMode mode, int players, IEnumerable<string> people)
    {
        var maps = MapsTable.Get()!.Rows
            .Where(map => map.EnableGameMode.Contains((int)mode) && MatchMaps.CapacityOf(map.ID) >= players).Select(map => map.ID).ToList();
        var records = people.Select(openId => new Account(call, openId).Get<MatchRecords>()).ToList();
        var chosen = maps.GroupBy(MatchesSince).MaxBy(static group => group.Key)?.ToList() ?? [];
        return chosen.Count > 0 ? chosen[call.Random.Next(chosen.Count)] : throw new Refusal(EC_GAME_MATCH_INVALID_MAP);

        int MatchesSince(int map) =>
            records.Select(record => record.RecentMaps.IndexOf(map)).Where(static index => index >= 0).DefaultIfEmpty(int.MaxValue).Min();
    }

    /// <summary>
    /// How many players a searched match has. It depends on the map, since the free-for-all has maps for four and for eight.
    /// </summary>
    public static int SizeOf(GameMode mode, int mapId) => Math.Min(mode.PlayerCount(), MatchMaps.CapacityOf(mapId));

    [Listener]
    private static void Open(Call call, MatchFound found)
    {
        var room = new Room
        {
            Id = $"room-{Guid.NewGuid():N}", Mode = (GameMode)found.GameMode, Rotation = SkillRotation.Current(call),
            IsBreaktime = Schedule.IsBreak(call),
        };
        call.Data.Put(room.Id, room);
        var keepsParties = !room.Mode.BreaksUpParty();
        foreach (var party in found.Players.GroupBy(player => player.Party).OrderByDescending(party => party.Count()))
        {
            int? team = room.Mode.IsIndividualMatch() ? null : TeamOfFriend(call, room, [.. party]) ?? room.TeamFor(0, party.Count());
            foreach (var (index, player) in party.Index())
            {
                var account = new Account(call, player.OpenId);
                var seat = account.IsComputer ? Bots.Add(room, account, team) : Admit(room, account, team);
                seat.IsParty = keepsParties && party.Count() > 1;
                seat.IsPartyLeader = seat.IsParty && index == 0;
            }
        }
        if (room.Mode.IsCustomType())
        {
            CustomRooms.SetUp(room);
            return;
        }
        room.MapId = found.MapId ?? DrawMap(call, room.Mode, room.Players.Count(), room.People.Select(seat => seat.OpenId));
        var size = SizeOf(room.Mode, room.MapId);
        var level = (int)found.Players.Average(player => new Account(call, player.OpenId).Profile.Level);
        for (var bot = 0; room.Players.Count() < size; bot++)
            Bots.Add(call, room, (CustomAiMode)found.BotLevel, level, found.BotCharacters.ElementAtOrDefault(bot));
        Bots.FollowForm(call, room);
        var id = room.Id;
        call.Later(LongestWay, later => GiveUpWaiting(later, id));
    }

    /// <summary>The team of a friend who was found for the same match, if it has enough places left.</summary>
    private static int? TeamOfFriend(Call call, Room room, FoundPlayer[] party) => room.Players.FirstOrDefault(seat =>
        room.Players.Count(mate => mate.Team == seat.Team) + party.Length <= room.Mode.TeamMemberCount()
        && party.Any(player => new Account(call, player.OpenId).IsFriendOf(new Account(call, seat.OpenId))))?.Team;

    [Listener]
    private static void RefuseSearch(Call call, SearchAsked asked) => Refusal.If(Room.Of(asked.Account) != null, EC_GAME_MATCH_ALREADY_MATCHED);

    [Listener]
    private static void OnMoved(Call call, Moved moved)
    {
        if (Room.Of(moved.Account) is not { } room)
            return;
        var (seat, isPlaying) = (room.SeatOf(moved.Account), Matches.IsIn(moved.Account));
        if (moved.Flavor != "pvp")
        {
            // A player who enters a room while still on the way back from another one first arrives at "game", and then comes to the new room.
            if (!isPlaying && moved.Account.Client is not { Session.IsRedirecting: true })
                Remove(call, room, seat);
            return;
        }
        seat.IsPresent = !isPlaying;
        if (seat.IsLost)
        {
            seat.IsLost = false;
            room.Tell(call, room.DescribeReadiness(seat), except: seat);
        }
        if (isPlaying)
            return;
        moved.Account.Push(room.Describe(call, seat.Slot));
        moved.Account.Push(DescribePartners(call, room));
        Countdown.BeginWhenAllAreThere(call, room);
    }

    /// <summary>The partners who play in the same team. Custom rooms show none, since their teams change.</summary>
    private static SCMatchRoomJoinComplete DescribePartners(Call call, Room room)
    {
        var message = new SCMatchRoomJoinComplete();
        message.partner_effect_infos.AddRange(
            from seat in room.IsCustom ? [] : room.Players
            let account = call.Find(seat.OpenId)
            where account != null
            from mate in room.Players
            where mate.OpenId == account.Get<Circle>().PartnerId && mate.Team == seat.Team && mate.Slot > seat.Slot
            select new SCMatchRoomJoinComplete.PartnerJoinedEffect
            {
                first_slot = seat.Slot, second_slot = mate.Slot, partner_level = Partnership.Of(account)!.Level.PartnerLevel,
            });
        return message;
    }

    [Listener]
    private static void OnLeft(Call call, LeftRoom left)
    {
        if (Leave(left.Account))
            left.Account.Push(new SCMatchRoomLeft());
    }

    /// <summary>
    /// A player who restarts the game after a crash keeps the seat for the time that reconnecting may take. In a match of a custom room,
    /// the player may also have closed the game, and keeps the seat at least until the match is over. An observer can't return to the match,
    /// and so has only the usual time.
    /// </summary>
    [Listener]
    private static void OnLogout(Call call, LoggedOut logout)
    {
        if (Room.Of(logout.Account) is not { } room || !(logout.IsReplaced || (room.IsCustom && Matches.IsIn(logout.Account))))
        {
            Leave(logout.Account);
            return;
        }
        var seat = room.SeatOf(logout.Account);
        (seat.IsPresent, seat.IsLost) = (false, true);
        if (room.IsCustom)
        {
            Countdown.CallOff(call, room);
            seat.IsReady = false;
            room.Tell(call, room.DescribeReadiness(seat));
        }
        AwaitReturn(call, seat.OpenId, room.Id);
    }

    private static void AwaitReturn(Call call, string openId, string roomId) => call.Later(LongestWay, later =>
    {
        var account = new Account(later, openId);
        if (account.Client is { Session.Flavor: "pvp" } || Room.Of(account)?.Id != roomId)
            return;
        if (Matches.HasSeat(account))
            AwaitReturn(later, openId, roomId);
        // The player may be on the way back, so their client is notified that the room is gone.
        else if (Leave(account))
            SendBack(account);
    });

    /// <summary>
    /// A player who loses the connection keeps the seat for a minute, as in a match. An owner loses the room
    /// sooner, so that the others don't have to wait.
    /// </summary>
    [Listener]
    private static void OnLineChanged(Call call, LineChanged change)
    {
        if (Room.Of(change.Account) is not { } room)
            return;
        var seat = room.SeatOf(change.Account);
        seat.IsLost = change.IsLost;
        // Messages from the time without a connection may have marked the player as lost on their own screen, too.
        room.Tell(call, room.DescribeReadiness(seat), except: change.IsLost ? seat : null);
        if (!change.IsLost || !room.IsCustom)
            return;
        var openId = seat.OpenId;
        AfterSilence(call, openId, PatienceWithOwner, account =>
        {
            if (Room.Of(account) is { } waiting && waiting.Owner == openId)
                CustomRooms.PassOn(account.Call, waiting);
        });
        AfterSilence(call, openId, PatienceWithGuest, account =>
        {
            if (Leave(account))
                SendBack(account);
        }, PatienceAfterMatch);
    }

    /// <summary>
    /// Runs the work when the player has been disconnected for this long, but not if they come back. During a match the seats are
    /// safe, so this waits until the match has ended.
    /// </summary>
    private static void AfterSilence(Call call, string openId, double seconds, Action<Account> work, double afterMatch = 0)
    {
        if (new Account(call, openId) is not { Client: { IsLost: true } client } account)
            return;
        var (silence, isPlaying) = (client.Session.Silence, Matches.IsIn(account));
        if (isPlaying)
            seconds = Math.Max(seconds, silence + afterMatch);
        var left = isPlaying ? 1 : seconds - silence;
        if (left > 0)
            call.Later(TimeSpan.FromSeconds(left), later => AfterSilence(later, openId, seconds, work, afterMatch));
        else
            work(account);
    }

    /// <summary>A player whose connection is lost can still come back to a custom room.</summary>
    [Listener]
    private static void OnMatchQuit(Call call, MatchQuit quit)
    {
        var account = new Account(call, quit.Seat.OpenId);
        if (account.Client is not { IsLost: true } || Room.Of(account) is not { IsCustom: true })
            Leave(account);
    }

    [Listener]
    private static void PassChat(Call call, ChatSaid said)
    {
        if (said.Request.chat_type is not (ChatType.CT_GAMEROOM or ChatType.CT_MATCH_TEAM) || Room.Of(said.Sender) is not { } room)
            return;
        var speaker = room.SeatOf(said.Sender);
        said.PassTo(room.People.Where(seat => said.Request.chat_type == ChatType.CT_GAMEROOM || seat.Team == speaker.Team).Select(seat => seat.OpenId));
    }

    private static bool Leave(Account account)
    {
        if (Room.Of(account) is not { } room)
            return false;
        // Otherwise, players could choose their rivals by leaving, again and again.
        if (!room.IsCustom && !room.Mode.IsAgainstComputer() && room.People.Count() > 1 && account.Client is { IsLost: false })
            Absences.Note(account);
        Remove(account.Call, room, room.SeatOf(account));
        return true;
    }

    /// <summary>Puts a computer player in the place of a player who has left, since the others are waiting for this match.</summary>
    private static void Replace(Call call, Room room, Seat gone)
    {
        var bot = Bots.Add(call, room, CustomAiMode.CAM_NONE, new Account(call, gone.OpenId).Profile.Level);
        (bot.Team, bot.IsReady) = (gone.Team, true);
        Bots.FollowForm(call, room);
        room.Tell(call, new SCMatchRoomSlotJoined { slot = room.DescribeState(bot.Slot), user = room.Describe(call, bot) });
        Countdown.BeginWhenAllAreThere(call, room);
    }

    /// <summary>
    /// Starts the match without the players who haven't arrived. They keep their seats, also in the match, unless they have logged
    /// out. If nobody has arrived, the room is closed.
    /// </summary>
    private static void GiveUpWaiting(Call call, string roomId)
    {
        if (call.Data.Find<Room>(roomId) is not { SecondsLeft: null } room)
            return;
        foreach (var gone in room.People.Where(seat => new Account(call, seat.OpenId).Client == null).ToList())
            Remove(call, room, gone);
        if (room.People.Any(static seat => seat.IsPresent))
        {
            Countdown.BeginWithoutTheOthers(call, room);
            return;
        }
        foreach (var seat in room.People)
            SendBack(new Account(call, seat.OpenId));
        Close(call, room);
    }
}

/// <summary>The room of a player who was away has given up their seat.</summary>
public sealed record SeatLost(Account Account);
