namespace Kiv.Client.Widgets;

/// <summary>
/// Lets the player edit one line of text, such as a greeting, a macro or a coupon. The popup stays open until the caller unloads it, so
/// that the player can correct a refused text.
/// </summary>
public sealed class PopupImplTextEdit() : OwningPopup(UISlotType.kProfile_SpeechPopup)
{
    private Action _refresh = null!;
    private bool _isWaiting;

    /// <param name="onOk">Receives the text as it was typed. The OK button is then disabled until <see cref="Resume"/> is
    /// called.</param>
    /// <param name="isCut">False if the player may type more than the popup names. The server then judges the length.</param>
    /// <param name="checksWords">False if only the server judges the text.</param>
    public void Open(string titleKey, string text, int maxLength, Action<string> onOk, int minLength = 0, bool checksWords = true, bool isCut = true)
    {
        var view = Open<ProxyData_Profile_SpeechPopup>();
        view.Title.Value = I18N.Get(titleKey);
        view.MaxLengthMessage.Value = I18N.Format("PROFILE:MSG_WORDCOUNT_MAX", maxLength);
        view.Editor.Show(text, maxLength, checksWords: checksWords, isCut: isCut);
        view.Editor.Input.TakeCursor();
        (view.Editor.OnChanged = _refresh = () => view.OkButton.Enable = !_isWaiting && view.Editor.Text.Length >= minLength)();
        view.CancelButton.Value = Unload;
        view.OkButton.Value = () =>
        {
            if (!view.Editor.IsValid)
            {
                Tell.Box(ErrorCode.EC_INVALID_TEXT_FILTER);
                return;
            }
            (_isWaiting, view.OkButton.Enable) = (true, false);
            onOk(view.Editor.Text);
        };
        view.Editor.OnSubmitted = () =>
        {
            if (view.OkButton.Enable)
                view.OkButton.Value();
        };
    }

    /// <summary>Enables the OK button again after the server has refused the text.</summary>
    public void Resume()
    {
        _isWaiting = false;
        if (IsShowing)
            _refresh();
    }

    /// <summary>Shows the reason for the refusal, and lets the player try again.</summary>
    public void Refuse(ErrorCode code)
    {
        Tell.Box(code);
        Resume();
    }
}

public sealed class ProxyData_Profile_SpeechPopup : ProxyData
{
    public readonly StringField Title = new(), MaxLengthMessage = new();
    public readonly ButtonField CancelButton = new(), OkButton = new();
    public LimitedTextEditor Editor = null!;
}
