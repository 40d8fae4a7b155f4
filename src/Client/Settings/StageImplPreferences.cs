/*
 * Runs the settings screen from opening to closing, and fills the pages for the game and the
 * notifications. Open creates the view and a new _life, binds the chat and account tabs once, and
 * then selects a tab. SelectTab fills the other two pages anew at each visit, so they show current
 * values. UpdateImpl polls what can change from outside while the screen is visible. OnClosing
 * ends _life, to which the tabs have added their popups and subscriptions.
 */
using Kiv.Client.Launch;
using Kiv.Client.Lobby;
using Kiv.Client.Platform;
using Kiv.Client.Widgets;
using Kiv.Tables.Menus;
using static Kiv.Client.Util.DevicePreferences;

namespace Kiv.Client.Settings;

/// <summary>The settings. Those of the device take effect at once; those of the account are sent to the server.</summary>
[LobbyScreen(ELobbyScreen.kPreferences), ScreenOf(StageEnum.kMMLobby)]
public sealed partial class StageImplPreferences() : StagePopup(UISlotType.kPreference_PreferencePopup)
{
    /// <summary>
    /// The index is the position of the button in CanPartyToggles, so the order counts in both
    /// directions: AIT_FRIEND selects button 1, and button 1 sends AIT_FRIEND.
    /// </summary>
    private static readonly AllowInvite[] Inviters = [AllowInvite.AIT_DENY, AllowInvite.AIT_FRIEND, AllowInvite.AIT_ALL];

    private ProxyData_Preferences _view = null!;
    private Lifetime _life = new();
    /// <summary>
    /// The full-screen state seen last. UpdateImpl compares it with the present state and stores
    /// the new one in a single expression, which works because the left side is read before the
    /// assignment.
    /// </summary>
    private bool _wasFullScreen;

    public enum PreferenceTabType { kGame, kChatting, kNotifications, kAccount }

    private static KivGameServerManager Server => KivGameServerManager.Instance;
    private static DevicePreferences Device => DevicePreferences.Instance;

    public override void Open(StageContext? context)
    {
        // A second pass while visible would replace _life without ending the old one, and its
        // subscriptions would stay.
        if (IsVisible)
            return;
        base.Open(context);
        (_view, _life) = (ShowView<ProxyData_Preferences>(), new());
        _view.CloseButton.Value = () => Close();
        _view.VersionLabel.Value = I18N.Format("SETTINGS:WORD_VERSION", VersionControlInfo.ApplicationVersion);
        _view.Tabs.Bind(0, tab => SelectTab((PreferenceTabType)tab));
        BindChatting();
        BindAccount();
        // Without a context, or with one of another type, the command is null and the game tab
        // opens.
        SelectTab((context as LobbyRequest)?.Command switch
        {
            ELobbyCommandType.kOpenPreferencesInterface => PreferenceTabType.kChatting,
            ELobbyCommandType.kOpenPreferencesSound => PreferenceTabType.kNotifications,
            _ => PreferenceTabType.kGame,
        });
    }

    /// <summary>
    /// The number of the tab serves as button index, log detail and quest condition, so reordering
    /// PreferenceTabType changes all three. The log of the former visit is finished before the new
    /// one starts.
    /// </summary>
    public void SelectTab(PreferenceTabType tab)
    {
        TryFinishUserBehaviourLogging();
        UserBehaviourLogResolver = UserBehaviourLogManager.Instance?.StartLogging(nameof(StageImplPreferences), $"{(int)tab}");
        UpdateQuestCondition((int)tab);
        _view.Tabs.Select((int)tab);
        _view.TurnPageOn(tab);
        if (tab == PreferenceTabType.kGame)
            ShowGame();
        else if (tab == PreferenceTabType.kNotifications)
            ShowNotifications();
    }

    public override void UpdateImpl()
    {
        if (!IsVisible)
            return;
        // The account can't be left or linked while the lobby's matching is in its lazy
        // confirmation. On another kind of stage the pattern doesn't match, and the buttons stay
        // enabled.
        _view.LogoutButton.Enable = _view.AccountLinkingButton.Enable = _view.UnresigerServiceButton.Enable =
            Stage is not GameStageLobby { Matching.IsLazyConfirming: true };
        // The player can also switch to full screen with a key, so update the toggle. Only do this after a change, because the window takes
        // some frames to follow the toggle.
        if (_wasFullScreen != (_wasFullScreen = Host.Platform.FullScreen))
            _view.FullScreenToggle.Value = _wasFullScreen;
        WatchOpening();
    }

    /// <summary>Only the visits to its tabs count.</summary>
    protected override void StartUserBehaviourLoggingAtOpen() { }

    protected override void OnClosing() => _life.Dispose();

    /// <summary>Sets up a choice between two options.</summary>
    private static void Bind(ProxyData.ToggleGroupField group, bool isSecond, Action<bool> onChosen) =>
        group.Bind(isSecond ? 1 : 0, chosen => onChosen(chosen == 1));

    private void ShowGame()
    {
        _view.ActiveTouchControls.Value = Host.Platform.HasTouchScreen;
        // Touch is the second option, index 1. The shown state and the handler must agree on this,
        // or a choice would be stored as its opposite.
        Bind(_view.InterfaceControllerTypeToggle, Device.InterfaceControllerType == EControllerType.kTouch,
            isTouch => Device.InterfaceControllerType = isTouch ? EControllerType.kTouch : EControllerType.kJoystick);
        Bind(_view.InterFaceJoyStickTypeToggle, Device.InterfaceJoyStickType == EJoyStickType.kPad1,
            isSecond => Device.InterfaceJoyStickType = isSecond ? EJoyStickType.kPad1 : EJoyStickType.kPad0);
        Bind(_view.InterfaceHandedTypeToggle, Device.InterfaceHandedType == EHandedType.kLeftHanded,
            isLeft => Device.InterfaceHandedType = isLeft ? EHandedType.kLeftHanded : EHandedType.kRightHanded);
        _view.VibrationToggles.Bind(Device.BasicVibrationOn, isOn => Device.BasicVibrationOn = isOn);
        Bind(_view.FPSTypeToggle, Device.FPSType == EFPSType.kHigh, isHigh =>
        {
            Device.FPSType = isHigh ? EFPSType.kHigh : EFPSType.kLow;
            FPSLimiter.SetLimit();
        });
        _view.InterfaceFixTeamColorToggle.Bind(Device.IsTeamColorFixed, isOn => Device.IsTeamColorFixed = isOn);
        // _wasFullScreen is set along with the toggle, so that the next UpdateImpl doesn't take
        // the present state for a change. A choice by the player goes to the preference first and
        // then to the window.
        _view.FullScreenToggle.Bind(_wasFullScreen = Host.Platform.FullScreen, isOn => Host.Platform.FullScreen = Device.IsFullScreen = isOn);
        SoundSettings.BindMusic(_view.SoundBgmOnOffToggle, _view.SoundBgmVolumeSlider, _view.ActiveBgmSoundMute);
        SoundSettings.BindEffects(_view.SoundEffectOnOffToggle, _view.SoundEffectVolumeSlider, _view.ActiveEffectSoundMute);
    }

    /// <summary>
    /// Also the way back after a refusal: binding again from the known data restores the toggles.
    /// </summary>
    private void ShowNotifications()
    {
        var account = DataManager.Preferences.ServerData;
        BindPush(_view.GiftPushToggles, ServerPushCategory.SPC_GIFT);
        BindPush(_view.ProfilePushToggles, ServerPushCategory.SPC_PROFILE);
        BindPush(_view.ClubPushToggles, ServerPushCategory.SPC_CLUB);
        BindPush(_view.PartnerToggles, ServerPushCategory.SPC_PARTNER);
        BindPush(_view.NotifyLoginToggles, ServerPushCategory.SPC_FAVOURITE_LOGIN);
        _view.CanPartyToggles.Bind(Array.IndexOf(Inviters, account.CanBePartyInvitee.Value), chosen => Change(new() { can_invite = Inviters[chosen] }));
        _view.CanFriendToggle.Bind(account.CanBeFriendInvitee, isOn => Change(new() { can_friend = isOn }));
        _view.CanShowProfileToggle.Bind(account.AllowsProfile, isOn => Change(new() { can_show_profile = isOn }));
        _view.LocalBoxPushToggles.Bind(Device.EnableLocalBoxPush, isOn =>
        {
            Device.EnableLocalBoxPush = isOn;
            GameStageLobby.Instance.RegisterAllLocalPush();
        });
        var platform = PlatformManager.Instance;
        // Without a policy the toggle shows on, because only an explicit false counts as off. The
        // one toggle sets both the advertising and the night policy.
        _view.PushToggles.Bind(platform.GamePushPolicy is not { IsEnabledAdPushPolicy: false }, isOn => platform.SetEnableAdPolicy(
            new() { IsEnabledAdPushPolicy = isOn, IsEnabledNightPushPolicy = isOn },
            static _ => ((GameStageLogin)GameStageContainer.GetScene(StageEnum.kLogin)!).HandlePush()));

        // A category for which the account has no entry counts as off.
        void BindPush(ProxyData.ToggleField toggle, ServerPushCategory category) =>
            toggle.Bind(account.ServerPushEnableDict.Value.GetValueOrDefault(category), isOn =>
                Server.SendCSSCSetServerPush(new() { server_push = new() { category = category, on_off = isOn } }, reply =>
                {
                    // The known setting changes only after the server has agreed, with the
                    // category and value from its reply. Settle relies on this: after a refusal
                    // the dictionary still holds the old value.
                    if (reply is { result: ErrorCode.EC_OK, server_push: { } push })
                        account.ServerPushEnableDict.Value[push.category] = push.on_off;
                    Settle(reply.result);
                }));

        void Change(CSProfileChange request) => Server.SendCSSCChangeProfile(request, reply => Settle(reply.result));

        // If the server refuses the change, shows the old setting again.
        void Settle(ErrorCode result)
        {
            // The result is checked first, even after closing, but the toggles are bound again
            // only while _life lasts.
            if (!Tell.Succeeded(result) && !_life.HasEnded)
                ShowNotifications();
        }
    }
}
