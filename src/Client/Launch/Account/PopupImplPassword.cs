/*
 * Runs the dialogue for the second password in three modes. Confirm has the server check one
 * password, and Set asks for a new one twice and has the server store it. A reset is both in a
 * row, with the confirmed password passed on as the current one. Both use Ask, which binds the
 * same view anew for each step. Errors go to Refuse; Finish closes the popup and reports the
 * result, while ClosePopup reports a cancel.
 */
using Kiv.Client.Widgets;

namespace Kiv.Client.Launch;

/// <summary>
/// Asks for the second password, which protects gifts. Can also set a first one, or confirm the old one and set a new one. The back key
/// cancels.
/// </summary>
public sealed class PopupImplPassword() : PopupImpl<AllowBackBtn>(UISlotType.kGlobal_PasswordPopup)
{
    public const int MIN_PASSWORD_LENGTH = 6, MAX_PASSWORD_LENGTH = 12;

    private ErrorCodeI18nKeyParameter _keys = null!;
    private Action<ErrorCode, string>? _onResult;
    private Action? _onCancel;

    public enum EMode { kConfirm, kSetting, kReset }

    /// <summary>The keys of the texts for a wrong password, and for too many wrong ones.</summary>
    public sealed record ErrorCodeI18nKeyParameter(string PasswordWrong, string PasswordLock);

    private static KivGameServerManager Server => KivGameServerManager.Instance;

    private ProxyData_PasswordPopup Proxy => (ProxyData_PasswordPopup)ProxyRef!;

    /// <param name="resultCallback">Gets EC_OK and the password, or EC_SECONDARY_PASS_LOCK after too many wrong ones.</param>
    public void Open(EMode mode, ErrorCodeI18nKeyParameter parameter, Action<ErrorCode, string>? resultCallback, Action? cancelCallback = null)
    {
        // With a lock already known, the player only gets a message. The popup doesn't open and
        // neither callback runs.
        if (DataManager.Preferences.IsSecondaryPassLock())
        {
            Tell("EC_RESET_2ND_PASSWORD_INPUT_ERROR2");
            return;
        }
        (_keys, _onResult, _onCancel) = (parameter, resultCallback, cancelCallback);
        // The base methods are called directly, because the overrides below throw.
        base.Load();
        base.Show();
        Proxy.CancelButton.Value = () => ClosePopup();
        if (mode == EMode.kSetting)
            Set("");
        else
            Confirm(isReset: mode == EMode.kReset);
    }

    /// <summary>
    /// Loading or showing without Open would leave the mode, the texts and the callbacks unset.
    /// </summary>
    public override void Load() => throw new InvalidOperationException("Use the Open function.");

    public override void Show() => Load();

    /// <summary>
    /// This is the way to cancel. Code that must not run the cancel callback calls Unload instead,
    /// as Finish does.
    /// </summary>
    public override bool ClosePopup()
    {
        Unload();
        _onCancel.SafeInvoke();
        return true;
    }

    private static void Tell(string key, Action? then = null) => SharedOkMessageBox.Instance.Add(I18N.Get(key), then);

    private void Confirm(bool isReset)
    {
        Ask("GIFT:WORD_INPUT_2ND_PASSWORD", "CANCEL", "COMMON:WORD_OK", [Proxy.PwInputField], texts =>
            Server.SendCSSCCheckSecondaryPass(new CSCheckSecondaryPass { current_pass = texts[0] }, reply =>
            {
                // The player may cancel while the request is under way; the reply is then dropped
                // without a message.
                if (AlreadyUnloaded)
                    return;
                if (reply.result != ErrorCode.EC_OK)
                    Refuse(reply.result, tellsHost: !isReset);
                else if (isReset)
                    Tell("GIFT:MSG_SUCCESS_RESET_PASSWORD", () => Set(texts[0]));
                else
                    Finish(ErrorCode.EC_OK, texts[0]);
            }));
        // Must follow Ask, which switches this text off.
        Proxy.PwResetInfoTextActive.Value = isReset;
    }

    private void Set(string current) =>
        Ask("GIFT:WORD_CONFIRM_2ND_PASSWORD", "COMMON:WORD_2ND_PASSWORD_NOSET", "COMMON:WORD_2ND_PASSWORD_SETUP",
            [Proxy.PwSetInputField, Proxy.PwSetReInputField], texts => Change(current, texts[0], texts[1]));

    private void Change(string current, string wanted, string repeated)
    {
        // Compared here, after trimming, so a mismatch sends nothing and leaves the popup open for
        // another try.
        if (wanted != repeated)
        {
            Tell("EC_2ND_PASSWORD_RECONFIRM_ERROR");
            return;
        }
        Server.SendCSSCChangeSecondaryPass(new CSChangeSecondaryPass { current_pass = current, change_pass = wanted }, reply =>
        {
            // The result is reported only after the player has closed the message.
            if (reply.result == ErrorCode.EC_OK)
                Tell("GIFT:MSG_POPUP_SUCCESS_REGISTRATION", () => Finish(ErrorCode.EC_OK, wanted));
            else
                Refuse(reply.result, tellsHost: true);
        });
    }

    /// <summary>Shows these fields, empties them, and passes on their texts when the player clicks OK.</summary>
    private void Ask(string title, string cancel, string ok, ProxyData.InputField[] fields, Action<string[]> onOk)
    {
        var view = Proxy;
        view.TitleString.Value = I18N.Get(title);
        view.CancelButtonString.Value = I18N.Get(cancel);
        view.OKButtonString.Value = I18N.Get(ok);
        // The number of fields picks the layout: one for confirming, two for setting.
        view.PwInputActive.Value = fields.Length == 1;
        view.PwSettingActive.Value = fields.Length > 1;
        view.PwResetInfoTextActive.Value = false;
        foreach (var field in fields)
        {
            field.Value = "";
            // Looks at all fields of the step at each change: with 6 characters in the first and 5
            // in the second, OK stays disabled.
            field.OnChangeNotify = (_, _) => view.OKButton.Enable = fields.All(static typed => typed.Value.Length >= MIN_PASSWORD_LENGTH);
        }
        view.OKButton.Enable = false;
        view.OKButton.Value = () =>
        {
            // Six spaces pass the length check but are trimmed to nothing, so the click is
            // ignored.
            if (Array.ConvertAll(fields, static field => field.Value.Trim()) is var texts && !texts.Contains(""))
                onOk(texts);
        };
    }

    private void Refuse(ErrorCode result, bool tellsHost)
    {
        switch (result)
        {
            case ErrorCode.EC_SECONDARY_PASS_LOCK:
                // In the first step of a reset the popup just closes, and neither callback runs.
                Tell(_keys.PasswordLock, tellsHost ? () => Finish(result, "") : Unload);
                break;
            case ErrorCode.EC_SECONDARY_PASS_WRONG:
                Tell(_keys.PasswordWrong, () =>
                {
                    // By the time the message is closed the popup may be gone or show the two
                    // fields for setting. Only the single field is emptied, and OK waits for new
                    // input.
                    if (ProxyRef is ProxyData_PasswordPopup { PwInputActive.Value: true } view)
                        (view.PwInputField.Value, view.OKButton.Enable) = ("", false);
                });
                break;
            case ErrorCode.EC_SECONDARY_PASS_INVALID:
                Tell("EC_2ND_PASSWORD_VIOLATE_REGULATION_02");
                break;
            // Other errors only show their text; the popup stays open with what was typed.
            default:
                SharedOkMessageBox.Instance.Add(result.ConvertToI18N());
                break;
        }
    }

    private void Finish(ErrorCode result, string password)
    {
        // The player cancelled before the reply arrived. The cancel callback has already run.
        if (AlreadyUnloaded)
            return;
        // Unloads first, so the popup is already closed when the callback runs, and a second call
        // would stop at the check above.
        Unload();
        _onResult.SafeInvoke(result, password);
    }
}

public sealed class ProxyData_PasswordPopup : ProxyData
{
    public readonly StringField TitleString = new(), CancelButtonString = new(), OKButtonString = new();
    /// <summary>
    /// Ask sets the first two as opposites, so one group of fields shows at a time.
    /// </summary>
    public readonly BoolField PwSettingActive = new(), PwInputActive = new(), PwResetInfoTextActive = new();
    public readonly InputField PwSetInputField = new(), PwSetReInputField = new(), PwInputField = new();
    public readonly ButtonField CancelButton = new(), OKButton = new();
}
