using System.Diagnostics.CodeAnalysis;
using System.Text.Json.Serialization;
using Kiv.Tables.Config;

namespace Kiv.Client.Platform;

/// <summary>The address and settings of a server, as an entry in a list of hosts.</summary>
public sealed partial record HostSetting
{
    public enum ERegionType
    {
        kNotSupported = ConfigHostByCountryTable.NotSupported,
        kAsia = 1,
        kSouthAmerica = 2,
    }

    /// <summary>The server's name in the popup where the player chooses a server.</summary>
    [JsonPropertyName("DefineName"), AllowNull] public string Alias { get; init => field = value ?? ""; } = "";

    public int ID { get; init; }
    public ERegionType RegionType { get; init; }

    /// <summary>The time zone in which the server's days begin. If null, the region's time zone.</summary>
    public TimeSpan? TimeZoneOffset { get; init; }

    /// <summary>The server's name beside the version number; null to show none.</summary>
    public string? AliasName { get; init; }

    /// <summary>True for the server inside this program. Its address, port and key are known only when it has started.</summary>
    public bool IsOwnServer { get; init; }

    /// <summary>True if <see cref="Address"/> is the address of another list of hosts, which replaces this entry.</summary>
    public bool IsReqHostServer { get; init; }

    [AllowNull] public string Address { get; init => field = value ?? ""; } = "";
    public ushort Port { get; init; }

    /// <summary>The server's public key as 64 hexadecimal digits.</summary>
    [AllowNull] public string PublicKey { get; init => field = value ?? ""; } = "";

    /// <summary>The address of the list of patches. Null if there are none.</summary>
    public string? PatchUrl { get; init; }

    public string? NoticeBoardUrl { get; init; }

    /// <summary>True if the region's laws require a rating mark and hourly notices about health and age.</summary>
    public bool ShowsHealthNotices { get; init; }

    /// <summary>The text key of the region's name.</summary>
    public string? RegionKey { get; init; }

    /// <summary>Whether the launch checks the client's version, and stops if it is below the minimum.</summary>
    public bool IsUseDownloadURL { get; init; }

    public string? GlobalMinVersion { get; init; }
    public string? GlobalDownloadURL { get; init; }

    /// <summary>
    /// Replaces the global "MinVersion" and "DownloadURL" for some countries. The key is the country's name in lower case.
    /// </summary>
    public Dictionary<string, Dictionary<string, string>>? CountryList { get; init; }

    /// <summary>The player's country. The launch sets it.</summary>
    public static class GlobalValue
    {
        public static string? SelectedCountryName
        {
            get => HostMemory.Instance.CountryName;
            set => HostMemory.Instance.CountryName = value;
        }

        public static string GetCountryName() => SelectedCountryName is { Length: > 0 } name ? name : GuxPlatformManager.GetCountry().ToString();

        public static ERegionType GetRegionType(string? countryName) => (ERegionType)ConfigHostByCountryTable.GetRegionType(countryName ?? "");
    }

    private sealed class HostMemory : Common.Singleton<HostMemory>
    {
        public string? CountryName { get; set; }
        public int SelectedHostId { get; set; } = -1;
        public List<HostSetting>? Hosts { get; set; }
        public string? Fault { get; set; }
    }
}
