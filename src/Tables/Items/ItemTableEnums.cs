namespace Kiv.Tables.Items;

/// <summary>The values of the type columns of items.</summary>
public static partial class ItemTableEnums
{
    public static partial class ItemType3
    {
        /// <summary>Where a character wears an item. There can be one item at each place.</summary>
        public enum EPartsEquipRegion
        {
            kNone, kHead, kBody, kHeadTop, kHeadFront, kBodyRear, kEffect, kBubble, kProps, kFootHold,
            kEmojiKill, kEmojiSave, kEmojiJoin, kEmojiMVP,
        }
    }
}
