/*
 * Drives the client through account matters: language, gift password, several players on one
 * computer, credits, a test purchase and the developer console. Each journey logs in through the
 * driver, then mixes clicks on shown controls with direct calls to client singletons, and checks
 * both the screen and the state those singletons hold. Local functions wrap the repeated steps,
 * above all logging out and turning callbacks into values that can be compared. The order of steps
 * matters throughout, because accounts, stored settings and receipts made early in a journey are
 * what its later checks read.
 */
using Kiv.Client.Launch;
using Kiv.Client.Models;
using Kiv.Client.Net;
using Kiv.Client.Platform;
using Kiv.Client.Shops;
using Kiv.Client.Stages;
using Kiv.Client.Tutorials;
using Kiv.Client.Ui;
using Kiv.Client.Util;
using Kiv.Client.Widgets;
using Kiv.Engine.Input;
using Kiv.Protocol;
using Kiv.Tables.Economy.Shops;
using Kiv.Tables.Texts;
using static Kiv.Client.Platform.PlatformManager.EPlatformResultType;

namespace Kiv.Journeys.Launch;

internal static class AccountJourneys
{
    [Journey("Account")]
    private static void A_new_language_starts_the_game_again_and_stays(Driver game)
    {
        game.LogIn();
        game.Click("TopUserInfo/Menu");
        game.Click("TopUserInfo/Settings");
        game.Click("Tabs/Account");
        game.Click("ChangeLanguage");
        game.Run(0.5f);
        game.Shot("languages");
        game.Click(I18N.GetName(I18N.Localization.kSimplifiedChinese));
        game.Click("Confirm");
        // The player is already in the lobby when the change is confirmed, so the launch stage has
        // to be seen first. Waiting for the lobby alone could be met by the old one.
        game.UntilStage(StageEnum.kLaunch);
        game.UntilStage(StageEnum.kLobby);
        game.Relaunch();
        // The locale is read after one more start, so a choice that lived only in the running game
        // would fail here.
        game.Equal(I18N.Localization.kSimplifiedChinese, I18N.Locale);
        game.Run(1);
        game.Shot("simplified Chinese");
        // 750 of 1000 is 75 percent of the price. Chinese states the part that is still to be
        // paid, in tenths, hence 7.5 and not 25 percent off.
        game.Equal("7.5折", ShopUtil.GetPriceRateString(1000, 750));
    }

    [Journey("Account")]
    private static void The_gift_password_is_set_confirmed_and_locked_by_wrong_tries(Driver game)
    {
        game.LogIn();
        // Collects what the popup reports through its callback, in order, so that the whole
        // journey can be compared at the end.
        var results = new List<ErrorCode>();
        game.Check(DataManager.Preferences.ServerData.NeedSecondaryPass.Value);
        Open(PopupImplPassword.EMode.kSetting);
        // All three attempts use the popup opened above: the first pair differs, the second agrees
        // but breaks the password rules, and the third is accepted. A refused pair must therefore
        // leave the popup open and usable.
        Choose("secret1", "secret2", "EC_2ND_PASSWORD_RECONFIRM_ERROR");
        Choose("secret!", "secret!", "EC_2ND_PASSWORD_VIOLATE_REGULATION_02");
        Choose("secret1", "secret1", "GIFT:MSG_POPUP_SUCCESS_REGISTRATION");
        game.Check(!DataManager.Preferences.ServerData.NeedSecondaryPass.Value);

        Open(PopupImplPassword.EMode.kReset);
        // A reset asks for the current password first and then takes a new pair in the same popup.
        Enter("secret1", "GIFT:MSG_SUCCESS_RESET_PASSWORD");
        Choose("secret3", "secret3", "GIFT:MSG_POPUP_SUCCESS_REGISTRATION");

        Open(PopupImplPassword.EMode.kConfirm);
        // The reset made secret3 the password, so secret1 is now wrong. Tries 0 to 3 are refused
        // as wrong, and the fifth, with i at 4, uses up the last chance and locks the password.
        for (var i = 0; i < 5; i++)
            Enter("secret1", i < 4 ? "EC_2ND_PASSWORD_WRONG_PASSWORD" : "EC_2ND_PASSWORD_EXCESS_CHANCE");
        game.Days(2);
        Open(PopupImplPassword.EMode.kConfirm);
        // Two days after the lock the popup still refuses. After two more days it takes the
        // password again.
        game.See("EC_RESET_2ND_PASSWORD_INPUT_ERROR2");
        game.Days(2);
        Open(PopupImplPassword.EMode.kConfirm);
        // Enter would wait for a message and close it. The right password is judged by the
        // reported results instead.
        game.Type("PwInputField", "secret3");
        game.Click("OKButton");
        // The popup was opened five times but four results are expected, one of them the lock.
        // Single refused entries must not reach the callback, or the sequences would differ.
        game.Until(() => results.SequenceEqual([ErrorCode.EC_OK, ErrorCode.EC_OK, ErrorCode.EC_SECONDARY_PASS_LOCK, ErrorCode.EC_OK]));

        void Open(PopupImplPassword.EMode mode) =>
            new PopupImplPassword().Open(mode, new("EC_2ND_PASSWORD_WRONG_PASSWORD", "EC_2ND_PASSWORD_EXCESS_CHANCE"), (result, _) => results.Add(result));

        // Fills the first field and leaves the repeated password, the OK click and the check of
        // the answer to Enter.
        void Choose(string password, string again, string answer)
        {
            game.Type("PwSetInputField", password);
            Enter(again, answer, "PwSetReInputField");
        }

        // Closes the message after reading it, because the next entry needs the popup below it to
        // be reachable again.
        void Enter(string password, string answer, string field = "PwInputField")
        {
            game.Type(field, password);
            game.Click("OKButton");
            game.See(answer);
            game.Click("OkMessageBox/Confirm");
        }
    }

    [Journey("Account")]
    private static void A_password_popup_that_was_cancelled_reports_no_success(Driver game)
    {
        game.LogIn();
        var heard = new List<string>();
        var popup = new PopupImplPassword();
        // Both callbacks write to one list, so the final check sees which of them ran, how often
        // and in what order.
        popup.Open(PopupImplPassword.EMode.kSetting, new("", ""), (_, _) => heard.Add("result"), () => heard.Add("cancel"));
        game.Type("PwSetInputField", "secret1");
        game.Type("PwSetReInputField", "secret1");
        ((ProxyData_PasswordPopup)popup.ProxyRef!).OKButton.Value!();
        // The OK action is called directly and the popup is left right after it, with no driver
        // step between them. The password request is thus under way when the cancel comes.
        UISceneManager.MoveBack();
        game.Click("OkMessageBox/Confirm");
        game.Run(1);
        // The message box still appeared and was confirmed above, yet the caller may hear only the
        // cancel. A late result would make the text "cancel result".
        game.Equal("cancel", string.Join(' ', heard));
    }

    [Journey("Account")]
    private static void Two_players_share_a_computer(Driver game)
    {
        game.LogIn(nickname: "Marina");
        // Kept to compare with what the second player finds, since the next line changes the mode
        // for Marina.
        var usual = DevicePreferences.Instance.LastMatchMode;
        DevicePreferences.Instance.LastMatchMode = (int)GameMode.GM_21_SURVIVAL_MODE;
        // The player has finished this training, but the session ended before the menu could report it.
        TutorialManager.Instance.ClearedTrainings.Enqueue(new TrainingClearanceInfo(ETutorialType.kTraining2, ""));
        LogOut();
        game.Click("PLATFORM:WORD_NEW_ACCOUNT");
        game.SignUp("Finn");
        // Finn must get the mode from before Marina's change and none of the training reports
        // queued in her session.
        game.Equal((usual, 0), (DevicePreferences.Instance.LastMatchMode, TutorialManager.Instance.ClearedTrainings.Count));
        LogOut();
        game.See("Finn");
        game.Click("Marina");
        game.UntilStage(StageEnum.kLobby);
        game.Equal("Marina", DataManager.User.ServerData.Nickname.Value);
        // Her own mode returns with her login, so it was stored for her and not merely reset when
        // she left.
        game.Equal((int)GameMode.GM_21_SURVIVAL_MODE, DevicePreferences.Instance.LastMatchMode);

        // The session is closed in the callback handed to Logout. Waiting for the account menu is
        // needed because the callers go on to click entries in it.
        void LogOut()
        {
            PlatformManager.Instance.Logout(static () => KivGameServerManager.Instance.CloseSession(ESessionEventType.kClosedByClient));
            game.See(UISlotType.kGuxAccountMenu);
        }
    }

    [Journey("Account")]
    private static void Players_who_share_a_computer_keep_their_languages(Driver game)
    {
        game.LogIn(nickname: "Marina");
        LogOut();
        game.Click("PLATFORM:WORD_NEW_ACCOUNT");
        game.SignUp("Finn");
        game.Click("TopUserInfo/Menu");
        game.Click("TopUserInfo/Settings");
        game.Click("Tabs/Account");
        game.Click("ChangeLanguage");
        game.Click(I18N.GetName(I18N.Localization.kKorean));
        game.Click("Confirm");
        game.UntilStage(StageEnum.kLaunch);
        game.UntilStage(StageEnum.kLobby);
        // Finn played last, in Korean. Marina's login therefore changes the language to English,
        // and Finn's then changes it back. With Finn first, his language would already be in use
        // and the restart question awaited below would have no cause.
        foreach (var (name, language) in new[] { ("Marina", I18N.Localization.kEnglish), ("Finn", I18N.Localization.kKorean) })
        {
            LogOut();
            game.Click(name);
            game.See("LANGUAGE:MSG_RE_START");
            game.Click("Confirm");
            game.UntilStage(StageEnum.kLobby);
            // Name and language are compared as a pair, so a failure shows whose language was
            // wrong.
            game.Equal((name, language), (DataManager.User.ServerData.Nickname.Value, I18N.Locale));
        }

        void LogOut()
        {
            PlatformManager.Instance.Logout(static () => KivGameServerManager.Instance.CloseSession(ESessionEventType.kClosedByClient));
            game.See(UISlotType.kGuxAccountMenu);
        }
    }

    [Journey("Account")]
    private static void The_credits_roll_until_a_click(Driver game)
    {
        game.LogIn();
        PopupImplCredits.Open();
        game.Run(9);
        game.See("CREDITS:MSG_LIST");
        game.Shot("rolling");
        game.Click("ScreenButton");
        game.Until(() => !game.IsShown(UISlotType.kCreditsPopup), atMost: 1);

        PopupImplCredits.Open();
        // Nobody clicks this time. The credits must still be there after 15 and then close by
        // themselves within 20 more.
        game.Run(15);
        game.See("CREDITS:MSG_LIST");
        game.Until(() => !game.IsShown(UISlotType.kCreditsPopup), atMost: 20);
        game.Run(1);

        // What ends during the credits stays away.
        Shared1LineMessagePopup.Instance.AddTask("Your account ID was copied.", 1);
        game.See(UISlotType.kGlobal_MessageBox);
        PopupImplCredits.Open();
        game.Run(5);
        // Escape ends the credits as the click did. If they had only hidden the message, it would
        // show again here.
        game.Key(Key.Escape);
        game.Run(0.5f);
        game.Check(!game.IsShown(UISlotType.kCreditsPopup) && !game.IsShown(UISlotType.kGlobal_MessageBox));
    }

    [Journey("Account")]
    private static void A_test_purchase_is_kept_until_a_server_has_taken_it(Driver game)
    {
        const string product = "pearls";
        // The PID in this row has to equal the product constant above, as the purchase names the
        // product by it.
        game.Server.Server.Service<Server.ServedTables>().Replace<BillingPIDTable>("""[{"ID": 1, "PID": "pearls", "PriceText": "COMMON:WORD_OK"}]""");
        game.LogIn();
        TestStore.Instance.Outcome = TestStore.EOutcome.kCancelled;
        game.Equal(kUserCancelled, Pay());
        TestStore.Instance.Outcome = TestStore.EOutcome.kPaid;
        game.Equal(kSucceed, Pay());
        // The paid purchase has not been handed to a server yet, so a second one is turned away
        // until that is done.
        game.Equal(kExistWorkInProgress, Pay());
        game.Equal(kSucceed, Ask(PlatformManager.Instance.BillingRestore));
        // Single also checks that exactly one receipt is kept: neither the cancelled nor the
        // refused purchase may have left one.
        var receipt = DataManager.Billing.ServerData.Restore.Value.Single().stampToken;
        game.Equal(product, TestReceipt.ProductOf(receipt));

        // At the next start, the lobby sends the stored receipt to the server. The server has no goods for it, so the receipt is used up.
        game.Restart();
        game.See("CASHSHOP:MSG_FAILED_PAYMENT");
        // Nothing is left to restore, although the server could not deliver the goods.
        game.Equal(kEmptyData, Ask(PlatformManager.Instance.BillingRestore));
        // Tables stay loaded after a journey, so this loads the real one again.
        game.Relaunch();

        PlatformManager.EPlatformResultType Pay() =>
            Ask(answer => PlatformManager.Instance.BillingPayment(new("number", Driver.Nickname, 1, product), answer));

        // Turns a request that answers by callback into a plain return value. The result stays
        // null until the answer comes, and the game is run meanwhile, so an answer given at once
        // works as well as a late one.
        PlatformManager.EPlatformResultType Ask(Action<Action<PlatformManager.StPlatformResult>> request)
        {
            PlatformManager.EPlatformResultType? result = null;
            request(answer => result = answer.ResultType);
            game.Until(() => result != null);
            return result!.Value;
        }
    }

    [Journey("Account")]
    private static void A_developer_has_a_console(Driver game)
    {
        // The file has to be there before the login for the facts to show in the lobby. An empty
        // object is enough.
        File.WriteAllText(Path.Combine(game.UserFolder, "developer.json"), "{}");
        game.LogIn();
        game.Run(1.5f);
        game.See("Loading: lobby");
        game.Shot("facts");
        // Logged before the console is opened, so the console has to show earlier lines too.
        Common.Debug.Log("A line for the console");
        game.Key(Key.F12);
        game.See("Connected: True");
        game.Click("ShowLogButton");
        game.See("A line for the console");
        game.Shot("console");
    }
}
