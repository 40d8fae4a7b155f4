namespace Kiv.Tables.Items;

/// <summary>What the type columns of items mean.</summary>
public static partial class ItemTableEnums
{
    public static partial class ItemType3
    {
        /// <summary>Where an item is worn; one item each.</summary>
        public enum EPartsEquipRegion
        {
            kNone, kHead, kBody, kHeadTop, kHeadFront, kBodyRear, kEffect, kBubble, kProps, kFootHold,
            kEmojiKill, kEmojiSave, kEmojiJoin, kEmojiMVP,
        }
    }
}
