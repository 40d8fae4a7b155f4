namespace Kiv.Tables.Paths;

public sealed class ResourcePathDecorationUIsTable()
    : KeyedTable<ResourcePathDecorationUIsTable, int,
        ResourcePathDecorationUIsTable.ResourcePathDecorationUIsData>("ResourcePathDecorationUIs", "vk_resource_path_decoration_uis.json", row => row.ItemID)
{
    public sealed class ResourcePathDecorationUIsData
    {
        [RowOf<ItemTable>] public int ItemID { get; init; }
        /// <summary>The template of the ground under a character, on screens outside a match.</summary>
        [ResourcePath] public string ResPath { get; init; } = "";
    }
}
