namespace Kiv.Lab;

/// <summary>
/// Marks a static method taking a <see cref="Kiv.Engine.Scene.Host"/> as the lab scene of that name, such as "Shop/Daily".
/// It builds what is to be seen and returns; the host runs on.
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class LabSceneAttribute(string name) : Attribute
{
    public string Name { get; } = name;
}
