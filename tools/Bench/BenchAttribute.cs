namespace Kiv.Bench;

/// <summary>Marks a static method taking a <see cref="Report"/> as the benchmark of that name.</summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class BenchAttribute(string name) : Attribute
{
    public string Name { get; } = name;
}
