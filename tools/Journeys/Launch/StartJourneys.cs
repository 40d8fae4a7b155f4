/*
 * Walks a player from the program's start to the lobby and out again: sign-up, splash and opening
 * film, automatic login, damaged files, a lost line and quitting. Each journey starts the client
 * with Launch or LogIn, acts through keys, clicks and window events, and checks the screens, the
 * stage, the client's data or the server. Faults such as a broken file or a cut line are laid
 * before or during a start. AskingResolver supplies the login question for one journey.
 */
using System.Text.Json;
using Kiv.Client.Launch;
using Kiv.Client.Models;
using Kiv.Client.Net;
using Kiv.Client.Platform;
using Kiv.Client.Stages;
using Kiv.Client.Ui;
using Kiv.Engine.Input;
using Kiv.Engine.Scene;
using Kiv.Journeys.Interface;
using Kiv.Protocol;
using Kiv.Server;

namespace Kiv.Journeys.Launch;

internal static class StartJourneys
{
    [Journey("Launch")]
    private static void A_new_player_chooses_a_name_and_is_known_at_the_next_start(Driver game)
    {
        game.Server.AddPlayer("Taken");
        game.Launch();
        game.See(UISlotType.kLogin_SignUp);
        // Six presses at 0.3 seconds take 1.8 seconds. None of them may send the suggested name,
        // so the window must stay open with no request on its way.
        for (var presses = 0; presses < 6; presses++)
        {
            game.Key(Engine.Input.Key.Return);
            game.Run(0.3f);
        }
        game.Check(game.IsShown(UISlotType.kLogin_SignUp) && !KivGameServerManager.Instance.IsWaitingReply, "a player who hurries still chooses a name");
        game.Run(1);
        game.Shot("suggested name");
        var suggested = game.Find("SignUp/InputName").Text;
        // Takes the suggested name on the server behind the client's back, so that the next Return
        // is refused as a duplicate and the field has to keep its text.
        game.Server.Server.Run(call => NewAccount.Create(call, "id-Taken2", suggested, Gender.GENDER_NONE));
        game.Key(Engine.Input.Key.Return);
        game.See("EC_USER_NICKNAME_DUPLICATION");
        game.Click("Confirm");
        game.Run(0.5f);
        game.Equal(suggested, game.Find("SignUp/InputName").Text);
        game.Type("TwelveLettersAndMore");
        game.Equal("TwelveLetter", game.Find("SignUp/InputName").Text);
        game.Type("SignUp/InputName", "a b!");
        game.Equal("ab!", game.Find("SignUp/InputName").Text);
        // The field drops the space, so "a b!" becomes "ab!" and is refused for its exclamation
        // mark. "Taken" belongs to the player added at the beginning, the third name hides a
        // Cyrillic letter that looks like a Latin a, and "A" is one short of the minimum of 2.
        foreach (var (name, refusal) in new[] { ("", "COMMON:MSG_INFO_MISSING"), ("a b!", "EC_USER_NICKNAME_INVALID_CHARACTER"),
            ("Taken", "EC_USER_NICKNAME_DUPLICATION"), ("M\u0430rina", "EC_USER_NICKNAME_INVALID_CHARACTER"),
            ("A", "A name must have 2 to 12 letters or digits.") })
        {
            game.Type("SignUp/InputName", name);
            game.Key(Engine.Input.Key.Return);
            game.See(refusal);
            game.Click("Confirm");
        }
        game.Run(0.5f);
        game.Type("Marina");
        game.Key(Engine.Input.Key.Tab);
        game.CheckFocus("OnRandomNickName");
        game.Key(Engine.Input.Key.Tab);
        game.CheckFocus("Male");
        game.Click("Female");
        game.Shot("name");
        game.Click("OnSignup");
        game.UntilStage(StageEnum.kLobby);
        game.See("Marina");
        // Kept for the comparison after the next start: an equal ID proves that it is the same
        // account.
        var id = DataManager.User.ServerData.LoginID.Value;

        game.Days(1);
        game.Equal(id, DataManager.User.ServerData.LoginID.Value);
    }

    [Journey("Launch")]
    private static void The_splash_comes_at_each_start_and_the_opening_at_the_first(Driver game)
    {
        game.Hands = Hands.Mouse;
        game.ShootsNewScreens = false;
        game.Launch(showsFilms: true);
        game.Run(1);
        game.Check(!game.IsShown("Splash/Failure"));
        game.Shot("splash");
        game.See(UISlotType.kLauncher_FullScreenVideoPlayer);
        game.Check(!game.IsShown("LAUNCHER:WORD_SKIP"));
        // The film still runs after 1 + 2.2 + 1.4 + 1.6 + 2.6 = 8.8 seconds, when it is skipped.
        // The limit of 5 seconds for the later restart therefore leaves no room for it.
        foreach (var seconds in new[] { 1, 2.2f, 1.4f, 1.6f, 2.6f })
        {
            game.Run(seconds);
            game.Shot("opening");
        }
        game.Click("LAUNCHER:WORD_SKIP");
        game.SignUp();

        game.Restart();
        game.See(UISlotType.kLauncher_Splash);
        game.UntilStage(StageEnum.kLobby, atMost: 5);
    }

    [Journey("Launch")]
    private static void A_cancelled_sign_up_can_begin_again(Driver game)
    {
        game.Launch();
        game.See(UISlotType.kLogin_SignUp);
        game.Run(0.5f);
        // The first Escape only ends the input into the text field.
        game.Key(Key.Escape);
        game.Key(Key.Escape);
        game.Run(1);
        game.Shot("title");
        game.Click("LOGIN:WORD_START");
        game.Click("SignUp/Female");
        game.Type("SignUp/InputName", "Marina");
        game.Click("SignUp/ButtonCancel");
        game.Click("LOGIN:WORD_START");
        game.Run(0.5f);
        // Gender and name were changed before the cancel, so both must be back at their defaults:
        // no gender and a suggested name.
        game.Check(game.Find("SignUp/None").Object.Get<JOVToggle>()!.IsOn && game.Find("SignUp/InputName").Text.StartsWith("KIV", StringComparison.Ordinal),
            "the sign-up begins anew");
        // A player who has asked for another name can accept it at once.
        game.Hands = Hands.Mouse;
        game.Click("OnRandomNickName");
        game.Run(0.3f);
        game.Key(Key.Return);
        game.UntilStage(StageEnum.kLobby);
    }

    [Journey("Launch")]
    private static void A_sign_up_without_an_answer_begins_again_with_the_name_that_was_sent(Driver game)
    {
        game.Launch();
        game.See(UISlotType.kLogin_SignUp);
        game.Click("SignUp/Female");
        game.Type("SignUp/InputName", "Marina");
        // The restart drops the session while the window is open, so the sign-up that follows gets
        // no answer and the client falls back to the launch stage.
        game.Server.Restart();
        game.Click("SignUp/OnSignup");
        game.UntilStage(StageEnum.kLaunch);
        game.See(UISlotType.kLogin_SignUp);
        game.Run(1);
        game.Shot("the name that was sent");
        game.Check(game.Find("SignUp/Female").Object.Get<JOVToggle>()!.IsOn);
        game.Equal("Marina", game.Find("SignUp/InputName").Text);

        // This time, the server gets the name, but its answer is lost.
        game.Line.Latency = TimeSpan.FromMilliseconds(300);
        // With 300 ms of latency, the account exists on the server before the client hears of it.
        // The restart at that moment loses the answer, and the client must still reach the lobby
        // without a second sign-up.
        game.Click("SignUp/OnSignup");
        game.Until(() => game.Server.Server.Run(static call => call.FindByNickname("Marina")) != null);
        game.Server.Restart();
        game.UntilStage(StageEnum.kLobby);
        PlatformManager.Instance.Logout(static () => KivGameServerManager.Instance.CloseSession(ESessionEventType.kClosedByClient));
        game.Click("PLATFORM:WORD_NEW_ACCOUNT");
        game.See(UISlotType.kLogin_SignUp);
        game.Run(1);
        game.Check(game.Find("SignUp/InputName").Text.StartsWith("KIV", StringComparison.Ordinal), "another player's sign-up begins anew");
    }

    [Journey("Launch")]
    private static void A_guest_keeps_their_account(Driver game)
    {
        game.Launch(autoLogin: new GuestAutoLoginResolver());
        game.SignUp("Guest1");
        game.Relaunch();
        game.See("Guest1");
        game.Server.Stop();
        // The guest's account must survive emptied preferences, so its ID can't depend on this
        // file alone.
        File.WriteAllText(Path.Combine(game.UserFolder, "preferences.json"), "");
        game.Relaunch();
        game.See("Guest1");

        // A new ID makes the next start that of an unknown guest, hence the sign-up; the relaunch
        // after it proves that the new ID was kept.
        UserCustomLoginId.Regenerate();
        game.Restart();
        game.SignUp("Guest2");
        game.Relaunch();
        game.See("Guest2");
    }

    [Journey("Launch")]
    private static void A_player_can_be_asked_before_a_login_that_needs_none(Driver game)
    {
        game.Launch(autoLogin: new AskingResolver());
        game.See("LOGIN:WORD_START");
        game.Key(Key.Return);
        game.SignUp("Guest1");
        game.Check(PlatformManager.Instance is BasicPlatformManager { LoginID: "0123456789" });
    }

    [Journey("Launch")]
    private static void Damaged_settings_cost_no_account(Driver game)
    {
        game.LogIn();
        game.AllowError("can't be");
        game.Server.Stop();
        // CreateDirectory also accepts a directory that exists, so a missing cache gives an empty
        // list rather than an exception.
        var cached = Directory.CreateDirectory(game.Host.CacheFolder).GetFiles("*", SearchOption.AllDirectories).Select(file => file.FullName);
        foreach (var file in cached.Append(HostSetting.Factory.RuntimeJsonPath).Append(Path.Combine(game.UserFolder, "preferences.json")))
            File.WriteAllText(file, "[{\"broken");
        game.Server.Start();
        game.Restart();
        game.See("LAUNCHER:WORD_PLAY_ALONE");
        game.Shot("damaged entry");
        // The file is still broken, so the retry must lead back to the same choice. Playing alone
        // then has to find the old nickname.
        game.Click("LAUNCHER_RETRY");
        game.Click("LAUNCHER:WORD_PLAY_ALONE");
        game.UntilStage(StageEnum.kLobby);
        game.See(Driver.Nickname);
    }

    [Journey("Launch")]
    private static void A_mended_host_entry_is_read_at_the_next_try(Driver game)
    {
        game.AllowError("can't be read");
        // The null must be read without failing; the check at the end expects an empty Alias. What
        // stops the first try is the line of plain text above the JSON.
        var entry = JsonSerializer.Serialize(ConnectionJourneys.Entry(game)).Replace("\"Here\"", "null", StringComparison.Ordinal);
        // The text of the server's window that stands above the entry was copied too, and the editor has added an ending.
        File.WriteAllText(HostSetting.Factory.RuntimeJsonPath + ".txt", $"To play here, save this line:\n{entry}");
        game.Launch();
        game.See("LAUNCHER:WORD_PLAY_ALONE");
        File.WriteAllText(HostSetting.Factory.RuntimeJsonPath + ".txt", entry);
        game.Click("LAUNCHER_RETRY");
        game.SignUp();
        game.Check(KivVersionServerManager.Instance.Host is { IsOwnServer: false, Alias: "" });
    }

    [Journey("Launch")]
    private static void Escape_the_menu_and_the_close_button_ask_before_they_quit(Driver game)
    {
        game.LogIn();
        game.Key(Key.Escape);
        game.See("COMMON:MSG_QUIT_GAME");
        game.Key(Key.Escape);
        game.Run(1);
        game.Check(!game.IsShown(UISlotType.kGlobal_QuitGamePopup));
        game.Click("TopUserInfo/Menu");
        game.Run(0.3f);
        game.Shot("menu");
        game.Click("TopUserInfo/Quit");
        game.See("COMMON:MSG_QUIT_GAME");
        game.Key(Key.Escape);
        game.Run(1);

        game.Tell(new QuitEvent());
        // In the lobby the event only opens the question, in contrast to the splash, where it
        // quits at once.
        game.Check(!game.Host.IsQuitting);
        game.Click("LAUNCHER_QUIT");
        game.Until(() => game.Host.IsQuitting, atMost: 1);
        // The session has to end along with the program, so the server must list nobody as online
        // within a second.
        game.Until(() => !game.Server.Server.Online.Any(), atMost: 1);
    }

    [Journey("Launch")]
    private static void The_question_whether_to_quit_outlasts_the_start(Driver game)
    {
        game.LogIn();
        game.Restart();
        // Waits for the launch stage, so the question opens during the start and has to survive
        // the change to the lobby, where it is answered.
        game.Until(() => GameStageContainer.Instance is { BInitialized: true, CurrentStage: StageEnum.kLaunch });
        game.Tell(new QuitEvent());
        game.UntilStage(StageEnum.kLobby);
        game.Click("LAUNCHER_QUIT");
        game.Until(() => game.Host.IsQuitting, atMost: 1);
    }

    [Journey("Launch")]
    private static void Closing_the_window_during_the_splash_ends_the_program_at_once(Driver game)
    {
        game.Launch(showsFilms: true);
        game.Until(static () => GameStageContainer.Instance is { BInitialized: true, CurrentStage: StageEnum.kLaunch }, atMost: 4);
        game.See(UISlotType.kLauncher_Splash);
        game.Tell(new QuitEvent());
        // Nothing is clicked between the event and this check: the splash must not ask first.
        game.Check(game.Host.IsQuitting);
    }

    [Journey("Launch")]
    private static void A_line_that_is_lost_behind_the_splash_comes_back(Driver game)
    {
        game.Launch(showsFilms: true);
        game.See(UISlotType.kLauncher_FullScreenVideoPlayer);
        game.Run(0.1f);
        game.Key(Key.Return);
        game.Run(1);
        // No key skips the video before the button appears.
        game.See(UISlotType.kLauncher_FullScreenVideoPlayer);
        game.See("LAUNCHER:WORD_SKIP", atMost: 6);
        game.Key(Key.Return);
        game.SignUp();
        // Zero cuts the line but leaves the network up, so the client can reconnect at once; 0.2
        // and 3 seconds add a short and a long outage. In each case the lobby must come without a
        // click.
        foreach (var seconds in new[] { 0, 0.2f, 3 })
        {
            game.Restart();
            // The line has to be usable first, otherwise the cut would find nothing to break.
            game.Until(static () => KivGameServerManager.Instance is { IsInitialized: true, CanSendMessage: true }, atMost: 5);
            game.See(UISlotType.kLauncher_Splash);
            game.Server.Network.IsDown = seconds > 0;
            game.Server.Network.Cut();
            game.Run(seconds);
            game.Server.Network.IsDown = false;
            game.UntilStage(StageEnum.kLobby);
        }
    }

    [Journey("Launch")]
    private static void The_choice_between_the_lobbies_leads_to_the_versus_one(Driver game)
    {
        game.LogIn();
        DataManager.User.ServerData.LastPlayMode.Value = PlayMode.PlayMode_NONE;
        UISceneManager.MoveNext(new SceneObject("ModeSelect").Add<GameStageModeSelect>(), new StageContext { PrevStage = StageEnum.kLogin });
        game.See(UISlotType.kModeSelect_Popup);
        game.Click("PvPModeButton");
        game.UntilStage(StageEnum.kLobby);
        game.Check(!game.IsShown(UISlotType.kModeSelect_Popup));
    }

    /// <summary>Asks the player whether to log in as a guest with a known account.</summary>
    private sealed class AskingResolver : AutoLoginResolver
    {
        /// <summary>
        /// Answers at once, but with a question instead of a login. The delegate passes on the
        /// player's decision, the account and the type of platform manager that is to use it.
        /// </summary>
        public override void TryResolveAutologin(Action<StAutoLoginResultInfo> callback) =>
            callback(new(EAutoLoginResultType.kNeedDecision, DecisionMessage: "LOGIN:WORD_START", DecisionDelegate: static (isAccepted, decided) =>
                decided(isAccepted, new() { LoginID = "0123456789", AuthTokens = AuthTokenFactory.CreateTokenArray("secret") }, typeof(BasicPlatformManager))));
    }
}
