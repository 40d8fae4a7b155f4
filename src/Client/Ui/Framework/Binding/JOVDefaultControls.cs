namespace Kiv.Client.Ui;

public static partial class JOVDefaultControls
{
    /// <summary>Returns the view model of the nearest root at or above the control. If that root has none, the result is null.</summary>
    public static ProxyData? GetProxyDataInParent(Component? control) =>
        control?.Object.FindAbove<JOVProxyRoot>()?.ProxyData is { IsDestroyed: false } model ? model : null;

    /// <summary>
    /// Finds the field that a path names in a view model. Returns null if the path leads nowhere, and throws if the field is of another
    /// kind than <typeparamref name="TField"/>.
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
