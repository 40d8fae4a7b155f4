/*
 * Fills the account tab and connects its buttons. BindAccount runs once per opening of the
 * settings, while ShowAccount is separate because it runs again after the account has been linked.
 * Popups opened here are handed to _life, which ends with the settings. Some buttons go through
 * AfterBanner, which puts a platform banner before the real action. The replay of the opening
 * video is polled instead: WatchOpening checks it from UpdateImpl.
 */
using Kiv.Client.Launch;
using Kiv.Client.Lobby;
using Kiv.Client.Platform;
using Kiv.Client.Shops;
using Kiv.Client.Widgets;
using Kiv.Engine.Content;
using static Kiv.Client.Platform.PlatformManager;

namespace Kiv.Client.Settings;

// The tab for the account and its services.
public sealed partial class StageImplPreferences
{
    /// <summary>
    /// The editor is given the upper limit, and OnShowCouponInputWindow checks the lower one
    /// itself, so codes of 3 to 42 characters go to the server.
    /// </summary>
    public const int MAX_COUPON_LENGTH = 42, CONST_MIN_COUPON_LENTH = 3;
    private const int HelpBanners = 3, DeletionBanners = 4, CouponBanners = 5, FirstVersionWithOpening = 20, InvalidCoupon = 1115;

    private OpeningPopup? _opening;
    private bool _hasOpeningEnded;

    private static PlatformManager Platform => PlatformManager.Instance;

    /// <summary>The text for a refused coupon. The server may send codes for which no table has a text.</summary>
    private static string GetPelCouponMessage(int code) =>
        I18N.TryGetValue($"GL_SYSTEM_PEL:{code}", out var text) ? text : I18N.Format("SETTINGS:MSG_COUPON_REFUSED", code);

    private void BindAccount()
    {
        ShowAccount();
        _view.ChangeLanguageButton.Value = () => _life.Own(new PopupImplChangeLanguage()).Show();
        _view.AccountIDCopyButton.Value = () =>
        {
            SimpleClipboard.SetText(Platform.MembershipID);
            Tell.Line("SETTINGS:MSG_POPUP_PERSONAL_ID_COPIED");
        };
        _view.LogoutButton.Value = () => _life.Confirm("LAUNCHER_TITLE_LABEL", I18N.Get("SETTINGS:MSG_LOGOUT_CHECK"), () =>
        {
            GameStageLobby.Instance.OnLogout();
            Close();
        });
        _view.UnresigerServiceButton.Value = () => AfterBanner(DeletionBanners, () => _life.Own(new PopupImplAccountDelete()).Open());
        _view.HelpCenterButton.Value = () => AfterBanner(HelpBanners, () =>
        {
            StageImplEncyclopedia.OpenEncyclopedia(StageImplEncyclopedia.EPage.kHowToPlay);
            OfferwallWrapper.RequestContent("enter_helpdesk");
        });
        _view.CouponButton.Value = () => AfterBanner(CouponBanners, OnShowCouponInputWindow);
        _view.AccountLinkingButton.Value = LinkAccount;
        _view.PurchaseRestoreButton.Value = StageImplBilling.Instance.RestoreOnRequest;
        _view.CreditsButton.Value = () => _life.Add(PopupImplCredits.Open());
        _view.OpenLicenseButton.Value = () => _life.Own(new LicensePopup()).Open();
        _view.ActiveReplayOpening.Value = DataManager.Version.ServerData.ContentVersion >= FirstVersionWithOpening;
        _view.ReplayOpeningButton.Value = () => (_opening = _life.Own(new OpeningPopup())).Play();
        _view.OpenPasswordPopup.Value = () => _life.Own(new PopupImplPassword()).Open(
            DataManager.Preferences.ServerData.NeedSecondaryPass ? PopupImplPassword.EMode.kSetting : PopupImplPassword.EMode.kReset,
            new("EC_RESET_2ND_PASSWORD_INPUT_ERROR1", "EC_RESET_2ND_PASSWORD_INPUT_ERROR2"), null);
    }

    private void ShowAccount()
    {
        var host = Server.Host;
        // Takes the first name that works: the text for the region, the wording for a loopback
        // address, or the bare address. A region key without a text falls through to the address,
        // and without a host the label gets null.
        _view.ConnectionServerLabel.Value = host?.RegionKey is { } region && I18N.TryGetValue(region, out var name) ? name
            : host?.Address is "127.0.0.1" or "localhost" ? I18N.Get("SETTINGS:WORD_THIS_COMPUTER") : host?.Address;
        _view.LanguageLabel.Value = I18N.GetName(I18N.Locale);
        _view.AccountLabel.Value = Platform.MembershipID;
        _view.PlatformLabel.Value = I18N.Get(Platform.IsGuestLoginIn ? "SETTINGS:MSG_LOGIN_BY_GUEST" : "SETTINGS:MSG_LOGIN_ON_THIS_COMPUTER");
        // A guest has no platform that could link the account.
        _view.ActiveAccountLinkingButton.Value = false;
        _view.ActiveLogoutButton.Value = _view.ActiveUnregisterServiceButton.Value = !Platform.IsGuestLoginIn;
    }

    /// <summary>
    /// The result of the banner is ignored, so next runs whatever the banner reports. The guard
    /// ties the callback to this opening of the settings.
    /// </summary>
    private void AfterBanner(int group, Action next) => GuxPlatformManager.ShowBanner(group, _life.Guard<StPlatformResult>(_ => next()));

    private void LinkAccount()
    {
        // Remembered before the call, because success alone doesn't mean a change. The server is
        // told only if the platform type differs afterwards.
        var before = Platform.PlatformType;
        Platform.AccountLinking(token =>
        {
            if (token.Result == EPlatformResultType.kLoginRequired)
                SharedOkMessageBox.Instance.Add(I18N.Get("SETTINGS:MSG_CONNECT_ACCOUNT_RENEWED"), () => Server.CloseSession(ESessionEventType.kClosedByClient));
            else if (token.Result == EPlatformResultType.kFailure)
                Tell.Box("SETTINGS:MSG_CONNECT_ACCOUNT_FAIL");
            else if (token.Result == EPlatformResultType.kSucceed && Platform.PlatformType != before)
                Server.SendCSSCPlatformLink(new() { platform_link_type = Platform.MembershipType }, OnLinked);
        });

        // Linking may have changed the membership, so the labels are read anew through the box's
        // callback. The box is shared and doesn't belong to the settings, hence the guard.
        void OnLinked(SCPlatformLink reply) => SharedOkMessageBox.Instance.Add(
            I18N.Get(reply.result == ErrorCode.EC_OK ? "SETTINGS:MSG_CONNECT_ACCOUNT_SUCCESS" : "SETTINGS:MSG_CONNECT_ACCOUNT_FAIL"), _life.Guard(ShowAccount));
    }

    private void OnShowCouponInputWindow()
    {
        var editor = _life.Own(new PopupImplTextEdit());
        editor.Open("SETTINGS:WORD_ENTER_COUPON", "", MAX_COUPON_LENGTH, minLength: 1, checksWords: false, onOk: code =>
        {
            // A code of 1 or 2 characters passes the editor but gets a refusal made up here. It
            // then takes the same path and wording as a refusal by the server, without a request.
            if (code.Length < CONST_MIN_COUPON_LENTH)
                OnRedeemed(new() { result = ErrorCode.EC_COUPON_VERIFICATION_FAIL, result_code = InvalidCoupon });
            else
                Server.SendCSSCRedeemCoupon(new() { coupon = code, login_token = "" }, OnRedeemed);
        });

        void OnRedeemed(SCRedeemCoupon reply)
        {
            var isDone = reply.result == ErrorCode.EC_OK;
            // The result code picks the text on success, and on failure if the reply carries one;
            // otherwise the general error is shown. On success the editor closes through the
            // callback of the message. After a refusal there is no callback, and the editor
            // resumes at once.
            SharedOkMessageBox.Instance.Add(isDone || reply.ShouldSerializeresult_code() ? GetPelCouponMessage(reply.result_code)
                : reply.result.ConvertToI18N(), isDone ? editor.Unload : null);
            if (!isDone)
                editor.Resume();
        }
    }

    // Closes the video a frame after its end. Otherwise the back key that skipped the video would also close the settings.
    private void WatchOpening()
    {
        // Tested before the flag is refreshed, which gives the delay of one frame. If the video is
        // over in frame 10, that frame sets the flag and frame 11 unloads the popup.
        if (_hasOpeningEnded)
            _opening?.Unload();
        _hasOpeningEnded = _opening is { Video.IsOver: true };
    }

    private sealed class LicensePopup() : OwningPopup(UISlotType.kPreference_LicensePopup)
    {
        public void Open()
        {
            // Checked before the view is opened, so a missing text leaves no empty popup behind.
            if (JOVResources.Load<TextResource>("License/license") is not { } license)
                return;
            var view = Open<ProxyData_License>();
            view.LicenseText.Value = license.Text;
            view.CloseLicensePopupButton.Value = Unload;
        }
    }

    /// <summary>Plays the opening video of the launcher. The lobby's music is paused meanwhile.</summary>
    private sealed class OpeningPopup() : OwningPopup(UISlotType.kUndefined)
    {
        public OpeningVideo? Video { get; private set; }

        public void Play()
        {
            Show();
            IsShowing = true;
            SoundClipController.Instance.PauseBGM();
            // What is added to Life undoes the start: when the popup's life ends, the music goes
            // on and Video becomes null, which also makes the test in WatchOpening false again.
            Life.Add(Video = new OpeningVideo(isReplay: true));
            Life.Add(() => Video = null);
            Life.Add(SoundClipController.Instance.UnPauseBGM);
        }
    }
}
