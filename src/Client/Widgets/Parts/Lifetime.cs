using R3;

namespace Kiv.Client.Widgets;

/// <summary>Everything that a screen, panel or popup has opened or is waiting for. All of it ends together with the owner.</summary>
public sealed class Lifetime : IDisposable
{
    private readonly CompositeDisposable _parts = [];

    public bool HasEnded => _parts.IsDisposed;

    public void Add(IDisposable part) => _parts.Add(part);

    public void Add(Action atEnd) => Add(Disposable.Create(atEnd));

    public T Own<T>(T popup) where T : PartialPanelImpl
    {
        Add(popup.CloseIfOpen);
        return popup;
    }

    /// <summary>Wraps the handler of a reply, so that it does nothing after the owner has closed. The models are still updated.</summary>
    public Action<T> Guard<T>(Action<T> onReply) => reply =>
    {
        if (!HasEnded)
            onReply(reply);
    };

    public Action Guard(Action onReply) => () => Guard<bool>(_ => onReply())(true);

    public void Follow<T>(DataField<T> field, Action<T> onChanged) => Add(field.Listen(onChanged));

    /// <summary>
    /// Asks the player a question, which closes together with the owner. The title is the key of a text, or empty. The text is already
    /// translated.
    /// </summary>
    public void Confirm(string titleKey, string text, Action onOk, SharedOkCancelMessagebox.OptionalParamter? options = null)
    {
        var box = SharedOkCancelMessagebox.Instance;
        var task = box.Add(titleKey == "" ? "" : I18N.Get(titleKey), text, onOk, null, options);
        Add(() => box.CloseTask(task));
    }

    public void Dispose() => _parts.Dispose();
}

/// <summary>
/// A popup that is opened only once. When it closes, it also closes everything that it has opened, and stops waiting for replies.
/// </summary>
public abstract class OwningPopup(UISlotType slot) : PopupImpl<AllowBackBtn>(slot)
{
    protected static KivGameServerManager Server => KivGameServerManager.Instance;

    protected Lifetime Life { get; } = new();

    public override void Unload()
    {
        if (Life.HasEnded)
            return;
        base.Unload();
        Life.Dispose();
    }
}
