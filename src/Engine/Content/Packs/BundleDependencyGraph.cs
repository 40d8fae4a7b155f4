using System.Text.Json.Serialization;

namespace Kiv.Engine.Content.Packs;

/// <param name="ParentBundleNames">The names of the bundles that this one needs.</param>
public sealed record StBundleNode(
    [property: JsonPropertyName("_bundleName")] string BundleName,
    [property: JsonPropertyName("_parentBundleNames")] string[] ParentBundleNames,
    [property: JsonPropertyName("_hash128")] string Hash128String,
    [property: JsonPropertyName("_fileSize")] long FileSize);

/// <summary>Describes a finished build of bundles. Only the tool that creates the next build reads it, not the game.</summary>
/// <param name="SVNRevision">The revision of the source from which the bundles were built, or 0 if it isn't known.</param>
public sealed record BundleDependencyGraph(
    [property: JsonPropertyName(nameof(BundleDependencyGraph.BundleNodeList))] IReadOnlyList<StBundleNode> BundleNodeList,
    [property: JsonPropertyName(nameof(BundleDependencyGraph.SVNRevision))] int SVNRevision)
{
    public const string DEPENDECTY_JSON_FILE_NAME = "DependencyInfo.json";

    /// <summary>
    /// Returns the bundles, with those that others need moved to the front. This is a single pass, so a bundle that is already in the list
    /// isn't moved again.
    /// </summary>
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
