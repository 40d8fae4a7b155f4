namespace Kiv.Tables.Economy.Shops;

/// <summary>The draws on the shop's own page.</summary>
public sealed class ShopGachaListTable()
    : KeyedTable<ShopGachaListTable, int, ShopGachaListTable.ShopGachaListData>("ShopGachaList", "vk_shop_gacha_list.json", row => row.Type)
{
    public sealed class ShopGachaListData
    {
        public int Type { get; init; }
        public int Visual { get; init; }
        /// <summary>The feature that opens the draw; 0 when it is always open.</summary>
        public int UnlockContentID { get; init; }
        [RowOf<CoreGachaTable>] public int GachaIDSingle { get; init; }
        [RowOf<CoreGachaTable>] public int GachaIDMulti { get; init; }
        [TextKey] public string TitleText { get; init; } = "";
        [TextKey] public string DescText { get; init; } = "";
    }
}
