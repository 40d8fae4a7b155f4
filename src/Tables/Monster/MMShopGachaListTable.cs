/*
 * Describes the random boxes by their look, texts, unlock content and gacha row, and keys them by
 * Type, as the rows have no separate ID.
 */
namespace Kiv.Tables.Monster;

/// <summary>The random boxes of the shop.</summary>
public sealed class MMShopGachaListTable()
    : KeyedTable<MMShopGachaListTable, int, MMShopGachaListTable.MMShopGachaListData>("MMShopGachaList", "vk_mmshop_gacha_list.json", row => row.Type)
{
    public sealed class MMShopGachaListData
    {
        /// <summary>
        /// The key of the table, so row lookups take this value.
        /// </summary>
        public int Type { get; init; }
        public int Visual { get; init; }
        [ValueOf<EUnlockIdForContents>] public int UnlockContentID { get; init; }
        [RowOf<MMCoreGachaTable>] public int GachaIDSingle { get; init; }
        [TextKey] public string TitleText { get; init; } = "";
        [TextKey] public string DescText { get; init; } = "";
    }
}
