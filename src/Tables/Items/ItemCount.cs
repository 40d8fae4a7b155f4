namespace Kiv.Tables.Items;

/// <summary>An item and how many there are of it, for example as a reward.</summary>
public readonly record struct ItemCount(int ItemID, int Count)
{
    /// <summary>Makes a list from pairs of columns. Pairs without an item are left out.</summary>
    internal static List<ItemCount> ListOf(params ReadOnlySpan<(int ItemID, int Count)> columns)
    {
        var items = new List<ItemCount>(columns.Length);
        foreach (var (id, count) in columns)
            if (id > 0)
                items.Add(new ItemCount(id, count));
        return items;
    }
}
