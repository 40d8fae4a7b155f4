using System.Reflection;

namespace Kiv.Client.Util;

/// <summary>Names the template from which a <see cref="ComponentSingleton{T}"/> is created.</summary>
[AttributeUsage(AttributeTargets.Class, Inherited = false)]
public sealed class SingletonTemplateAttribute(string path) : Attribute
{
    public string Path { get; } = path;
}

/// <summary>
/// A component with one instance, like <see cref="JOVSingleton{T}"/>. After this instance is destroyed, the program creates no other one, so
/// that the component doesn't come back while the program ends.
/// </summary>
public abstract class ComponentSingleton<T> : Component where T : ComponentSingleton<T>, new()
{
    private static T? _instance;
    private static Host? _firstOf, _endedIn;

    /// <summary>Null after the instance was destroyed.</summary>
    public static T? Instance
    {
        get
        {
            if (_endedIn == Host.Current)
                return null;
            if (!_instance.IsAlive())
                _instance = Host.Current.Root.Find<T>() ?? Create();
            return _instance;
        }
    }

    /// <summary>Whether this is the first component of its type since the program started.</summary>
    public bool IsFirstInstantiate { get; private set; }

    protected override void OnCreate()
    {
        IsFirstInstantiate = _firstOf != Host;
        _firstOf = Host;
    }

    protected override void OnDestroy() => _endedIn = Host;

    private static T Create()
    {
        var name = $"(singleton) {typeof(T).FullName}";
        if (typeof(T).GetCustomAttribute<SingletonTemplateAttribute>() is not { Path: var path }
            || UiTemplates.Current.Create(path, Host.Current.Root, order: 0) is not { } template)
            return new SceneObject(name).Add<T>();
        template.Name = name;
        return template.Get<T>() ?? throw new InvalidOperationException($"component missing on template : {path}");
    }
}
