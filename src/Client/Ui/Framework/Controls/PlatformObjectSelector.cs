using Kiv.Engine.Templates;

namespace Kiv.Client.Ui;

/// <summary>Shows only the objects that are meant for the current operating system.</summary>
[TemplateKind("platform")]
public sealed class PlatformObjectSelector : Component
{
    public readonly List<SceneObject?> IOSObjects = [];
    public readonly List<SceneObject?> AOSObjects = [];
    public readonly List<SceneObject?> DefaultObject = [];

    /// <summary>Runs after the whole template has been created, because the objects don't exist earlier.</summary>
    protected override void OnStart()
    {
        var chosen = OperatingSystem.IsIOS() ? IOSObjects : OperatingSystem.IsAndroid() ? AOSObjects : DefaultObject;
        foreach (var item in IOSObjects.Concat(AOSObjects).Concat(DefaultObject))
            item?.ActiveSelf = chosen.Contains(item);
    }
}
