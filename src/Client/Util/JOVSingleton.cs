namespace Kiv.Client.Util;

/// <summary>A component with one instance: the one in the scene, or else made on an object of its own when it is first asked for.</summary>
public abstract class JOVSingleton<T> : Component where T : JOVSingleton<T>, new()
{
    private static T? _instance;

    public static T Instance
    {
        get
        {
            if (!_instance.IsAlive())
                _instance = Host.Current.Root.Find<T>() ?? new SceneObject(typeof(T).Name).Add<T>();
            return _instance;
        }
    }
}
