namespace Kiv.Tables.Config;

public sealed class ConfigHostByCountryTable()
    : KeyedTable<ConfigHostByCountryTable, int,
        ConfigHostByCountryTable.ConfigHostByCountryData>("ConfigHostByCountry", "vk_config_host_by_country.json", row => row.ID)
{
    public const int NotSupported = -9;

    /// <summary>The region that serves a country; the first row of the country counts.</summary>
    public static int GetRegionType(string countryName)
    {
        var row = Get()?.Rows.FirstOrDefault(row => row.CountryName.Equals(countryName, StringComparison.OrdinalIgnoreCase));
        return row is { RegionType: 1 or 2 } ? row.RegionType : NotSupported;
    }

    public sealed class ConfigHostByCountryData
    {
        public int ID { get; init; }
        /// <summary>Compared ignoring letter case.</summary>
        public string CountryName { get; init; } = "";
        /// <summary>1 Asia, 2 South America; other countries are not served.</summary>
        public int RegionType { get; init; }
    }
}
