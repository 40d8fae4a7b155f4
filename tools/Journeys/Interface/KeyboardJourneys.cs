using Kiv.Client.Events;
using Kiv.Client.Models;
using Kiv.Client.Social;
using Kiv.Client.Stages;
using Kiv.Client.Ui;
using Kiv.Client.Widgets;
using Kiv.Engine.Input;
using Kiv.Engine.Ui;
using Kiv.Journeys.Chat;
using Kiv.Journeys.Lobby;
using Kiv.Journeys.Online;
using Kiv.Journeys.Social;
using Kiv.Journeys.Widgets;
using Kiv.Protocol;
using Kiv.Server;
using Kiv.Tables.Texts;
using static Kiv.Client.Ui.UISlotType;

namespace Kiv.Journeys.Interface;

/// <summary>Tests how players write without a real keyboard.</summary>
internal static class KeyboardJourneys
{
    [Journey("Keyboard")]
    private static void A_pad_writes_its_name(Driver game)
    {
        game.Hands = Hands.Pad;
        game.Launch();
        game.See(kLogin_SignUp);
        game.Run(0.5f);
        game.Submit();
        game.See(kGlobal_ScreenKeyboard);
        game.Run(0.5f);
        game.Shot("keyboard");
        game.Check(!game.IsShown("ScreenKeyboard/Key_3_9") && !game.IsShown("ScreenKeyboard/Space"), "a name has no question mark and no space");
        game.Pad(PadButton.North);
        game.Pad(PadButton.LeftShoulder);
        Write(game, "Lunaz");
        game.Pad(PadButton.West);
        game.Equal("Luna", InputField.Focused!.Text);
        Write(game, "77");
        game.Back();
        game.Check(!game.IsShown(kGlobal_ScreenKeyboard) && game.IsShown(kLogin_SignUp), "only the keyboard has closed");
        game.CheckFocus("InputName");
        game.Submit();
        game.Pad(PadButton.Start);
        game.UntilStage(StageEnum.kLobby);
        game.See("Luna77");
    }

    [Journey("Keyboard")]
    private static void A_mouse_throws_the_dice_for_a_name_and_then_changes_it(Driver game)
    {
        game.Hands = Hands.Mouse;
        game.Launch();
        game.See(kLogin_SignUp);
        game.Run(0.5f);
        game.Click("SignUp/ButtonCancel");
        game.Click("LOGIN:WORD_START");
        game.Until(static () => KivUIs.Instance.GetSlotStatus(kGlobal_ScreenKeyboardOpener) != UISlotStatus.kUnloaded);
        game.Check(Fade.GetAlphaOf(KivUIs.Instance.GetSlotFromAllBones(kGlobal_ScreenKeyboardOpener)!.Object.FindName("Open")) < 1,
            "the button fades in with the window");
        game.Run(0.5f);
        game.Click("SignUp/OnRandomNickName");
        game.Run(0.3f);
        game.Click("ScreenKeyboardOpener/Open");
        game.See(kGlobal_ScreenKeyboard);
    }

    [Journey("Keyboard")]
    private static void A_mouse_writes_in_the_chat(Driver game)
    {
        game.Hands = Hands.Mouse;
        game.EnterLobby();
        ChatJourneys.OpenChannel(game);
        game.Click("ChatText");
        game.Run(0.3f);
        game.Shot("opener");
        game.Click("ScreenKeyboardOpener/Open");
        game.Run(0.3f);
        game.Shot("chat");
        Write(game, "hi all");
        game.Click("ScreenKeyboard/Done");
        game.Check(!game.IsShown(kGlobal_ScreenKeyboard));
        game.See("hi all");
        game.Click("ChatText");
        game.Click("ScreenKeyboardOpener/Open");
        game.Click("ChatWindow/Emoji");
        game.Check(!game.IsShown(kGlobal_ScreenKeyboard), "a click elsewhere ends the writing");
    }

    [Journey("Keyboard")]
    private static void Each_field_gets_the_keys_that_it_takes(Driver game)
    {
        Showcase.Enter(game);
        game.Hands = Hands.Pad;
        new PopupImplCustomCountry().Open("", static (_, _) => { });
        (I18N.Localization Locale, string Keys, string Text)[] languages =
        [
            (I18N.Localization.kKorean, "ㄱㅏㅂㅅㅇㅣ ㄱㅏㅂㅅㅣ", "값이 갑시"), (I18N.Localization.kVietnamese, "tiê\u0301ng", "tiếng"),
            (I18N.Localization.kThai, "น้ำ", "น้ำ"),
            (I18N.Localization.kSpanish, "¿niño?", "¿niño?"), (I18N.Localization.kPortuguese, "ação", "ação"), (I18N.Localization.kEnglish, "it's", "it's"),
        ];
        foreach (var (locale, keys, text) in languages)
        {
            I18N.Locale = locale;
            game.Click("CustomCountryInput");
            Write(game, keys);
            game.Equal(text, InputField.Focused!.Text);
            game.Shot($"{locale}");
            for (var i = 0; i < 20; i++)
                game.Pad(PadButton.West);
            game.Equal("", InputField.Focused!.Text);
            game.Back();
        }
        I18N.Locale = I18N.Localization.kSpanish;
        game.Click("CustomCountryInput");
        InputField.Focused!.ContentType = ContentType.Name;
        game.Back();
        game.Click("CustomCountryInput");
        Write(game, "ñ");
        game.Click("ScreenKeyboard/Language");
        Write(game, "7");
        game.Equal("ñ7", InputField.Focused!.Text);
        game.Back();
        I18N.Locale = I18N.Localization.kEnglish;
        game.Click("CustomCountry/Cancel");
        KivUIs.Instance.Open<ProxyData_BingoTicket_PurchasePopup>(kBingo_Popup_PurchaseTicket);
        game.Click("QuantityInput");
        Write(game, "123");
        game.Equal("12", InputField.Focused!.Text);
        game.Check(!game.IsShown("ScreenKeyboard/Signs") && !game.IsShown("ScreenKeyboard/Space"));
        game.Shot("digits");
    }

    [Journey("Keyboard")]
    private static void The_keyboard_stays_in_the_window_when_that_changes_its_shape(Driver game)
    {
        Showcase.Enter(game);
        game.Hands = Hands.Pad;
        new PopupImplCustomCountry().Open("", static (_, _) => { });
        game.Tell(new ResizeEvent(960, 720, 1));
        game.Click("CustomCountryInput");
        foreach (var (width, height) in ((int, int)[])[(1280, 720), (960, 720), (1260, 540), (540, 720)])
        {
            game.Tell(new ResizeEvent(width, height, 1));
            game.Run(0.3f);
            game.Shot($"{width} x {height}");
            Write(game, "qm");
            var (keys, half) = (game.Find("ScreenKeyboard/Plate").Object.Get<UiRect>()!.GetWorldArea(), game.Host.Screen.CanvasSize.Y / 2);
            game.Check(keys.Bottom >= -half && keys.Top <= half && !keys.Overlaps(Looks.AreaOf(InputField.Focused!.Object)), $"{keys} in {width} x {height}");
        }
    }

    [Journey("Keyboard")]
    private static void The_next_letter_of_a_pad_answers_no_invitation(Driver game)
    {
        GetInvitedWhile(game, () =>
        {
            game.Submit();
            Write(game, "hi");
        });
        foreach (var button in (PadButton[])[PadButton.South, PadButton.Right, PadButton.South])
        {
            game.Tell(new PadButtonEvent(0, button, IsDown: true), new PadButtonEvent(0, button, IsDown: false));
            game.Run(0.15f);
        }
        game.Check(game.IsShown("InvitePartyPopup/Accept"), "the presses were meant for letters");
        AcceptAtOnce(game);
    }

    [Journey("Keyboard")]
    private static void A_pad_accepts_an_invitation_at_once_if_it_was_not_writing(Driver game)
    {
        GetInvitedWhile(game, () => game.Check(InputField.Focused is { UsesScreenKeys: false }, "the line is open without the keyboard"));
        AcceptAtOnce(game);
    }

    [Journey("Keyboard")]
    private static void The_first_press_after_a_match_counts_although_the_match_has_interrupted_a_text(Driver game)
    {
        game.Hands = Hands.Pad;
        ServedMatch.LogIn(game, static account => account.AtLevel(20).WithTutorialsDone());
        game.AddFriend("Ann");
        game.Click("Write");
        game.Submit();
        Write(game, "hi");
        _ = new ServedMatch(game, GameMode.GM_STANDARD_1V1, seconds: 3);
        game.UntilStage(StageEnum.kGameScoreResult, atMost: 60);
        game.Run(3);
        var first = game.Focused!.Object;
        game.Submit();
        game.Run(1.5f);
        game.Check(game.Focused?.Object != first, $"{first} was pressed");
    }

    [Journey("Keyboard")]
    private static void Letters_spell_Chinese(Driver game)
    {
        Showcase.Enter(game);
        game.Hands = Hands.Pad;
        new PopupImplCustomCountry().Open("", static (_, _) => { });
        I18N.Locale = I18N.Localization.kSimplifiedChinese;
        game.Click("CustomCountryInput");
        Write(game, "women");
        game.Shot("spelling");
        game.Equal("", InputField.Focused!.Text);
        game.Click("ScreenKeyboard/我们");
        Write(game, "nihaomax");
        game.Pad(PadButton.West);
        game.Click("ScreenKeyboard/你好");
        game.Click("ScreenKeyboard/…");
        game.Shot("second page");
        Write(game, " ，");
        game.Click("ScreenKeyboard/Language");
        Write(game, "ok");
        game.Equal("我们你好吗，ok", InputField.Focused!.Text);
        game.Back();

        I18N.Locale = I18N.Localization.kTraditionalChinese;
        game.Click("CustomCountryInput");
        game.Click("ScreenKeyboard/Language");
        Write(game, "mian");
        game.Click("ScreenKeyboard/麵");
        Write(game, "women");
        game.Pad(PadButton.Start);
        game.See("我们你好吗，ok麵我們");
        game.Click("CustomCountryInput");
        Write(game, "ni");
        game.See("我们你好吗，ok麵我們ni");
        game.Hands = Hands.Keys;
        game.Key(Key.Right);
        game.Check(!game.IsShown(kGlobal_ScreenKeyboard) && !game.IsShown("我们你好吗，ok麵我們ni"), "nothing is left of the spelling");
    }

    /// <summary>Opens the small chat line with the pad. A friend's invitation then interrupts the player.</summary>
    private static void GetInvitedWhile(Driver game, Action busy)
    {
        game.Hands = Hands.Pad;
        game.EnterLobby();
        var ann = game.AddFriend("Ann");
        game.Click("Write");
        busy();
        ann.Succeed<SCPairingInvite>(new CSPairingInvite { invitee_id = DataManager.User.ServerData.LoginID });
        game.CheckFocus("Accept");
    }

    private static void AcceptAtOnce(Driver game)
    {
        game.Run(1);
        game.Submit();
        game.Until(static () => StageImplParty.HasParty, atMost: 1);
    }

    private static void Write(Driver game, string text)
    {
        // At first, the keyboard has the letters of the player's language. Some languages have none of the Latin letters.
        if (char.IsAsciiLetter(text[0]) && !game.IsShown($"ScreenKeyboard/{text[0]}") && game.IsShown("ScreenKeyboard/Language"))
            game.Click("ScreenKeyboard/Language");
        foreach (var letter in text)
            game.Click(letter == ' ' ? "ScreenKeyboard/Space" : $"ScreenKeyboard/{letter}");
    }
}
