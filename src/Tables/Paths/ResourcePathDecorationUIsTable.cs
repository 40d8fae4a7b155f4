namespace Kiv.Tables.Paths;

public sealed class ResourcePathDecorationUIsTable()
    : KeyedTable<ResourcePathDecorationUIsTable, int,
        ResourcePathDecorationUIsTable.ResourcePathDecorationUIsData>("ResourcePathDecorationUIs", "vk_resource_path_decoration_uis.json", row => row.ItemID)
{
    public sealed class ResourcePathDecorationUIsData
    {
        public int ItemID { get; init; }
        /// <summary>Template of the ground a character stands on in screens.</summary>
        public string ResPath { get; init; } = "";
    }
}
