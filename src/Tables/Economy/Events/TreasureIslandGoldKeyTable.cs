using Kiv.Protocol;
using Kiv.Tables.Texts;

namespace Kiv.Tables.Economy.Events;

/// <summary>The cards that players draw on the treasure island.</summary>
public sealed class TreasureIslandGoldKeyTable()
    : KeyedTable<TreasureIslandGoldKeyTable, int, TreasureIslandGoldKeyTable.TreasureIslandGoldKeyData>(
        "TreasureIslandGoldKey", "vk_treasure_island_gold_key.json", row => row.ID)
{
    public sealed class TreasureIslandGoldKeyData
    {
        public int ID { get; init; }
        /// <summary>
        /// What the card does: 1 moves the player by Value lands, 2 moves them to the land with the number Value, 3 gives them an item.
        /// </summary>
        [ValueOf<GoldKeyType>] public int RewardType { get; init; }
        public int Value { get; init; }
        [RowOf<ItemTable>] public int ItemId { get; init; }
        public int ItemCount { get; init; }
        [TextKey] public string CardName { get; init; } = "";
        [TextKey] public string CardDescription { get; init; } = "";
        [ResourcePath] public string CardImage { get; init; } = "";

        /// <summary>Returns the text of the card, with the number or the place filled in.</summary>
        public string GetDescription() => RewardType switch
        {
            1 => I18N.Format(CardDescription, Math.Abs(Value)),
            2 when TreasureIslandMapTable.GetTableRow(Value) is { } land => I18N.Format(CardDescription, I18N.Get(land.MapTitle)),
            3 => I18N.Format(CardDescription, ItemCount),
            _ => I18N.Get(CardDescription),
        };
    }
}
