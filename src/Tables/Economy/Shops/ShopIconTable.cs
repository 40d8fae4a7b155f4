/*
 * Holds the images of the shop's cards by ID, but GetIcon finds them by the category and
 * subcategory of the goods.
 */
namespace Kiv.Tables.Economy.Shops;

/// <summary>How the shop's cards look in each category.</summary>
public sealed class ShopIconTable()
    : KeyedTable<ShopIconTable, int, ShopIconTable.ShopIconData>("ShopIcon", "vk_shop_icon.json", row => row.ID)
{
    /// <summary>
    /// Both numbers must match, and the first such row wins. Without one the result is null, with
    /// no fallback to the category alone.
    /// </summary>
    public ShopIconData? GetIcon(ShopTable.ShopData goods) =>
        Rows.FirstOrDefault(row => row.Category == goods.Category && row.SubCategory == goods.SubCategory);

    public sealed class ShopIconData
    {
        public int ID { get; init; }
        [ValueOf<ShopTableEnums.ECategory>] public int Category { get; init; }
        public int SubCategory { get; init; }
        [ResourcePath] public string SymbolImage { get; init; } = "";
        [ResourcePath] public string FrameImage { get; init; } = "";
    }
}
