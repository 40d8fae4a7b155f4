namespace Kiv.Tables.Paths;

/// <summary>The paths of single parts of the interface.</summary>
public sealed class ResourcePathUIsTable()
    : KeyedTable<ResourcePathUIsTable, string, ResourcePathUIsTable.ResourcePathUIsData>("ResourcePathUIs", "vk_resource_path_uis.json", row => row.ID)
{
    /// <summary>Returns the path for a key. It is below the folder in the row "ResPrefix".</summary>
    public static string? GetPath(string key) => GetTableRow(key) is { } row ? GetTableRow("ResPrefix")?.Value + row.Value : null;

    public sealed class ResourcePathUIsData
    {
        public string ID { get; init; } = "";
        public string Value { get; init; } = "";
        /// <summary>A note for people who edit the table.</summary>
        public string Desc { get; init; } = "";
    }
}
