namespace Kiv.Tables;

/// <summary>
/// Marks a column that refers to rows of another table, by a number or a list of numbers. Numbers up to 0 mean no row. The checker
/// makes sure that the rows exist.
/// </summary>
[AttributeUsage(AttributeTargets.Property)]
public sealed class RowOfAttribute<TTable> : RowOfAttribute
    where TTable : Table<TTable>
{
    public override TableDataBase? Table => Table<TTable>.Get();

    public override string TableName => typeof(TTable).Name;
}

public abstract class RowOfAttribute : Attribute
{
    public abstract TableDataBase? Table { get; }

    public abstract string TableName { get; }
}

/// <summary>Marks a column with the key of a text. The game shows the text in the player's language.</summary>
[AttributeUsage(AttributeTargets.Property)]
public sealed class TextKeyAttribute : Attribute;

/// <summary>
/// Marks a column that refers to a resource. The value is the path, or replaces {0} in the pattern. If the pattern contains {theme}, there
/// must be such a resource for each theme of the maps. If there are several attributes, one of the resources is enough.
/// </summary>
[AttributeUsage(AttributeTargets.Property, AllowMultiple = true)]
public sealed class ResourcePathAttribute(string pattern = "{0}") : Attribute
{
    public string Pattern { get; } = pattern;
}
