using System.Text.Json;
using System.Text.Json.Serialization;

namespace Kiv.Engine.Content.Packs;

public enum LoadMethodType
{
    kUndefined,

    /// <summary>The whole file is read into memory. It is decrypted unless the set is unencrypted.</summary>
    kDecryptOnMemory,

    /// <summary>The file is never encrypted. Unknown numbers have the same meaning.</summary>
    kLoadFromFile,

    /// <summary>The file stays open and is decrypted while it is read.</summary>
    kDecryptFromStream,
}

/// <summary>The list of bundles in a set. Bundles are ZIP files with content, in the same folder as this list.</summary>
public sealed record RuntimeManifest
{
    public const string FILENAME = "jovkiv.res";

    /// <summary>The name of the folder that contains a set.</summary>
    public const string Folder = "AssetBundles";

    /// <summary>If a file with this name exists, the bundles in its folder aren't encrypted.</summary>
    public const string PlainMarker = "notenc";

    /// <summary>The names of assets consist of this text and the content path.</summary>
    public const string AssetPrefix = "assets/jovresources/";

    /// <summary>The name of the build, for log messages.</summary>
    [JsonPropertyName("i")] public string PUID { get; init; } = "";

    /// <summary>The names are in lower case. If two bundles contain the same asset, the first one is used.</summary>
    [JsonPropertyName("m")] public OrderedDictionary<string, Entry> AssetsByAssetBundleName { get; init; } = [];

    public static RuntimeManifest CreateFromJson(string json) => JsonSerializer.Deserialize<RuntimeManifest>(json) ?? new RuntimeManifest();

    public sealed record Entry([property: JsonPropertyName("l")] LoadMethodType LoadMethod, [property: JsonPropertyName("a")] string[]? Assets);
}
