using Kiv.Client.Platform;
using Kiv.Client.Widgets;

namespace Kiv.Client.Launch;

/// <summary>The launcher's message box with one button. The back key does the same as the button.</summary>
internal sealed class LaunchSceneMessageWindow() : PopupImpl<AllowBackBtn>(UISlotType.kLauncher_OkMsgBox)
{
    private Action? _onClosed;

    public void Show(string message, Action onClosed, string buttonLabelKey)
    {
        _onClosed = onClosed;
        var box = Open<ProxyData_OKMessageBox>();
        box.Message.Value = message;
        box.ButtonLabel.Value = I18N.Get(buttonLabelKey);
        box.Confirm.Value = () => ClosePopup();
    }

    public override bool ClosePopup()
    {
        Unload();
        _onClosed.SafeInvoke();
        return true;
    }
}

/// <summary>The launcher's message box for questions.</summary>
internal sealed class LaunchSceneModalWindow() : PopupImpl<AllowBackBtn>(UISlotType.kLauncher_Popup)
{
    private Action? _backwardAction;

    /// <param name="backwardAction">Runs when the player presses the back key. Null keeps the box open.</param>
    /// <param name="answers">One to three buttons, placed from right to left.</param>
    public void Show(string message, Action? backwardAction, params (string Label, Action? Action)[] answers)
    {
        if (answers.Length is < 1 or > 3)
            throw new ArgumentOutOfRangeException(nameof(answers), "Unexpected reaction range");
        _backwardAction = backwardAction;
        var box = Open<ProxyData_LauncherPopup>();
        box.Message.Value = message;
        Set(box.RightBtnActive, box.RightBtnLabel, box.RightBtnAction, answers.Length > 1 ? answers[0] : null);
        Set(box.MiddleBtnActive, box.MiddleBtnLabel, box.MiddleBtnAction, answers.Length != 2 ? answers[answers.Length / 2] : null);
        Set(box.LeftBtnActive, box.LeftBtnLabel, box.LeftBtnAction, answers.Length > 1 ? answers[^1] : null);
    }

    public override bool CanClosePopup() => _backwardAction != null;

    public override bool ClosePopup()
    {
        Answer(_backwardAction);
        return true;
    }

    private void Set(ProxyData.BoolField active, ProxyData.StringField label, ProxyData.ButtonField button, (string Label, Action? Action)? answer)
    {
        active.Value = answer != null;
        label.Value = answer?.Label;
        button.Value = () => Answer(answer?.Action);
    }

    private void Answer(Action? action)
    {
        Unload();
        action.SafeInvoke();
    }
}

/// <summary>Asks the player to choose one of several servers. The popup can't be closed without a choice.</summary>
internal sealed class PopupImplServerSelect() : PopupImpl(UISlotType.kLauncher_ServerSelect)
{
    public void Open(IEnumerable<HostSetting> hosts, Action<int> selectCallback) =>
        Open<ProxyData_LauncherServerSelect>().ServerNameItemList.Value = [.. hosts.Select(host => new ServerNameServerItemData(host.Alias, index =>
        {
            ClosePopup();
            selectCallback.SafeInvoke(index);
        }))];
}
