/*
 * Reads the build's facts from a JSON resource, makes version labels from them and compares
 * version numbers. Instance gets its data through Loaded, whose construction runs Read. A missing
 * or malformed resource leaves the default values, and the labels are written to cope with those.
 */
using System.Text.Json;
using Kiv.Engine.Content;

namespace Kiv.Client.Platform;

/// <summary>Facts about this build, which the packaging script writes. Other builds have only the default values.</summary>
public sealed class VersionControlInfo
{
    public const string ApplicationVersion = "1.0.0";

    public static VersionControlInfo Instance => Loaded.Instance.Info;

    /// <summary>
    /// The JSON keys must match these property names exactly, including case, or the defaults stay.
    /// </summary>
    public string? buildNumber { get; init; } = "?";
    public string? scmType { get; init; } = "?";
    public int scmRevision { get; init; }
    public string? scmCommit { get; init; } = "?";
    public string? defines { get; init; } = "?";
    public string? workingDiffs { get; init; } = "?";
    public string? buildIdentifier { get; init; }

    /// <summary>
    /// At most the first 8 characters, so "0123456789" gives "01234567" and a shorter id stays
    /// whole. Null or empty gives null, which the long label shows as "NoBuildID".
    /// </summary>
    public string? ShorthandBuildIdentifier => buildIdentifier is { Length: > 0 } id ? id[..Math.Min(8, id.Length)] : null;

    public bool IsGit() => scmType == "git";

    public bool IsSvn() => scmType == "svn";

    public static string GetVersionLabel() =>
        Instance.buildNumber is null or "" or "?" or "0" ? ApplicationVersion : $"{ApplicationVersion}.{Instance.buildNumber}";

    /// <summary>The version with the build's id and the server's name. If the host entry has no name to show, only the version.</summary>
    public static string GetVersionLabel(HostSetting? host) =>
        host?.AliasName is { Length: > 0 } name && !name.Equals("null", StringComparison.OrdinalIgnoreCase)
            ? $"{GetVersionLabel()},{Instance.ShorthandBuildIdentifier ?? "NoBuildID"} ({name})"
            : GetVersionLabel();

    public static bool IsAtLeast(string version) => IsOnMinVersion(ApplicationVersion, version);

    /// <summary>Compares the numbers between the points. A missing number counts as 0.</summary>
    public static bool IsOnMinVersion(string clientVersion, string minVersion)
    {
        var (client, least) = (Parse(clientVersion), Parse(minVersion));
        // The first differing part decides: 1.2 against 1.10 compares 2 with 10 and gives false.
        // If no part differs, the default 0 makes the result true, as for 1.0 against 1.0.0.
        return Enumerable.Range(0, Math.Max(client.Length, least.Length))
            .Select(part => client.ElementAtOrDefault(part).CompareTo(least.ElementAtOrDefault(part)))
            .FirstOrDefault(static order => order != 0) >= 0;

        // Empty parts are dropped, so "" has no numbers and counts as 0. A part that isn't a
        // number, as in "1.0b", throws a FormatException.
        static int[] Parse(string version) => Array.ConvertAll(version.Split('.', StringSplitOptions.RemoveEmptyEntries), int.Parse);
    }

    private static VersionControlInfo Read()
    {
        try
        {
            return (JOVResources.Load<TextResource>("Build/BuildVersion") is { } file ? JsonSerializer.Deserialize<VersionControlInfo>(file.Text) : null)
                ?? new();
        }
        catch (JsonException error)
        {
            Debug.LogWarning($"Build/BuildVersion can't be read: {error.Message}");
            return new VersionControlInfo();
        }
    }

    private sealed class Loaded : Singleton<Loaded>
    {
        public VersionControlInfo Info { get; } = Read();
    }
}
