namespace Kiv.Tables;

/// <summary>Says why a table has no rows, or no text. The checker reports every other table without rows.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class MayBeEmptyAttribute(string reason) : Attribute
{
    public string Reason { get; } = reason;
}
