namespace Kiv.Forge;

/// <summary>
/// Marks a static method that takes a <see cref="ForgeContext"/> as the generator with this name. The generator runs again when a source
/// file in its folder or in <paramref name="alsoUses"/> changes. Those are folders or files, relative to the root of the repository.
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class ForgeAttribute(string name, params string[] alsoUses) : Attribute
{
    public string Name { get; } = name;

    public IReadOnlyList<string> AlsoUses { get; } = alsoUses;
}

/// <summary>
/// Marks a static method that takes a <see cref="ForgeContext"/> and draws a contact sheet. It runs
/// only on request, and its results aren't stored.
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class SheetAttribute(string name) : Attribute
{
    public string Name { get; } = name;
}
