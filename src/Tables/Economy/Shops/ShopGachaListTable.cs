using Kiv.Protocol;

namespace Kiv.Tables.Economy.Shops;

/// <summary>The draws on the page of the shop itself.</summary>
public sealed class ShopGachaListTable()
    : KeyedTable<ShopGachaListTable, int, ShopGachaListTable.ShopGachaListData>("ShopGachaList", "vk_shop_gacha_list.json", row => row.Type)
{
    public sealed class ShopGachaListData
    {
        [ValueOf<ShopGachaType>] public int Type { get; init; }
        public int Visual { get; init; }
        /// <summary>The number of the feature that makes the draw available; 0 if it always is.</summary>
        [ValueOf<EUnlockIdForContents>] public int UnlockContentID { get; init; }
        [RowOf<CoreGachaTable>] public int GachaIDSingle { get; init; }
        [RowOf<CoreGachaTable>] public int GachaIDMulti { get; init; }
        [TextKey] public string TitleText { get; init; } = "";
        [TextKey] public string DescText { get; init; } = "";
    }
}
