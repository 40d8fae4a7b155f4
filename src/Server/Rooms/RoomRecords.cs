/*
 * Turns the state of a room into the records that clients receive. A joining player gets the
 * complete room record, which is put together from the smaller ones here: the state of each slot,
 * the settings, the map hash and a full description of each player. A change of readiness sends
 * the slot states again, without the descriptions. A person's description is first built from the
 * account alone, then completed with what the room knows, such as slot, team and ownership.
 */
using Kiv.Simulation.Referee;
using Kiv.Tables.Match;

namespace Kiv.Server;

/// <summary>Converts a room to protocol records.</summary>
internal static class RoomRecords
{
    /// <summary>From so many neighbours, the ratings of the other computer players are taken.</summary>
    private const int Peers = 4;

    public static SCMatchRoomJoined Describe(this Room room, Call call, int slot)
    {
        var joined = new SCMatchRoomJoined { game_mode = room.Mode, match_id = room.Id, slot_index = slot, map_id = room.MapId, map_hash = room.MapHash() };
        joined.scoring_match_type = ModeRules.Get(room.Mode, room.Mode.PlayerCount()).MatchType;
        joined.rotation_skill_info = room.Rotation.Describe();
        var viewer = room.People.FirstOrDefault(seat => seat.Slot == slot);
        // If nobody in the room has this slot, the hot time is described without an account.
        joined.hottime_buff_info = HotTimes.Describe(call, viewer == null ? null : new Account(call, viewer.OpenId));
        joined.slots.AddRange(room.DescribeStates());
        joined.users.AddRange(room.Players.Select(seat => room.Describe(call, seat)));
        joined.custom_config.AddRange(room.DescribeSettings());
        if (room.Seats.Find(seat => seat.Slot == Room.Observing) is { } observer)
            (joined.observer_slot, joined.observer_state) = (room.Describe(call, observer), room.DescribeState(Room.Observing));
        return joined;
    }

    /// <summary>
    /// A random map has no hash of its own, so the array stays empty.
    /// </summary>
    public static byte[] MapHash(this Room room) => room.MapId == CustomConfigTableExtension.CONST_RANDOMMAP_ID ? [] : MatchMaps.HashOf(room.MapId);

    /// <summary>
    /// The position of a setting is its id and the stored value is the chosen index: settings of 2,
    /// 0 become id 0 with index 2 and id 1 with index 0.
    /// </summary>
    public static IEnumerable<CustomMatchConfig> DescribeSettings(this Room room) =>
        room.Settings.Select((index, id) => new CustomMatchConfig { config_id = id, config_index = index });

    /// <summary>
    /// Empty and locked slots are included, so the position in the list is the slot's number.
    /// </summary>
    public static IEnumerable<MatchSlotState> DescribeStates(this Room room) => Enumerable.Range(0, Room.SlotCount).Select(room.DescribeState);

    /// <summary>
    /// An empty slot is locked if the mode has no place for it or if it was closed. With four
    /// players, slot 4 is locked in any case, slot 3 only when closed. Locked slots are still
    /// reported as available.
    /// </summary>
    public static MatchSlotState DescribeState(this Room room, int slot) => room.Seats.Find(seat => seat.Slot == slot) is { } seat
        ? new() { ready = seat.IsReady, detached = seat.IsLost, playing = seat is { HasPlayed: true, IsPresent: false } }
        : new() { available = true, locked = slot >= room.Mode.PlayerCount() || room.ClosedSlots.Contains(slot) };

    public static SCMatchRoomUpdateReady DescribeReadiness(this Room room, params IEnumerable<Seat> changed)
    {
        var update = new SCMatchRoomUpdateReady();
        update.slots.AddRange(room.DescribeStates());
        // The observer is left out here because its state travels in a field of its own, which
        // stays unset when nobody observes.
        update.updated_users.AddRange(changed.Select(seat => seat.Slot).Where(slot => slot != Room.Observing));
        if (!room.IsEmpty(Room.Observing))
            update.observer_state = room.DescribeState(Room.Observing);
        return update;
    }

    public static MatchSlot Describe(this Room room, Call call, Seat seat)
    {
        // A computer player's seat holds a finished record, and the lines below write into that
        // same object. Its level selects the neighbour: level 10 gives 10 % 4 = 2, the third
        // closest. With too few neighbours, the rating stays as it was.
        var user = seat.Bot ?? Describe(new Account(call, seat.OpenId), room.Mode);
        // A computer player has the rating that its name has in the rankings. Those who aren't in them are as good as a neighbour who is near the person.
        if (seat.Bot != null && (Neighbours.Named(call, user.nickname)
            ?? Neighbours.All(call).OrderBy(neighbour => neighbour.GapTo(room.FindPerson(call), room.Mode)).ElementAtOrDefault(user.user_level % Peers))
            is { } neighbour)
            user.ShowRating(neighbour, room.Mode);
        // Within a room, the slot number serves as the uid.
        user.uid = seat.Slot;
        user.team = seat.Team;
        // This marks the owner of the room, while is_leader marks the leader of a party.
        user.leader = seat.OpenId == room.Owner;
        (user.is_party, user.is_leader) = (seat.IsParty, seat.IsPartyLeader);
        return user;
    }

    /// <summary>
    /// Describes the account without its place in a room, which the caller adds. The mode decides
    /// only about the pet and the rating.
    /// </summary>
    public static MatchSlot Describe(Account account, GameMode mode)
    {
        var profile = account.Profile;
        var loadout = account.Get<Loadout>();
        var inventory = account.Inventory;
        var look = account.DescribeCharacter(loadout.Character);
        var user = new MatchSlot
        {
            type = MatchSlotUserType.MUT_USER,
            platform_id = account.OpenId,
            nickname = profile.Nickname,
            user_level = profile.Level,
            profile_image_idx = profile.Image,
            uploaded_picture_url = Album.PhotoOf(account),
            profile_border = profile.Border,
            total_costume_point = InventoryLists.Collection(inventory).total_costume_point,
            character_id = (uint)loadout.Character,
            char_color = look.char_color,
            pet_id = mode.IsPetEnabled() ? loadout.Pet : 0,
            skills = account.DescribeSkills(),
        };
        user.ShowRating(account, mode);
        // The order matters: clients look for each item at the number of its slot, minus one.
        user.parts.AddRange(IdsOf(look.item_hat, look.item_face, look.item_body, look.item_head, look.item_rear, look.item_effect, look.item_probs, null,
            look.item_foothold, look.kill_emoji, look.save_emoji, look.join_emoji, look.mvp_emoji));
        user.bubbles.AddRange(IdsOf(look.item_bubbles));
        user.skill_piece_info.AddRange(account.SuperSkillLevels().Select(skill => new SkillPieceInfo { skill_id = skill.Key, skill_grade = skill.Value }));
        foreach (var (row, holding) in inventory.OfType(EItemType1.kEmoticon))
        {
            var emoticon = new EmoticonInfo { emoticon_id = row.ID };
            if (holding.Expires is { } expires)
                emoticon.emoticon_expires = expires;
            user.emoticon_info.Add(emoticon);
        }
        // Raised once the record is filled, so listeners see all of it and what they add is
        // returned too.
        account.Call.Raise(new SlotDescribed(account, user));
        return user;

        // A missing item becomes -1 instead of being skipped, which keeps later items in place.
        // The null in the list of parts does the same for the eighth slot, so the foothold stays
        // at index 8.
        static IEnumerable<int> IdsOf(params IEnumerable<PbItem?> items) => items.Select(item => item?.item_id ?? -1);
    }
}

/// <summary>A player is about to be shown to a room. Features add their own parts, such as the club and the uploaded picture.</summary>
public sealed record SlotDescribed(Account Account, MatchSlot Slot);
