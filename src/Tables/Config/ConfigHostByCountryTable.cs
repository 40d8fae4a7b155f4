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

    /// <summary>The region of the country that a login names; a country without a row is served from Asia.</summary>
    public static int GetRegionTypeOfCode(string? letterCode) =>
        Get()?.Rows.FirstOrDefault(row => row.LetterCode != "" && row.LetterCode == letterCode)?.RegionType ?? 1;

    /// <summary>Null when the zone names no country of the table.</summary>
    public static ConfigHostByCountryData? FindByTimeZone(string zone) => Get()?.Rows.FirstOrDefault(row => row.TimeZones.Contains(zone));

    public sealed class ConfigHostByCountryData
    {
        public int ID { get; init; }
        /// <summary>Compared ignoring letter case.</summary>
        public string CountryName { get; init; } = "";
        /// <summary>As in ISO 3166.</summary>
        public string LetterCode { get; init; } = "";
        /// <summary>1 Asia, 2 South America; other countries are not served.</summary>
        public int RegionType { get; init; }
        /// <summary>The names of its time zones on every system. One that several countries share is left out.</summary>
        public string[] TimeZones { get; init; } = [];

        /// <summary>False for the row of all other countries.</summary>
        public bool IsCountry => CountryName != "Unknown";

        /// <summary>What a profile holds as its player's region: the key of the country's name.</summary>
        public string Region => IsCountry ? $"REGION:REGION_NAME_{ID}" : CountryName;
    }
}
