namespace Kiv.Forge;

/// <summary>
/// Marks a static method taking a <see cref="ForgeContext"/> as the generator of that name.
/// Its results are made anew when a source file in its folder changes, or in one of <paramref name="alsoUses"/>,
/// folders or files counted from the root of the repository.
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class ForgeAttribute(string name, params string[] alsoUses) : Attribute
{
    public string Name { get; } = name;

    public IReadOnlyList<string> AlsoUses { get; } = alsoUses;
}

/// <summary>Marks a static method taking a <see cref="ForgeContext"/> that draws a contact sheet: made on request, never kept.</summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class SheetAttribute(string name) : Attribute
{
    public string Name { get; } = name;
}
