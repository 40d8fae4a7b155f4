namespace Kiv.Engine.Templates;

/// <summary>The word by which templates make this component. Without it a component is added by its class name: <c>+ClassName</c>.</summary>
[AttributeUsage(AttributeTargets.Class, Inherited = false)]
public sealed class TemplateKindAttribute(string name) : Attribute
{
    public string Name { get; } = name;
}

/// <summary>A member that templates may set, by its own name or a shorter one. Copies of an object take its value over.</summary>
[AttributeUsage(AttributeTargets.Property | AttributeTargets.Field)]
public sealed class AuthoredAttribute(string? name = null) : Attribute
{
    public string? Name { get; } = name;
}
