namespace Kiv.Client.Util;

/// <summary>A component with a single instance. If the scene doesn't contain one, it is created at the first use.</summary>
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
