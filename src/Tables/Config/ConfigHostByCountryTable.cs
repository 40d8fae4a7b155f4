namespace Kiv.Tables.Config;

public sealed class ConfigHostByCountryTable()
    : KeyedTable<ConfigHostByCountryTable, int,
        ConfigHostByCountryTable.ConfigHostByCountryData>("ConfigHostByCountry", "vk_config_host_by_country.json", row => row.ID)
{
    public const int NotSupported = -9;

    /// <summary>Returns the region whose server a country uses. If the country has several rows, the first one counts.</summary>
    public static int GetRegionType(string countryName)
    {
        var row = Get()?.Rows.FirstOrDefault(row => row.CountryName.Equals(countryName, StringComparison.OrdinalIgnoreCase));
        return row is { RegionType: 1 or 2 } ? row.RegionType : NotSupported;
    }

    /// <summary>Returns the region for the country code of a login. A country without a row uses the server in Asia.</summary>
    public static int GetRegionTypeOfCode(string? letterCode) =>
        Get()?.Rows.FirstOrDefault(row => row.LetterCode != "" && row.LetterCode == letterCode)?.RegionType ?? 1;

    /// <summary>Returns null if no country in the table has this time zone.</summary>
    public static ConfigHostByCountryData? FindByTimeZone(string zone) => Get()?.Rows.FirstOrDefault(row => row.TimeZones.Contains(zone));

    public sealed class ConfigHostByCountryData
    {
        public int ID { get; init; }
        /// <summary>Upper and lower case don't matter.</summary>
        public string CountryName { get; init; } = "";
        /// <summary>The country code of ISO 3166.</summary>
        public string LetterCode { get; init; } = "";
        /// <summary>The region of the country. Countries without one have no server.</summary>
        [ValueOf<AIFakeUserUnion.ERegion>] public int RegionType { get; init; }
        /// <summary>The names of the country's time zones on all systems. Time zones that several countries share are left out.</summary>
        public string[] TimeZones { get; init; } = [];

        /// <summary>Whether this is a real country, and not the row for all others.</summary>
        public bool IsCountry => CountryName != "Unknown";

        /// <summary>The text key of the country's name, which the profiles of its players store.</summary>
        public string Region => IsCountry ? $"REGION:REGION_NAME_{ID}" : CountryName;
    }
}
