namespace Kiv.Tables;

/// <summary>
/// Marks a table that has no rows or no text, and says why. For all other tables without rows, the checker reports a fault.
/// </summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class MayBeEmptyAttribute(string reason) : Attribute
{
    public string Reason { get; } = reason;
}
