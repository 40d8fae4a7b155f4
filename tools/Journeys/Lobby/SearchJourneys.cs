using Kiv.Client.Lobby;
using Kiv.Client.Models;
using Kiv.Client.Stages;
using Kiv.Client.Ui;
using Kiv.Client.Util;
using Kiv.Client.Widgets;
using Kiv.Common;
using Kiv.Engine.Input;
using Kiv.Journeys.Online;
using Kiv.Journeys.Shops;
using Kiv.Protocol;
using Kiv.Server;
using Kiv.Tables.Texts;
using static Kiv.Client.Models.EMatchingStateType;
using static Kiv.Journeys.Lobby.LobbyDriver;

namespace Kiv.Journeys.Lobby;

internal static class SearchJourneys
{
    [Journey("Lobby")]
    private static void A_search_is_cancelled_and_a_confirmation_runs_out(Driver game)
    {
        game.EnterLobby(level: 1);
        game.Run(3.5f);
        game.Shot("new player");
        game.Click("Lobby/Play");
        game.See("ARENA:MSG_SEARCHING_SOMEONE");
        game.Shot("searching");
        game.Click("Lobby/Cancel");
        game.Until(() => SearchState == kSelectMode);
        game.Run(3);
        game.Check(!game.IsShown(UISlotType.kMatchingConfirm));
        game.Click("Lobby/Play");
        game.Until(() => TheLobby.Matching.CanCancel);
        game.Key(Key.Escape);
        game.Until(() => SearchState == kSelectMode);
        game.Check(!game.IsShown(UISlotType.kGlobal_QuitGamePopup));

        game.Click("Lobby/Play");
        new PopupImplQuitApplication().Open<ProxyData>();
        game.See(UISlotType.kMatchingConfirm);
        game.Check(!game.IsShown(UISlotType.kGlobal_QuitGamePopup), "a found match overtakes the question");
        game.Key(Key.Escape);
        game.Run(1);
        game.Shot("found");
        game.Check(game.IsShown(UISlotType.kMatchingConfirm));
        game.See("EC_MATCH_CANCELLED_TIMEOUT_YOU", atMost: 16);
        game.Equal(kSelectMode, SearchState);
    }

    [Journey("Lobby")]
    private static void Logs_out_during_a_search(Driver game)
    {
        game.EnterLobby();
        game.Click("Lobby/GrowthGuide");
        game.Run(0.5f);
        TheLobby.MatchEntry.OnTryRandomMatch();
        game.Until(() => SearchState == kSearchRoom);
        game.ClickInOneFrame(game.Find("FrameWnd/Training"));
        game.See("TRAINING:MSG_ENTRY_REFUSED_MATCHING");
        TheLobby.Matching.OnCancelMatch();
        game.Until(() => SearchState == kSelectMode);
        game.Click("TopUserInfo/Menu");
        game.Click("TopUserInfo/Settings");
        game.Click("Tabs/Account");
        // By keys, the match would be found before the player has logged out.
        game.Hands = Hands.Mouse;
        TheLobby.MatchEntry.OnTryRandomMatch();
        game.Until(() => SearchState == kSearchRoom);
        game.Click("Logout");
        game.Click("MessageBox/Confirm");
        game.UntilStage(StageEnum.kLogin);
        game.Run(5);
        game.Check(!game.IsShown(UISlotType.kMatchingConfirm));
    }

    [Journey("Lobby")]
    private static void A_found_match_lies_over_any_question(Driver game)
    {
        game.EnterLobby();
        game.Click("Lobby/Play");
        new PopupImplBreakTimeNotice().Show(static () => { });
        SharedOkCancelMessagebox.Instance.Add("", "Buy this hat?", static () => { });
        game.UntilStage(StageEnum.kScoringMatchingRoom);
        game.Check(!game.IsShown("Buy this hat?") && !game.IsShown(UISlotType.kBreakTimeNoticePopup));
    }

    [Journey("Lobby")]
    private static void The_other_side_declines_and_the_match_begins_without_it(Driver game)
    {
        game.EnterLobby();
        var other = game.Server.AddPlayer("Rival", static account => account.AtLevel(13));
        // The button is pressed a second time before the server answers.
        TheLobby.LobbyUI!.LastMatchButtonField.Value!();
        TheLobby.LobbyUI.LastMatchButtonField.Value!();
        other.Send(new CSJoinMatch { game_mode = GameMode.GM_21_CASUAL_MODE });
        game.Click("MatchingConfirm/Accept");
        game.See("LOBBY:MSG_WAITING_FOR_OTHERS");
        game.Run(2);
        var accepted = TheLobby.Matching.MembersToJoin.Where(static member => member.IsConfirmed && !member.IsMe).ToList();
        game.Equal(other.OpenId, TheLobby.Matching.MembersToJoin.Single(member => !member.IsConfirmed).LoginID);
        game.Shot("waiting");
        other.Send(new CSCancelJoinMatch());
        game.UntilStage(StageEnum.kScoringMatchingRoom);
        var present = DataManager.Match.CustomData.Data.Value.Slots.ConvertAll(static slot => slot.Character.Id);
        game.Check(accepted.TrueForAll(member => present.Contains(member.Picture.Index)), "those who accepted stand in the room");
    }

    [Journey("Lobby")]
    private static void A_player_who_lets_others_wait_reads_whom_they_will_meet(Driver game)
    {
        game.EnterLobby();
        var other = game.Server.AddPlayer("Rival", static account => account.AtLevel(13));
        for (var missed = 0; missed < 2; missed++)
        {
            game.Click("Lobby/Play");
            other.Send(new CSJoinMatch { game_mode = GameMode.GM_21_CASUAL_MODE });
            game.See(UISlotType.kMatchingConfirm);
            game.Until(static () => SearchState == kSelectMode, atMost: 16);
        }
        game.Click("Lobby/Play");
        game.See("you will only meet friends and computer players");
        game.Run(0.5f);
        game.Shot("kept apart");
        game.Until(() => game.IsShown(UISlotType.kMatchingConfirm));
        game.Run(0.5f);
        game.Shot("kept apart, and found");
    }

    [Journey("Lobby")]
    private static void The_plaza_is_closed_during_a_search(Driver game)
    {
        game.EnterLobby(build: static account => account.WithTutorialsDone());
        // With somebody else in the lobby, the search takes five seconds.
        game.Server.AddPlayer("Rival");
        game.Click("Lobby/Play");
        game.Until(static () => SearchState == kSearchRoom);
        game.View.Click("Lobby/Plaza", evenDisabled: true);
        game.See("EC_PLAZA_IN_MATCHING");
        game.Run(0.3f);
        game.Shot("no way to the plaza");
        TheLobby.Matching.OnCancelMatch();
        game.Until(static () => SearchState == kSelectMode);
        game.Click("Lobby/Plaza");
        game.UntilStage(StageEnum.kPlaza);
    }

    [Journey("Lobby")]
    private static void A_match_that_falls_through_is_searched_again_and_can_be_postponed(Driver game)
    {
        game.EnterLobby();
        game.Click("Lobby/Play");
        game.Until(static () => SearchState == kSearchRoom);
        game.Until(() => game.IsShown("Lobby/ElapseMatcingTime"), atMost: 1);
        game.Server.Server.Run(call =>
        {
            var me = call.FindByNickname(Driver.Nickname)!;
            Matchmaker.Withdraw(me);
            me.Push(new SCMatchConfirm { type = MatchConfirmType.MCT_RETRY });
        });
        game.See("EC_MATCH_CANCELLED_TIMEOUT_SOMEONE");

        game.Click("MatchingConfirm/Later");
        game.See("COMMON:WORD_READY_COUNTDOWN");
        game.Check(!game.IsShown("Lobby/ElapseMatcingTime"), "the search is over, and so is its clock");
        game.Shot("postponed");
        game.Until(() => TheLobby.Matching.ReceivedJoinConfirmed, atMost: 6);
    }

    [Journey("Lobby")]
    private static void Each_group_of_modes_can_be_searched_and_stays_on_the_card(Driver game)
    {
        game.EnterLobby();
        foreach (var (name, group) in new[] { ("REVIVAL", 2000), ("SURVIVAL", 2100), ("CASUAL", 2200), ("LAB", 2300) })
        {
            game.Click("Lobby/Modes");
            game.Click($"ArcadeCenter/{name}");
            game.Until(() => SearchState == kSearchRoom && !game.IsShown(UISlotType.kLobby_ArcadeCenter));
            var mode = TheLobby.Matching.GameMode.Row()!;
            game.Equal(group, mode.ModeGroup);
            TheLobby.Matching.OnCancelMatch();
            game.Until(() => game.IsShown("Lobby/Play"));
            game.Equal(I18N.Get(mode.DisplayMatchName), TheLobby.LobbyUI!.LastMatchModeLabel.Value);
        }
    }

    [Journey("Lobby")]
    private static void The_modes_take_turns_without_a_break(Driver game)
    {
        game.EnterLobby();
        var modes = new HashSet<string?>();
        for (var turn = 0; turn < 6; turn++)
        {
            modes.Add(TheLobby.LobbyUI!.LastMatchModeLabel.Value);
            game.Server.MoveClock(TimeSpan.FromMinutes(30));
            ServerTime.SetCurrentUtcServerTime(game.Server.Time.GetUtcNow().UtcDateTime);
            game.Run(2.5f);
            game.Check(TheLobby.LobbyUI.LastMatchButtonField.Enable && !ModeAccess.IsBreakTime);
            game.Check(!TheLobby.LobbyUI.LastMatchPeriodLabel.Value!.Contains('h', StringComparison.Ordinal), "a turn ends within half an hour");
        }

        game.Equal(6, modes.Count);
    }

    [Journey("Lobby")]
    private static void A_mode_with_hours_tells_when_it_opens(Driver game)
    {
        game.EnterLobby();
        // The first login is on Wednesday at noon.
        foreach (var (hours, text) in new[] { (0, "COMMON:WORD_TIME_COMING_SOON"), (24, "LOBBY:WORD_OPENS_TOMORROW"), (24, null), (5, "LOGIN:WORD_PLAY") })
        {
            game.Server.MoveClock(TimeSpan.FromHours(hours));
            game.Relaunch();
            game.Click("Lobby/Modes");
            game.Click("ModesLab/Choose");
            game.Click("ModesLab/Modes/GAMEMODE:NAME_WORMS");
            game.Run(0.5f);
            game.Shot(text ?? "opens today");
            var opening = DataManager.User.GetGameModeOpenTimes(GameMode.GM_WORM).Open.ToLocalTime();
            var place = game.Find(text == "LOGIN:WORD_PLAY" ? "ArcadeCenter/LAB" : "ArcadeCenter/ModesLab");
            game.Check(place.Shows(text ?? I18N.Format("LOBBY:WORD_OPENS_AT", opening)));
            if (text == "LOGIN:WORD_PLAY")
                break;
            game.Click("TopUserInfo/Back");
            game.Click("Lobby/Modes");
            CheckCard();
        }
        game.Click("ArcadeCenter/LAB");
        game.Until(static () => SearchState == kSearchRoom);
        game.Equal(GameMode.GM_WORM, TheLobby.Matching.GameMode);

        // On Monday the mode is closed again.
        game.Server.MoveClock(TimeSpan.FromDays(3));
        game.Relaunch();
        game.Click("Lobby/Modes");
        CheckCard();

        void CheckCard()
        {
            game.Run(0.5f);
            var present = GameMode.GM_21_EXPERIMENTAL_MODE.CurrentMode().Row()!;
            var card = KivUIs.Instance.GetProxyBySlotType<ProxyData_ArcadeCenter>(UISlotType.kLobby_ArcadeCenter)!.ModeGroupButtons[3];
            game.Equal(I18N.Get(present.ModeName), card.ModeMatchName.Value, "the mode on the card when the page opens");
            game.Check(card.CanPlay, "a look at a closed mode locks no card");
        }
    }

    [Journey("Lobby")]
    private static void A_player_alone_can_play_any_mode_and_play_it_again(Driver game)
    {
        game.EnterLobby();
        game.Server.Server.Options.ServesOnePlayer = true;
        game.Relaunch();
        game.Check(!TheLobby.LobbyUI!.LastMatchPeriodLabelActive);
        game.Click("Lobby/Modes");
        game.Click("ModesCasual/Choose");
        game.Run(0.3f);
        game.Shot("any mode");
        foreach (var mode in (string[])["GAMEMODE:NAME_FREE", "GAMEMODE:NAME_ACORNS3", "GAMEMODE:NAME_PEARLS2"])
            game.See(mode);
        game.MovePointer(Looks.AreaOf(game.Find("ArcadeCenter/REVIVAL").Object).Center);
        game.ClickPointer();
        game.Run(0.5f);
        game.Check(game.IsShown("ArcadeCenter/REVIVAL") && !game.IsShown("GAMEMODE:NAME_PEARLS2"), "a click beside the list only closes it");
        var (arrow, shown) = (Looks.AreaOf(game.Find("ModesCasual/Choose").Object), game.Find("ModesCasual/Choose").Text);
        game.MovePointer(arrow.Center with { X = arrow.Right - 20 });
        foreach (var isOpen in (bool[])[true, false])
        {
            game.ClickPointer();
            game.Run(0.5f);
            game.Equal(isOpen, game.IsShown("GAMEMODE:NAME_PEARLS2"), "whether the list is open");
        }
        game.Equal(shown, game.Find("ModesCasual/Choose").Text, "the mode after a second click on the arrow");
        foreach (var (group, last) in new[] { ("ModesCasual", "GAMEMODE:NAME_FREE"), ("ModesRevival", "GAMEMODE:NAME_SPLASH4") })
        {
            game.Click($"{group}/Choose");
            game.Run(0.5f);
            game.Shot($"list of {group}");
            var rim = Looks.AreaOf(game.Find($"{group}/Modes/{last}").Object.FindAbove<JOVButton>()!.Object).Bottom
                - Looks.AreaOf(game.Find($"{group}/Modes").Object).Bottom;
            game.Check(Math.Abs(rim) is > 4 and < 12, "a list that ends with its last row");
            game.Equal(Looks.AreaOf(game.Find($"{group}/Choose").Object).Center.X, Looks.AreaOf(game.Find($"{group}/Modes").Object).Center.X,
                "the middle of the list and of its field");
            game.Key(Key.Escape);
            game.Run(0.5f);
        }
        game.Click("ModesCasual/Choose");
        game.Click("ModesCasual/Modes/GAMEMODE:NAME_BALL");
        game.Run(0.3f);
        game.Shot("chosen mode");
        game.Key(Key.Return);
        game.Equal(GameMode.GM_21_TEAM_RUGBY_4V4, LeaveMatch(), "Enter starts what the mouse has chosen");
        game.Click("Lobby/Modes");
        game.Hands = Hands.Keys;
        game.Click("ModesCasual/Choose");
        game.See("GAMEMODE:NAME_PEARLS2");
        game.Run(0.3f);
        game.Check(game.Find("ModesCasual/Modes/GAMEMODE:NAME_BALL").Object.IsBelow(game.Focused!.Object), "the list begins at the chosen mode");
        game.Shot("list with the focus");
        game.Key(Key.Escape);
        game.Run(0.3f);
        game.Check(game.IsShown("ModesCasual/Choose") && !game.IsShown("GAMEMODE:NAME_PEARLS2"), "Escape closes only the list");
        game.Click("ModesCasual/Choose");
        game.Click("ModesCasual/Modes/GAMEMODE:NAME_SANDBARS");
        game.Run(0.3f);
        game.Shot("chosen with keys");
        game.Equal(game.Find("ArcadeCenter/CASUAL").Object, game.Focused?.Object);
        game.Submit();
        game.Hands = Hands.Mouse;
        var chosen = LeaveMatch();
        game.Equal(GameMode.GM_SCORING_TEAM, chosen);
        game.Equal(I18N.Get(chosen.Row()!.DisplayMatchName), TheLobby.LobbyUI!.LastMatchModeLabel.Value);
        game.Click("Lobby/Random");
        game.Check(chosen != LeaveMatch());
        game.Equal(I18N.Get(chosen.Row()!.DisplayMatchName), TheLobby.LobbyUI!.LastMatchModeLabel.Value, "a random match leaves the choice");
        game.Click("Lobby/Modes");
        game.See(I18N.Get(chosen.Row()!.ModeName));
        game.Key(Key.Escape);
        game.Server.MoveClock(TimeSpan.FromHours(1));
        game.Click("Lobby/Play");
        game.Equal(chosen, LeaveMatch());
        game.Relaunch();
        game.Click("Lobby/Modes");
        game.Check(game.Find("ArcadeCenter/ModesCasual").Shows(chosen.Row()!.ModeName));

        GameMode LeaveMatch()
        {
            ServedMatch.WaitForSearched(game);
            var mode = DataManager.Match.CustomData.Mode.Value;
            game.Key(Key.Escape);
            game.Click("Leave");
            ServedMatch.ReturnToLobby(game);
            return mode;
        }
    }

    [Journey("Lobby")]
    private static void After_a_match_one_press_plays_the_same_mode_again(Driver game)
    {
        game.EnterLobby(level: 1);
        game.Server.Server.Options.ServesOnePlayer = true;
        game.Relaunch();
        List<GameMode> modes = [];
        foreach (var hands in (Hands[])[Hands.Keys, Hands.Keys, Hands.Pad])
        {
            game.Hands = hands;
            game.Run(3);
            game.Submit();
            ServedMatch.WaitForSearched(game);
            modes.Add(DataManager.Match.CustomData.Mode.Value);
            Matches.JudgeOf(game.Server.Server, DataManager.User.ServerData.LoginID)!.End();
            game.UntilStage(StageEnum.kGameScoreResult, atMost: 20);
            ServedMatch.PassResult(game);
            game.UntilStage(StageEnum.kLobby);
        }

        game.Equal(1, modes.Distinct().Count());
        game.Hands = Hands.Mouse;
        game.Click("Lobby/Modes");
        game.See(modes[0].Row()!.ModeName);
        game.Shot("the card of the same mode");
    }

    [Journey("Lobby")]
    private static void A_player_alone_who_accepts_and_is_ready_is_in_a_match_within_sixteen_seconds(Driver game)
    {
        game.EnterLobby();
        game.Server.Server.Options.ServesOnePlayer = true;
        game.Relaunch();
        game.Click("Lobby/Play");
        var start = game.Host.Clock.Uptime;
        ServedMatch.WaitForSearched(game);
        game.Check(game.Host.Clock.Uptime - start < TimeSpan.FromSeconds(16));
    }

    [Journey("Lobby")]
    private static void A_chosen_mode_that_is_no_longer_offered_gives_way_to_its_group(Driver game)
    {
        game.EnterLobby(level: 20);
        foreach (var (closed, group, card) in new[]
        {
            (GameMode.GM_STANDARD_LADDER, GameMode.GM_21_REVIVAL_MODE, 0), (GameMode.GM_SURVIVAL_TEAM, GameMode.GM_21_SURVIVAL_MODE, 1),
        })
        {
            DevicePreferences.Instance.LastMatchMode = (int)closed;
            game.Run(2);
            var current = group.CurrentMode().Row()!;
            game.Equal(I18N.Get(current.DisplayMatchName), TheLobby.LobbyUI!.LastMatchModeLabel.Value);
            game.Click("Lobby/Modes");
            var cards = KivUIs.Instance.GetProxyBySlotType<ProxyData_ArcadeCenter>(UISlotType.kLobby_ArcadeCenter)!.ModeGroupButtons;
            game.Equal(I18N.Get(current.ModeName), cards[card].ModeMatchName.Value);
            game.Back();
        }
        game.Click("Lobby/Play");
        game.Until(static () => SearchState == kSearchRoom);
    }

    [Journey("Lobby")]
    private static void A_mode_whose_turn_ends_at_the_click_gives_way_to_the_next(Driver game)
    {
        game.EnterLobby();
        var chosen = TheLobby.LobbyUI!.LastMatchModeLabel.Value;
        game.Server.MoveClock(TimeSpan.FromMinutes(30));
        game.Click("Lobby/Play");
        game.Until(static () => SearchState == kSearchRoom);
        game.Check(I18N.Get(TheLobby.Matching.GameMode.Row()!.ModeName) != chosen);
    }

    [Journey("Lobby")]
    private static void A_random_match_is_revealed_after_all_have_accepted(Driver game)
    {
        game.EnterLobby();
        game.Click("Lobby/Random");
        game.See("GAMEMODE:MSG_RANDOM");
        game.Shot("shuffle");
        game.Click("MatchingConfirm/Accept");
        game.Until(() => TheLobby.Matching.RandomSelectedMode != null);
        game.Run(0.8f);
        game.See(TheLobby.Matching.RandomSelectedMode!.Value.Row()!.DisplayMatchName, atMost: 0);
        game.Shot("revealed");
    }

    [Journey("Lobby")]
    private static void Each_refusal_ends_the_search_and_says_why(Driver game)
    {
        game.EnterLobby();
        (ErrorCode Code, string? Text)[] refusals =
        [
            (ErrorCode.EC_GAME_GAME_MODE_NOT_OPEN, "EC_GAME_GAME_MODE_NOT_OPEN"), (ErrorCode.EC_GAME_GAME_MODE_NOT_AVAILABLE, "EC_GAME_MATCH_RANDOM_CONDITION"),
            (ErrorCode.EC_REPORT_ABUSE_BLOCKED_GAMEMODE, "REPORT:WORD_CREDIT_LACKING"), (ErrorCode.EC_SERVER_ERROR, "EC_SERVER_ERROR"),
            (ErrorCode.EC_GAME_MATCH_CANCELLED, null), (ErrorCode.EC_GAME_MATCH_SHUTDOWN, "GAMEMODE:MSG_RETRY_MATCH_INFO_UPDATED"),
        ];
        foreach (var (code, text) in refusals)
        {
            game.Push(new SCJoinMatch { game_mode = GameMode.GM_STANDARD });
            game.Push(new SCMatchJoinFailure { error_code = ErrorCode.EC_GAME_MATCH_ALREADY_REQUESTED });
            game.Equal(kSearchRoom, SearchState);
            game.Push(new SCMatchJoinFailure { error_code = code });
            game.Equal(kSelectMode, SearchState);
            if (text != null)
                game.See(text);
            else
                game.Check(!SharedOkMessageBox.Instance.IsShowing);
            SharedOkMessageBox.Instance.Flush();
        }

        // The server knows nothing of this search, and refuses to cancel it.
        game.Push(new SCJoinMatch { game_mode = GameMode.GM_STANDARD });
        game.Click("Lobby/Cancel");
        game.Until(() => SearchState == kSelectMode);
    }

    [Journey("Lobby")]
    private static void A_hungry_pet_and_a_break_are_told_of_before_the_search(Driver game)
    {
        game.EnterLobby();
        DataManager.Pet.CustomData.PetById.Value[1] = new PbPet { level = 1 };
        DataManager.Pet.CustomData.EquipedPetId.Value = 1;
        game.Click("Lobby/Play");
        game.See("PET:MSG_NOT_ENOUGH_FOOD_PURCHASE");
        game.Shot("hungry pet");
        game.Click("OkCancelMessageBox/Cancel");
        game.Until(() => SearchState == kSearchRoom);
        game.Click("Lobby/Cancel");
        DataManager.Pet.CustomData.EquipedPetId.Value = null;

        game.Server.MoveClock(SteppedServer.UntilBreak);
        ServerTime.SetCurrentUtcServerTime(game.Server.Time.GetUtcNow().UtcDateTime);
        game.See("LOBBY:WORD_BREAK_TIME");
        game.Shot("break");
        game.Click("Lobby/Play");
        game.See(UISlotType.kBreakTimeNoticePopup);
        game.Run(0.5f);
        game.Shot("break told");
        game.Equal(kSelectMode, SearchState);
        game.Click("BreakTimeNotice/Ok");
        game.Until(static () => SearchState == kSearchRoom);
        game.Click("Lobby/Cancel");

        game.Click("Lobby/Play");
        game.See(UISlotType.kBreakTimeNoticePopup);
        game.Click("SkipPopupToggle");
        game.Click("OkButton");
        game.Until(static () => SearchState == kSearchRoom);
        game.Click("Lobby/Cancel");
        game.Click("Lobby/Play");
        game.Until(static () => SearchState == kSearchRoom);
    }

    [Journey("Lobby")]
    private static void A_search_for_a_mode_that_has_closed_is_given_up_once(Driver game)
    {
        game.EnterLobby();
        game.Push(new SCJoinMatch { game_mode = GameMode.GM_21_CASUAL_MODE.CurrentMode() });
        ServerTime.SetCurrentUtcServerTime(ServerTime.UtcNow.AddMinutes(31));
        game.See("EC_GAME_GAME_MODE_NOT_OPEN", atMost: 1);
        game.Until(() => SearchState == kSelectMode && !game.IsShown("EC_GAME_GAME_MODE_NOT_OPEN"), atMost: 4);
    }

    [Journey("Lobby")]
    private static void Skills_that_run_out_are_asked_about_three_times(Driver game)
    {
        game.EnterLobby();
        var inventory = DataManager.Inventory;
        var skill = inventory.CustomData.AccountEquippedSkill.Value.BasicSkill1;
        Own(2);
        var name = I18N.Get(DataTableWrapper.GetSkill(skill)!.Name);
        game.See(I18N.Format("LOBBY:WORD_SKILLS_LOW", name, 2));
        game.Shot("low on skills");
        game.Click("Restock");
        game.See(UISlotType.kShop_MassPurchasePopup);
        game.Run(0.5f);
        game.Shot("restock");
        var held = game.Holds(skill);
        game.Click("MassPurchasePopup/Buy");
        game.Until(() => game.Holds(skill) == held + 1, atMost: 3);
        game.Run(2);
        game.Key(Key.Escape);
        const string question = "COMMON:MSG_POPUP_ITEM_DEPLETED_1";
        Own(2);
        game.Click("Lobby/Play");
        game.See(question);
        game.Run(0.5f);
        game.Shot("asked about skills");
        game.Click("OkCancelMessageBox/Confirm");
        game.See(UISlotType.kShop_MassPurchasePopup);
        game.Key(Key.Escape);
        game.Run(1);
        game.Key(Key.Escape);
        for (var time = 2; time <= 4; time++)
        {
            game.Click("Lobby/Play");
            game.Run(0.5f);
            game.Equal(time <= 3, game.IsShown(question));
            if (time <= 3)
                game.Click("OkCancelMessageBox/Cancel");
            game.Until(static () => SearchState == kSearchRoom);
            game.Click("Lobby/Cancel");
            game.Until(static () => SearchState == kSelectMode);
        }

        void Own(int count)
        {
            inventory.GetSkill(skill)!.Set(skill, count);
            TheLobby.MarkAsUpdateLobbyUI();
        }
    }
}
