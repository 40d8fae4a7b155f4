/*
 * Keeps the state of the player's inventory in two layers. Records from the server are assigned to
 * the fields of ServerDataDef, and where a field was built with a method of Manager.Callbacks,
 * that method takes the record over. CustomDataDef is the layer that is read afterwards, with many
 * of the items in dictionaries for lookup by key. Several kinds of item have two server fields,
 * one for the item itself and one for a gain, which end in the same handler. Other models share
 * this state: PetData reads the pet food from PetFoodItems and changes its count there.
 */
using Kiv.Tables.Items;

namespace Kiv.Client.Models;

/// <summary>
/// The player's items, without money. Most server fields only pass on a record, and their handlers update the collections that screens
/// read.
/// </summary>
public static partial class InventoryData
{
    public sealed class ServerDataDef : ServerDataBase
    {
        public readonly DataField<List<PbUser.NormalSkill>> Skills = new(Manager.Callbacks.InitializeSkillTickets, true);
        public readonly DataField<PbSkill> EquippedSkill = new(Manager.Callbacks.UpdateEquipSkill, true);
        /// <summary>
        /// Holds the same record type as EquippedSkill but has another handler, so the field that a
        /// record is assigned to decides how it is applied.
        /// </summary>
        public readonly DataField<PbSkill> ChangeSkillCount = new(Manager.Callbacks.UpdateChangeEquipSkill, true);
        /// <summary>
        /// Unlike most pairs of this class, the full list in Skills and a single gain go to
        /// different handlers, because Skills carries PbUser.NormalSkill records and this one a
        /// PbItem.
        /// </summary>
        public readonly DataField<PbAddedItem> AddedSkillTicket = Added(Manager.Callbacks.ReceiveSkillTicket);
        public readonly DataField<List<PbBoosterInfo>> BoosterInfos = new(Manager.Callbacks.UpdateBoosterInfo, true);
        public readonly DataField<PbAddedItem> AddedBoosterInfo = Added(Manager.Callbacks.RecevieBoosterInfo);
        public readonly DataField<PbAddedItem> AddedMegaphoneItemInfo = Added(Manager.Callbacks.UpdateMegaphoneItemCount);
        public readonly DataField<PbItem> MegaphoneItemInfo = new(Manager.Callbacks.UpdateMegaphoneItemCount, true);
        /// <summary>
        /// Built with new and not with Added, so UpdateEquipParts receives the whole PbAddedItem,
        /// and nothing on the way filters out a record without an item.
        /// </summary>
        public readonly DataField<PbAddedItem> AddedEquipParts = new(Manager.Callbacks.UpdateEquipParts, true);
        public readonly DataField<PbCostumeCount?> CostumeCount = new(Manager.Callbacks.UpdateCostumeCount, true);
        public readonly DataField<PbItem> SocialItemInfo = new(Manager.Callbacks.UpdateSocialItem, true);
        public readonly DataField<PbAddedItem> AddedSocialItemInfo = Added(Manager.Callbacks.UpdateSocialItem);
        public readonly DataField<PbItem> EmoticonItemInfo = new(Manager.Callbacks.UpdateEmoticonInfo, true);
        public readonly DataField<PbAddedItem> AddedEmoticonItemInfo = Added(Manager.Callbacks.UpdateEmoticonInfo);
        public readonly DataField<PbItem> BubblePassItemInfo = new(Manager.Callbacks.UpdateBubblePassItem, true);
        public readonly DataField<PbAddedItem> AddedBubblePassItemInfo = Added(Manager.Callbacks.UpdateBubblePassItem);
        public readonly DataField<PbItem> PetFoodItemInfo = new(Manager.Callbacks.UpdatePetFoodItem, true);
        public readonly DataField<PbAddedItem> AddedPetFoodItemInfo = Added(Manager.Callbacks.UpdatePetFoodItem);
        public readonly DataField<PbItem> GachaTicketItemInfo = new(Manager.Callbacks.UpdateGachaTicketItem, true);
        public readonly DataField<PbItem> BingoTicketItemInfo = new(Manager.Callbacks.UpdateBingoTicketItem, true);
        public readonly DataField<PbAddedItem> AddedGachaTicketItemInfo = Added(Manager.Callbacks.UpdateGachaTicketItem);
        public readonly DataField<PbAddedItem> AddedBingoTicketItemInfo = Added(Manager.Callbacks.UpdateBingoTicketItem);
        public readonly DataField<List<PbPieceInfo>> SkillPieceInfos = new(Manager.Callbacks.ReceiveSkillPieceInfos, true);
        public readonly DataField<List<PbPieceInfo>> CharacterPieceInfos = new(Manager.Callbacks.ReceiveCharacterPieceInfos, true);
        public readonly DataField<List<PbGachaInfo>> GachaInfos = new(Manager.Callbacks.UpdateGachaInfoList, true);
        /// <summary>
        /// Carries one record of the type that GachaInfos lists, with a handler of its own, so one
        /// gacha can be updated without assigning the whole list.
        /// </summary>
        public readonly DataField<PbGachaInfo> GachaInfo = new(Manager.Callbacks.UpdateGachaInfo, true);
        /// <summary>
        /// From here to the end of the fields there is no handler: an assignment only changes the
        /// field itself, and CustomDataDef has no counterpart to keep in step.
        /// </summary>
        public readonly DataField<List<PbCore>> CoreInventory = new();
        public readonly DataField<List<PbCorePage>> CorePages = new();
        public readonly DataField<int> SelectedCorePage = new();
        public readonly DataField<int> FreeFlowerCount = new();
        public readonly DataField<long> FreeFlowerNextRefreshTs = new();
        public readonly DataField<int> FreepassTicket = new();

        /// <summary>Gained items carry the new total, so the same handler takes them and the items owned at login.</summary>
        private static DataField<PbAddedItem> Added(Action<PbItem> update) => new(added =>
        {
            // Records without an item stop here, so the handlers can rely on a non-null item. With
            // 5 megaphones held and 2 gained, item_count arrives as 7, so a handler must store the
            // count and not add it to the old one.
            if (added?.item != null)
                update(added.item);
        }, true);
    }

    public sealed class CustomDataDef : CustomDataBase
    {
        /// <summary>The tickets of basic skills. The keys are skill ids.</summary>
        public readonly DataField<Dictionary<int, SkillInventoryItem>> Skills = new();
        public readonly DataField<EquipSkills> AccountEquippedSkill = new();
        public readonly DataField<bool> HasNoticeSkillExpired = new();
        /// <summary>
        /// The server field of this name is a list, while this one is keyed by a number, so readers
        /// can look up one booster without a search.
        /// </summary>
        public readonly DataField<Dictionary<int, PbBoosterInfo>> BoosterInfos = new();
        /// <summary>
        /// A single number and not a dictionary like its neighbours, so it can't tell different
        /// megaphone items apart.
        /// </summary>
        public readonly DataField<int> MegaphoneItemCount = new();

        /// <summary>Changes inside this collection don't notify anyone.</summary>
        public readonly DataField<Dictionary<int, PbItem>> SocialItems = new();

        /// <summary>The keys are emoji ids, not item ids. Changes inside this collection don't notify anyone.</summary>
        public readonly DataField<Dictionary<int, EmoticonItemInfo>> Emoticons = new();
        public readonly DataField<Dictionary<int, PbItem>> BubblePassItems = new();
        /// <summary>
        /// PetData.PetFoodCount uses the first entry and writes item_count into that same record,
        /// so whoever holds the PbItem sees the change. PetData also reads Value without a null
        /// check, so clear this with an empty dictionary and not with null.
        /// </summary>
        public readonly DataField<Dictionary<int, PbItem>> PetFoodItems = new();
        public readonly DataField<Dictionary<int, PbItem>> GachaTicketItems = new();
        public readonly DataField<Dictionary<int, PbItem>> BingoTicketItems = new();
        public readonly DataField<List<EquipmentItem>> PartItemList = new();

        /// <summary>The last costume parts that were added or removed, and whether they are new. The list is null at first.</summary>
        public readonly DataField<(List<PbAddedItem>? Items, bool IsNew)> NewMarkParts = new();
        public readonly DataField<Dictionary<EItemGrade, int>> CostumeCountByGrade = new();
        public readonly DataField<Dictionary<ENewTagType, List<int>>> NewTagList = new();
        public readonly DataField<Dictionary<ENewTagType, List<int>>> UpgradableSkills = new();
        public readonly DataField<GachaItemsByDraw> RewardedCoresByDraw = new(volatilizeValue: true);

        /// <summary>The keys are the item ids of the pieces, as in the next field.</summary>
        public readonly DataField<Dictionary<int, SkillPieceInfo>> SkillPieceInfoMap = new(Manager.Callbacks.OnUpdatedSkillPieceInfo, false);
        /// <summary>
        /// Has no handler, unlike the skill map above, so assigning it runs no callback of the
        /// manager.
        /// </summary>
        public readonly DataField<Dictionary<int, CharacterPieceInfo>> CharacterPieceInfoMap = new();
        public readonly DataField<GachaInfoList> GachaInfos = new();
    }
}
