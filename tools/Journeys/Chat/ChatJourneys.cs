using System.Numerics;
using System.Text.Json;
using Kiv.Client.Chat;
using Kiv.Client.Developer;
using Kiv.Client.Lobby;
using Kiv.Client.Models;
using Kiv.Client.Net;
using Kiv.Client.Profile;
using Kiv.Client.Reports;
using Kiv.Client.Stages;
using Kiv.Client.Ui;
using Kiv.Client.Util;
using Kiv.Common;
using Kiv.Engine.Input;
using Kiv.Engine.Platform;
using Kiv.Engine.Scene;
using Kiv.Engine.Sound;
using Kiv.Engine.Ui;
using Kiv.Journeys.Lobby;
using Kiv.Journeys.Online;
using Kiv.Journeys.Social;
using Kiv.Protocol;
using Kiv.Server;
using Kiv.Tables.Chat;
using Kiv.Tables.Menus;
using Kiv.Tables.Texts;
using ChatType = Kiv.Protocol.ChatType;

namespace Kiv.Journeys.Chat;

internal static class ChatJourneys
{
    private const int Megaphone = 5000001;

    private static string FirstChannel => Channel(1);

    [Journey("Chat")]
    private static void Writes_in_the_channel_and_changes_it(Driver game)
    {
        game.LogIn();
        var ann = JoinAnn(game);
        OpenChannel(game);
        game.Run(0.5f);
        game.See(I18N.Format("CHATTING:MSG_ENTRY_CHANNEL_NUMBER", 1));
        game.Click("FriendTab");
        game.See("CHATTING:MSG_NO_CHATTEE_AVAILABLE");
        game.Shot("no chats");
        game.Click("ChannelTab");
        game.Type("  ");
        game.Key(Key.Return);
        game.Until(() => game.Find("ChatText").Object.Get<InputField>()!.Text == "", what: "a line of spaces to go");
        game.Type("Good morning ");
        game.Click("ChatWindow/Emoji");
        game.Row(2, "Emojis").Click("Emoji");
        game.Shot("emoji");
        game.Key(Key.Return);
        game.Equal("1s", game.Find("Send").Text);
        game.Until(() => Heard(ann).Contains("Good morning %3"));
        Say(ann, "Hello! %14 Who wants to play a round of pearls with me? I have been practising all day %23");
        game.See("practising");
        game.Run(1);
        game.Tell(new CompositionEvent("아", 1), new CompositionEvent("안", 1));
        game.Tell(new TextEvent("안"), new CompositionEvent("녕", 1));
        game.Tell(new TextEvent("녕"), new CompositionEvent("", 0));
        game.Key(Key.Return);
        game.Until(() => Heard(ann).Contains("안녕"));
        game.Shot("channel");

        game.Key(Key.Escape);
        game.Check(!game.IsShown("ChatText"), "with nothing written, the first Escape closes the window");
        game.Click("ChatLog");
        game.Click("ChooseChannel");
        game.Click("Language");
        game.Shot("languages");
        var (row, channel) = I18N.Locale == I18N.Localization.kKorean ? (1, "chENG00007") : (0, "chKOR00007");
        game.Row(row, "Languages").Click();
        game.Type("Number", "x7");
        game.Shot("number");
        game.Click("Join");
        game.See(I18N.Format("CHATTING:MSG_ENTRY_CHANNEL_NUMBER", 7));
        game.Click("ChatWindow/Close");
        game.Shot("log");

        var match = new ServedMatch(game, GameMode.GM_STANDARD, seconds: 2);
        Whisper(ann, "One more?");
        match.Finish();
        game.Check(History.Any(static line => line.ChatText == "One more?"), "what a friend writes during a match is there after it");
        game.Until(() => KivGameServerManager.Instance is { IsCurrentlyJoinedIn: true } server && server.JoinedChannelId == channel);
        var told = History.Where(static line => line.Type == KivGameServerManager.ChatType.kSystem).Select(static line => line.ChatText).ToList();
        game.Check(told.Zip(told.Skip(1)).All(static pair => pair.First != pair.Second), "nothing is told twice in a row");
        game.Relaunch();
        game.Check(History.All(static line => line.Type == KivGameServerManager.ChatType.kSystem), "a restart empties the history");
    }

    [Journey("Chat")]
    private static void Reads_hostile_lines_and_scrolls_back(Driver game)
    {
        game.LogIn();
        var ann = JoinAnn(game);
        OpenChannel(game);
        string[] lines = ["<<size=99>big</b><quad name=1 /><a href=x>y</a>", "»emoji«:", "»vmemo«../x:y:1", new('x', 10000), "a\uD800\nb", new('W', 100)];
        foreach (var line in lines)
        {
            Say(ann, line);
            game.Run(1);
        }
        game.Equal(3, History.Count(static line => line.Nickname == "Ann"));
        game.See("size=99>big");
        game.Shot("hostile");
        for (var i = 0; i < 200; i++)
            Say(ann, $"flood {i}");
        game.Run(1);
        game.Equal(5, History.Count(static line => line.ChatText.StartsWith("flood", StringComparison.Ordinal)));
        game.Wheel("Lines", -6);
        game.Run(1);
        Say(ann, "the newest");
        game.Click("Newest");
        game.See("the newest");
        game.Check(!game.IsShown("Newest"), "the list follows again");
    }

    [Journey("Chat")]
    private static void Writes_to_a_friend_until_the_friend_is_gone(Driver game)
    {
        game.LogIn();
        var ann = game.Server.AddPlayer("Ann");
        var bore = game.Server.AddPlayer("Bore");
        Whisper(bore, "Buy my hats!");
        game.Find("NewPrivateMessage");
        KivGameServerManager.Instance.SendCSSCSetIgnoreUser(new() { target_open_id = bore.OpenId }, null);
        game.Until(() => !game.IsShown("NewPrivateMessage"), what: "the tag to go with the blocked player's chat");
        Whisper(ann, "Are you there?");
        Whisper(game.Server.AddPlayer("Carl"), "Hello!");
        game.Find("NewPrivateMessage");
        game.Check(LobbyDriver.TheLobby.TopUserInfo.ShowNewMessageFlag, "the chat button has its dot too");
        game.Shot("tag");
        game.Click("ChatLog");
        game.Check(!game.Find("ChatWindow").Shows("Are you there?"), "the log opens the tab that was used last");
        game.Click("ChatWindow/Close");
        game.Click("NewPrivateMessage");
        game.See("Are you there?");
        game.Check(LobbyDriver.TheLobby.TopUserInfo.ShowNewMessageFlag, "nobody has seen Carl's line yet");
        game.Row(0, "Sessions").Click();
        game.See("Hello!");
        game.Until(static () => !LobbyDriver.TheLobby.TopUserInfo.ShowNewMessageFlag);
        game.Click("CloseSession");
        game.Type("ChatText", "Yes!");
        game.Click("Send");
        game.Until(() => ann.Inbox.OfType<SCChatMessage>().Any(static line => line.chat_msg.msg == "Yes!"));
        ann.Send(new CSLogout());
        game.Run(0.5f);
        game.Type("ChatText", "Shall we play?");
        game.Click("Send");
        game.See("CHATTING:MSG_CHAT_FAIL_OFFLINE_FRIEND");
        game.Shot("offline");
        // With a pad, the first presses after this could still be meant for letters.
        game.Run(1);
        game.Click("CloseSession");
        game.See("CHATTING:MSG_NO_SESSION");

        var bob = game.Server.AddPlayer("Bob");
        KivGameServerManager.Instance.SendCSFollow(new() { follow_open_id = bob.OpenId });
        game.Until(() => DataManager.Friend.IsGameFriend(bob.OpenId));
        game.Click("NewChat");
        game.Click("Refresh");
        game.Equal("30s", game.Find("Refresh").Text);
        game.Shot("friends");
        game.Row(0, "FriendList/Friends").Click();
        game.Type("ChatText", "Hello Bob");
        game.Click("Send");
        game.Until(() => bob.Inbox.OfType<SCChatMessage>().Any());
    }

    [Journey("Chat")]
    private static void Writes_to_a_neighbour_who_smiles_back(Driver game)
    {
        game.LogIn();
        GameStageLobby.Instance.OpenPrivateChat(
            new PbUserProfile { openid = $"{ComputerAccount.Prefix}08", nickname = "Momo", status = PlayerStatus.PS_CONNECTED });
        game.Type("ChatText", "Good morning!");
        game.Key(Key.Return);
        game.Until(static () => History.Any(static line => line is { TargetWnd: KivGameServerManager.ChatTarget_ChatWnd.kFriend,
            Type: KivGameServerManager.ChatType.kRemote }));
        game.Run(0.3f);
        game.Shot("smile");
    }

    [Journey("Chat")]
    private static void Writes_below_the_log_without_the_window(Driver game)
    {
        game.LogIn(static account => account.AtLevel(11));
        var ann = JoinAnn(game);
        game.Run(1);
        game.Check(game.Find("MiniChatLog/ChatLog").Shows(I18N.Format("CHATTING:MSG_ENTRY_CHANNEL_NUMBER", 1)), "the log tells the channel");
        Say(ann, "Who is here?");
        game.Run(0.3f);
        game.Shot("one line in the lobby");
        game.Click("Write");
        game.Run(0.3f);
        game.Type("Good morning ");
        game.Click("MiniChatLog/Emoji");
        game.Row(2, "Emojis").Click("Emoji");
        game.Shot("writing in the lobby");
        game.Click("MiniChatLog/Send");
        game.Until(() => Heard(ann).Contains("Good morning %3"));
        game.Check(!game.IsShown("ChatWindow"), "the window stays closed");
        game.Check(!game.IsShown("NewPrivateMessage"), "the lines of everybody light no tag for private messages");
        game.Click("Lobby/Plaza");
        game.UntilStage(StageEnum.kPlaza);
        ann.Succeed<SCPlazaJoin>(new CSPlazaJoin());
        game.Click("Write");
        game.Run(0.3f);
        for (var number = 1; number <= 8; number++)
        {
            game.Type($"Line {number}");
            game.Until(() => game.Find("Send").Object.Get<Selectable>()!.Interactable);
            game.Key(Key.Return);
            game.Run(0.1f);
        }
        game.Shot("writing in the plaza");
        game.Until(() => ann.Inbox.OfType<SCChatMessage>().Count(static line => line.chat_type == ChatType.CT_PLAZA) == 8, what: "all eight lines");
        game.Type("A draft");
        game.Key(Key.Escape);
        game.Check(game.IsShown("ChatText"), "Escape only ends the typing if the player would lose a text");
        game.Key(Key.Escape);
        game.Check(!game.IsShown("ChatText") && game.IsShown("Exit"), "Escape closes the line and leaves the plaza open");
        game.Click("Exit");
        game.UntilStage(StageEnum.kLobby);
        LobbyDriver.TheLobby.ExecuteLobbyCommand(ELobbyCommandType.kTryCustomMatch);
        game.UntilStage(StageEnum.kCustomMatchingRoom);
        game.Click("Write");
        game.Run(0.5f);
        game.Shot("writing in a room");
    }

    [Journey("Chat")]
    private static void Blocks_an_author_for_good(Driver game)
    {
        game.LogIn();
        var pest = JoinAnn(game);
        pest.Send(new CSProfileChange { can_show_profile = false, greeting = "My greeting" });
        Say(pest, "Boo!");
        game.Click("ChatLog");
        game.Click("Lines/Author");
        game.Run(0.4f);
        game.Shot("author");
        game.Check(!game.Find("UserInfoMiniPopup").Shows("My greeting"), "a private profile has a card, but without its greeting");
        game.Click("UserInfoMiniPopup/Chat");
        game.Click("ChannelTab");
        game.Check(game.IsShown("ChooseChannel"), "one click leads back to the channel");
        game.Click("Lines/Author");
        game.Click("UserInfoMiniPopup/Report");
        game.See("REPORT:WORD_REPORT_CHATS");
        game.Click("ReportAbusePopup/Close");
        game.Click("UserInfoMiniPopup/Block");
        game.Click("MessageBox/Confirm");
        game.Until(static () => DataManager.Preferences.ServerData.ChatUserBlacklist.Value.Count == 1);
        game.Click("UserInfoMiniPopup/Chat");
        game.See("CHATTING:MSG_PLAYER_IS_BLOCKED");
        game.Shot("blocked");
        game.Relaunch();
        var ann = game.Server.Connect();
        ann.Login("id-Ann");
        ann.Send(new ChannelMessage { channel = FirstChannel, join = true });
        Say(ann, "Boo again!");
        game.Until(() => Heard(ann).Any());
        game.Run(0.5f);
        game.Check(History.All(static line => line.Nickname != "Ann"), "she is still blocked");
    }

    [Journey("Chat")]
    private static void Reports_run_out_until_the_next_day(Driver game)
    {
        game.LogIn();
        var ann = JoinAnn(game);
        Say(ann, "Boo!");
        game.See("Boo!");
        for (var left = 5; left > 0; left--)
            Report(left);
        Open(left: 0);
        game.Check(!KivUIs.Instance.FindProxyBySlotType<ProxyData_ReportAbusePopup>(UISlotType.kGlobal_ReportAbusePopup)!.SubmitButton.Enable);
        game.Run(0.4f);
        game.Shot("no report left");
        game.Key(Key.Escape);
        game.Server.MoveClock(TimeSpan.FromDays(1));
        ServerTime.SetCurrentUtcServerTime(ServerTime.UtcNow.AddDays(1));
        Report(left: 5);
        game.Equal("False True True True True False", string.Join(' ', game.Server.Server.Run(call =>
            call.Find(ann.OpenId)!.Get<Complaints>().Entries.ConvertAll(static entry => entry.Report.duplication_report))));

        void Report(int left)
        {
            Open(left);
            game.Type("ReportAbuse/Editor", "Very rude");
            game.Click("Submit");
            game.Until(() => !game.IsShown(UISlotType.kGlobal_ReportAbusePopup));
        }

        void Open(int left)
        {
            PopupImplReportAbuse.Open(new(EReportAbuseType.kChatting, ann.OpenId, "Ann") { ReportChatMessageList = [new(ann.OpenId, "Boo!")] });
            game.See(I18N.Format("REPORT:MSG_REMAINING_REPORT_CHATS", left, 5));
        }
    }

    [Journey("Chat")]
    private static void Reports_a_line_with_others_of_the_same_player(Driver game)
    {
        game.LogIn();
        var ann = JoinAnn(game);
        Say(ann, "Boo!");
        Say(ann, "Boo again!");
        game.Click("ChatLog");
        game.See("Boo again!");
        game.Click("Lines/Author");
        game.Click("UserInfoMiniPopup/Report");
        game.Type("ReportAbuse/Editor", "Very rude");
        game.Click("ReasonDropdown");
        game.Key(Key.Escape);
        game.Click("Submit");
        game.See("TITLE_REPORT_INGAME_SUCCESS");
        game.Server.Server.Run(call =>
        {
            var report = call.Find(ann.OpenId)!.Get<Complaints>().Entries.Single().Report.chat_info;
            game.Equal("Boo!, Boo again!", string.Join(", ", report.chats.Select(static line => line.message)));
            Commands.Run(call, "mute Ann 24");
        });
        game.Run(2);
        game.Click("MessageBox/Cancel");
        game.GoBack();
        game.Click("ChatWindow/Close");
        game.Click("TopUserInfo/Mail");
        game.RowWith("Mails", I18N.Get("TITLE_REPORT_INGAME_SUCCESS")).Click("Open");
        game.See(I18N.Format("BODY_REPORT_INGAME_SUCCESS", "Ann"));
        game.Run(0.5f);
        game.Shot("outcome");
    }

    [Journey("Chat")]
    private static void Developers_command_a_server_of_their_own(Driver game)
    {
        game.LogIn();
        game.Server.Server.Options.TakesDeveloperCommands = true;
        DeveloperView.Instance.Open();
        var coins = DataManager.User.ServerData.Virir.Value;
        OpenChannel(game);
        game.Run(0.5f);
        game.Type("/give 1001 500");
        game.Key(Key.Return);
        game.Until(() => DataManager.User.ServerData.Virir == coins + 500);
        game.Type("/level 7");
        game.Key(Key.Return);
        game.Until(static () => DataManager.User.ServerData.Level == 7);
    }

    [Journey("Chat")]
    private static void Shouts_through_a_megaphone(Driver game)
    {
        game.EnterLobby(build: static account => account.With(Megaphone, 1));
        var ann = game.Server.AddPlayer("Ann");
        OpenChannel(game);
        Shout("Party at the plaza! We meet at the fountain at eight, and whoever wins at checkers gets a flower");
        game.Find("MegaphoneBar");
        game.Until(() => ann.Inbox.OfType<SCChatMessage>().Any(static line => line.chat_type == ChatType.CT_MEGAPHONE));
        game.Shot("bar");
        game.Click("ChatWindow/Close");
        game.Find("Banner");
        game.Push(new SCFollowNotification { id = "fan", nickname = "Fan" });
        game.Run(0.2f);
        game.Shot("banner");
        game.Until(() => !game.IsShown("Banner"), atMost: 11);
        // The banner has covered the notice about the new follower.
        game.Click("LOBBY:WORD_FOLLOW_BACK");
        game.Relaunch();
        OpenChannel(game);
        Shout("Again!");
        game.Confirm("CHATTING:MSG_NOT_ENOUGH_MEGAPHONE");
        game.Until(() => game.Find("Shop_Main").Shows("ITEM:NAME_MEGAPHONE"));
        game.Check(!game.IsShown("ChatText"), "the window gives way to the shop");
        game.Shot("shop");

        void Shout(string text)
        {
            game.Click("Megaphone");
            game.Type("MegaphoneText", text);
            game.Shot("megaphone");
            game.Click("Shout");
        }
    }

    [Journey("Chat")]
    private static void Sends_a_voice_memo(Driver game)
    {
        game.LogIn();
        var microphone = new Hum(game);
        ((HeadlessPlatform)game.Host.Platform).Microphone = microphone.Open;
        var ann = JoinAnn(game);
        OpenChannel(game);
        game.Press("Microphone");
        game.Run(1.5f);
        game.Drag(new Vector2(200, 200));
        game.Shot("cancel");
        game.Release();
        game.Check(!microphone.IsOpen, "the microphone closes with its button");
        game.Click("Microphone");
        game.See("COMMON:MSG_SPEECH_TO_TEXT_FAIL");
        game.Run(2.5f);
        game.Press("Microphone");
        game.Run(3);
        game.Shot("recording");
        game.Release();
        UntilWorkerIsDone(game, () => Heard(ann).Any());
        game.Check(Heard(ann).Single().StartsWith("»vmemo«", StringComparison.Ordinal), "only the last recording is sent");
        var music = SoundClipController.Instance.BgmVolume;
        game.Click("Memo");
        UntilWorkerIsDone(game, static () => SoundClipController.Instance.BgmVolume == 0);
        game.Shot("playing");
        game.Click("Memo");
        game.Equal(music, SoundClipController.Instance.BgmVolume);
        game.Press("Microphone");
        game.Key(Key.Escape);
        game.Check(!microphone.IsOpen, "closing the window closes the microphone");
        game.Release();
        game.Click("Write");
        game.Run(0.5f);
        game.Press("Microphone");
        game.Check(microphone.IsOpen);
        game.Key(Key.Escape);
        game.Check(!microphone.IsOpen, "closing the line below the log closes the microphone");
        game.Equal(music, SoundClipController.Instance.BgmVolume);
        game.Release();
    }

    [Journey("Chat")]
    private static void Listens_to_a_memo_of_another_to_its_end(Driver game)
    {
        game.LogIn();
        var (ann, id) = (JoinAnn(game), "");
        game.Server.Server.Run(call =>
        {
            var owner = call.Find(ann.OpenId)!;
            FileStore.Write(call, id = FileStore.Reserve(owner, "voice", 64 << 10), SpeechCodec.Encode(new float[SpeechCodec.Rate]));
            FileStore.Keep(owner, "voice", FileStore.UrlOf(call, owner.Client!, id));
        });
        Say(ann, $"»vmemo«{id}:at 7:30:1");
        game.Click("ChatLog");
        game.Find("Memo/NewTag");
        game.See("at 7:30");
        game.Click("Memo");
        UntilWorkerIsDone(game, static () => SoundClipController.Instance.BgmVolume == 0);
        game.Check(game.IsShown("Memo/PlayAni") && !game.IsShown("Memo/NewTag"));
        game.Until(() => SoundClipController.Instance.BgmVolume > 0 && game.IsShown("Memo/PlayMark"), atMost: 3);
    }

    [Journey("Chat")]
    private static void Uses_macros_and_emotions_in_a_room(Driver game)
    {
        game.LogIn(static account => account.AtLevel(5));
        GameStageLobby.Instance.ExecuteLobbyCommand(ELobbyCommandType.kTryCustomMatch);
        game.UntilStage(StageEnum.kCustomMatchingRoom);
        game.Click("Macros");
        game.Shot("macros");
        game.Row(5, "Emotions").Click();
        game.See("COMMON:MSG_LOCKED_EMOTICON");
        game.Run(1.5f);
        game.Row(1, "Phrases").Click();
        game.Until(() => game.Find("ChatLog").Shows("CHATTING:MACRO_WELL_PLAYED"));
        game.Shot("phrase");
        game.Click("Macros");
        game.Row(1, "Emotions").Click();
        game.See("WARDROBE:EMOJI_LAUGH");
        game.Run(0.5f);
        game.Shot("emotion");
        game.Check(!History.Any(static line => line.ChatText.Contains('«')), "an emotion is no line");
        game.Check(!SharedContext.Instance.HasUnread[(int)KivGameServerManager.ChatTarget_ChatWnd.kMatchroom], "the player's own lines are no news");
        game.Click("ChatLog");
        game.Click("TeamTab");
        game.Type("ChatText", "Left side first");
        game.Click("Send");
        game.Until(() => game.Find("Lines").Shows("Left side first"));
        game.Shot("team");
    }

    [Journey("Chat")]
    private static void Talks_in_a_party(Driver game)
    {
        game.EnterLobby();
        var ann = game.AddFriend("Ann");
        game.Check(!game.IsShown("Macros"), "alone there is nobody to hear a macro");
        game.Click("Lobby/Invite");
        game.RowWith("Players", "Ann").Click("Invite");
        ann.Take<SCPairingReceiveInvitation>();
        ann.Send(new CSPairingAnswer { inviter_id = DataManager.User.ServerData.LoginID });
        game.Click("Macros");
        game.Row(0, "Phrases").Click();
        game.Until(() => ann.Inbox.OfType<SCChatMessage>().Any(static line => line is { chat_type: ChatType.CT_PARTY, chat_msg.fixed_macro: 1 }));
        game.Until(() => game.Find("Lobby_Main").Shows("CHATTING:MACRO_HELLO"));
        ann.Send(new CSChatMessage { chat_type = ChatType.CT_PARTY, chat_msg = new() { msg = "»emoji«1:2" } });
        game.See("WARDROBE:EMOJI_LAUGH");
        game.Run(0.4f);
        game.Shot("party");
        const string Long = "Shall we play a round of pearls? I have been practising all day and all night, right to the end";
        ann.Send(new CSChatMessage { chat_type = ChatType.CT_PARTY, chat_msg = new() { msg = Long } });
        game.Until(() => game.Find("Lobby_Main").Shows("right to the end"));
        game.Run(0.4f);
        game.Shot("partner");
        game.Check(game.Find("MiniChatLog/ChatLog").Shows("the end"), "the log shows the end of a long line");
        game.Click("Write");
        game.Run(0.5f);
        game.Check(!game.IsShown("Lobby/LOBBY:WORD_PARTY_LEADER"), "the line to write in doesn't cut the word below the leader");
        game.Key(Key.Escape);
        game.Until(() => game.IsShown("Lobby/LOBBY:WORD_PARTY_LEADER"));
        game.Click("Macros");
        game.Row(5, "Emotions").Click();
        game.Confirm("COMMON:MSG_POPUP_PURCHASE_EMOTICON");
        game.See(UISlotType.kShop_Main);
        game.Run(0.5f);
        game.Shot("shop");
        game.Key(Key.Escape);
        game.Click("Macros");
        game.See("CHATTING:MACRO_HELLO");
        ann.Send(new CSPairingQuit());
        game.Until(() => !game.IsShown("CHATTING:MACRO_HELLO"), what: "phrases for nobody to close");
        ann.Succeed<SCPairingInvite>(new CSPairingInvite { invitee_id = DataManager.User.ServerData.LoginID });
        game.Click("InviteParty/Accept");
        game.Until(static () => GameStageLobby.Instance.Party.HasFriend);
        game.Click("Write");
        game.Run(0.5f);
        game.Shot("writing to the partner");
        game.Type("Between us");
        ann.Send(new CSPairingQuit());
        game.See("CHATTING:MSG_NO_CHATTEE_AVAILABLE");
        game.Shot("nobody to write to");
        game.Key(Key.Return);
        game.Run(0.5f);
        game.Check(!History.Any(static line => line.ChatText == "Between us"), "the line below the log isn't said to everybody either");
        game.Key(Key.Escape);
        ann.Succeed<SCPairingInvite>(new CSPairingInvite { invitee_id = DataManager.User.ServerData.LoginID });
        game.Click("InviteParty/Accept");
        game.Until(static () => GameStageLobby.Instance.Party.HasFriend);
        game.Click("ChatLog");
        game.Type("ChatText", "Only for you");
        ann.Send(new CSPairingQuit());
        game.See("COMMON:MSG_PARTY_DROP_OUT");
        game.Key(Key.Return);
        game.Run(0.5f);
        game.Shot("partner left");
        game.Check(!History.Any(static line => line.ChatText == "Only for you"), "it isn't said to everybody");
    }

    [Journey("Chat")]
    private static void Stays_in_their_channel_when_the_next_is_full(Driver game)
    {
        game.LogIn();
        ChatChannelPreferencesTable.Get()!.LoadDataFromText(JsonSerializer.Serialize(ChatChannelPreferencesTable.Get()!.Rows
            .Select(static row => new { row.Language, row.Key, Value = row.Key == "MaxUsersInChannel" ? 1 : row.Value })));
        game.Server.AddPlayer("Ann").Send(new ChannelMessage { channel = Channel(2), join = true });
        OpenChannel(game);
        foreach (var (number, joined) in ((int, int)[])[(2, 1), (3, 3)])
        {
            game.Click("ChooseChannel");
            game.Type("Number", $"{number}");
            game.Click("Join");
            game.See(I18N.Format("CHATTING:MSG_CHANNEL_FULL", 2));
            game.Until(() => KivGameServerManager.Instance.JoinedChannelId == Channel(joined));
        }
    }

    private static Queue<KivGameServerManager.ChatMessage> History => SharedContext.Instance.ChatMessages[0];

    private static string Channel(int number) => $"ch{ChatChannel.GetChannelLang(I18N.Locale)}{number:00000}";

    /// <summary>Opens the chat while the small log isn't there, because nobody has written yet.</summary>
    internal static void OpenChannel(Driver game)
    {
        game.Click("TopUserInfo/Chat");
        if (!game.IsShown("ChatWindow/ChooseChannel"))
            game.Click("ChatWindow/ChannelTab");
    }

    internal static ProtocolClient JoinAnn(Driver game)
    {
        var ann = game.Server.AddPlayer("Ann", static account => account.AtLevel(12).Profile.Image = 2);
        ann.Send(new ChannelMessage { channel = FirstChannel, join = true });
        return ann;
    }

    internal static void Say(ProtocolClient player, string text) =>
        player.Send(new ChannelMessage { channel = FirstChannel, tiny_chat_message = new() { msg = text } });

    /// <summary>Sends a private line to the user.</summary>
    private static void Whisper(ProtocolClient player, string text) =>
        player.Send(new CSChatMessage { chat_type = ChatType.CT_FRIEND, to_open_id = DataManager.User.ServerData.LoginID, chat_msg = new() { msg = text } });

    private static IEnumerable<string> Heard(ProtocolClient player) =>
        player.Inbox.OfType<ChannelMessage>().Select(static message => message.tiny_chat_message?.msg).OfType<string>();

    /// <summary>Waits in real time, since another thread encodes voice memos.</summary>
    internal static void UntilWorkerIsDone(Driver game, Func<bool> isDone) => game.Until(() =>
    {
        Thread.Sleep(20);
        return isDone();
    }, atMost: 60);

    /// <summary>A microphone that records a steady tone. It is as long as the game's clock says.</summary>
    internal sealed class Hum(Driver game) : IMicrophone
    {
        private double _start;

        public bool IsOpen { get; private set; }

        public IMicrophone Open()
        {
            (_start, IsOpen) = (game.Host.Clock.UnscaledTime, true);
            return this;
        }

        public void ReadInto(List<float> samples)
        {
            while (samples.Count < (game.Host.Clock.UnscaledTime - _start) * SpeechCodec.Rate)
                samples.Add(MathF.Sin(samples.Count * 0.1f) / 4);
        }

        public void Dispose() => IsOpen = false;
    }
}
