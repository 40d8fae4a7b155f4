using static Kiv.Tables.Economy.Shops.ShopTableEnums;

namespace Kiv.Tables.Economy.Shops;

/// <summary>What the shop sells. The game server sends the latest list.</summary>
[Served(AtLogin = true, CanReload = true)]
public sealed class ShopTable()
    : KeyedTable<ShopTable, int, ShopTable.ShopData>("Shop", "vk_shop.json", row => row.ID)
{
    public IEnumerable<ShopData> LookupByItemID(int itemId) => Rows.Where(row => row.ItemID == itemId);

    /// <summary>Returns the goods that belong to a set. If the row isn't a set, returns the row itself.</summary>
    public List<ShopData> GetPieces(ShopData goods) => goods.PackID.Length < 2 ? [goods] : [.. goods.PackID.Select(GetRow).OfType<ShopData>()];

    public sealed class ShopData
    {
        public int ID { get; init; }
        [ValueOf<ECategory>] public int Category { get; init; }
        /// <summary>The number of the tab in this category.</summary>
        public int SubCategory { get; init; }
        /// <summary>The character for whom the goods are; 0 for all characters.</summary>
        [RowOf<CharacterTable>] public int CharacterID { get; init; }
        public bool IsOnSale { get; init; }
        public bool IsOnGift { get; init; }
        public bool IsRecommend { get; init; }
        public int Order { get; init; }
        public int OrderRecommend { get; init; }
        [ValueOf<EItemGrade>] public int Grade { get; init; }
        [ValueOf<ETagType>] public int TagType { get; init; }
        /// <summary>The kind of money for all prices.</summary>
        [ValueOf<EMoneyType>] public int SalePriceType { get; init; }
        /// <summary>
        /// What players get with the first option: a count, or the minutes until the item expires, where 0 means never. If this is
        /// below 0, the option isn't available.
        /// </summary>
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
        /// <summary>The goods of a set. If there are fewer than two, the row isn't a set.</summary>
        [RowOf<ShopTable>] public int[] PackID { get; init; } = [];
        /// <summary>0 if players buy the goods one at a time.</summary>
        public int SaleType { get; init; }
        /// <summary>The price of the first option before the discount.</summary>
        public int OriginalPrice1 { get; init; }
        public int OriginalPrice2 { get; init; }
        public int OriginalPrice3 { get; init; }

        /// <summary>Returns one of the three options. If the row doesn't have it, its count is below 0.</summary>
        public (int Count, int Price, int OriginalPrice) GetOption(int choice) => choice switch
        {
            1 => (SaleCount1, GetTotalPrice(1), OriginalPrice1),
            2 => (SaleCount2, GetTotalPrice(2), OriginalPrice2),
            3 => (SaleCount3, GetTotalPrice(3), OriginalPrice3),
            _ => (-1, 0, 0),
        };

        /// <summary>Returns the first option that the row has.</summary>
        public int GetDefaultChoice() => Enumerable.Range(1, 3).FirstOrDefault(choice => GetOption(choice).Count >= 0, 1);

        /// <summary>Whether there is a discount. The first option decides this for all three.</summary>
        public bool CheckDealing() => OriginalPrice1 != SalePrice1;

        /// <summary>Returns the price of an option from 1 to 3. Any other number counts as 1.</summary>
        public int GetTotalPrice(int choice) => (CheckDealing(), choice) switch
        {
            (true, 2) => SalePrice2,
            (true, 3) => SalePrice3,
            (true, _) => SalePrice1,
            (false, 2) => OriginalPrice2,
            (false, 3) => OriginalPrice3,
            (false, _) => OriginalPrice1,
        };

        /// <summary>Returns by how much this gift raises the friendship of two players.</summary>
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
