using Kiv.Tables.Items;

namespace Kiv.Client.Models;

/// <summary>
/// What the player owns besides money. Most server fields only deliver a record, which their handler folds into the collection that screens read.
/// </summary>
public static partial class InventoryData
{
    public sealed class ServerDataDef : ServerDataBase
    {
        public readonly DataField<List<PbUser.NormalSkill>> Skills = new(Manager.Callbacks.InitializeSkillTickets, true);
        public readonly DataField<PbSkill> EquippedSkill = new(Manager.Callbacks.UpdateEquipSkill, true);
        public readonly DataField<PbSkill> ChangeSkillCount = new(Manager.Callbacks.UpdateChangeEquipSkill, true);
        public readonly DataField<PbAddedItem> AddedSkillTicket = Added(Manager.Callbacks.ReceiveSkillTicket);
        public readonly DataField<List<PbBoosterInfo>> BoosterInfos = new(Manager.Callbacks.UpdateBoosterInfo, true);
        public readonly DataField<PbAddedItem> AddedBoosterInfo = Added(Manager.Callbacks.RecevieBoosterInfo);
        public readonly DataField<PbAddedItem> AddedMegaphoneItemInfo = Added(Manager.Callbacks.UpdateMegaphoneItemCount);
        public readonly DataField<PbItem> MegaphoneItemInfo = new(Manager.Callbacks.UpdateMegaphoneItemCount, true);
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
        public readonly DataField<PbGachaInfo> GachaInfo = new(Manager.Callbacks.UpdateGachaInfo, true);
        public readonly DataField<List<PbCore>> CoreInventory = new();
        public readonly DataField<List<PbCorePage>> CorePages = new();
        public readonly DataField<int> SelectedCorePage = new();
        public readonly DataField<int> FreeFlowerCount = new();
        public readonly DataField<long> FreeFlowerNextRefreshTs = new();
        public readonly DataField<int> FreepassTicket = new();

        /// <summary>A gained item carries its new total, so it is handled like one that is held.</summary>
        private static DataField<PbAddedItem> Added(Action<PbItem> update) => new(added =>
        {
            if (added?.item != null)
                update(added.item);
        }, true);
    }

    public sealed class CustomDataDef : CustomDataBase
    {
        /// <summary>Tickets of basic skills, by skill.</summary>
        public readonly DataField<Dictionary<int, SkillInventoryItem>> Skills = new();
        public readonly DataField<EquipSkills> AccountEquippedSkill = new();
        public readonly DataField<bool> HasNoticeSkillExpired = new();
        public readonly DataField<Dictionary<int, PbBoosterInfo>> BoosterInfos = new();
        public readonly DataField<int> MegaphoneItemCount = new();

        /// <summary>Changes without notice.</summary>
        public readonly DataField<Dictionary<int, PbItem>> SocialItems = new();

        /// <summary>By emoji, not by item. Changes without notice.</summary>
        public readonly DataField<Dictionary<int, EmoticonItemInfo>> Emoticons = new();
        public readonly DataField<Dictionary<int, PbItem>> BubblePassItems = new();
        public readonly DataField<Dictionary<int, PbItem>> PetFoodItems = new();
        public readonly DataField<Dictionary<int, PbItem>> GachaTicketItems = new();
        public readonly DataField<Dictionary<int, PbItem>> BingoTicketItems = new();
        public readonly DataField<List<EquipmentItem>> PartItemList = new();

        /// <summary>The last part that came or went; no list before the first.</summary>
        public readonly DataField<(List<PbAddedItem>? Items, bool IsNew)> NewMarkParts = new();
        public readonly DataField<Dictionary<EItemGrade, int>> CostumeCountByGrade = new();
        public readonly DataField<Dictionary<ENewTagType, List<int>>> NewTagList = new();
        public readonly DataField<Dictionary<ENewTagType, List<int>>> UpgradableSkills = new();
        public readonly DataField<GachaItemsByDraw> RewardedCoresByDraw = new(volatilizeValue: true);

        /// <summary>By the item of the piece; likewise for characters.</summary>
        public readonly DataField<Dictionary<int, SkillPieceInfo>> SkillPieceInfoMap = new(Manager.Callbacks.OnUpdatedSkillPieceInfo, false);
        public readonly DataField<Dictionary<int, CharacterPieceInfo>> CharacterPieceInfoMap = new();
        public readonly DataField<GachaInfoList> GachaInfos = new();
    }
}
