using System.Text.Json.Serialization;

namespace Kiv.Engine.Content.Packs;

/// <param name="ParentBundleNames">The bundles that this one needs.</param>
public sealed record StBundleNode(
    [property: JsonPropertyName("_bundleName")] string BundleName,
    [property: JsonPropertyName("_parentBundleNames")] string[] ParentBundleNames,
    [property: JsonPropertyName("_hash128")] string Hash128String,
    [property: JsonPropertyName("_fileSize")] long FileSize);

/// <summary>Describes a finished build of bundles, for the tool that makes the next one. The game doesn't read it.</summary>
public sealed record BundleDependencyGraph(IReadOnlyList<StBundleNode> BundleNodeList)
{
    public const string DEPENDECTY_JSON_FILE_NAME = "DependencyInfo.json";

    /// <summary>Moves the bundles that others need to the front, in one pass. One that has been placed already stays there.</summary>
    public List<StBundleNode> GetSortedDependencyList()
    {
        var sorted = new List<StBundleNode>();
        foreach (var node in BundleNodeList)
        {
            if (!sorted.Contains(node))
                sorted.Add(node);
            foreach (var name in node.ParentBundleNames)
                if (BundleNodeList.FirstOrDefault(other => other.BundleName.Equals(name, StringComparison.OrdinalIgnoreCase)) is { } parent
                    && !sorted.Contains(parent))
                    sorted.Insert(0, parent);
        }
        return sorted;
    }
}
