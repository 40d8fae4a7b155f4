namespace Kiv.Tables;

/// <summary>A number, or a list of numbers, that names rows of another table; 0 and below name none. The checker follows it.</summary>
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

/// <summary>A text that is looked up in the player's language.</summary>
[AttributeUsage(AttributeTargets.Property)]
public sealed class TextKeyAttribute : Attribute;

/// <summary>
/// A text that names a resource: its path, or what stands for {0} in the pattern. {theme} means one resource for each
/// theme of the maps.
/// </summary>
[AttributeUsage(AttributeTargets.Property)]
public sealed class ResourcePathAttribute(string pattern = "{0}") : Attribute
{
    public string Pattern { get; } = pattern;
}
