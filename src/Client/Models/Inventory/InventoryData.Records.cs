using Kiv.Tables.Chat;
using Kiv.Tables.Economy.Growth;
using Kiv.Tables.Items;

namespace Kiv.Client.Models;

public static partial class InventoryData
{
    public enum ESimpleSkillType { kNone = -1, kSuperSkill, kNormalSkill }

    public enum EGameItemFreePassStatus { kNotInFreePass, kByHotTime, kByPremiumPlusPass, kByFreePassTicket }

    public enum ENewTagType { kSuperSkill, kGameItem, kCharacter, kPet, kCore }

    /// <summary>The level at which a super skill is played and shown. It is 0 when the player neither owns nor borrows the skill.</summary>
    public readonly record struct StSkillLevel(int Level, bool IsInRotation)
    {
        /// <summary>A skill that the player only borrows is played at level 1.</summary>
        public static StSkillLevel Of(int ownedLevel, bool isLent) => ownedLevel == 0 && isLent ? new(1, true) : new(ownedLevel, false);
    }

    public sealed class SkillInventoryItem(ESimpleSkillType skillType)
    {
        public int ID { get; private set; }
        public ESimpleSkillType SkillType { get; } = skillType;
        public int Count { get; private set; }

        public void Set(int id, int count) => (ID, Count) = (id, count);
    }

    public sealed record EquipSkills
    {
        public int SuperSkill { get; set; }
        public int BasicSkill1 { get; set; }
        public int BasicSkill2 { get; set; }

        public bool IsEquip(int id) => id == SuperSkill || id == BasicSkill1 || id == BasicSkill2;

        public PbSkill ToMessage() => new() { super_skill = SuperSkill, skills = { BasicSkill1, BasicSkill2 } };
    }

    /// <summary>A costume part that the player owns.</summary>
    public sealed class EquipmentItem(PbItem item)
    {
        public int ItemID { get; } = item.item_id;

        /// <summary>The place in the server's inventory. Requests name the part by this number.</summary>
        public int ItemIndex { get; } = item.item_idx;
        public int PartType { get; } = SlotTypeUtility.ToClient(item.item_slot);
        public int Grade { get; } = ItemTable.GetTableRow(item.item_id)?.Grade ?? 0;

        /// <summary>Unix seconds, or 0 for a part that doesn't expire.</summary>
        public long ExpiresOn { get; } = item.expires;
        public bool CanExpire => ExpiresOn > 0;
    }

    public sealed class SkillPieceInfo(PbPieceInfo piece)
    {
        public int ItemId { get; } = piece.id;
        public int SkillId { get; } = GrowthPlan.OwnerOf(piece.id, EItemType1.kSkillPiece);
        public int SkillLevel { get; set; } = piece.grade;
        public int Count { get; set; } = piece.piece_count;
    }

    public sealed class CharacterPieceInfo(PbPieceInfo piece)
    {
        public int ItemId { get; } = piece.id;
        public int CharacterId { get; } = GrowthPlan.OwnerOf(piece.id, EItemType1.kCharacterPiece);
        public int CharacterGrade { get; set; } = piece.grade;
        public int Count { get; set; } = piece.piece_count;
    }

    public sealed class PetPieceInfo(PbPieceInfo piece)
    {
        public int ItemId { get; } = piece.id;
        public int PetId { get; } = GrowthPlan.OwnerOf(piece.id, EItemType1.kPetPiece);
        public int PetGrade { get; } = piece.grade;
        public int Count { get; } = piece.piece_count;
    }

    public sealed class EmoticonItemInfo
    {
        /// <summary>The id of the emoji, not of the item.</summary>
        public int ID { get; init; }
        public int CharacterID { get; init; }
        public int ItemID { get; init; }
        public int EmojiType { get; init; }
        public long? ExpireTime { get; init; }

        /// <summary>An emoji that the player brought into a room stays usable until they return to the lobby.</summary>
        public bool CanUseAfterExpire { get; set; }

        public static ChatBubbleEmojisTable.ChatBubbleEmojisData? FindEmoji(int itemID) =>
            ItemTable.GetTableRow(itemID) is { } row ? ChatBubbleEmojisTable.Get()?.FindOfItem(row.Type1, row.Type2, row.Type3) : null;
    }

    /// <summary>An item from a draw. If the server has converted it, the original item and count are kept too.</summary>
    public sealed record GachaResultItem(int ItemID, int Count, int OriginalItemID, int OriginalItemCount);

    public sealed class GachaItemsByDraw
    {
        public List<GachaResultItem> Items { get; } = [];
        public List<GachaResultItem> BonusItems { get; } = [];
    }

    /// <summary>The draws that are free of charge. Times are Unix seconds.</summary>
    public sealed class GachaInfoList
    {
        public long LastGachaInfoChangedTime { get; init; }
        public List<GachaInfo> Infos { get; init; } = [];

        public int CanFreeOpenGaChaCount(long currentTime) => Infos.Count(info => info.CanFreeOpenGacha(currentTime));

        public bool CanFreeOpenGachas(long currentTime) => CanFreeOpenGaChaCount(currentTime) > 0;

        public sealed class GachaInfo(ShopGachaType type, bool hasFreeGacha, long freeInterval, long lastFreeUpdateTs)
        {
            // Waits a little longer, so that the server's clock has surely passed the moment too.
            private const int MarginSeconds = 2;

            public ShopGachaType Type { get; } = type;
            public bool HasFreeGacha { get; } = hasFreeGacha;
            public long FreeInterval { get; } = freeInterval;
            public long LastFreeUpdateTs { get; set; } = lastFreeUpdateTs;

            public long LeftTime(long currentTimeTs) => HasFreeGacha ? LastFreeUpdateTs + FreeInterval - currentTimeTs + MarginSeconds : 0;

            public bool CanFreeOpenGacha(long currentTimeTs) => HasFreeGacha && LeftTime(currentTimeTs) <= 0;
        }
    }
}
