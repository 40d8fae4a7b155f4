namespace Kiv.Tables.Config;

/// <summary>What changing one's profile costs.</summary>
public sealed class ConfigPriceProfileEditTable()
    : ListTable<ConfigPriceProfileEditTable,
        ConfigPriceProfileEditTable.ConfigPriceProfileEditData>("ConfigPriceProfileEdit", "vk_config_price_profile_edit.json")
{
    /// <summary>The price of the next edit: the last row prices all later ones. Null without any row.</summary>
    public ConfigPriceProfileEditData? GetNext(int editCount) => Rows.FirstOrDefault(row => row.ID == editCount + 1) ?? Rows.LastOrDefault();

    public int FreeCount => Rows.Count(row => row.Price == 0);

    public sealed class ConfigPriceProfileEditData
    {
        /// <summary>Which edit it is: 1 for the first.</summary>
        public int ID { get; init; }
        /// <summary>An EMoneyType value.</summary>
        public int MoneyType { get; init; }
        /// <summary>0 is free.</summary>
        public int Price { get; init; }
    }
}
