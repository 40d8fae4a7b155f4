using R3;

namespace Kiv.Client.Widgets;

/// <summary>What a screen, panel or popup has open or waits for. All of it ends with its owner.</summary>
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

    /// <summary>For a reply that the models must still get when nobody is left to show it.</summary>
    public Action<T> Guard<T>(Action<T> onReply) => reply =>
    {
        if (!HasEnded)
            onReply(reply);
    };

    public Action Guard(Action onReply) => () => Guard<bool>(_ => onReply())(true);

    public void Follow<T>(DataField<T> field, Action<T> onChanged) => Add(field.Listen(onChanged));

    /// <summary>Asks a question that closes with its owner. The title is a key, or empty; the text is worded already.</summary>
    public void Confirm(string titleKey, string text, Action onOk, SharedOkCancelMessagebox.OptionalParamter? options = null)
    {
        var box = SharedOkCancelMessagebox.Instance;
        var task = box.Add(titleKey == "" ? "" : I18N.Get(titleKey), text, onOk, null, options);
        Add(() => box.CloseTask(task));
    }

    public void Dispose() => _parts.Dispose();
}

/// <summary>A popup that is opened once, and takes with it what it has opened or waits for.</summary>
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
