namespace Kiv.Client.Widgets;

/// <summary>Edits one line of text: a greeting, a macro, a coupon. It stays open until its opener unloads it, so a refused text can be mended.</summary>
public sealed class PopupImplTextEdit() : OwningPopup(UISlotType.kProfile_SpeechPopup)
{
    private Action _refresh = null!;
    private bool _isWaiting;

    /// <param name="onOk">Gets the trimmed text. Another press does nothing until <see cref="Resume"/>.</param>
    public void Open(string titleKey, string text, int maxLength, Action<string> onOk, int minLength = 0)
    {
        var view = Open<ProxyData_Profile_SpeechPopup>();
        view.Title.Value = I18N.Get(titleKey);
        view.MaxLengthMessage.Value = I18N.Format("PROFILE:MSG_WORDCOUNT_MAX", maxLength);
        view.Editor.Show(text, maxLength, minLength);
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
    }

    /// <summary>After a refusal.</summary>
    public void Resume()
    {
        _isWaiting = false;
        if (IsShowing)
            _refresh();
    }

    /// <summary>Says why, and lets the player try again.</summary>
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
