using static Kiv.Tables.Economy.Shops.ShopTableEnums;

namespace Kiv.Tables.Economy.Shops;

/// <summary>What the shop sells. The game server brings it up to date.</summary>
public sealed class ShopTable()
    : KeyedTable<ShopTable, int, ShopTable.ShopData>("Shop", "vk_shop.json", row => row.ID)
{
    public IEnumerable<ShopData> LookupByItemID(int itemId) => Rows.Where(row => row.ItemID == itemId);

    /// <summary>The rows that a row stands for: the pieces of a set, else itself.</summary>
    public List<ShopData> GetPieces(ShopData goods) => goods.PackID.Length < 2 ? [goods] : [.. goods.PackID.Select(GetRow).OfType<ShopData>()];

    public sealed class ShopData
    {
        public int ID { get; init; }
        /// <summary>An ECategory value.</summary>
        public int Category { get; init; }
        /// <summary>The tab within the category.</summary>
        public int SubCategory { get; init; }
        /// <summary>0 for any character.</summary>
        [RowOf<CharacterTable>] public int CharacterID { get; init; }
        public bool IsOnSale { get; init; }
        public bool IsOnGift { get; init; }
        public bool IsRecommend { get; init; }
        public int Order { get; init; }
        public int OrderRecommend { get; init; }
        /// <summary>An EItemGrade value.</summary>
        public int Grade { get; init; }
        /// <summary>The marker of the card: 0 for none.</summary>
        public int TagType { get; init; }
        /// <summary>The EMoneyType of all prices.</summary>
        public int SalePriceType { get; init; }
        /// <summary>What the first option buys: units, or minutes for items that expire, where 0 is permanent. Below 0 the option isn't offered.</summary>
        public int SaleCount1 { get; init; }
        public int SalePrice1 { get; init; }
        public int SaleCount2 { get; init; }
        public int SalePrice2 { get; init; }
        public int SaleCount3 { get; init; }
        public int SalePrice3 { get; init; }
        public int MinLevel { get; init; }
        [RowOf<ItemTable>] public int ItemID { get; init; }
        [TextKey] public string Name { get; init; } = "";
        [TextKey] public string Description { get; init; } = "";
        [ResourcePath] public string DPImage { get; init; } = "";
        /// <summary>The goods of a set; with fewer than two the row stands for itself.</summary>
        [RowOf<ShopTable>] public int[] PackID { get; init; } = [];
        /// <summary>0 when bought one at a time.</summary>
        public int SaleType { get; init; }
        /// <summary>Prices before the discount.</summary>
        public int OriginalPrice1 { get; init; }
        public int OriginalPrice2 { get; init; }
        public int OriginalPrice3 { get; init; }

        /// <summary>A choice, 1 to 3. Its count is below 0 when the row doesn't offer it.</summary>
        public (int Count, int Price, int OriginalPrice) GetOption(int choice) => choice switch
        {
            1 => (SaleCount1, GetTotalPrice(1), OriginalPrice1),
            2 => (SaleCount2, GetTotalPrice(2), OriginalPrice2),
            3 => (SaleCount3, GetTotalPrice(3), OriginalPrice3),
            _ => (-1, 0, 0),
        };

        /// <summary>The first choice that the row offers.</summary>
        public int GetDefaultChoice() => Enumerable.Range(1, 3).FirstOrDefault(choice => GetOption(choice).Count >= 0, 1);

        /// <summary>Whether the row is discounted; the first option decides for all three.</summary>
        public bool CheckDealing() => OriginalPrice1 != SalePrice1;

        /// <summary>The price of a choice, 1 to 3; any other number counts as 1.</summary>
        public int GetTotalPrice(int choice) => (CheckDealing(), choice) switch
        {
            (true, 2) => SalePrice2,
            (true, 3) => SalePrice3,
            (true, _) => SalePrice1,
            (false, 2) => OriginalPrice2,
            (false, 3) => OriginalPrice3,
            (false, _) => OriginalPrice1,
        };

        /// <summary>The intimacy that two players gain from this gift.</summary>
        public int GetIncrementIntimacy(int choice) => (EMoneyType)SalePriceType switch
        {
            EMoneyType.kDiamond or EMoneyType.kFreeDiamond => GetTotalPrice(choice),
            EMoneyType.kCash => GetTotalPrice(choice) / 10,
            EMoneyType.kVirir => GetTotalPrice(choice) / 100,
            _ => 0,
        };

        public ECategory GetCategory() => ShopTableEnumUtility.GetShopCategory(Category);
    }
}
