namespace Kiv.Client.Ui;

/// <summary>The root of a template. It holds the view model, and sets up and binds all controls below.</summary>
public sealed class JOVProxyRoot : Component, IJOVControl
{
    public ProxyData? ProxyData;

    public enum EProxySettingBehaviour
    {
        kIntialize,
        kUpdate,
    }

    public void Init() => RecursiveSetChildrenAll(this, Object, EProxySettingBehaviour.kIntialize);

    public bool UpdateBindingProxy()
    {
        RecursiveSetChildrenAll(this, Object, EProxySettingBehaviour.kUpdate);
        return true;
    }

    /// <summary>Sets up and binds the controls of an object that was created at run time, such as a row.</summary>
    internal static void SetUp(SceneObject obj)
    {
        RecursiveSetChildrenAll(null, obj, EProxySettingBehaviour.kIntialize);
        RecursiveSetChildrenAll(null, obj, EProxySettingBehaviour.kUpdate);
    }

    /// <summary>
    /// Sets up or binds all controls on the object and below, including inactive ones. Nested roots are skipped, because the controls below
    /// them find their own view model.
    /// </summary>
    public static void RecursiveSetChildrenAll(IJOVControl? root, SceneObject obj, EProxySettingBehaviour settingBehaviour)
    {
        foreach (var control in obj.FindAll<IJOVControl>(includeInactive: true))
        {
            if (control == root || control is JOVProxyRoot || control is Component { IsDestroyed: true })
                continue;
            if (settingBehaviour == EProxySettingBehaviour.kIntialize)
                control.Init();
            else if (settingBehaviour == EProxySettingBehaviour.kUpdate)
                control.UpdateBindingProxy();
        }
    }
}
