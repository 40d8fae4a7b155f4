/*
 * Plays the lobby's menus through the Driver: a journey enters the lobby with an account built for
 * its case, clicks, presses keys or pushes server messages, and then checks what is shown or what
 * the client's data holds. Journeys that only care which screen is asked for call
 * StandInForAllScreens first and count the recorded requests, while one journey opens the real
 * screens. The private Popups stage at the end takes the place of entry popups and keeps their
 * callbacks, so that a journey decides when each one ends. Client state such as the locale,
 * DataManager and TheLobby is static, so the order of steps inside a journey matters.
 */
using System.Numerics;
using Kiv.Client.Figures;
using Kiv.Client.Lobby;
using Kiv.Client.Models;
using Kiv.Client.Net;
using Kiv.Client.Stages;
using Kiv.Client.Ui;
using Kiv.Client.Util;
using Kiv.Common;
using Kiv.Engine.Input;
using Kiv.Engine.Ui;
using Kiv.Protocol;
using Kiv.Server;
using Kiv.Tables.Characters;
using Kiv.Tables.Match;
using Kiv.Tables.Menus;
using Kiv.Tables.Skills;
using Kiv.Tables.Texts;
using static Kiv.Journeys.Lobby.LobbyDriver;
using static Kiv.Tables.Menus.ELobbyCommandType;

namespace Kiv.Journeys.Lobby;

internal static class MenuJourneys
{
    /// <summary>
    /// Commands for which no screen request is expected. One journey counts zero requests for them
    /// and the other skips them, so a command added to the enum is expected to open a screen until
    /// it is listed here.
    /// </summary>
    private static readonly ELobbyCommandType[] WithoutScreen =
    [
        kUndefined, kOpenPreferencesChat, kOpenRanking, kOpenRankingAll, kOpenRankingFriends, kOpenFriendSNSFriends, kOpenFriendGameFriends,
        kOpenFriendFindFriends, kOpenFriendNearbyPersons, kOpenFriendRecentCompanion, kOpenFriendRequests, kOpenLobby, kOpenSpecialEventShop,
    ];

    /// <summary>
    /// Writes the names straight into the live labels and gathers those that are cut. Comparing the
    /// joined list with an empty text makes a failure name all of them at once, instead of stopping
    /// at the first.
    /// </summary>
    [Journey("Lobby")]
    private static void Every_modes_name_fits_its_cards_in_every_language(Driver game)
    {
        game.EnterLobby(12);
        game.ShootsNewScreens = false;
        var (before, cut) = (I18N.Locale, new List<string>());
        // Both name columns hold text keys, and Distinct keeps a key that several rows share from
        // being measured again for each locale.
        var names = GameModesTable.Get()!.Rows.SelectMany(static row => (string[])[row.DisplayMatchName, row.ModeName]).Distinct().ToList();
        Try("LastMatchModeLabel");
        game.Click("Lobby/Modes");
        game.Run(1);
        Try("ModeMatchName");
        game.Equal("", string.Join('\n', cut));

        // Needs the label to be on the screen already, which is why the call for ModeMatchName
        // waits until the modes are open. Last throws when no active label has a name with that
        // ending.
        void Try(string label)
        {
            var title = game.Host.Root.FindAll<Label>().Last(title => title.IsActive && title.Object.Name.EndsWith(label));
            foreach (var locale in Enum.GetValues<I18N.Localization>().Where(GameLanguage.CanBeChosen))
            {
                I18N.Locale = locale;
                foreach (var name in names)
                {
                    title.Text = I18N.Get(name);
                    if (title.IsCut)
                        cut.Add($"{label}, {locale}: {title.Text}");
                }
            }
            // The locale is shared by the whole client, so it goes back to the saved one before
            // the journey clicks on.
            I18N.Locale = before;
        }
    }

    [Journey("Lobby")]
    private static void Points_of_the_pass_light_up_at_its_plate(Driver game)
    {
        game.EnterLobby(10);
        game.Until(() => LobbyDriver.TheLobby.IsIdle);
        game.Check(!game.IsShown("BubblePointText"), "nothing was earned before the first visit");
        // Raises the points in the client's own data, without a match. The bubble is expected only
        // after a visit to another screen, and it shows the difference, here +30, not the total.
        DataManager.BubblePass.ServerData.BubblePassInfo.Value.exp += 30;
        game.Click("Lobby/Friends");
        game.Run(1);
        game.Key(Key.Escape);
        game.See("+30");
        game.Run(0.9f);
        game.Shot("points of the pass");
        game.Until(() => !game.IsShown("BubblePointText"), atMost: 3);
    }

    [Journey("Lobby")]
    private static void Locks_say_what_opens_them(Driver game)
    {
        game.EnterLobby(level: 1);
        game.Click("Lobby/ComingUp");
        game.See(UISlotType.kGlobal_ContentUnlockPreviewPopup);
        game.Key(Key.Escape);

        // A link to a locked place explains the lock too.
        var screens = StandInForAllScreens();
        game.Run(0.5f);
        foreach (var command in new[] { kOpenPet, kOpenCoreLab, kOpenClub, kOpenTreasureIsland, kOpenBubblePass })
        {
            TheLobby.ExecuteLobbyCommand(command);
            game.See(UISlotType.kGlobal_ContentLockedPopup, atMost: 1);
            game.Key(Key.Escape);
        }

        game.Check(screens.Values.All(screen => screen.Requests.Count == 0));
    }

    /// <summary>
    /// Covers three ways to touch an open window: a click on it, a click beside it, and a drag that
    /// starts on it and ends beside it. Only the click beside it may close it, and that click must
    /// not reach the button underneath.
    /// </summary>
    [Journey("Lobby")]
    private static void A_click_beside_a_window_closes_it_and_presses_nothing_below(Driver game)
    {
        game.EnterLobby(level: 1);
        // Taken before the window opens, so that the later clicks land exactly where the Play
        // button lies underneath.
        var play = Looks.AreaOf(game.Find("Lobby/Play").Object).Center;
        game.Click("Lobby/ComingUp");
        game.Run(1);
        game.MovePointer(Looks.AreaOf(game.Find("Feature").Object).Center);
        game.ClickPointer();
        game.Run(0.5f);
        game.Check(game.IsShown(UISlotType.kGlobal_ContentUnlockPreviewPopup), "a click on the window itself does nothing");
        game.MovePointer(play);
        game.ClickPointer();
        game.Run(0.1f);
        // The second click comes 0.1 s after the one that closes the window. If it reached Play,
        // the search would be under way and the check below would fail.
        game.ClickPointer();
        game.Run(1);
        game.Check(TheLobby.IsIdle && !TheLobby.Matching.IsUnderWay && !game.IsShown(UISlotType.kGlobal_ContentUnlockPreviewPopup));

        TheLobby.ExecuteLobbyCommand(kOpenPreferences);
        game.See("SETTINGS:WORD_SETTINGS");
        game.Run(1);
        game.MovePointer(Looks.AreaOf(game.Find("SoundBgmVolumeSlider").Object).Center);
        game.PressPointer();
        // Drags from the slider far out of the window and then onto Play before letting go. Since
        // the press began inside the window, the release must leave the settings open.
        game.MovePointer(play with { Y = -10000 });
        game.MovePointer(play);
        game.Release();
        game.Run(0.5f);
        game.See("SETTINGS:WORD_SETTINGS");
        // Press and release both happen beside the window this time, so the settings close.
        // TheLobby.IsIdle shows that the shop below did not open.
        game.MovePointer(Looks.AreaOf(game.Find("Lobby/Shop").Object).Center);
        game.ClickPointer();
        game.Run(1);
        game.Check(TheLobby.IsIdle && !game.View.Shows("SETTINGS:WORD_SETTINGS"));
    }

    [Journey("Lobby")]
    private static void Beginners_see_that_a_pet_can_hatch_beside_other_things_to_take(Driver game)
    {
        const int pimPiece = 110001, tikoPiece = 140001;
        game.EnterLobby(level: 5, account => account.Rich().With(pimPiece, 10).With(tikoPiece, 50));
        game.Run(1);
        game.Shot("lobby");
        var view = TheLobby.LobbyUI!;
        // All three marks must be lit together, so a pet that can hatch isn't hidden by the growth
        // guide or by new equipment.
        game.Equal((true, true, true), (view.ActiveGrowthGuideRedDot, view.ActiveNewEquipment, view.ActivePetRedDot));
        // The pet button already has its red dot, so the mark for something new has to stay off.
        game.Check(!view.IsNew[(int)ELobbyScreen.kPet], "one mark on a button is enough");
    }

    /// <summary>
    /// The expected texts come from the tables by way of the equipped skill and the current
    /// character, so the journey holds whichever of them the account starts with.
    /// </summary>
    [Journey("Lobby")]
    private static void Tooltips_tell_of_the_skills_and_the_character(Driver game)
    {
        game.Hands = Hands.Mouse;
        game.EnterLobby(level: 8);
        foreach (var (button, text) in new[]
        {
            ("SuperSkill", SkillDescriptionTable.GetTableRow(DataManager.Inventory.CustomData.AccountEquippedSkill.Value.SuperSkill)!.Description),
            ("CharacterChange", CharacterTable.GetTableRow(DataManager.Characters.ServerData.CurrentCharacterID)!.Desc),
        })
        {
            game.Hover($"Lobby/{button}");
            game.See(text, atMost: 1);
            game.Run(0.4f);
            game.Shot($"tooltip of {button}");
            // The pointer has to leave the button, or the tooltip would stay and the next round
            // could find the old one.
            game.MovePointer(Vector2.Zero);
            game.Until(() => !game.IsShown(UISlotType.kTooltip), atMost: 1);
        }
        // Clicks while the tooltip is still up: opening the skill screen must take it away without
        // the pointer moving off first.
        game.Hover("Lobby/SuperSkill");
        game.See(UISlotType.kTooltip, atMost: 1);
        game.Click("Lobby/SuperSkill");
        game.See(UISlotType.kDetailedSkill_Main);
        game.Check(!game.IsShown(UISlotType.kTooltip));
        game.Key(Key.Escape);
        game.Click("Lobby/MySkills");
        game.See(UISlotType.kDetailedSkill_Main);
    }

    /// <summary>
    /// With 10 credit points, Play and Random are answered with the restriction message, while the
    /// LAB card in the list of modes still starts a search.
    /// </summary>
    [Journey("Lobby")]
    private static void Low_credit_closes_the_ladders_but_not_the_lab(Driver game)
    {
        game.EnterLobby(build: account => account.Profile.CreditPoint = 10);
        foreach (var button in new[] { "Play", "Random" })
        {
            game.Click($"Lobby/{button}");
            game.See("REPORT:MSG_CONTENT_RESTRICTED_BY_CREDIT");
        }

        game.Click("Lobby/Modes");
        game.Run(0.5f);
        game.Shot("low credit");
        game.Click("ArcadeCenter/LAB");
        game.Until(() => TheLobby.Matching.IsUnderWay);
    }

    /// <summary>
    /// The promise of easier rivals depends on the account's records and on the mode last chosen.
    /// It shows for the lobby's first mode and must go once LastMatchMode is the co-op mode,
    /// without entering the lobby again.
    /// </summary>
    [Journey("Lobby")]
    private static void Lost_matches_bring_easier_rivals(Driver game)
    {
        game.EnterLobby(build: static account => (account.Get<MatchRecords>().Relief, account.Get<MatchRecords>().Form) = (3, 4));
        game.Until(IsPromised, atMost: 2);
        EventSystem.Current!.ShowsFocus = true;
        game.Run(0.5f);
        game.Shot("easier rivals");
        DevicePreferences.Instance.LastMatchMode = (int)GameMode.GM_ZOREVURO_COOP;
        game.Until(() => !IsPromised(), atMost: 2);

        bool IsPromised() => game.IsShown(I18N.Get("LOBBY:WORD_EASIER_RIVALS"));
    }

    [Journey("Lobby")]
    private static void Each_deep_link_opens_its_screen(Driver game)
    {
        game.EnterLobby();
        var screens = StandInForAllScreens();
        foreach (var command in Enum.GetValues<ELobbyCommandType>().Except([kOpenTrainingGround, kOpenMonsterMode, kTryCustomMatch]))
        {
            var isClosed = false;
            TheLobby.OnClickPopupNoticeHyperlink(LobbyCommandUtility.INJECTION_FRONT_PATTERN + command, () => { }, () => isClosed = true);
            game.Run(0.1f);
            // RemoveAll returns how many requests it took, so this counts and empties in one step
            // and the next command starts from zero.
            var opened = screens.Values.Sum(screen => screen.Requests.RemoveAll(_ => true));
            // The second callback must have run whether or not a screen opens. For example,
            // kOpenRanking is in WithoutScreen and must give 0 requests, while kOpenPet must give
            // exactly 1.
            game.Check(isClosed && opened == (WithoutScreen.Contains(command) ? 0 : 1), $"{command} opens {opened} screens");
        }

        // The part after the colon becomes the argument of the request, so 12 must arrive as
        // BubblePassCommandArgs(12). Single also fails if the link opened the screen twice.
        TheLobby.OnClickPopupNoticeHyperlink($"{LobbyCommandUtility.INJECTION_FRONT_PATTERN}{kOpenBubblePass}:12", () => { }, () => { });
        game.Equal(new BubblePassCommandArgs(12), screens[ELobbyScreen.kBubblePass].Requests.Single().Args);
        screens[ELobbyScreen.kBubblePass].Requests.Clear();

        // A name with a trailing slash, a number in place of a name, a foreign scheme and an empty
        // link must run neither callback. That they open no screen either is seen in the last
        // check.
        foreach (var link in new[] { $"{LobbyCommandUtility.INJECTION_FRONT_PATTERN}kOpenShop/", $"{LobbyCommandUtility.INJECTION_FRONT_PATTERN}1",
            "file:///etc", "" })
            TheLobby.OnClickPopupNoticeHyperlink(link, () => game.Check(false, link), () => game.Check(false, link));

        game.Click("Lobby/Play");
        game.Until(() => TheLobby.Matching.IsUnderWay);
        // While a search is under way, these commands must neither open a screen, nor leave the
        // lobby, nor turn the search into a custom match.
        foreach (var command in new[] { kOpenTrainingGround, kOpenTrainingRoom, kTryCustomMatch, kOpenBingoBook, kOpenTreasureIsland })
            TheLobby.ExecuteLobbyCommand(command);
        game.Run(0.2f);
        game.Check(screens.Values.All(screen => screen.Requests.Count == 0) && TheLobby.IsMyStageEnabled() && !TheLobby.Matching.GameMode.IsCustomType());
    }

    [Journey("Lobby")]
    private static void Each_command_shows_its_real_screen_and_leaves_nothing_behind(Driver game)
    {
        game.ShootsNewScreens = false;
        game.EnterLobby();
        // The notice about a finished quest appears and disappears by itself, so it doesn't count.
        var bare = game.ShownSlots.Select(slot => slot.SlotType).Append(UISlotType.kGrowthGuide_Panel_Notification).ToList();
        // Attendance needs an event, and the other three commands leave the lobby.
        ELobbyCommandType[] left = [.. WithoutScreen, kOpenAttendance, kOpenTrainingGround, kOpenMonsterMode, kTryCustomMatch];
        foreach (var command in Enum.GetValues<ELobbyCommandType>().Except(left))
        {
            TheLobby.ExecuteLobbyCommand(command);
            // Waits for the server's reply too, so that kOpenLobby isn't sent while the screen is
            // still loading.
            game.Until(() => IsCovered() && !KivGameServerManager.Instance.IsWaitingReply, atMost: 2, $"a screen for {command}");
            TheLobby.ExecuteLobbyCommand(kOpenLobby);
            game.Until(() => !IsCovered() && game.IsShown("Lobby/Play"), atMost: 2, $"the bare lobby after {command}");
        }

        // A slot counts as a cover when it was not on the list taken on entry, so the lobby's own
        // slots need no names here.
        bool IsCovered() => game.ShownSlots.Any(slot => !bare.Contains(slot.SlotType));
    }

    [Journey("Lobby")]
    private static void Red_dots_come_and_go(Driver game)
    {
        game.EnterLobby(level: 23, account => account.Rich().With(16000003, 3).With(3011001, 600).With(3021001, 3000));
        StandInForAllScreens();
        var view = TheLobby.LobbyUI!;
        game.Run(0.5f);
        game.Shot("everything");
        // The account was given three of item 16000003, and the counter has to show just these.
        game.Equal("3", view.GachaTicketCount.Value, "only tickets count, and no free draws");
        game.Check(view.ActiveBoosterExp && view.ActiveBoosterVirir && !view.HasNews[(int)ELobbyScreen.kFriends]);
        // The nickname carries an unclosed markup tag, and the picture taken below shows how the
        // popup draws it.
        game.Push(new SCFollowNotification { id = "fan", nickname = "<b>Fan" });
        game.Check(view.HasNews[(int)ELobbyScreen.kFriends]);
        view.PlayerChatBubbble.SetText("Good luck! I have been practising all day, right to the end");
        game.Run(0.4f);
        game.Shot("followed");
        game.Click("LOBBY:WORD_FOLLOW_BACK");
        game.Run(0.1f);
        // Following back settles the news, so both the mark and the popup must go.
        game.Check(!view.HasNews[(int)ELobbyScreen.kFriends] && !view.ActiveFollowPopup);
        game.Push(new SCFollowNotification { id = "fickle", nickname = "Fickle" });
        game.Check(view.HasNews[(int)ELobbyScreen.kFriends]);
        // This follower leaves before the player has looked, which has to put out the mark as
        // well.
        game.Push(new SCNotifyUnFollow { open_id = "fickle" });
        game.Run(0.1f);
        game.Check(!view.HasNews[(int)ELobbyScreen.kFriends], "nobody new is left to see");
        // With is_both set there is nobody to follow back, so the popup offers the profile
        // instead.
        game.Push(new SCFollowNotification { id = "friend", nickname = "Friend", is_both = true });
        game.Check(game.IsShown("LOBBY:WORD_SEE_PROFILE") && !game.IsShown("LOBBY:WORD_FOLLOW_BACK"));
    }

    [Journey("Lobby")]
    private static void Entry_popups_come_one_at_a_time_in_the_order_of_the_table(Driver game)
    {
        game.EnterLobby();
        var popups = TheLobby.AddStageImpl<Popups>();
        // The reverse of the order in which Popups lists its slots, so the journey fails if the
        // lobby simply takes them as they are listed.
        UISlotType[] order = [UISlotType.kUnlockedContents_Popup, UISlotType.kSeason_SeasonClosedPopup, UISlotType.kWeeklyRankingRewardPopup];
        // Makes the popup about the closed season due. It comes once: the first round expects all
        // three slots, the second only the first and the last.
        DataManager.User.CustomData.IsSeasonClosedPopupOpend.Value = false;
        foreach (var expected in new[] { order, [order[0], order[2]] })
        {
            // Going to the practice list and back enters the lobby anew, which starts the round of
            // popups.
            game.Click("Lobby/Practice");
            game.Click("TopUserInfo/Back");
            foreach (var slot in expected)
            {
                game.Run(0.3f);
                // Exactly one popup may wait at a time. The following one is asked for only after
                // next() has run, so calling it is what moves the round on.
                game.Equal(1, popups.Shown.Count);
                var (shown, next) = popups.Shown.Dequeue();
                game.Equal(slot, shown);
                next();
            }

            game.Until(() => TheLobby.IsIdle, atMost: 1);
        }
    }

    /// <summary>
    /// Follows a link while a popup is up and then ends that popup. The next popup must not cover
    /// the place the link leads to, so the queue has to stay empty for 2 s.
    /// </summary>
    [Journey("Lobby")]
    private static void A_link_in_a_window_keeps_the_next_one_back(Driver game)
    {
        game.EnterLobby();
        var popups = TheLobby.AddStageImpl<Popups>();
        // The three commands lead to a screen, to another window, and to a screen that asks the server before it opens.
        game.Server.Network.Latency = TimeSpan.FromMilliseconds(50);
        foreach (var link in new[] { kOpenArcadeCenter, kOpenSeasonEvent, kOpenGacha })
        {
            game.Click("Lobby/Practice");
            game.Click("TopUserInfo/Back");
            game.Until(() => popups.Shown.Count == 1);
            TheLobby.ExecuteLobbyCommand(link);
            popups.Shown.Dequeue().Next();
            game.Run(2);
            game.Equal(0, popups.Shown.Count);
            // Leaves the place the link opened, after which the remaining popups may come.
            game.Key(Key.Escape);
            game.Run(1);
            // Each Next can bring another popup, so the loop runs until none follows. Otherwise
            // the next link would begin with leftovers.
            while (popups.Shown.TryDequeue(out var rest))
            {
                rest.Next();
                game.Run(1);
            }
        }
    }

    [Journey("Lobby")]
    private static void A_partner_stands_beside_the_player_and_speaks_for_themselves_only(Driver game)
    {
        game.EnterLobby();
        var party = TheLobby.AddStageImpl<StandIn>();
        DataManager.Characters.AddOtherCharacter("otto", new CharacterDataContainer { Characterid = 2, IsTeammate = true });
        DataManager.Pet.CustomData.EquipedPetId.Value = PetTable.Get()!.Rows[0].ID;
        DataManager.User.ServerData.ClubName.Value = "Splashers";
        party.SendDataContextToListener(new StageImplUpdatePairingDC { InParty = true, FriendId = "otto", FriendNickname = "Otto", FriendLevel = 5,
            Enter = true });
        game.See("LOBBY:MSG_LEADER_CHOOSES");
        game.Run(1.5f);
        // A bubble goes to a figure by its ID, so one from somebody outside the party must not
        // appear over either figure.
        TheLobby.Figures!.OnShowChatBubble("stranger", "Not me");
        game.Check(!game.IsShown("Not me"));
        TheLobby.Figures.OnShowChatBubble("otto", "Ready when you are!");
        TheLobby.Figures.OnShowChatBubble(DataManager.User.ServerData.LoginID, "Let's go!",
            new(JOVMeshCharacter.EState.kHappy, "emo_laugh_tiko", EmojiID: 1, WithBubble: true));
        game.Equal(JOVMeshCharacter.EState.kHappy, TheLobby.Figures.PlayerCharacterDeco.GetCharacter()!.MeshAnimatorState);
        game.See("Ready when you are!");
        game.Run(0.4f);
        game.Shot("party");
        // The player now leads, so the message about the leader's choice gives way to one saying
        // that the chosen mode can't be played in a party.
        party.SendDataContextToListener(new StageImplUpdatePairingDC { InParty = true, IsLeader = true, FriendId = "otto", Update = true });
        game.See("LOBBY:WORD_NOT_IN_PARTY");
        game.Shot("mode without parties");
        game.ClickInOneFrame(game.Find("Lobby/Play"));
        game.See("LOBBY:MSG_MODE_WITHOUT_TEAMS");
        game.Check(!TheLobby.LobbyUI!.ModeSwitchButton.Enable, "the monsters are grey in a party");
        foreach (var refused in new[] { "LOBBY:WORD_BINGO", "LOBBY:WORD_MONSTERS" })
        {
            // Both buttons give the same message, so the wait keeps the first one from being taken
            // for the second.
            game.Run(2.3f);
            game.ClickInOneFrame(game.Find($"Lobby/{refused}"));
            game.See("COMMON:MSG_CANNOT_USE_IN_PARTY");
        }
        // Quitting must bring back the Play button and remove the partner's figure, not merely
        // hide the party's texts.
        party.SendDataContextToListener(new StageImplUpdatePairingDC { Quit = true });
        game.Until(() => game.IsShown("Lobby/Play") && TheLobby.Figures.FriendCharacterDeco.GetCharacter() == null);
    }

    /// <summary>
    /// After 2 minutes the hat is off but border 7000002 is still worn. After 30 more that border
    /// has run out too, and 7000000 takes its place, not 7000001, which the account also had but
    /// only for an amount of 1.
    /// </summary>
    [Journey("Lobby")]
    private static void What_has_run_out_is_taken_off(Driver game)
    {
        const int hat = 120001, frame = 7000001;
        game.EnterLobby(build: account => account.With(hat, 1).With(frame, 1).With(frame + 1, 30).Profile.Border = frame + 1);
        var character = DataManager.Characters.GetCurrentCharacter()!.Characterid;
        // Puts the hat on in the client's data directly, since owning it doesn't mean wearing it.
        DataManager.Characters.GetLocalCharacterData(character)!.PartIDs.Add(hat);
        foreach (var (minutes, worn) in new[] { (2, frame + 1), (30, 7000000) })
        {
            game.Server.MoveClock(TimeSpan.FromMinutes(minutes));
            // The client keeps its own idea of the server's time, so it has to be told about the
            // moved clock before it can see that something has run out.
            ServerTime.SetCurrentUtcServerTime(game.Server.Time.GetUtcNow().UtcDateTime);
            game.Run(2);
            game.Check(!DataManager.Characters.GetCurrentCharacter()!.PartIDs.Contains(hat));
            game.Equal(worn, DataManager.User.ServerData.ProfileBorderImageIndex.Value);
        }
    }

    /// <summary>
    /// Stands in for the windows shown on entry. It shows nothing and calls nothing by itself, so
    /// the lobby waits until a journey takes an entry from Shown and runs its Next.
    /// </summary>
    private sealed class Popups : StageImpl, IEntryPopup
    {
        public Queue<(UISlotType Slot, Action Next)> Shown { get; } = [];

        public IEnumerable<UISlotType> EntrySlots =>
            [UISlotType.kWeeklyRankingRewardPopup, UISlotType.kSeason_SeasonClosedPopup, UISlotType.kUnlockedContents_Popup];

        public void ShowAtEntry(UISlotType slot, Action next) => Shown.Enqueue((slot, next));
    }
}
