namespace Kiv.Client.Ui;

/// <summary>The root of a template: it holds the view model and runs the two passes over the controls below.</summary>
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

    /// <summary>Both passes over something that was made at run time, such as a row.</summary>
    internal static void SetUp(SceneObject obj)
    {
        RecursiveSetChildrenAll(null, obj, EProxySettingBehaviour.kIntialize);
        RecursiveSetChildrenAll(null, obj, EProxySettingBehaviour.kUpdate);
    }

    /// <summary>
    /// Calls every control on the object and below it once, inactive ones too. Those below a nested root find that root's
    /// view model by themselves, so the nested root isn't called.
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
