using Kiv.Engine.Templates;

namespace Kiv.Client.Ui;

/// <summary>Shows only those of its objects that are meant for the system it runs on.</summary>
[TemplateKind("platform")]
public sealed class PlatformObjectSelector : Component
{
    public readonly List<SceneObject?> IOSObjects = [];
    public readonly List<SceneObject?> AOSObjects = [];
    public readonly List<SceneObject?> DefaultObject = [];

    /// <summary>The objects are known only once the whole template is made.</summary>
    protected override void OnStart()
    {
        var chosen = OperatingSystem.IsIOS() ? IOSObjects : OperatingSystem.IsAndroid() ? AOSObjects : DefaultObject;
        foreach (var item in IOSObjects.Concat(AOSObjects).Concat(DefaultObject))
            item?.ActiveSelf = chosen.Contains(item);
    }
}
