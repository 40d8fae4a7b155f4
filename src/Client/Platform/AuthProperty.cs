/*
 * Gathers facts about the computer, its network and the current login into one JSON text. ToJson
 * is the entry point: it joins the objects built by the three Describe methods with the country
 * code and the advertising id that the caller passes. Facts are read afresh by each call, from
 * system files, the runtime and Host.Current. Where ReadFact or FindNetworkKind finds nothing it
 * returns null, and the callers put a substitute in its place. Rehearse makes the slow lookups
 * ahead of time and drops their results.
 */
using System.Net.NetworkInformation;
using System.Runtime.InteropServices;
using System.Text.Json.Nodes;

namespace Kiv.Client.Platform;

/// <summary>
/// Facts about the device that the client sends at a login or sign-up. Facts that a desktop computer doesn't provide are 0 or empty.
/// </summary>
public static class AuthProperty
{
    /// <summary>
    /// ToJson sends this when the country code is null or empty.
    /// </summary>
    public const string DEFAULT_COUNTRY_CODE = "GL";
    /// <summary>
    /// The DPI at a display scale of 1. DescribeDevice multiplies it by the scale, so a scale of
    /// 1.5 gives 144.
    /// </summary>
    private const int CommonDpi = 96;

    /// <summary>The computer's model, or its kind of system if the system provides no model.</summary>
    public static string DeviceModel =>
        ReadFact("/sys/class/dmi/id/product_name") is { Length: > 0 } model
            ? model.ReplaceForbiddenCharacterForTlog()
            : RuntimeInformation.RuntimeIdentifier;

    /// <summary>
    /// Inside this class the property hides the type of the same name, so Processor must write
    /// System.OperatingSystem to reach the type.
    /// </summary>
    public static string OperatingSystem => RuntimeInformation.OSDescription.ReplaceForbiddenCharacterForTlog();

    /// <summary>The processor's name, or its type if the system provides no name.</summary>
    public static string Processor =>
        (System.OperatingSystem.IsLinux()
            ? File.ReadLines("/proc/cpuinfo").FirstOrDefault(static line => line.StartsWith("model name", StringComparison.Ordinal))?.Split(':', 2)[^1].Trim()
            : Environment.GetEnvironmentVariable("PROCESSOR_IDENTIFIER"))
        ?? RuntimeInformation.ProcessArchitecture.ToString();

    public static string ToJson(string? countryCode, string? adId) => new JsonObject
    {
        ["Platform"] = DescribePlatform(),
        ["Device"] = DescribeDevice(Host.Current),
        ["Network"] = DescribeNetwork(),
        ["Country"] = string.IsNullOrEmpty(countryCode) ? DEFAULT_COUNTRY_CODE : countryCode,
        ["ADId"] = adId ?? "",
    }.ToJsonString();

    /// <summary>Looks everything up once in advance, because the first time is slow. Called on another thread.</summary>
    public static void Rehearse() => _ = (OperatingSystem, Processor, FindNetworkKind(), new AuthToken().ForServer(""));

    /// <summary>
    /// The null entries stay in the text as JSON nulls; they aren't left out. The link type is 0 as
    /// long as there is no login token.
    /// </summary>
    private static JsonObject DescribePlatform() => new()
    {
        ["register_channel"] = null,
        ["channel"] = null,
        ["lorvan_version"] = null,
        ["jx_version"] = null,
        ["yrvo_version"] = null,
        ["idfa"] = null,
        ["platform_link_type"] = PlatformManager.Instance.CurrentLoginToken?.MembershipType ?? 0,
    };

    /// <summary>
    /// The shift by 20 turns bytes into mebibytes: 8589934592 becomes 8192. A frequency file that
    /// holds 2400000 is sent as 2400 * 1024 = 2457600, and a missing or unreadable one as 0.
    /// </summary>
    private static JsonObject DescribeDevice(Host host) => new()
    {
        ["device_id"] = DeviceID.Get(),
        // Don't send the computer's own name, because it often contains the owner's name.
        ["device_name"] = DeviceModel,
        ["device_model"] = DeviceModel,
        ["device_os"] = OperatingSystem,
        ["is_mobile"] = true,
        ["device_os_type"] = 1,
        ["screen_width"] = host.Screen.Width,
        ["screen_height"] = host.Screen.Height,
        ["screen_dpi"] = CommonDpi * host.Screen.DisplayScale,
        ["device_processor_type"] = Processor,
        ["device_processor_count"] = Environment.ProcessorCount,
        ["device_processor_current_khz"] = ReadFrequency("scaling_cur_freq"),
        ["device_processor_min_khz"] = ReadFrequency("cpuinfo_min_freq"),
        ["device_processor_max_khz"] = ReadFrequency("cpuinfo_max_freq"),
        ["device_system_memory_size"] = GC.GetGCMemoryInfo().TotalAvailableMemoryBytes >> 20,
        ["graphics_type"] = 0,
        ["graphics_version"] = host.Platform.Graphics.Version,
        ["graphics_vendor"] = host.Platform.Graphics.Vendor,
        ["graphics_vendor_id"] = 0,
        ["graphics_shader_level"] = 33,
        ["is_grpahics_multi_threaded"] = false,
        ["graphics_name"] = host.Platform.Graphics.Name,
        ["graphics_memory_size"] = 0,
    };

    /// <summary>Only Linux provides frequencies. The server expects megahertz times 1024.</summary>
    private static long ReadFrequency(string name) =>
        long.TryParse(ReadFact($"/sys/devices/system/cpu/cpu0/cpufreq/{name}"), out var kilohertz) ? kilohertz / 1000 * 1024 : 0;

    /// <summary>
    /// Null means that the file is missing or can't be read. A blank file gives an empty text
    /// instead, which is why DeviceModel also checks the length.
    /// </summary>
    private static string? ReadFact(string file)
    {
        try
        {
            return File.Exists(file) ? File.ReadAllText(file).Trim() : null;
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            // An unreadable file counts as a missing one, so that a single fact can't stop the
            // whole description.
            return null;
        }
    }

    private static JsonObject DescribeNetwork()
    {
        // Looked up once, so that the type and IsWifi describe the same link.
        var kind = FindNetworkKind();
        var type = kind switch
        {
            NetworkInterfaceType.Wireless80211 => "WIFI",
            NetworkInterfaceType.Ethernet => "ETHERNET",
            _ => "UNKNOWN",
        };
        // IsFastNetwork is true for any link that was found, even if its type is UNKNOWN. Without
        // a link, the type is UNKNOWN and the flags are false.
        return new JsonObject
        {
            ["NetworkType"] = type,
            ["NetworkGeneration"] = type,
            ["SimOperatorName"] = "",
            ["NetworkOperatorName"] = "",
            ["IsWifi"] = kind == NetworkInterfaceType.Wireless80211,
            ["IsFastNetwork"] = kind != null,
            ["IsMobile"] = false,
        };
    }

    /// <summary>
    /// Takes the first link in the system's order that is up and isn't the loopback. If cable and
    /// Wi-Fi are both up, the one listed first decides.
    /// </summary>
    private static NetworkInterfaceType? FindNetworkKind()
    {
        try
        {
            return NetworkInterface.GetAllNetworkInterfaces()
                .FirstOrDefault(static link => link is { OperationalStatus: OperationalStatus.Up, NetworkInterfaceType: not NetworkInterfaceType.Loopback })
                ?.NetworkInterfaceType;
        }
        catch (NetworkInformationException)
        {
            // A failed query gives the same answer as a computer without a network.
            return null;
        }
    }
}
