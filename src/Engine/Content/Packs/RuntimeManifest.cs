using System.Text.Json;
using System.Text.Json.Serialization;

namespace Kiv.Engine.Content.Packs;

public enum LoadMethodType
{
    kUndefined,

    /// <summary>Read whole, and decrypted unless the set is plain.</summary>
    kDecryptOnMemory,

    /// <summary>Never encrypted. Any unknown number means this too.</summary>
    kLoadFromFile,

    /// <summary>Stays open, and is decrypted as it is read.</summary>
    kDecryptFromStream,
}

/// <summary>Lists the bundles of a set, which are ZIP files of content in one folder with it.</summary>
public sealed record RuntimeManifest
{
    public const string FILENAME = "jovkiv.res";

    /// <summary>The name of a set's folder.</summary>
    public const string Folder = "AssetBundles";

    /// <summary>A file of this name says that the bundles beside it aren't encrypted.</summary>
    public const string PlainMarker = "notenc";

    /// <summary>What stands before a content path in the name of an asset.</summary>
    public const string AssetPrefix = "assets/jovresources/";

    /// <summary>Names the build, for messages.</summary>
    [JsonPropertyName("i")] public string PUID { get; init; } = "";

    /// <summary>Names are in lower case. Of two bundles with the same asset the earlier one serves it.</summary>
    [JsonPropertyName("m")] public OrderedDictionary<string, Entry> AssetsByAssetBundleName { get; init; } = [];

    public static RuntimeManifest CreateFromJson(string json) => JsonSerializer.Deserialize<RuntimeManifest>(json) ?? new RuntimeManifest();

    public sealed record Entry([property: JsonPropertyName("l")] LoadMethodType LoadMethod, [property: JsonPropertyName("a")] string[]? Assets);
}
