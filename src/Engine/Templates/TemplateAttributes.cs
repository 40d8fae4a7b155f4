namespace Kiv.Engine.Templates;

/// <summary>
/// The word with which templates create this component. Components without it are added by their class name: <c>+ClassName</c>.
/// </summary>
[AttributeUsage(AttributeTargets.Class, Inherited = false)]
public sealed class TemplateKindAttribute(string name) : Attribute
{
    public string Name { get; } = name;
}

/// <summary>A member that templates can set, by its own name or by a shorter one. Copies of an object copy its value too.</summary>
[AttributeUsage(AttributeTargets.Property | AttributeTargets.Field)]
public sealed class AuthoredAttribute(string? name = null) : Attribute
{
    public string? Name { get; } = name;
}
