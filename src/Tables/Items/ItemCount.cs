namespace Kiv.Tables.Items;

/// <summary>A number of one item, such as a reward.</summary>
public readonly record struct ItemCount(int ItemID, int Count)
{
    /// <summary>Rewards from pairs of columns; those without an item are none.</summary>
    internal static List<ItemCount> ListOf(params ReadOnlySpan<(int ItemID, int Count)> columns)
    {
        var items = new List<ItemCount>(columns.Length);
        foreach (var (id, count) in columns)
            if (id > 0)
                items.Add(new ItemCount(id, count));
        return items;
    }
}
