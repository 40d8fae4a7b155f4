namespace Kiv.Client.Ui;

public static partial class JOVDefaultControls
{
    /// <summary>The view model of the nearest root at or above the control. A root without one hides those further up.</summary>
    public static ProxyData? GetProxyDataInParent(Component? control) =>
        control?.Object.FindAbove<JOVProxyRoot>()?.ProxyData is { IsDestroyed: false } model ? model : null;

    /// <summary>
    /// What a path names in a control's view model, as the kind of field the control binds.
    /// Null when the path leads nowhere; a field of another kind is refused with an error that names both.
    /// </summary>
    internal static TField? Resolve<TField>(this ProxyData model, string path, Component control) where TField : class =>
        model.GetFieldInst(path) switch
        {
            null => null,
            TField field => field,
            var other => throw new InvalidCastException(
                $"{control.GetType().Name} on '{control.Object}' binds a {typeof(TField).Name}, but {model.GetType().Name}.{path} is a {other.GetType().Name}."),
        };
}
