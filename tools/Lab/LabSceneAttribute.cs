namespace Kiv.Lab;

/// <summary>
/// Marks a static method that takes a <see cref="Kiv.Engine.Scene.Host"/> as the lab scene with this name, such as "Shop/Daily". The method
/// builds the scene and returns, and the host goes on running.
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class LabSceneAttribute(string name) : Attribute
{
    public string Name { get; } = name;
}
