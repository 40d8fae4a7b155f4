namespace Kiv.Tables.Paths;

/// <summary>What the bubbles of players look like.</summary>
public sealed class ResourcePathBubblesTable()
    : KeyedTable<ResourcePathBubblesTable, int,
        ResourcePathBubblesTable.ResourcePathBubblesData>("ResourcePathBubbles", "vk_resource_path_bubbles.json", row => row.ItemID)
{
    public sealed class ResourcePathBubblesData
    {
        /// <summary>0 for the bubble that every player has.</summary>
        [RowOf<ItemTable>] public int ItemID { get; init; }
        /// <summary>The template of the bubble on all screens but the board.</summary>
        [ResourcePath] public string ResPath { get; init; } = "";
        /// <summary>The picture of the bubble on the board.</summary>
        [ResourcePath] public string SpritePath { get; init; } = "";
    }
}

public static class BubbleResPathTableExtension
{
    public static string GetDefaultResPath() =>
        ResourcePathBubblesTable.GetTableRow(0) is { } row ? row.ResPath : "Ingame/game/balloon";

    public static string GetResPath(this ResourcePathBubblesTable? table, int itemId) =>
        table?.GetRow(itemId) is { ResPath.Length: > 0 } row ? row.ResPath : GetDefaultResPath();

    public static string GetBubbleSpritePath(int itemId) =>
        ResourcePathBubblesTable.GetTableRow(itemId) is { SpritePath.Length: > 0 } row ? row.SpritePath : "Ingame/game/ballon_00";
}
