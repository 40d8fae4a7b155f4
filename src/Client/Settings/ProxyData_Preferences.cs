/*
 * Holds the values and handlers behind the settings screens. StageImplPreferences and its nested
 * popups write the values and attach the actions, so there is hardly any logic here. TurnPageOn
 * alone decides something, namely which page is visible. The classes for blocked players and the
 * licence serve popups that are opened from the settings.
 */
using static Kiv.Client.Settings.StageImplPreferences;

namespace Kiv.Client.Settings;

public sealed class ProxyData_Preferences : ProxyData
{
    /// <summary>
    /// A group expresses a choice as an index. The groups with two options use 0 and 1, while
    /// CanPartyToggles holds a position in StageImplPreferences.Inviters, so its buttons must keep
    /// the order of that array.
    /// </summary>
    public readonly ToggleGroupField Tabs = new(), InterfaceControllerTypeToggle = new(), InterFaceJoyStickTypeToggle = new(),
        InterfaceHandedTypeToggle = new(), FPSTypeToggle = new(), CanPartyToggles = new();
    public readonly ToggleField InterfaceFixTeamColorToggle = new(), FullScreenToggle = new(), SoundBgmOnOffToggle = new(), SoundEffectOnOffToggle = new(),
        GiftPushToggles = new(), ProfilePushToggles = new(), ClubPushToggles = new(), PartnerToggles = new(), NotifyLoginToggles = new(),
        LocalBoxPushToggles = new(), LongtermNotifyToggles = new(), PushToggles = new(), VibrationToggles = new(),
        CanFriendToggle = new(), CanShowProfileToggle = new();
    public readonly SliderField SoundBgmVolumeSlider = new(), SoundEffectVolumeSlider = new();
    public readonly ButtonField CloseButton = new(), CouponButton = new(), HelpCenterButton = new(), ReplayOpeningButton = new(), CreditsButton = new(),
        OpenIgnoreUserListPopup = new(), ChangeLanguageButton = new(), AccountIDCopyButton = new(), UnresigerServiceButton = new(),
        AccountLinkingButton = new(), LogoutButton = new(), OpenPasswordPopup = new(), PurchaseRestoreButton = new(), OpenLicenseButton = new();
    public readonly BoolField ActiveGame = new(), ActiveChatting = new(), ActiveNotifications = new(), ActiveAccount = new(), ActiveReplayOpening = new(),
        ActiveBgmSoundMute = new(), ActiveEffectSoundMute = new(), ActiveUnregisterServiceButton = new(), ActiveAccountLinkingButton = new(),
        ActiveLogoutButton = new(), ActiveTouchControls = new();
    public readonly StringField VersionLabel = new(), ConnectionServerLabel = new(), LanguageLabel = new(), AccountLabel = new(), PlatformLabel = new();

    /// <summary>
    /// Rows count from 0, but the messages in the account's data count from 1, so Macros[0] shows
    /// message 1 and Macros[4] shows message 5.
    /// </summary>
    [FieldCapacity(5)]
    public readonly Phrase[] Macros = Populate<Phrase>(5);

    [FieldCapacity(3)]
    public readonly Phrase[] Refusals = Populate<Phrase>(3);

    /// <summary>
    /// Sets the four flags together, so that choosing a page also hides the former one. With
    /// kAccount, for example, ActiveAccount becomes true and the other three become false.
    /// </summary>
    public void TurnPageOn(PreferenceTabType tab)
    {
        ActiveGame.Value = tab == PreferenceTabType.kGame;
        ActiveChatting.Value = tab == PreferenceTabType.kChatting;
        ActiveNotifications.Value = tab == PreferenceTabType.kNotifications;
        ActiveAccount.Value = tab == PreferenceTabType.kAccount;
    }

    /// <summary>
    /// A message and the button that edits it. The text of the label is also what the editor starts
    /// with.
    /// </summary>
    public sealed class Phrase
    {
        public readonly StringField Label = new();
        public readonly ButtonField Button = new();
    }
}

public sealed class ProxyData_BlockedUsers : ProxyData
{
    public readonly ItemDataListField IgnoreItemDataListItemDatas = new();
    public readonly BoolField ActvieNoFriend = new();
    public readonly StringField IgnoreUserLimitMessage = new();
    public readonly ButtonField CloseIgnoreUserListPopup = new();
}

public sealed class ProxyData_License : ProxyData
{
    public readonly StringField LicenseText = new();
    public readonly ButtonField CloseLicensePopupButton = new();
}
