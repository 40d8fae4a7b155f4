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
        /// <summary>1 moves by Value, 2 moves to the land Value, 3 gives items.</summary>
        public int RewardType { get; init; }
        public int Value { get; init; }
        [RowOf<ItemTable>] public int ItemId { get; init; }
        public int ItemCount { get; init; }
        [TextKey] public string CardName { get; init; } = "";
        [TextKey] public string CardDescription { get; init; } = "";
        [ResourcePath] public string CardImage { get; init; } = "";

        /// <summary>The text of the card with its number or place.</summary>
        public string GetDescription() => RewardType switch
        {
            1 => I18N.Format(CardDescription, Math.Abs(Value)),
            2 when TreasureIslandMapTable.GetTableRow(Value) is { } land => I18N.Format(CardDescription, I18N.Get(land.MapTitle)),
            3 => I18N.Format(CardDescription, ItemCount),
            _ => I18N.Get(CardDescription),
        };
    }
}
