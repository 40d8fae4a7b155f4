/*
 * Handles the requests that change a custom room between matches. Those reserved to the owner go
 * through Owned, and the handlers check a request before they change the room, so a refusal leaves
 * it as it was. Small changes are then told to the room, while larger ones are sent to each person
 * with DescribeConfig, which also contains the receiver's own slot. SetUp must have filled
 * room.Settings before Configure or Play use it. Play marks the people as away, and Return brings
 * them back one by one.
 */
using Kiv.Tables.Characters;
using Kiv.Tables.Match;
using Kiv.Tables.Skills;
using static Kiv.Tables.Match.CustomConfigTableExtension;

namespace Kiv.Server;

/// <summary>The settings of a custom room, the choice of teams, and the return after a match.</summary>
internal static class CustomRooms
{
    private const int UsualPlayTime = 1;

    /// <summary>
    /// The room must already have a seat, since the first one becomes the owner's.
    /// </summary>
    public static void SetUp(Room room)
    {
        (room.Owner, room.MapId) = (room.Seats[0].OpenId, InitMapId((int)room.Mode));
        // The position in this list is the config_id that clients send, so the order matters:
        // Configure writes by that index, and Play reads 0 as the play time and 1 and 2 as the
        // skill speeds.
        room.Settings = [InitPlayTimeId((int)room.Mode, UsualPlayTime), DefaultBepChargeLevelId, DefaultBasicSkillCooltimeId];
    }

    /// <summary>The custom room that the sender of the request owns. Refuses once the countdown has begun.</summary>
    public static (Room Room, Seat Owner) Owned(Call call)
    {
        var (room, seat) = RoomLife.Waiting(call);
        Refusal.Unless(room.IsCustom, EC_GAME_MATCH_NOT_CUSTOM_MATCH);
        Refusal.Unless(room.Owner == seat.OpenId, EC_GAME_MATCH_NOT_LEADER);
        Refusal.If(room.SecondsLeft != null, EC_GAME_MATCH_ALREADY_STARTED);
        return (room, seat);
    }

    /// <summary>Describes the room's match. All players count as away until they come back from the result.</summary>
    public static MatchOrder Play(Room room, MatchOrder order)
    {
        // Ends the countdown, so that Owned accepts changes again after the match.
        room.SecondsLeft = null;
        foreach (var seat in room.People)
            (seat.IsPresent, seat.IsReady, seat.HasPlayed) = (false, false, true);
        // Seats that aren't among the players are the observers. The play time is divided by 1000,
        // so a value of 180000 gives 180, and it stays null if the mode doesn't have the chosen
        // one.
        return order with
        {
            Observers = [.. room.Seats.Except(room.Players).Select(seat => seat.OpenId)],
            Duration = GetPlayTimeData((int)room.Mode, room.Settings[0])?.Value / 1000f,
            SkillSpeeds = (room.Settings[1], room.Settings[2]),
        };
    }

    /// <summary>
    /// Makes another player the owner, since the current one can't be reached. The old owner keeps the seat, but an observer loses it, since
    /// only the owner may watch.
    /// </summary>
    public static void PassOn(Call call, Room room)
    {
        // Without an heir who can be reached, the room keeps its owner.
        if (room.FindHeir() is not { IsLost: false } heir)
            return;
        if (room.Seats.Find(seat => seat.OpenId == room.Owner) is { Slot: Room.Observing } observer)
        {
            RoomLife.Remove(call, room, observer);
            RoomLife.SendBack(new Account(call, observer.OpenId));
            return;
        }
        // Must come before the change of owner, because CallOff looks up room.Owner to take back
        // the readiness that Start gave. The heir is then made unready too, since an owner gets
        // ready only by starting.
        Countdown.CallOff(call, room);
        (room.Owner, heir.IsReady) = (heir.OpenId, false);
        foreach (var seat in room.People.Where(static seat => seat.IsPresent))
            new Account(call, seat.OpenId).Push(DescribeConfig(call, room, seat));
    }

    [Handler]
    private static SCStayInMatch Return(Call call, CSStayInMatch request)
    {
        var room = Room.Of(call.Me);
        // The pattern also refuses a player without a room, so the room isn't null below.
        Refusal.Unless(room is { IsCustom: true } && !Matches.IsIn(call.Me), EC_GAME_MATCH_CANNOT_STAY);
        Usage.NoteDelays(call, request.tcp_stats, request.udp_stats);
        var seat = room.SeatOf(call.Me);
        (seat.IsPresent, seat.IsLost) = (true, false);
        room.Tell(call, room.DescribeReadiness(seat), except: seat);
        // The client still has the settings from before the match, and the owner may have changed them in the meantime.
        call.Push(DescribeConfig(call, room, seat));
        return new() { room_info = room.Describe(call, seat.Slot) };
    }

    [Handler]
    private static SCMatchUpdateConfig Configure(Call call, CSMatchUpdateConfig request)
    {
        var (room, owner) = Owned(call);
        // The comparison must be made before room.Mode is overwritten, and so must hadTeams below.
        var (mode, isNewMode) = (request.game_mode, request.game_mode != room.Mode);
        // The current mode is accepted without a look at the list, so an owner can always change
        // the map or the settings alone.
        Refusal.Unless(!isNewMode || AvailableGameModeIdentifiers(KivServer.ContentVersion).Contains((int)mode), EC_CUSTOM_INVALID_GAME_MODE);
        Refusal.If(room.Players.Count() > mode.PlayerCount(), EC_CUSTOM_TOO_MANY_PLAYERS);
        Refusal.If(GetData((int)mode, request.map_id) == null, EC_GAME_MATCH_INVALID_MAP_ID_TO_GAME_MODE);
        var hadTeams = !room.Mode.IsIndividualMatch();
        (room.Mode, room.MapId) = (mode, request.map_id);
        // Settings that the new mode doesn't offer are passed over without an error, and unknown
        // ids never reach the index.
        foreach (var config in request.configs.Where(config => IsOffered(mode, config)))
            room.Settings[config.config_id] = config.config_index;
        // Done even if the request contains no play time, because the stored one may come from the
        // previous mode.
        room.Settings[0] = InitPlayTimeId((int)mode, room.Settings[0]);
        if (isNewMode)
        {
            // Both steps depend on room.Mode, which is already the new one: it decides the teams
            // and whether colours tell players apart.
            Reseat(room, hadTeams);
            Bots.Paint(call, room);
        }
        // The owner gets the same description as the reply. People who are still away get theirs
        // in Return.
        foreach (var guest in room.People.Where(seat => seat != owner && seat.IsPresent))
            new Account(call, guest.OpenId).Push(DescribeConfig(call, room, guest));
        return DescribeConfig(call, room, owner);
    }

    /// <summary>The reply has no field for an error. After a refused change it contains the old team again.</summary>
    [Handler]
    private static SCMatchRoomUpdateTeam ChangeTeam(Call call, CSMatchChangeTeam request)
    {
        if (Room.Of(call.Me) is not { } room)
            return new() { slot_index = Room.Observing };
        var seat = room.SeatOf(call.Me);
        // Filled with the old slot and team before anything changes, because this is also the
        // answer to a refusal.
        var update = new SCMatchRoomUpdateTeam { slot_index = seat.Slot, team = seat.Team };
        if (!room.IsCustom || seat.IsReady || !seat.IsPresent || !TryChangeTeam(room, seat, request.team))
            return update;
        // slot_index is still the old slot here. A former observer is new to the slots, so the
        // others need the new slot, its state and the player. An owner who leaves slot 3 to watch
        // is announced with slot 3 and the team Observing.
        if (update.slot_index == Room.Observing)
        {
            update.slot_index = seat.Slot;
            update.slot = room.DescribeState(seat.Slot);
            update.user = room.Describe(call, seat);
        }
        update.team = seat.Team;
        room.Tell(call, update, except: seat);
        return update;
    }

    /// <summary>Closes an empty slot, or opens a closed one.</summary>
    [Handler]
    private static void ToggleSlot(Call call, CSToggleMatchSlot request)
    {
        var (room, _) = Owned(call);
        var slot = EmptySlot(room, request.slot);
        // Remove returns false if the slot wasn't closed, and only then is it added, so each
        // request turns the state around.
        if (!room.ClosedSlots.Remove(slot))
            room.ClosedSlots.Add(slot);
        TellState(call, room, slot);
    }

    /// <summary>Slots are also the players' numbers, so everybody is sent the whole room again.</summary>
    [Handler]
    private static void MoveToSlot(Call call, CSMoveMatchSlot request)
    {
        var (room, seat) = RoomLife.Waiting(call);
        var (from, to) = (seat.Slot, EmptySlot(room, request.new_slot));
        Refusal.If(!room.IsCustom || from == Room.Observing || room.ClosedSlots.Contains(to), EC_GAME_MATCH_INVALID_SLOT);
        Refusal.If(seat.IsReady || room.SecondsLeft != null, EC_GAME_MATCH_ALREADY_STARTED);
        seat.Slot = to;
        // Without teams to choose, the team follows from the slot. In other modes the player keeps
        // the team and only the slot changes.
        if (room.Mode.IsIndividualMatch())
            seat.Team = room.TeamFor(to);
        foreach (var present in room.People.Where(static seat => seat.IsPresent))
            new Account(call, present.OpenId).Push(DescribeConfig(call, room, present));
        // Two slots have changed: the old one is now empty and the new one is taken.
        TellState(call, room, from);
        TellState(call, room, to);
    }

    [Handler]
    private static SCMatchKickUser Kick(Call call, CSMatchKickUser request)
    {
        var (room, owner) = Owned(call);
        // Only players are searched, so an observer can't be removed this way, nor can owners
        // remove themselves.
        var kicked = room.Players.FirstOrDefault(seat => seat.Slot == request.slot && seat != owner) ?? throw new Refusal(EC_GAME_MATCH_INVALID_SLOT);
        if (kicked.Bot == null)
        {
            var account = new Account(call, kicked.OpenId);
            account.Push(new SCMatchKickUser { slot = kicked.Slot });
            RoomLife.SendBack(account);
        }
        RoomLife.Remove(call, room, kicked);
        return new() { slot = kicked.Slot };
    }

    [Handler]
    private static SCMatchAddAi AddBot(Call call, CSMatchAddAi request)
    {
        var (room, _) = Owned(call);
        Refusal.If(room.IsFull, EC_GAME_MATCH_FULL);
        // The fixed difficulty gives the bot level 5. The owner's level only influences which
        // computer player is chosen and the level it shows.
        var bot = Bots.Add(call, room, CustomAiMode.CAM_NORMAL, call.Me.Profile.Level);
        // Start demands that everybody except the owner is ready, and a computer player can't send
        // that request.
        bot.IsReady = true;
        room.Tell(call, new SCMatchRoomSlotJoined { slot = room.DescribeState(bot.Slot), user = room.Describe(call, bot) });
        return new();
    }

    [Handler]
    private static SCMatchChangeAi ChangeBot(Call call, CSMatchChangeAi request)
    {
        var (room, _) = Owned(call);
        var seat = room.Seats.Find(seat => seat.Slot == request.slot_index && seat.Bot != null) ?? throw new Refusal(EC_GAME_MATCH_INVALID_SLOT);
        var (character, skills) = (CharacterTable.GetTableRow((int)request.character_id), request.skills);
        // The pattern fails for null as well, so an unknown character is refused and the row can
        // be used below.
        Refusal.Unless(character is { IsGuestStar: false, ContentsVersion: <= KivServer.ContentVersion }, EC_CUSTOM_INVALID_CHAR_ID);
        Refusal.Unless(request.ai_mode is >= CustomAiMode.CAM_EASY and <= CustomAiMode.CAM_HARD, EC_CUSTOM_INVALID_AI_MODE);
        // The current team is accepted without asking HasTeam, so the other values can be changed
        // alone.
        Refusal.Unless(request.team == seat.Team || room.HasTeam(request.team), EC_CUSTOM_INVALID_TEAM_IDX);
        Refusal.Unless(skills != null && Bots.Skills(ESkillClassType.kSuperSkill).Contains(skills.super_skill), EC_CUSTOM_INVALID_SUPER_SKILL);
        // Intersect returns different values only, so the same skill twice, such as 7 and 7, gives
        // 1 and is refused.
        Refusal.Unless(skills.skills.Count == 2 && skills.skills.Intersect(Bots.Skills(ESkillClassType.kNormalSkill)).Count() == 2, EC_SKILL_INVALID_ID);
        var bot = seat.Bot!;
        seat.Team = request.team;
        seat.BotLevel = Bots.LevelOf(request.ai_mode);
        bot.ai_level_of_difficulty = request.ai_mode;
        bot.skills = new() { super_skill = skills.super_skill };
        bot.skills.skills.AddRange(skills.skills);
        bot.character_id = request.character_id;
        bot.profile_image_idx = Profile.PictureOf(character.ID);
        room.Tell(call, new SCMatchRoomAiData { slot = room.DescribeState(seat.Slot), user = room.Describe(call, seat) });
        return new();
    }

    private static int EmptySlot(Room room, uint slot)
    {
        // The range is checked while the number is still unsigned: 4294967295 is refused here,
        // while after the cast it would be -1. Whether the slot is closed is left to the callers,
        // since ToggleSlot has to open closed ones.
        Refusal.Unless(slot < room.Mode.PlayerCount() && room.IsEmpty((int)slot), EC_GAME_MATCH_INVALID_SLOT);
        return (int)slot;
    }

    private static void TellState(Call call, Room room, int slot) =>
        room.Tell(call, new SCMatchRoomUpdateSlot { slot_index = slot, slot = room.DescribeState(slot) });

    private static bool IsOffered(GameMode mode, CustomMatchConfig config) => (EConfigType)config.config_id switch
    {
        EConfigType.kGamePlayTime => GetPlayTimeData((int)mode, config.config_index) != null,
        EConfigType.kSuperSkillCoolTimeRatio or EConfigType.kSkillCoolTimeRatio => GetData((EConfigType)config.config_id, config.config_index) != null,
        _ => false,
    };

    /// <summary>
    /// Allows three moves: the owner goes to watch, an observer takes a free slot before the
    /// countdown, or a player joins another team of the mode. Anything else returns false and
    /// leaves the seat unchanged.
    /// </summary>
    private static bool TryChangeTeam(Room room, Seat seat, int team)
    {
        var isObserver = seat.Slot == Room.Observing;
        // An observer who returns gets the team that belongs to the free slot, not the one asked
        // for. The tuple works out both values before it assigns them, so both calls of FreeSlot
        // see the same free slot.
        if (team == Room.Observing && !isObserver && seat.OpenId == room.Owner)
            (seat.Slot, seat.Team) = (Room.Observing, Room.Observing);
        else if (team >= 0 && isObserver && !room.IsFull && room.SecondsLeft == null)
            (seat.Slot, seat.Team) = (room.FreeSlot(), room.TeamFor(room.FreeSlot()));
        else if (!isObserver && room.HasTeam(team))
            seat.Team = team;
        else
            return false;
        return true;
    }

    /// <summary>
    /// Gives all players new slots after a change of mode, since each mode has its own slots and
    /// teams. If possible, players stay in their team.
    /// </summary>
    private static void Reseat(Room room, bool keepsTeams)
    {
        var players = room.Players.OrderBy(seat => seat.Slot).ToList();
        // The players are taken out first, so that HasPlaceIn below counts only those who have
        // been placed again. Observers stay.
        room.Seats.RemoveAll(players.Contains);
        room.ClosedSlots.Clear();
        // Closes the gaps in the old order: players on slots 1, 4 and 6 get 0, 1 and 2.
        foreach (var (slot, seat) in players.Index())
            seat.Slot = slot;
        // Those who can stay in their team are placed first. If each team has two places and three
        // players were in team 0, the two with the lowest slots stay, and the third gets a team in
        // the next loop. After a mode without teams, everybody waits for that loop.
        foreach (var seat in players)
            if (keepsTeams && room.HasPlaceIn(seat.Team))
                room.Seats.Add(seat);
        foreach (var seat in players.Except(room.Seats).ToList())
        {
            seat.Team = room.TeamFor(seat.Slot);
            room.Seats.Add(seat);
        }
        // The two loops add the players out of order, so the seats are sorted by slot again.
        room.Seats.Sort(static (one, other) => one.Slot.CompareTo(other.Slot));
    }

    /// <summary>
    /// Only my_slot_index depends on the receiver, which is why each person is sent a separate
    /// description. Observers don't appear among the users.
    /// </summary>
    private static SCMatchUpdateConfig DescribeConfig(Call call, Room room, Seat receiver)
    {
        var config = new SCMatchUpdateConfig { game_mode = room.Mode, map_id = room.MapId, map_hash = room.MapHash(), my_slot_index = receiver.Slot };
        config.configs.AddRange(room.DescribeSettings());
        config.slots.AddRange(room.DescribeStates());
        config.users.AddRange(room.Players.Select(seat => room.Describe(call, seat)));
        return config;
    }
}
