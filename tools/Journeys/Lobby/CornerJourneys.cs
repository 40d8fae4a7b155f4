/*
 * Checks what the lobby offers only on occasion: event and sale buttons, promotion pages, and the
 * bubble with quests and tips. The journeys enter through LobbyDriver and bring an occasion about
 * by overwriting the client's tables and player data, by changing the account on the server, or by
 * moving the days on. Data written on the client shows in the view after a short run, while a
 * change to the account is followed by a relaunch. ComeBack serves what is settled on entry.
 */
using Kiv.Client.Lobby;
using Kiv.Client.Models;
using Kiv.Client.Social;
using Kiv.Client.Stages;
using Kiv.Client.Ui;
using Kiv.Common;
using Kiv.Engine.Input;
using Kiv.Engine.Scene;
using Kiv.Protocol;
using Kiv.Server;
using Kiv.Tables.Config;
using Kiv.Tables.Economy;
using Kiv.Tables.Economy.Rankings;
using Kiv.Tables.Guides;
using Kiv.Tables.Texts;
using static Kiv.Journeys.Lobby.LobbyDriver;

namespace Kiv.Journeys.Lobby;

/// <summary>Shows the buttons that the lobby has only at certain times, such as during a sale.</summary>
internal static class CornerJourneys
{
    [Journey("Lobby")]
    private static void Events_sales_and_the_pass_show_what_runs(Driver game)
    {
        game.EnterLobby();
        var screens = StandInForAllScreens();
        TheLobby.Screens.Add(ELobbyScreen.kSpecialEventShop, (Sale)TheLobby.Object.Add(new Sale()));
        var (now, events, pages) = (ServerTime.UtcNow, SeasonEventTable.Get()!, URLsTable.Get()!);
        // The dates run from yesterday to three days ahead, so the event is on now. Its WinCount
        // of 5 equals the win_count set later, which makes the reward due and lights the red dot.
        events.LoadDataFromText($$"""
            [{"ID": 1, "Display": true, "StartDate": "{{now.AddDays(-1):yyyy-MM-dd HH:mm:ss}}", "EndDate": "{{now.AddDays(3):yyyy-MM-dd HH:mm:ss}}",
              "WinCount": 5, "BannerImage": "UI/Icon/gift"}]
            """);
        pages.LoadDataFromText("""[{"ID": 101, "URL": "https://example.com/videos"}, {"ID": 102, "URL": "https://example.com/news"}]""");
        ConfigSurveyTable.Get()!.LoadDataFromText("""[{"Url": "https://example.com/survey", "MinLevel": 5, "MaxLevel": 14}]""");
        ComeBack(game);

        DataManager.Season.ServerData.SeasonEventInfo.Value = new() { current_event_id = 1, win_count = 5 };
        DataManager.User.ServerData.EventShop.Value = new() { start_ts = now.ToTimestamp() - 1, end_ts = now.AddHours(30).ToTimestamp() };
        DataManager.BubblePass.ServerData.BubblePassInfo.Value = new() { grade = 12, exp = 250 };
        DataManager.Quest.ServerData.DailyQuestInfo.Value = new() { daily_quests = { new() { quest_id = 1201, counter = 1 } } };
        DataManager.Quest.ServerData.MainQuestInfo.Value = new() { quests = { new() { quest_id = 3002, completed = true } } };
        game.Run(1.1f);
        game.Shot("all that runs");
        var view = TheLobby.LobbyUI!;
        // Of the 250 points, the label shows only the part within the current step, 50 of 100. The
        // quest has counted 1 of 3.
        game.Equal(("50/100", "1 / 3"), (view.BubblePassProgressLabel.Value, view.BubblePassQuestProgressLabel.Value));
        // Completing the quest must change its label but not the progress of the pass, which stays
        // at 50/100.
        DataManager.Quest.ServerData.DailyQuestInfo.Value = new() { daily_quests = { new() { quest_id = 1201, counter = 3, completed = true } } };
        game.Until(() => view.BubblePassQuestLabel.Value == I18N.Get("COMMON:MSG_DAILY_QUEST_COMPLETE"), atMost: 1);
        game.Equal("50/100", view.BubblePassProgressLabel.Value);
        game.Check(view.ActiveSeasonEventReddot && view.ActiveSpecialEventShopNewTag && TheLobby.TopUserInfo.NextRewardRedDotActive);

        foreach (var (button, screen) in new[]
        {
            ("SeasonEvent", ELobbyScreen.kSeasonEvent), ("EventShopOpen", ELobbyScreen.kEventShop), ("PassQuest", ELobbyScreen.kBubblePass),
            ("OpenFirstPaidPurchase", ELobbyScreen.kFirstPurchase),
        })
        {
            game.Click($"Lobby/{button}");
            game.Equal(1, screens[screen].Requests.Count);
        }
        game.Click("Lobby/SpecialEventShop");
        game.Until(() => !view.ActiveSpecialEventShopNewTag, atMost: 1);

        game.Click("LOBBY:WORD_SURVEY");
        game.Until(() => view.ActiveSurveyButton && !view.ActiveSurveyNewTag, atMost: 1);
        game.Click("Lobby/ButtonSocialPlus");
        game.Run(0.3f);
        game.Shot("on the web");
        // Players who use Korean are offered other pages.
        var (offered, missing, page) = I18N.Locale == I18N.Localization.kKorean ? ("VIDEOS", "WEBSITE", "videos") : ("WEBSITE", "VIDEOS", "news");
        game.Check(!game.IsShown($"WIDGET:WORD_{missing}"));
        game.Click($"WIDGET:WORD_{offered}");
        // The headless platform records the addresses. They are joined in the order of opening, so
        // the survey must come before the page.
        game.Equal($"https://example.com/survey https://example.com/{page}", string.Join(' ', ((HeadlessPlatform)game.Host.Platform).OpenedUrls));
        game.Check(!view.ActiveMiniPopupSocial);
    }

    [Journey("Lobby")]
    private static void Pages_come_on_their_occasion_and_lead_on(Driver game)
    {
        game.ShowsPromotions = true;
        game.EnterLobby(level: 5);
        game.WithAccount(static account => account.AtLevel(10));
        // Each case names the days to pass, the page to expect and the screen its link opens. The
        // last has no link, and its default value ends the loop with the page still open for
        // Escape.
        foreach (var (days, title, link) in new[]
        {
            (0, "PROMOTION:TITLE_PASS", UISlotType.kBubblePass_MainUI), (1, "PROMOTION:TITLE_OUTFIT", UISlotType.kShop_Main),
            (363, "PROMOTION:TITLE_YEAR", default),
        })
        {
            // Only the long jump has to bring the launch page, which comes before the lobby. So it
            // is played step by step, with that page closed on the way.
            if (days > 1)
            {
                game.Server.Restart(TimeSpan.FromDays(days));
                // Before the login, days are counted by this computer's clock.
                game.Host.Preferences.Set($"{Client.Platform.LocalPlatform.PageKey}launch_app", 0);
                game.Host.Preferences.Save();
                game.Restart();
                game.See("PROMOTION:TITLE_LAUNCH");
                game.Run(0.6f);
                game.Shot("launch");
                game.Click("PromotionPage/Close");
                game.UntilStage(StageEnum.kLobby);
            }
            else
            {
                game.Days(days);
            }
            game.See(title);
            game.Run(0.6f);
            game.Shot(title);
            if (link == default)
                break;
            game.Click("WIDGET:WORD_GO");
            game.See(link);
            game.Relaunch();
            game.Until(() => TheLobby.IsIdle);
        }
        game.Key(Key.Escape);
        game.Until(() => TheLobby.IsIdle);
        // The start day counts as day 1, so a partnership begun 21 days ago is in its 22nd day,
        // the one this page belongs to.
        DataManager.User.ServerData.MyPartnerInfo.Value = new() { shown_status = PartnerEventStatus.PES_MATCHING,
            start_date_ts = ServerTime.UtcNow.AddDays(-21).ToTimestamp() };
        game.Click("Lobby/Friends");
        game.See("PROMOTION:TITLE_PARTNER_22");
        game.Run(0.6f);
        game.Shot("partners");
    }

    [Journey("Lobby")]
    private static void The_premium_pass_is_not_offered_to_players_who_have_it(Driver game)
    {
        game.ShowsPromotions = true;
        game.EnterLobby(level: 5);
        // The status is changed on the server, so the client learns of it with the login of the
        // relaunch.
        game.WithAccount(static account => SeasonPass.Of(account.AtLevel(7)).Status = BubblePassStatus.BUBBLE_PASS_PREMIUM_PLUS);
        game.Relaunch();
        game.Until(() => TheLobby.IsIdle);
        game.Check(!game.IsShown("PROMOTION:TITLE_PASS"));
    }

    [Journey("Lobby")]
    private static void A_bubble_tells_of_open_quests_and_now_and_then_gives_a_tip(Driver game)
    {
        game.EnterLobby(level: 8);
        DataManager.User.ServerData.ClubName.Value = "Splashers";
        var view = TheLobby.LobbyUI!;
        var tips = GrowthGuideTipsTable.Get()!.Rows.Select(row => I18N.Get(row.TipText)).ToList();
        var daily = DataManager.Quest.CustomData.DailyQuestContext.Value.DailyQuests.ToList();
        var quests = daily.Select(quest => QuestModelHelper.GetQuestProgressLabel(quest)!).ToList();
        var read = new List<string>();
        // A tip opens the round, three open quests follow, and then the next tip is due. The
        // fourth quest is marked as claimed during the first bubble and so mustn't take a turn.
        foreach (var isTip in new[] { true, false, false, false, true })
        {
            game.Until(IsShown, atMost: 21);
            game.Run(0.5f);
            game.Shot(isTip ? "a tip" : "a quest");
            game.Check((isTip ? tips : quests).Contains(view.GrowthGuideTipText.Value!));
            read.Add(view.GrowthGuideTipText.Value!);
            // Quests that are claimed in the meantime are skipped.
            daily[3].rewarded = true;
            // The list holds references to the client's own quest objects, so setting rewarded on
            // one is enough for the lobby to see it.
            game.Check(view.GrowthGuideTipText.Value != quests[3]);
            game.Until(() => !IsShown(), atMost: 5);
        }
        ComeBack(game);
        view = TheLobby.LobbyUI!;
        game.Until(IsShown, atMost: 21);
        game.Until(() => !IsShown(), atMost: 6);
        game.Until(IsShown, atMost: 21);
        // read[0] was the tip, so read[1] is the first quest. On the new visit the first bubble is
        // let pass, and the second must be that quest.
        game.Equal(read[1], view.GrowthGuideTipText.Value, "each visit begins with the first quest");

        game.Key(Key.Escape);
        game.See("COMMON:MSG_QUIT_GAME");
        game.Run(4);
        game.Check(!IsShown(), "no tip is used up behind a window");
        game.Key(Key.Escape);
        game.Until(IsShown, atMost: 21);
        game.Hands = Hands.Mouse;
        game.Click("Tip");
        game.Until(static () => !TheLobby.IsIdle, atMost: 2, what: "a click opens what the bubble speaks of");

        // Reads the variable at each call, so it follows the new LobbyUI that is assigned after
        // ComeBack.
        bool IsShown() => view.ActiveGrowthGuideSpeechBubble;
    }

    [Journey("Lobby")]
    private static void A_tip_in_a_party_is_of_use_there_and_the_chat_covers_it_nowhere(Driver game)
    {
        game.EnterLobby();
        var ann = game.Server.AddPlayer("Ann");
        ann.Succeed<SCPairingInvite>(new CSPairingInvite { invitee_id = DataManager.User.ServerData.LoginID });
        game.Click("InviteParty/Accept");
        game.Until(static () => StageImplParty.HasParty);
        // The training tip outweighs the other by 1000 to 1. If both were allowed in a party, it
        // would be drawn nearly every time, so seeing the tip with weight 1 shows that the
        // training one was left out.
        GrowthGuideTipsTable.Get()!.LoadDataFromText($$"""
            [{"ID": 1, "TipText": "TRAINING:MSG_TRAINING_GROUND_DESC", "Weight": 1000, "UnlockContentID": {{(int)EUnlockIdForContents.kTraining}}},
             {"ID": 2, "TipText": "TIP:MSG_GROW_04", "Weight": 1, "UnlockContentID": {{(int)EUnlockIdForContents.kSkill}}}]
            """);
        DataManager.Quest.ServerData.MainQuestInfo.Value = new();
        ComeBack(game);
        game.Until(static () => TheLobby.LobbyUI!.ActiveGrowthGuideSpeechBubble, atMost: 4, what: "the tip below the quests");
        game.Run(0.5f);
        game.Shot("a tip in a party");
        game.Equal(I18N.Get("TIP:MSG_GROW_04"), TheLobby.LobbyUI!.GrowthGuideTipText.Value);
    }

    /// <summary>Leaves the lobby and comes back, since some buttons change only at the entry.</summary>
    private static void ComeBack(Driver game)
    {
        // The lobby is entered anew, so a view that was fetched before this call is out of date
        // and callers have to read TheLobby.LobbyUI again.
        UISceneManager.MoveNext(StageEnum.kTrainingGround);
        game.UntilStage(StageEnum.kTrainingGround);
        game.Run(1);
        UISceneManager.Rewind(StageEnum.kLobby);
        game.Until(() => TheLobby.IsIdle);
        game.Run(1);
    }

    /// <summary>
    /// Constantly on sale, so the lobby shows its button without a date or server data.
    /// </summary>
    private sealed class Sale : StageImpl, ISpecialEventShop
    {
        public bool IsOnSale => true;
        public string LobbyButtonLabel => "Sale";
        public long EventId => 7;
    }
}
