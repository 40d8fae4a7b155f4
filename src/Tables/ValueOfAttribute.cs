namespace Kiv.Tables;

/// <summary>
/// Marks a column that stands for a value of an enum, by its number or its name, or for a list of such values. If the enum has [Flags], the
/// number is a sum of values. The checker makes sure that the enum has the value, or one of the enums if there are several attributes.
/// </summary>
/// <param name="name">The name of an enum in a project that uses the tables, such as "JOVMeshPet.EState".</param>
[AttributeUsage(AttributeTargets.Property, AllowMultiple = true)]
public class ValueOfAttribute(string name) : Attribute
{
    public string Name { get; } = name;

    /// <summary>What the names in the enum have in front of those in the table.</summary>
    public string Prefix { get; init; } = "";

    /// <summary>The enum, if the tables know it themselves.</summary>
    public virtual Type? Enum => null;
}

/// <inheritdoc/>
[AttributeUsage(AttributeTargets.Property, AllowMultiple = true)]
public sealed class ValueOfAttribute<TEnum>() : ValueOfAttribute(typeof(TEnum).Name)
    where TEnum : struct, Enum
{
    public override Type Enum => typeof(TEnum);
}

/// <summary>Marks a column that only makes sense with these numbers. Its comment says what they mean.</summary>
[AttributeUsage(AttributeTargets.Property)]
public sealed class OneOfAttribute(params int[] numbers) : Attribute
{
    public IReadOnlyList<int> Numbers { get; } = numbers;
}

/// <summary>Marks a column whose numbers make sense only from the least to the most.</summary>
[AttributeUsage(AttributeTargets.Property)]
public sealed class BetweenAttribute(int least, int most) : Attribute
{
    public int Least => least;
    public int Most => most;
}

/// <summary>Marks a list that needs an entry for each entry of another list in the same row, such as a price for each step.</summary>
[AttributeUsage(AttributeTargets.Property)]
public sealed class AsLongAsAttribute(string column) : Attribute
{
    public string Column => column;
}

/// <summary>Marks a list that needs at least one entry.</summary>
[AttributeUsage(AttributeTargets.Property)]
public sealed class NotEmptyAttribute : Attribute;
