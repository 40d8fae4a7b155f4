namespace Kiv.Check;

/// <summary>Marks a static method taking a <see cref="Findings"/> as the check of that name.</summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class CheckAttribute(string name) : Attribute
{
    public string Name { get; } = name;
}
