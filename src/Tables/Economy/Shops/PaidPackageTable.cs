/*
 * Keys the packages by their own ID, not by ProductID. The table is allowed to have no rows, so
 * callers can't count on finding one.
 */
namespace Kiv.Tables.Economy.Shops;

[MayBeEmpty("No store sells the game.")]
public sealed class PaidPackageTable()
    : KeyedTable<PaidPackageTable, int, PaidPackageTable.PaidPackageData>("PaidPackage", "vk_paid_package.json", row => row.ID)
{
    public sealed class PaidPackageData
    {
        public int ID { get; init; }
        [TextKey] public string[] NameKey { get; init; } = [];
        [ResourcePath] public string ImagePath { get; init; } = "";
        public int ProductID { get; init; }
    }
}
