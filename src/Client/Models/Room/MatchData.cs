/*
 * Holds the state of the player's match and connects it to the server's pushes. A push arrives in
 * a field of ServerDataDef, whose handler in Manager.Callbacks writes the result to the fields of
 * CustomDataDef, above all to the room container in Data. Manager reaches that container through
 * Room and adds shared steps, such as indexing slots and setting the map, and queries about
 * skills. Since assigning State copies the room's mode into Mode, the room must be up to date
 * before the state changes.
 */
using Kiv.Tables.Match;

namespace Kiv.Client.Models;

/// <summary>The steps in the lobby on the way into a match.</summary>
public enum EMatchingStateType { kNone = -1, kSelectMode, kSearchRoom, kSelectAILevel, kJoinConfirm }

/// <summary>
/// The player's current room or match. Listeners of a server field are called after the push has been applied to the room.
/// </summary>
public static partial class MatchData
{
    public enum EStageID { kNotInGame, kMatchingRoom, kGamePlaying, kGameResult }

    public enum EMatchRoomLeftReasonType { kLeft, kKicked, kSessionClosed }

    public enum ELadderOpenState { kNone, kOpen, kBreakTime }

    /// <summary>A computer player, and the player whose client controls it.</summary>
    public readonly record struct StAIUserControlInfo(uint AIPlayerUId, int HandlingPlayerUId);

    /// <summary>
    /// Index is the slot of the kicked player; IsMe tells whether it was the player's own.
    /// </summary>
    public readonly record struct StKickUser(ErrorCode Result, int Index, bool IsMe);

    public readonly record struct StMatchCountDown(bool Display, int Count, CountDownType Type);

    /// <summary>
    /// Each field is tied to the handler that applies its message, so assigning a value from the
    /// client's own code has the same effect as a push.
    /// </summary>
    public sealed class ServerDataDef : ServerDataBase
    {
        public readonly DataField<SCCountDown> CountDown = new(Manager.Callbacks.OnCountDown, true);
        public readonly DataField<SCMatchStart> MatchStart = new(Manager.Callbacks.OnMatchStart, false);
        public readonly DataField<SCMatchInitData> MatchInitData = new(Manager.Callbacks.OnMatchInitData, true);
        public readonly DataField<SCStayInMatch> StayInMatch = new(Manager.Callbacks.OnStayInMatch, true);
        /// <summary>
        /// OnStayInMatch also assigns this field, so returning to a room after a match runs through
        /// the same steps as joining one.
        /// </summary>
        public readonly DataField<SCMatchRoomJoined> MatchRoomJoined = new(Manager.Callbacks.OnMatchRoomJoined, true);
        public readonly DataField<SCMatchRoomLeft> MatchRoomLeft = new(Manager.Callbacks.OnMatchRoomLeft, true);
        public readonly DataField<SCMatchRoomSlotJoined> MatchRoomSlotJoined = new(Manager.Callbacks.OnMatchRoomSlotJoined, true);
        public readonly DataField<SCMatchRoomSlotLeft> MatchRoomSlotLeft = new(Manager.Callbacks.OnMatchRoomSlotLeft, true);
        public readonly DataField<SCMatchRoomUpdateCharacter> MatchRoomUpdateCharacter = new(Manager.Callbacks.OnMatchRoomUpdateCharacter, true);
        public readonly DataField<SCMatchRoomUpdatePet> MatchRoomUpdatePet = new(Manager.Callbacks.OnMatchRoomUpdatePet, true);
        public readonly DataField<SCMatchRoomUpdateReady> MatchRoomUpdateReady = new(Manager.Callbacks.OnMatchRoomUpdateReady, true);
        public readonly DataField<SCMatchRoomUpdateSlot> MatchRoomUpdateSlot = new(Manager.Callbacks.OnMatchRoomUpdateSlot, true);
        public readonly DataField<SCMatchRoomUpdateSkill> MatchRoomUpdateSkill = new(Manager.Callbacks.OnMatchRoomUpdateSkill, true);
        public readonly DataField<SCMatchRoomAiData> MatchRoomAIData = new(Manager.Callbacks.OnMatchRoomAIData, true);
        public readonly DataField<SCMatchRoomUpdateTeam> MatchRoomUpdateTeam = new(Manager.Callbacks.OnMatchRoomUpdateTeam, true);
        public readonly DataField<SCMatchUpdateConfig> MatchUpdateConfig = new(Manager.Callbacks.OnMatchUpdateConfig, true);
        /// <summary>
        /// Has no handler, so a result alone doesn't change the room.
        /// </summary>
        public readonly DataField<SCMatchResult> MatchResult = new();
        public readonly DataField<SCMatchRoomJoinComplete> MatchRoomJoinComplete = new(Manager.Callbacks.OnMatchRoomJoinComplete, false);
    }

    /// <summary>Joining a room resets these fields without a notification.</summary>
    public sealed class CustomDataDef : CustomDataBase
    {
        /// <summary>Changes to the room's mode whenever <see cref="State"/> is assigned.</summary>
        public readonly DataField<GameMode> Mode = new();
        /// <summary>
        /// Copied from the room on joining. SetMode changes the room's own Type, not this field.
        /// </summary>
        public readonly DataField<GameType> Type = new(GameType.GT_NORMAL, false);
        public readonly DataField<EStageID> State = new(Manager.Callbacks.OnSetState, false);
        /// <summary>
        /// The live room that the handlers change. Manager.Room reads it from here.
        /// </summary>
        public readonly DataField<MatchDataContainer> Data = new();

        /// <summary>A copy of the room from the start of the match.</summary>
        public readonly DataField<MatchDataContainer> BackUpData = new();

        /// <summary>The UIDs of the players who left during the match.</summary>
        public readonly DataField<HashSet<uint>> RoomLeftPlayers = new();
        /// <summary>
        /// Taken from the join message.
        /// </summary>
        public readonly DataField<bool> IsTreasureIsland = new();
        public readonly DataField<uint> WeeklyRankingPointDelta = new();

        /// <summary>True after a won match that counts towards opening a box, until the lobby has shown the effect.</summary>
        public readonly DataField<bool> CanShowWinningBoxEffect = new();
        public readonly DataField<StMatchCountDown> CountDown = new();
        /// <summary>
        /// Carries the same container as Data, not a copy, and tells listeners that a join has been
        /// applied.
        /// </summary>
        public readonly DataField<MatchDataContainer> MatchRoomJoined = new(volatilizeValue: true);
        /// <summary>
        /// Filled by RoomLeft for a kick, whether it hit this player or another one.
        /// </summary>
        public readonly DataField<StKickUser> MatchKickUser = new(volatilizeValue: true);
        /// <summary>
        /// The keys are platform ids, and the lists keep the order of the server's message.
        /// </summary>
        public readonly DataField<Dictionary<string, List<int>>> EmoticonItemIDsByLoginID = new();

        /// <summary>True once the first match in this room has renumbered its slots.</summary>
        public readonly DataField<bool> DoneRearrange = new();
        public readonly DataField<EMatchingStateType> MatchingStateInLobby = new();
        public readonly DataField<int?> CurrentReviveDiamondRequires = new(0, false);
        public readonly DataField<ELadderOpenState> LastMatchOpenState = new();
        public readonly DataField<GameMode> LastRequestGameModeGroup = new();
    }

    public sealed partial class Manager : DataManagerImplBase<ServerDataDef, CustomDataDef>
    {
        /// <summary>
        /// Reads the field anew at each use, so a container assigned to Data later is picked up.
        /// </summary>
        private static MatchDataContainer Room => DataManager.Match.CustomData.Data;

        /// <summary>Sets each slot's UID to its index, and lists the occupied slots.</summary>
        public static void SortingViewIndex(IReadOnlyList<PlayerSlotData> slotInfo, bool isAllRefresh)
        {
            // Suppose slot 2 has become empty. A full refresh sets entry 2 to null, while a
            // partial one leaves it as it is, so whoever empties a slot must remove the entry, as
            // Vacate does. The entries go to the current room's IndexTypeSlots, whichever list is
            // passed in.
            for (var index = 0; index < slotInfo.Count; index++)
            {
                // Empty slots get a UID too, so index and UID agree for the whole list.
                slotInfo[index].UID = index;
                if (!slotInfo[index].IsEmptySlot())
                    Room.IndexTypeSlots[index] = slotInfo[index];
                else if (isAllRefresh)
                    Room.IndexTypeSlots[index] = null;
            }
        }

        public static void SetMap(byte[]? hash, int id)
        {
            (Room.MapHash, Room.MapId) = (hash, id);
            // A map without a table row changes the hash and id but keeps the former name.
            Room.MapName = MapsTable.GetTableRow(id)?.JsonPath ?? Room.MapName;
        }

        public void RoomLeft(EMatchRoomLeftReasonType newReason, int slotIndex)
        {
            CustomData.State.Value = EStageID.kNotInGame;
            if (newReason != EMatchRoomLeftReasonType.kKicked)
                return;
            // The |= keeps KickOut true once it is set, so a later kick of another player doesn't
            // clear it.
            Room.KickOut |= Room.IsMyIndex(slotIndex);
            CustomData.MatchKickUser.Value = new StKickUser(ErrorCode.EC_OK, slotIndex, Room.IsMyIndex(slotIndex));
        }

        /// <param name="userLevel">Values below 1 mean the player's own level.</param>
        public bool CheckInRotation(int superSkillId, int userLevel = -1)
        {
            // The default of -1 therefore asks for the player's own level.
            var level = userLevel < 1 ? DataManager.User.ServerData.Level.Value : userLevel;
            // Both level limits are inclusive: with limits 5 and 10, level 10 passes and 11
            // doesn't. Within the range, all_pass admits any skill with a positive id, otherwise
            // the id must be listed. Without rotation data the answer is false.
            return superSkillId > 0 && Room.RotationSkillInfo is { } rotation && rotation.level_min <= level && level <= rotation.level_max
                && (rotation.all_pass || rotation.super_skill_ids.Contains((uint)superSkillId));
        }

        /// <summary>
        /// One matching pass is enough, and its limits are inclusive. Unlike in CheckInRotation,
        /// userLevel is used as given, so -1 doesn't stand for the player's own level. The
        /// inventory combines the outcome with the item to give the status.
        /// </summary>
        public InventoryData.EGameItemFreePassStatus CheckInFreePass(int gameItemId, int userLevel) => DataManager.Inventory.GetFreePassStatus(gameItemId,
            Room.HotTimeFreePasses.Exists(pass =>
                pass.level_min <= userLevel && userLevel <= pass.level_max && (pass.all_pass || pass.skill_id == gameItemId)));

        /// <summary>
        /// Combines the level in the inventory with whether the skill is in rotation at the
        /// player's own level, as no other level is passed on.
        /// </summary>
        public InventoryData.StSkillLevel GetShownSkillLevel(int superSkillId) =>
            InventoryData.StSkillLevel.Of(DataManager.Inventory.GetSkillLevel(superSkillId), CheckInRotation(superSkillId));

        /// <summary>
        /// Returns the level as shown, with the rotation taken into account, which may differ from
        /// the inventory's own value.
        /// </summary>
        public int GetSkillLevel(int superSkillId) => GetShownSkillLevel(superSkillId).Level;
    }
}
