/*
 * Applies each server push to the room container in the match's custom data, which the handlers
 * reach through Room and Held. OnMatchRoomJoined resets that data and fills the room; the later
 * handlers change single slots, the settings or the observer's seat. Seat and Vacate keep
 * PlayerCount in step with the occupied slots, so players should enter and leave through them.
 * SortingViewIndex then updates UIDs and IndexTypeSlots, and SortedPlayerSlotByPlacedIndex follows
 * once the slots are final. Change and IndexAndSort bundle these closing steps, the first without
 * indexing.
 */
using Kiv.Simulation.Referee;
using Kiv.Tables.Match;

namespace Kiv.Client.Models;

public static partial class MatchData
{
    public sealed partial class Manager
    {
        /// <summary>Handlers that apply the server's pushes to the room. They skip records for slots that don't exist.</summary>
        internal static class Callbacks
        {
            private static CustomDataDef Held => DataManager.Match.CustomData;

            /// <summary>
            /// SetMode changes only the room, so this is where the Mode field catches up with it.
            /// </summary>
            public static void OnSetState(EStageID _) => Held.Mode.Value = Room.Mode;

            public static void OnCountDown(SCCountDown message) => Held.CountDown.Value = new StMatchCountDown(true, (int)message.count, message.type);

            public static void OnMatchStart(SCMatchStart message)
            {
                // A failed start leaves the room and its backup as they were.
                if (message.result != ErrorCode.EC_OK)
                    return;
                // Only the first start in a room does the full refresh, which also removes empty
                // slots from IndexTypeSlots. Joining a room resets the flag.
                if (!Held.DoneRearrange)
                {
                    Held.DoneRearrange.Value = true;
                    SortingViewIndex(Room.Slots, isAllRefresh: true);
                }
                if (message.ShouldSerializemap_hash() && message.ShouldSerializemap_id())
                    SetMap(message.map_hash, message.map_id);
                // Objects with both fields are computer players. With a controllable_user of 2,
                // IsAIMine becomes true on the client whose PlayerIndex is 2 and false on the
                // others.
                foreach (var bot in message.objects.Where(thing => thing.ShouldSerializecontrollable_user() && thing.ShouldSerializeai_type()))
                {
                    if (Room.GetSlot(bot.id) is { State.IsAI: true } slot)
                        slot.State.IsAIMine = bot.controllable_user == Room.PlayerIndex;
                }
                // The backup comes last so that it includes the map and the control of the
                // computer players set above.
                BackUp();
            }

            public static void OnMatchInitData(SCMatchInitData _) => BackUp();

            public static void OnMatchRoomJoined(SCMatchRoomJoined message)
            {
                // The reset has to come before everything else, or it would wipe what the message
                // fills in.
                Held.Reset();
                var room = Room;
                room.MatchId = message.match_id ?? "";
                room.MatchType.Value = message.scoring_match_type;
                room.PlayerIndex = message.slot_index;
                SetMode(message.game_mode);
                if (message.ShouldSerializemap_id())
                    SetMap(message.map_hash, message.map_id);
                SeatAll(message.users, message.slots);
                message.users.ForEach(NoteEmoticons);
                room.ObserverSlot.Set(message.observer_slot);
                room.ObserverSlot.Set(message.observer_state);
                // A new config makes settings that the message omits start from their defaults and
                // not from the previous room's values.
                room.Config = new GamePlayConfig();
                room.Config.Set(message);
                room.IsAIPlayCountSpecified = message.ShouldSerializeai_play_count();
                room.AIPlayCount = message.ai_play_count;
                // Empty lists stand for missing hot time data, so CheckInFreePass can search them
                // without a null test.
                room.HotTimeBoosters = message.hottime_buff_info?.booster ?? [];
                room.HotTimeFreePasses = message.hottime_buff_info?.free_pass ?? [];
                room.RotationSkillInfo = message.rotation_skill_info;
                // SetMode has derived room.Type from the mode's table row above, so it must run
                // before this copy.
                Held.Type.Value = room.Type;
                Held.IsTreasureIsland.Value = message.is_treasure_island;
                // Assigned after the slots and settings are filled, so listeners find the new
                // room's data in the container.
                Held.MatchRoomJoined.Value = room;
                room.SortedPlayerSlotByPlacedIndex();
            }

            /// <summary>Runs when the player returns to the room after a match. The room keeps its settings.</summary>
            public static void OnStayInMatch(SCStayInMatch message)
            {
                if (message.result != ErrorCode.EC_OK || message.room_info == null)
                    return;
                // Assigning MatchRoomJoined below runs OnMatchRoomJoined, which replaces
                // Room.Config. The settings are therefore saved before it and put back after it.
                var config = Room.Config?.Copy() ?? new GamePlayConfig();
                DataManager.Match.ServerData.MatchRoomJoined.Value = message.room_info;
                // Must follow the join, because OnSetState copies the room's mode, which the join
                // has just set.
                Held.State.Value = EStageID.kMatchingRoom;
                Room.Config = config;
            }

            public static void OnMatchRoomLeft(SCMatchRoomLeft _)
            {
                var characters = DataManager.Characters;
                // ToList takes a snapshot, since removing characters while enumerating the live
                // collection could break the loop.
                foreach (var (key, _) in characters.CustomData.OtherCharacters.Value.Where(other => other.Value.IsSpecifiedByUID).ToList())
                    characters.RemoveOtherCharacter(key);
                characters.ServerData.MyUID.Value = -1;
                Room.SortedPlayerSlotByPlacedIndex();
            }

            public static void OnMatchRoomSlotJoined(SCMatchRoomSlotJoined message)
            {
                if (message.user is not { } user)
                    return;
                NoteEmoticons(user);
                if (IsObserver(user.team))
                {
                    Seat(Room.ObserverSlot, user, message.slot);
                    // The user may have moved here from a player slot, which is then vacated so
                    // that they don't count twice. ElementAtOrDefault gives null for a uid outside
                    // the list.
                    if (Room.Slots.ElementAtOrDefault(user.uid) is { } former && Holds(former, user))
                        Vacate(former);
                }
                else if (Room.GetSlot(user.uid) is { } slot)
                {
                    Seat(slot, user, message.slot);
                    // The reverse move: an observer who now sits in a player slot gives up the
                    // observer's seat.
                    if (Holds(Room.ObserverSlot, user))
                        Room.ObserverSlot.Clear();
                }
                IndexAndSort();
            }

            public static void OnMatchRoomSlotLeft(SCMatchRoomSlotLeft message)
            {
                // A message without a slot index is about the observer.
                if (!message.ShouldSerializeslot_index())
                    Room.ObserverSlot.Clear();
                else if (Room.GetSlot(message.slot_index) is { } slot)
                {
                    // Vacate clears the slot, so the server's new state can only be applied after
                    // it.
                    Vacate(slot);
                    slot.Set(message.slot);
                    // Collects leavers until the next BackUp empties the set.
                    Held.RoomLeftPlayers.Value.Add(message.slot_index);
                }
                if (message.ShouldSerializeleader_changed() && Room.GetSlot(message.leader_changed) is { } leader)
                {
                    (Room.LeaderIndex, leader.State.Leader) = (leader.SlotIndex, true);
                    // The leader starts the match, so they are never marked as ready.
                    if (Room.IsMyIndex(leader.SlotIndex))
                        leader.State.Ready = false;
                }
                IndexAndSort();
            }

            public static void OnMatchRoomUpdateCharacter(SCMatchRoomUpdateCharacter message) =>
                Change(message.slot_index, slot => slot.SetCharacter(message.character_id, message.char_color, message.parts, message.bubbles));

            public static void OnMatchRoomUpdatePet(SCMatchRoomUpdatePet message) => Change(message.slot_index, slot => slot.SetPet(message.pet_id));

            public static void OnMatchRoomUpdateSlot(SCMatchRoomUpdateSlot message) => Change(message.slot_index, slot => slot.Set(message.slot));

            public static void OnMatchRoomUpdateSkill(SCMatchRoomUpdateSkill message) => Change(message.slot_index, slot => slot.Set(message.skills));

            public static void OnMatchRoomUpdateReady(SCMatchRoomUpdateReady message)
            {
                // The slots are indexed by slot number, not by position in updated_users: an
                // updated user 5 gets slots[5], even as the only entry.
                foreach (var index in message.updated_users)
                    Room.GetSlot(index)?.Set(message.slots.ElementAtOrDefault(index));
                Room.ObserverSlot.Set(message.observer_state);
            }

            public static void OnMatchRoomAIData(SCMatchRoomAiData message)
            {
                if (message.user == null || Room.GetSlot(message.user.uid) is not { } slot)
                    return;
                // Seat counts a player only if the slot was empty, so an update for a computer
                // player already seated leaves PlayerCount alone.
                Seat(slot, message.user, message.slot);
                IndexAndSort();
            }

            public static void OnMatchRoomUpdateTeam(SCMatchRoomUpdateTeam message) => Change(message.slot_index, slot =>
            {
                // The team is set first, so the slot already has it when it is copied to the
                // observer's seat. A plain change between two player teams needs no more than this
                // line.
                slot.Team = message.team;
                if (IsObserver(message.team))
                    MoveToObserverSeat(slot);
                else if (message is { slot: { } state, user: { } user } && Holds(Room.ObserverSlot, user))
                    MoveFromObserverSeat(slot, user, state);
            });

            public static void OnMatchUpdateConfig(SCMatchUpdateConfig message)
            {
                if (message.result != ErrorCode.EC_OK)
                    return;
                if (message.ShouldSerializegame_mode())
                {
                    SetMode(message.game_mode);
                    // The match type isn't in this message, so it is derived from the new mode and
                    // its player count.
                    Room.MatchType.Value = ModeRules.Get(message.game_mode, message.game_mode.PlayerCount()).MatchType;
                }
                (Room.Config ??= new GamePlayConfig()).Set(message);
                // The server may have moved the player to another slot for the new mode.
                if (message.ShouldSerializemy_slot_index())
                    Room.PlayerIndex = message.my_slot_index;
                // An observer who is alone gets the new mode's slots, but no users.
                if (message.users.Count + message.slots.Count > 0)
                    SeatAll(message.users, message.slots);
                Room.SortedPlayerSlotByPlacedIndex();
            }

            public static void OnMatchRoomJoinComplete(SCMatchRoomJoinComplete message)
            {
                // The new list replaces the former pairs, so pairs of an earlier message don't
                // pile up.
                Room.PartnerInfo = [.. message.partner_effect_infos];
                Room.SortedPlayerSlotByPlacedIndex();
            }

            private static bool IsObserver(int team) => team < 0;

            /// <summary>
            /// Compares platform ids because a UID is just the slot's index and changes when a
            /// player moves.
            /// </summary>
            private static bool Holds(PlayerSlotData slot, MatchSlot user) => slot.PlatformId != "" && slot.PlatformId == user.platform_id;

            private static void BackUp()
            {
                // The copy keeps the players present now, and the emptied set then collects those
                // who leave from here on.
                Held.BackUpData.Value = Room.Copy();
                Held.RoomLeftPlayers.Value.Clear();
            }

            private static void SetMode(GameMode mode)
            {
                Room.Mode = mode;
                // If the mode has no row or its GameType can't be converted, the room keeps its
                // former Type.
                if (GameModesTable.GetTableRow((int)mode) is { } row)
                    Room.Type = EnumUtility.CastEnumOrDefault(row.GameType, Room.Type);
            }

            private static void SeatAll(List<MatchSlot> users, List<MatchSlotState> states)
            {
                // Clearing the slots directly bypasses Vacate, so the count is set to zero by hand
                // and Seat counts up again. With users 0 and 3 it ends at 2.
                Room.Slots.ForEach(slot => slot.Clear());
                Room.PlayerCount = 0;
                // Opens the available slots first; occupied ones get their state from Seat below.
                // Zip stops at the shorter list, so extra states are ignored.
                foreach (var (slot, state) in Room.Slots.Zip(states).Where(static pair => pair.Second.available))
                    slot.Set(state);
                foreach (var user in users)
                {
                    if (Room.GetSlot(user.uid) is not { } slot)
                        continue;
                    Seat(slot, user, states.ElementAtOrDefault(user.uid));
                    if (user.leader)
                        Room.LeaderIndex = user.uid;
                }
                // The full refresh is needed because the direct Clear above left the old entries
                // in IndexTypeSlots.
                SortingViewIndex(Room.Slots, isAllRefresh: true);
            }

            private static void Seat(PlayerSlotData slot, MatchSlot user, MatchSlotState? state)
            {
                // Must be tested before the user is set, since the slot no longer counts as empty
                // afterwards. The observer isn't part of PlayerCount.
                if (slot != Room.ObserverSlot && slot.IsEmptySlot())
                    Room.PlayerCount++;
                slot.Set(user);
                // The slot is taken by default; the server's state is applied last and can
                // override this.
                slot.State.Available = false;
                slot.Set(state);
            }

            private static void Vacate(PlayerSlotData slot)
            {
                // Tested before Clear, so vacating an empty slot doesn't lower the count.
                if (!slot.IsEmptySlot())
                    Room.PlayerCount--;
                slot.Clear();
                // Removed by hand, because IndexAndSort skips empty slots and would keep the stale
                // entry. SlotIndex has to survive Clear for this.
                Room.IndexTypeSlots[slot.SlotIndex] = null;
            }

            // Only the owner of a room can become its observer.
            private static void MoveToObserverSeat(PlayerSlotData slot)
            {
                // Copied before Vacate wipes the slot.
                Room.ObserverSlot.Copy(slot);
                Vacate(slot);
                // An index of -1 means that the player sits in no player slot.
                if (Room.IsMyIndex(slot.SlotIndex))
                    Room.PlayerIndex = -1;
                Room.LeaderIndex = -1;
            }

            private static void MoveFromObserverSeat(PlayerSlotData slot, MatchSlot user, MatchSlotState state)
            {
                Seat(slot, user, state);
                Room.ObserverSlot.Clear();
                // IsMeObserver has to be read before PlayerIndex changes.
                if (Room.IsMeObserver)
                    Room.PlayerIndex = slot.SlotIndex;
                Room.LeaderIndex = slot.SlotIndex;
                // Entered by hand, because Change sorts afterwards but doesn't index.
                Room.IndexTypeSlots[slot.SlotIndex] = slot;
                NoteEmoticons(user);
            }

            /// <summary>
            /// Keyed by platform id, so the list stays with a player who changes slots. A newer
            /// message replaces the whole list.
            /// </summary>
            private static void NoteEmoticons(MatchSlot user) =>
                Held.EmoticonItemIDsByLoginID.Value[user.platform_id ?? ""] = [.. user.emoticon_info.Select(emoticon => emoticon.emoticon_id)];

            /// <summary>
            /// For an unknown slot, neither the change nor the sorting runs.
            /// </summary>
            private static void Change(int slotIndex, Action<PlayerSlotData> change)
            {
                if (Room.GetSlot(slotIndex) is not { } slot)
                    return;
                change(slot);
                Room.SortedPlayerSlotByPlacedIndex();
            }

            private static void IndexAndSort()
            {
                SortingViewIndex(Room.Slots, isAllRefresh: false);
                Room.SortedPlayerSlotByPlacedIndex();
            }
        }
    }
}
