using System.Text.Json.Serialization;
using Kiv.Tables.Config;

namespace Kiv.Client.Platform;

/// <summary>One server, as an entry of a host list, with the settings that travel with it.</summary>
public sealed partial record HostSetting
{
    public enum ERegionType
    {
        kNotSupported = ConfigHostByCountryTable.NotSupported,
        kAsia = 1,
        kSouthAmerica = 2,
    }

    /// <summary>Its name where the player chooses a server.</summary>
    [JsonPropertyName("DefineName")] public string Alias { get; init; } = "";

    public int ID { get; init; }
    public ERegionType RegionType { get; init; }

    /// <summary>In which zone the server's days turn. Without one, the region's.</summary>
    public TimeSpan? TimeZoneOffset { get; init; }

    /// <summary>Shown beside the version.</summary>
    public string? AliasName { get; init; }

    /// <summary>The server inside this program, which supplies address, port and key when it has started.</summary>
    public bool IsOwnServer { get; init; }

    /// <summary><see cref="Address"/> is that of another host list, which replaces this entry.</summary>
    public bool IsReqHostServer { get; init; }

    public string Address { get; init; } = "";
    public ushort Port { get; init; }

    /// <summary>The server's key, 64 hexadecimal digits.</summary>
    public string PublicKey { get; init; } = "";

    /// <summary>Where patches are listed. Without one there is nothing to patch.</summary>
    public string? PatchUrl { get; init; }

    public string? NoticeBoardUrl { get; init; }

    /// <summary>The rules of its region ask for a rating mark and for notices about health and age every hour.</summary>
    public bool ShowsHealthNotices { get; init; }

    /// <summary>The text key of the region's name.</summary>
    public string? RegionKey { get; init; }

    /// <summary>Whether a client below the minimum version must be replaced.</summary>
    public bool IsUseDownloadURL { get; init; }

    public string? GlobalMinVersion { get; init; }
    public string? GlobalDownloadURL { get; init; }

    /// <summary>By the country's name in lower case: "MinVersion" and "DownloadURL" in place of the global ones.</summary>
    public Dictionary<string, Dictionary<string, string>>? CountryList { get; init; }

    /// <summary>The player's country, once the launch has found it.</summary>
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
    }
}
