namespace Kiv.Tables.Economy.Clubs;

/// <summary>Rings and flowers that a player can give to their partner.</summary>
[Served(AtLogin = true)]
public sealed class PartnerItemTable()
    : KeyedTable<PartnerItemTable, int, PartnerItemTable.PartnerItemData>("PartnerItem", "vk_partner_item.json", row => row.ItemID)
{
    public IEnumerable<PartnerItemData> GetRings() => Rows.Where(row =>
        ItemTable.GetTableRow(row.ItemID) is { Type1: (int)EItemType1.kSocialItem, Type2: (int)ESocialItemType.kRing });

    public sealed class PartnerItemData
    {
        [RowOf<ItemTable>] public int ItemID { get; init; }
        [ValueOf<EMoneyType>] public int MoneyType { get; init; }
        public int Price { get; init; }
        public int PartnerExp { get; init; }

        /// <summary>The price is 0 for a player who already has one.</summary>
        public int GetPrice(int heldCount) => heldCount > 0 ? 0 : Price;
    }
}
