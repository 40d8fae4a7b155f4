/*
 * Answers questions about what the player owns or may use for free, from CustomData, ServerData
 * and the item table, and changes none of them. Something that was never received gives null, 0 or
 * -1 instead of an error. The level of a super skill is kept with its pieces, and
 * GetShownSkillLevel combines it with the running rotation. Free use is decided in
 * GetFreePassStatus, which both CheckInFreePass and the ISkillInventory member rely on.
 */
using Kiv.Tables.Economy;
using Kiv.Tables.Items;

namespace Kiv.Client.Models;

public static partial class InventoryData
{
    public sealed partial class Manager : DataManagerImplBase<ServerDataDef, CustomDataDef>, ISkillInventory
    {
        /// <summary>
        /// An entry can remain with a count of 0, so a result other than null doesn't prove that
        /// tickets are left. Use GetSkillCount for that.
        /// </summary>
        public SkillInventoryItem? GetSkill(int id) => CustomData.Skills.Value.GetValueOrDefault(id);

        public int GetSkillCount(int id) => GetSkill(id)?.Count ?? 0;

        public EquipmentItem? GetPartItemById(int itemID) => CustomData.PartItemList.Value.Find(part => part.ItemID == itemID);

        /// <summary>Returns -1 for a part that the player doesn't own.</summary>
        public int GetItemIndex(int itemID) => GetPartItemById(itemID)?.ItemIndex ?? -1;

        public SkillPieceInfo? GetSkillPieceInfo(int pieceId) => CustomData.SkillPieceInfoMap.Value.GetValueOrDefault(pieceId);

        /// <summary>
        /// Searches the values, because the map is keyed by the id of the piece and not of the
        /// skill.
        /// </summary>
        public SkillPieceInfo? GetSkillPieceInfoFromSkillId(int skillId) =>
            CustomData.SkillPieceInfoMap.Value.Values.FirstOrDefault(piece => piece.SkillId == skillId);

        public CharacterPieceInfo? GetCharacterPieceInfo(int pieceId) => CustomData.CharacterPieceInfoMap.Value.GetValueOrDefault(pieceId);

        public CharacterPieceInfo? GetCharacterPieceInfoByCharacterID(int characterId) =>
            CustomData.CharacterPieceInfoMap.Value.Values.FirstOrDefault(piece => piece.CharacterId == characterId);

        /// <summary>
        /// Level 0 covers two cases: no entry at all, or pieces collected for a skill that isn't
        /// owned yet. HasSuperSkill is false for both.
        /// </summary>
        public int GetSkillLevel(int skillId) => GetSkillPieceInfoFromSkillId(skillId)?.SkillLevel ?? 0;

        public bool HasSuperSkill(int superSkillId) => GetSkillLevel(superSkillId) > 0;

        /// <summary>Checks the events that are running. Rooms have their own rotation, see <see cref="MatchData"/>.</summary>
        public bool CheckInRotation(int superSkillId) => superSkillId > 0 && DataManager.User.CustomData.RotationSkillData.Value.CurrentList
            .Any(rotation => rotation.enable_all_skills || rotation.super_skills.Contains(superSkillId));

        /// <summary>
        /// The player's own level goes first. Level 0 in rotation is shown as level 1 and marked as
        /// borrowed, while level 3 in rotation stays 3 and isn't marked.
        /// </summary>
        public StSkillLevel GetShownSkillLevel(int skillId) => StSkillLevel.Of(GetSkillLevel(skillId), CheckInRotation(skillId));

        public int GetSkillLevelWithCheckRotation(int skillId) => GetShownSkillLevel(skillId).Level;

        /// <summary>Checks the events that are running. Rooms have their own free passes, see <see cref="MatchData"/>.</summary>
        public EGameItemFreePassStatus CheckInFreePass(int gameItemId) => GetFreePassStatus(gameItemId,
            DataManager.User.CustomData.HotTimeData.Value.CurrentList.Any(pass =>
                pass.timed_event_type == TimedEventType.TET_HOTTIME_FREE_PASS && (pass.enable_all_skills || pass.free_skills.Contains(gameItemId))));

        /// <summary>
        /// A token without an expiry doesn't run out. Otherwise it ends at the very second of
        /// expiry: with expires = 100 it is valid at 99 but not at 100.
        /// </summary>
        public bool HasBubblePassToken(EBubblePassIds id) => CustomData.BubblePassItems.Value.GetValueOrDefault((int)id) is { item_count: > 0 } token
            && (!token.ShouldSerializeexpires() || ServerTime.UtcNow.ToTimestamp() < token.expires);

        public bool HasFreePassTicket() => ServerData.FreepassTicket > 0;

        /// <summary>
        /// The time returned may already have passed, so the caller has to compare it with the
        /// current time.
        /// </summary>
        public uint GetShopBoosterExpireTimestamp(EBoostItem boosterType) =>
            boosterType == EBoostItem.kNone ? 0 : CustomData.BoosterInfos.Value.GetValueOrDefault((int)boosterType)?.booster_expires ?? 0;

        /// <summary>Returns 0 for a kind of draw that has no ticket.</summary>
        public int GetGachaTicketId(ShopGachaType gachaType) =>
            ItemTable.Get()?.Rows.FirstOrDefault(row => row.Type1 == (int)EItemType1.kGachaTicket && row.Type2 == (int)gachaType)?.ID ?? 0;

        public int GetBingoTicketCount(EBingoItemIds id) => CustomData.BingoTicketItems.Value.GetValueOrDefault((int)id)?.item_count ?? 0;

        bool ISkillInventory.IsInFreePass(int skillId) => CheckInFreePass(skillId) != EGameItemFreePassStatus.kNotInFreePass;

        /// <summary>
        /// The first match wins, so a player with a valid token gets kByPremiumPlusPass even during
        /// a hot time. Ids below 1 stand for no item and are never free. The caller decides
        /// isHotTime, which lets the same order serve different sources of hot time.
        /// </summary>
        internal EGameItemFreePassStatus GetFreePassStatus(int gameItemId, bool isHotTime) =>
            gameItemId < 1 ? EGameItemFreePassStatus.kNotInFreePass
            : HasBubblePassToken(EBubblePassIds.kFreePassToken) ? EGameItemFreePassStatus.kByPremiumPlusPass
            : HasFreePassTicket() ? EGameItemFreePassStatus.kByFreePassTicket
            : isHotTime ? EGameItemFreePassStatus.kByHotTime
            : EGameItemFreePassStatus.kNotInFreePass;
    }
}
