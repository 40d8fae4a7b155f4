/*
 * Plays through the settings window and what its choices lead to: preferences, account services,
 * restored purchases, reminders, notices, language and the deletion of an account. The journeys
 * start from a lobby, and many then call OpenSettings and pick a tab. Effects are checked in the
 * client's data, in the server's answers to a second player, or after a relaunch, which shows that
 * a value was really stored. Where something falls due later, a journey moves the clocks or lets
 * game time run.
 */
using Kiv.Client.Events;
using Kiv.Client.Lobby;
using Kiv.Client.Models;
using Kiv.Client.Net;
using Kiv.Client.Platform;
using Kiv.Client.Profile;
using Kiv.Client.Stages;
using Kiv.Client.Util;
using Kiv.Client.Widgets;
using Kiv.Common;
using Kiv.Engine.Input;
using Kiv.Engine.Scene;
using Kiv.Engine.Ui;
using Kiv.Journeys.Lobby;
using Kiv.Journeys.MonsterMode;
using Kiv.Journeys.Social;
using Kiv.Journeys.Tutorials;
using Kiv.Protocol;
using Kiv.Server;
using Kiv.Tables.Menus;
using Kiv.Tables.Texts;

namespace Kiv.Journeys.Profiles;

internal static class SettingsJourneys
{
    /// <summary>
    /// Changes one value after another, relaunches the game and compares. Sound and handedness are
    /// read from the preferences of the device, full screen from the platform, and texts and
    /// permissions from the preferences of the account, so each kind of store is covered.
    /// </summary>
    [Journey("Profile")]
    private static void Changes_the_settings_for_good(Driver game)
    {
        game.Hands = Hands.Mouse;
        game.LogIn();
        var ann = game.AddPerson("Ann");
        // Blocks Ann by a direct message to the server, so that the list of blocked players has a
        // row to unblock further down.
        KivGameServerManager.Instance.SendCSSCSetIgnoreUser(new() { target_open_id = ann.OpenId }, null);
        foreach (var (command, title) in new[]
            { (ELobbyCommandType.kOpenPreferencesInterface, "SETTINGS:WORD_REFUSALS"), (ELobbyCommandType.kOpenPreferencesSound, "SETTINGS:WORD_TELL_ME_OF") })
        {
            GameStageLobby.Instance.ExecuteLobbyCommand(command);
            game.See(title);
            game.GoBack();
        }
        OpenSettings(game);
        // The click is expected to land near the middle of the slider, hence the range from 0.4 to
        // 0.6 after the relaunch.
        game.Click("SoundEffectVolumeSlider");
        game.Click("SoundBgmOnOffToggle");
        game.Click("LEFT");
        game.Shot("game");
        game.GoBack();
        game.Key(Key.F11);
        OpenSettings(game);
        game.Click("Tabs/Chat");
        // The numbers on screen are one lower than the stored keys: Macros4 is read back as
        // ChatMacro 5, and Refusals2 as RefusalMessages 3.
        game.Click("Macros4");
        // The filter refuses this text and the box stays open, so the next Write needs no second
        // click on Macros4.
        game.Write("You idiot");
        game.See("EC_INVALID_TEXT_FILTER");
        game.Write("Splash!");
        game.Click("Refusals2");
        game.Write("Dinner time");
        game.See("Dinner time");
        game.Shot("chat");
        game.Click("OpenIgnoreUserListPopup");
        game.Row(0, "Blocked").Click("Unblock");
        game.See("SETTINGS:MSG_NOBODY_BLOCKED");
        game.GoBack();
        game.Click("Tabs/Notifications");
        game.Click("Nobody");
        game.Click("ClubPushToggles");
        game.Click("CanFriendToggle");
        game.Click("CanShowProfileToggle");
        // The server has to know the new permissions before Ann asks for the profile below, and
        // sending them takes game time.
        game.Run(0.5f);
        game.Shot("notifications");
        game.Equal(ErrorCode.EC_IGNORE_SHOW_PROFILE,
            ann.Ask<SCUserProfile>(new CSUserProfile { profile_id = SocialDriver.MyId, profile_type = UserProfileType.UPT_SOCIAL }).result);
        game.Relaunch();
        // Fetched after the relaunch, so that the values come from what was stored and not from
        // the objects changed above.
        var (device, account) = (DevicePreferences.Instance, DataManager.Preferences);
        game.Check(game.Host.Platform.FullScreen);
        game.Check(!device.SoundIsBgmOn && device.SoundEffectVolume is > 0.4f and < 0.6f
            && device.InterfaceHandedType == DevicePreferences.EHandedType.kLeftHanded);
        game.Equal(("Splash!", "Dinner time"), (account.CustomData.ChatMacro.Value[5], account.CustomData.RefusalMessages.Value[3]));
        game.Check(!account.ServerData.CanBeFriendInvitee && !account.ServerData.AllowsProfile);
        game.Equal((AllowInvite.AIT_DENY, false),
            (account.ServerData.CanBePartyInvitee.Value, account.ServerData.ServerPushEnableDict.Value[ServerPushCategory.SPC_CLUB]));
    }

    [Journey("Profile")]
    private static void Uses_the_services_of_the_account(Driver game)
    {
        game.LogIn();
        OpenSettings(game);
        game.Click("Tabs/Account");
        game.Shot("account");
        game.Click("ChangeLanguage");
        game.GoBack();
        game.Click("AccountIDCopy");
        game.Equal(PlatformManager.Instance.MembershipID, SimpleClipboard.GetText());
        // The same word is entered twice. The first answer ends in 0 and the second in 1116, so
        // the repeated coupon must be answered differently.
        foreach (var answer in (string[])["GL_SYSTEM_PEL:0", "GL_SYSTEM_PEL:1116"])
        {
            game.Click("Coupon");
            // Typing goes to the focused field, so text written before the box has the focus would
            // not arrive in it.
            game.Until(static () => InputField.Focused != null, atMost: 0.5f, "the box takes the typing");
            game.Write("welcome");
            game.See(answer);
            game.GoBack();
        }
        game.GoBack();
        game.Click("PurchaseRestore");
        // No purchase was cut short here, so the restore ends with an error.
        // Restores_a_purchase_that_was_cut_short covers the other outcome.
        game.See("SETTINGS:MSG_PURCHASE_RESTORE_ERROR_1");
        game.GoBack();
        foreach (var service in (string[])["OpenLicense", "ReplayOpening", "Credits", "OpenPasswordPopup", "HelpCenter"])
        {
            game.Click(service);
            game.Run(0.5f);
            game.GoBack();
        }
        game.Click("Logout");
        game.Confirm("SETTINGS:MSG_LOGOUT_CHECK");
        game.UntilStage(StageEnum.kLogin);
        // The account stays in the menu after the logout, and one click on it brings the player
        // back to the lobby without a new sign-up.
        game.Click("GuxAccountMenu/" + Driver.Nickname);
        game.UntilStage(StageEnum.kLobby);
        game.Equal(Driver.Nickname, DataManager.User.ServerData.Nickname.Value);
    }

    [Journey("Profile")]
    private static void Restores_a_purchase_that_was_cut_short(Driver game)
    {
        game.LogIn();
        // Taken before the purchase, so the comparison at the end shows that diamonds have
        // arrived.
        var before = DataManager.User.ServerData.Diamond.Value;
        TestStore.Instance.Outcome = TestStore.EOutcome.kUnfinished;
        game.Click("Money1009");
        game.Row(0, "MoneyPageList").Click("Buy");
        game.See("CASHSHOP:MSG_RETRY_FAILED_PAYMENT");
        // Closes the message without its button, since the button would restore the purchase in the shop.
        SharedOkMessageBox.Instance.Flush();
        game.Click("TopUserInfo/Back");
        OpenSettings(game);
        game.Click("Tabs/Account");
        game.Click("PurchaseRestore");
        game.See("SETTINGS:MSG_POPUP_RESTORE_PURCHASE");
        game.Check(DataManager.User.ServerData.Diamond > before);
    }

    [Journey("Profile")]
    private static void Hears_of_a_box_that_has_become_ready(Driver game)
    {
        game.LogIn(static account => account.AtLevel(12));
        KivGameServerManager.Instance.SendCSSCShowBoxCenter(new());
        game.Run(2);
        // Single demands exactly one pending push, and its date gives the size of the jump. If the
        // box is due in three hours, both clocks move by three hours, so that client and server
        // agree that it is ready.
        var wait = GameStageLobby.Instance.GetStageImpl<StageImplBoxManagmentRoom>()!.GetLocalPushList().Single().Date - ServerTime.UtcNow;
        game.Server.MoveClock(wait);
        ServerTime.SetCurrentUtcServerTime(ServerTime.UtcNow + wait);
        game.Until(() => game.IsShown("BOX:MSG_READY"), atMost: 65);
    }

    [Journey("Profile")]
    private static void Is_reminded_on_the_desktop_and_of_what_was_missed(Driver game)
    {
        game.LogIn(static account => account.AtLevel(12));
        var (platform, now) = ((HeadlessPlatform)game.Host.Platform, ServerTime.UtcNow);
        // 501 falls due while the game runs. The other two are due after one day but are met only
        // after the restart two days on: 502 has no limit and still counts, while 503 matters for
        // one hour and has by then been out of date for 23 hours.
        PlatformManager.Instance.RegisterLocalPush(
            new(501, now.AddSeconds(2), "Kiv", "The party begins"), new(502, now.AddDays(1), "Kiv", "Here is a box"),
            new(503, now.AddDays(1), "Kiv", "Too late", MattersFor: TimeSpan.FromHours(1)));
        platform.Events.Add(new FocusEvent(false));
        game.See("The party begins");
        // Comparing the whole joined list also shows that no other notice has been given so far.
        game.Equal("Kiv: The party begins", string.Join(' ', platform.Notices));
        game.Server.Restart(TimeSpan.FromDays(2));
        game.Restart();
        platform = (HeadlessPlatform)game.Host.Platform;
        platform.Events.Add(new FocusEvent(false));
        game.See("Here is a box");
        // Gives the outdated reminder time to appear before its absence is checked.
        game.Run(3);
        game.Check(!game.IsShown("Too late"));
        game.Check(platform.Notices.Contains("Kiv: Here is a box") && !platform.Notices.Contains("Kiv: Too late"), "the desktop shows the same");
    }

    [Journey("Profile")]
    private static void Players_are_reminded_of_events_if_they_want(Driver game)
    {
        game.ShowsEvents = true;
        game.LogIn();
        game.Check(IsReminded());
        game.PassEntryPopups();
        OpenSettings(game);
        game.Click("Tabs/Notifications");
        game.Run(0.5f);
        game.Shot("reminders");
        game.Click("PushToggles");
        game.Until(() => !IsReminded(), atMost: 1);
        game.Relaunch();
        game.Check(!IsReminded(), "the choice is kept");

        // Searches the stored reminders for the text of the event. It goes through game.Host on
        // every call, so that it also reads the right preferences after the relaunch.
        bool IsReminded() => game.Host.Preferences.GetString("Reminders").Contains(I18N.Get("EVENT:MSG_NOTICE_FREE"));
    }

    [Journey("Profile")]
    private static void Hears_of_their_club_and_of_a_favourite_friend(Driver game)
    {
        game.EnterLobby(build: static account => account.InClub());
        // Ann's set-up also changes the player's own account: it enters her among the favourites,
        // on which the notice of her return depends.
        var ann = game.AddFriend("Ann", static account => account.InClub().Call.Find(SocialDriver.MyId)!.Get<Circle>().Favourites.Add(account.OpenId));
        game.Until(static () => GameStageLobby.Instance.IsIdle);
        ann.Succeed<SCClubArticleCreate>(new CSClubArticleCreate { content = "Who plays?" });
        game.See("SETTINGS:MSG_NOTICE_SPC_CLUB");
        game.Run(0.5f);
        game.Shot("club");
        // Ann has to be away before she can come online, so her connection is closed and 65
        // seconds pass before she logs in again.
        ann.Dispose();
        game.Run(65);
        game.Server.Connect().Login(ann.OpenId);
        game.Until(() => game.IsShown("Ann has come online!"), atMost: 65);
        game.Shot("favourite");
        // Demands at least one vibration call, and a duration of zero in all of them.
        game.Check(((HeadlessPlatform)game.Host.Platform).Vibrations is [_, ..] calls && calls.TrueForAll(static duration => duration == default),
            "news only flash the task bar");
    }

    [Journey("Profile")]
    private static void Changes_the_language_from_monster_mode(Driver game)
    {
        MonsterLobbyJourneys.Arrive(game);
        GameStageContainer.Instance.CurrentStageComponent!.OpenMiniProfile(game.AddPerson("Ann").OpenId);
        game.Click("UserInfoMiniPopup/Flowers");
        game.See("To Ann");
        game.GoBack();
        OpenSettings(game);
        game.Click("Tabs/Account");
        // The credits play other music. The name is kept to check that closing them brings back
        // the former piece.
        var music = SoundClipController.Instance.BgmName;
        game.Click("Credits");
        game.Run(0.5f);
        game.Check(SoundClipController.Instance.BgmName != music);
        game.GoBack();
        game.Equal(music, SoundClipController.Instance.BgmName);
        game.Click("ChangeLanguage");
        game.Click(I18N.GetName(I18N.Localization.kKorean));
        game.Click("MessageBox/Confirm");
        // The choice of a language sends the client back to its launch stage, so the new locale is
        // read only after that.
        game.UntilStage(StageEnum.kLaunch);
        game.Equal(I18N.Localization.kKorean, I18N.Locale);
    }

    [Journey("Profile")]
    private static void Deletes_the_account(Driver game)
    {
        game.LogIn();
        var ann = game.AddFriend("Ann", static account => Partners.Join(account, account.Call.Find(SocialDriver.MyId)!, 10020001));
        OpenSettings(game);
        game.Click("Tabs/Account");
        game.Click("UnresigerService");
        game.Type("Word", Driver.Words("SETTINGS:WORD_PREVENT_MISTAKE_DELETE")[0]);
        game.Click("AccountDeletePopup/OK");
        game.UntilStage(StageEnum.kLogin);
        // Ann was the partner of the deleted account, so an empty answer shows that the deletion
        // has ended the partnership on the server too.
        game.Check(ann.Succeed<SCShowPartner>(new CSShowPartner { target_open_id = ann.OpenId }).partner_info == null);
        // The deleted account stays in the menu under a changed label, and picking it leads to a
        // new sign-up.
        game.Click(I18N.Format("PLATFORM:WORD_DELETED_ACCOUNT", Driver.Nickname));
        game.Run(0.5f);
        game.Shot("an account that begins anew");
        game.Click("OkCancelMessageBox/Confirm");
        game.SignUp();
    }

    [Journey("Profile")]
    private static void Deletes_the_account_although_the_connection_breaks_for_good(Driver game)
    {
        game.LogIn();
        OpenSettings(game);
        game.Click("Tabs/Account");
        game.Click("UnresigerService");
        game.Type("Word", Driver.Words("SETTINGS:WORD_PREVENT_MISTAKE_DELETE")[0]);
        game.Click("AccountDeletePopup/OK");
        // The restart may come only once the deletion is noted on disk. The client must then show
        // the account as deleted although its connection is broken.
        game.Until(() => File.ReadAllText(Path.Combine(game.UserFolder, "accounts.json")).Contains("Deleted\":true", StringComparison.Ordinal));
        game.Server.Restart();
        game.Click("Confirm");
        game.See(Client.Ui.UISlotType.kGuxAccountMenu);
        game.See(I18N.Format("PLATFORM:WORD_DELETED_ACCOUNT", Driver.Nickname));
    }

    /// <summary>
    /// Works wherever the bar at the top is shown, in the lobby as well as in monster mode.
    /// Choosing a tab is left to the caller.
    /// </summary>
    private static void OpenSettings(Driver game)
    {
        game.Click("TopUserInfo/Menu");
        game.Click("TopUserInfo/Settings");
    }
}
