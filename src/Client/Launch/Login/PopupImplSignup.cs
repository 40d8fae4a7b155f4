using Kiv.Client.Chat;
using Kiv.Client.Platform;
using Kiv.Client.Widgets;
using Kiv.Engine.Input;
using Kiv.Tables.Config;

namespace Kiv.Client.Launch;

/// <summary>Lets a player without an account on this server choose a name.</summary>
internal sealed class PopupImplSignup(Action<bool> showLoginButtons, Action postLoginAction) : PopupImpl<AllowBackBtn>(UISlotType.kLogin_SignUp)
{
    private const string NameCharacters = "abcdefghijklmnlopqrstuvwxyz0123456789";

    private static readonly Gender[] Genders = [Gender.GENDER_MALE, Gender.GENDER_FEMALE, Gender.GENDER_NONE];

    private bool _isSent;

    /// <summary>What the player had typed or sent when the connection was lost. The next sign-up begins with it.</summary>
    private (string Name, int Gender)? _unanswered;

    private static int ShortestName => ConfigGlobalTable.GetTableRow("User:NicknameLengthMin")!.IntValue;
    private static int LongestName => ConfigGlobalTable.GetTableRow("User:NicknameLengthMax")!.IntValue;

    private ProxyData_Signup Proxy => (ProxyData_Signup)ProxyRef!;

    public override void Load()
    {
        base.Load();
        _isSent = false;
        Proxy.NickNameTitle.Value = I18N.Format("LOGIN:MSG_NICKNAME_LENGTH", ShortestName, LongestName);
        Proxy.OnSignup.Value = OnSignupButtonClicked;
        Proxy.OnRandomNickName.Value = () =>
        {
            OnRandomizeNickname();
            // The field stays ready for the mouse, and so does the button for the screen keyboard in it.
            if (Host.Current.Input.Device == Device.Mouse)
                Proxy.NameField.TakeCursor();
        };
        Proxy.ButtonCancel.Value = OnCancel;
        Proxy.RandomNickButtonActive.Value = true;
        Proxy.NameField.CharacterLimit = LongestName;
        Proxy.InputName.OnChangeNotify = (_, hasEnded) =>
        {
            // OK on the screen keyboard only closes the keyboard, because there is more to choose below the name.
            if (!_isSent && ChatEntry.IsSubmitted(hasEnded) && Host.Current.Input.Device != Device.Mouse)
                OnSignupButtonClicked();
        };
        var (name, gender) = _unanswered ?? (RandomName, Array.IndexOf(Genders, Gender.GENDER_NONE));
        Proxy.Genders.Value[gender].Value = true;
        Proxy.InputName.Value = name;
        _unanswered = null;
    }

    public override void Show()
    {
        base.Show();
        OfferName();
    }

    /// <summary>After the name has been sent, the popup can't be closed, because the reply continues the login.</summary>
    public override bool CanClosePopup() => !_isSent;

    public override bool ClosePopup()
    {
        showLoginButtons(true);
        return base.ClosePopup();
    }

    /// <summary>Keeps what the player has typed, because the stage closes the page.</summary>
    public void KeepDraft()
    {
        if (ProxyRef != null && !_isSent)
            _unanswered = (Proxy.InputName.Value, Proxy.Genders.GetSelectedIndex());
    }

    private static string? FindFault(string name)
    {
        if (name == "")
            return "COMMON:MSG_INFO_MISSING";
        if (name.Length < ShortestName || name.Length > LongestName)
            return nameof(ErrorCode.EC_USER_NICKNAME_INVALID_LENGTH);
        if (!StringUtility.GetRegexForNicknameValidation(LongestName).IsMatch(name))
            return nameof(ErrorCode.EC_USER_NICKNAME_INVALID_CHARACTER);
        return BannedWordManager.Instance.FindReservedWordIncluded(name).Any() ? nameof(ErrorCode.EC_INVALID_TEXT_FILTER) : null;
    }

    private static string RandomName => "KIV" + new string(GlobalRandom.Source.GetItems<char>(NameCharacters, 6));

    /// <summary>Selects the suggested name. The player can press Enter to accept it, or type another one over it.</summary>
    private void OfferName()
    {
        if (ProxyRef != null)
            Proxy.NameField.TakeCursor(suggests: true);
    }

    private void OnRandomizeNickname() => Proxy.InputName.Value = RandomName;

    private void OnCancel()
    {
        if (_isSent)
            return;
        PlatformManager.Instance.Logout();
        ClosePopup();
    }

    private void OnSignupButtonClicked()
    {
        var token = PlatformManager.Instance.CurrentLoginToken ?? throw new InvalidOperationException("cannot signup before platform logged in");
        var (name, gender) = (Proxy.InputName.Value, Proxy.Genders.GetSelectedIndex());
        if ((gender < 0 ? "COMMON:MSG_INFO_MISSING" : FindFault(name)) is { } fault)
        {
            SharedOkMessageBox.Instance.Add(I18N.Format(fault, ShortestName, LongestName), OfferName);
            return;
        }
        (_isSent, Proxy.OnSignup.Enable) = (true, false);
        _unanswered = (name, gender);
        KivGameServerManager.Instance.SendCSSCSignup(token, name, Genders[gender], OnSCSignupReceived);
    }

    private void OnSCSignupReceived(SCSignup reply)
    {
        _unanswered = null;
        if (reply.result == ErrorCode.EC_OK)
        {
            postLoginAction();
            OfferwallWrapper.TrackFirstStep("I07. CharacterName");
            return;
        }
        _isSent = false;
        if (ProxyRef != null)
            Proxy.OnSignup.Enable = true;
        var isKnown = reply.result is ErrorCode.EC_USER_DUPLICATION or ErrorCode.EC_USER_ALREADY_LOGGED_IN;
        SharedOkMessageBox.Instance.Add(reply.result.ConvertToI18N(), isKnown ? () => ClosePopup() : OfferName);
    }
}
