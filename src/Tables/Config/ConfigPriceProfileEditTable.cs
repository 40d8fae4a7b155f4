namespace Kiv.Tables.Config;

/// <summary>What players pay for changing their profile.</summary>
[Served(AtLogin = true)]
public sealed class ConfigPriceProfileEditTable()
    : ListTable<ConfigPriceProfileEditTable,
        ConfigPriceProfileEditTable.ConfigPriceProfileEditData>("ConfigPriceProfileEdit", "vk_config_price_profile_edit.json")
{
    /// <summary>Returns the price of the next change. The last row is for all later changes. Returns null if there are no rows.</summary>
    public ConfigPriceProfileEditData? GetNext(int editCount) => Rows.FirstOrDefault(row => row.ID == editCount + 1) ?? Rows.LastOrDefault();

    public int FreeCount => Rows.Count(row => row.Price == 0);

    public sealed class ConfigPriceProfileEditData
    {
        /// <summary>The number of the change, counted from 1.</summary>
        public int ID { get; init; }
        [ValueOf<EMoneyType>] public int MoneyType { get; init; }
        /// <summary>0 if the change is free.</summary>
        public int Price { get; init; }
    }
}
