using Kiv.Client.Platform;
using Kiv.Client.Widgets;
using Kiv.Engine.Ui;
using R3;

namespace Kiv.Client.Stages;

/// <summary>
/// Blocks all input while the client waits for the server. The longer the wait, the more it shows. A lost connection is shown after a second.
/// </summary>
internal sealed class NetworkBlocker : IDisposable
{
    private const double PENDING_UI_SHOW_UP_DURATION = 5, DelayWithoutLine = 1, DescriptionDelay = 3;

    private readonly ProxyData_Loading _view = KivUIs.Instance.Open<ProxyData_Loading>(UISlotType.kGlobal_NetworkPendingUI);
    private readonly SerialDisposable _timer = new();

    /// <summary>When the indicator appeared, in seconds of the program's run.</summary>
    private double? _shownAt;

    public NetworkBlocker()
    {
        EventSystem.Current?.IsBrieflyCovered = true;
        (_view.LoadingActive.Value, _view.PendingDescLabelActivation.Value) = (false, false);
        ShowAfter(PENDING_UI_SHOW_UP_DURATION);
    }

    /// <summary>The player may have been waiting for a reply when the connection was lost.</summary>
    public void NoteLostLine()
    {
        if (!_view.LoadingActive)
            ShowAfter(DelayWithoutLine);
    }

    /// <summary>Shows a new message. After a long wait, it also shows the build, the time and the missing replies, for a report to the support.</summary>
    public void Say(string message)
    {
        _view.Message.Value = message;
        _view.PendingDescLabelActivation.Value = Uptime.ElapsedSeconds - _shownAt >= DescriptionDelay;
        var build = VersionControlInfo.Instance.ShorthandBuildIdentifier ?? "NoBuildID";
        _view.PendingDescLabel.Value = $"{build} - {Host.Current.Clock.UtcNow:MMddHHmm} - {KivGameServerManager.Instance.SummarizeExpectingRepliesWithDigit()}";
    }

    public void Dispose()
    {
        _timer.Dispose();
        EventSystem.Current?.IsBrieflyCovered = false;
        KivUIs.Instance.InactivateSlot(UISlotType.kGlobal_NetworkPendingUI);
    }

    private void ShowAfter(double delay) => _timer.Disposable = Observable.Timer(TimeSpan.FromSeconds(delay))
        .Subscribe(_ => (_view.LoadingActive.Value, _shownAt) = (true, Uptime.ElapsedSeconds));
}

/// <summary>A message about the connection. It is shown above all other messages, and the player can answer it only once.</summary>
internal sealed class NetworkBox(UISlotType slot, Action onBack) : PopupOverMatch(slot), IDisposable
{
    public static NetworkBox Tell(string message, Action onOk)
    {
        var box = new NetworkBox(UISlotType.kGlobal_Network_OkMessageBox, onOk);
        var view = box.Open<ProxyData_OKMessageBox>();
        (view.Message.Value, view.Confirm.Value) = (message, () => box.Answer(onOk));
        return box;
    }

    public static NetworkBox Ask(string message, Action onOk, Action onCancel)
    {
        var box = new NetworkBox(UISlotType.kGlobal_Network_OkCancelMessageBox, onCancel);
        box.Open<ProxyData_OKCancelMessageBox>().Set(I18N.Get("NETWORK:WORD_NO_CONNECTION"), message, () => box.Answer(onOk), () => box.Answer(onCancel),
            new() { ConfirmButtonString = I18N.Get("LAUNCHER_RETRY") });
        return box;
    }

    public override bool ClosePopup()
    {
        Answer(onBack);
        return true;
    }

    public void Dispose()
    {
        if (!AlreadyUnloaded)
            Unload();
    }

    private void Answer(Action answer)
    {
        if (AlreadyUnloaded)
            return;
        Unload();
        answer.SafeInvoke();
    }
}
