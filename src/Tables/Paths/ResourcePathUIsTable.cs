namespace Kiv.Tables.Paths;

/// <summary>Paths of single parts of the interface.</summary>
public sealed class ResourcePathUIsTable()
    : KeyedTable<ResourcePathUIsTable, string, ResourcePathUIsTable.ResourcePathUIsData>("ResourcePathUIs", "vk_resource_path_uis.json", row => row.ID)
{
    /// <summary>The path of a key, below the folder that the row "ResPrefix" names.</summary>
    public static string? GetPath(string key) => GetTableRow(key) is { } row ? GetTableRow("ResPrefix")?.Value + row.Value : null;

    public sealed class ResourcePathUIsData
    {
        public string ID { get; init; } = "";
        public string Value { get; init; } = "";
        /// <summary>For authors.</summary>
        public string Desc { get; init; } = "";
    }
}
