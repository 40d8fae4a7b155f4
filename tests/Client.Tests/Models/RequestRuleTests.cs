/*
 * Checks what the client's facade does between sending a request and storing its reply. A test
 * sends through Facade, plays the server's answers with Say, and then compares the stores behind
 * DataManager, User and Inventory with the expected values, along with the recorded callbacks and
 * the base class's Sent and Shown lists. Order matters: a request is queued until the session is
 * stepped, which Say and LastSent do, so Sent is read after one of them. For the bubble pass the
 * class is itself the presenter and keeps popups open until the test closes them.
 */
using Kiv.Client.Models;
using Kiv.Client.Net;
using Kiv.Protocol;
using Kiv.Tables;
using Kiv.Tables.Economy.Clubs;
using Kiv.Tables.Economy.Passes;
using Kiv.Tables.Texts;
using Xunit;

namespace Kiv.Client.Tests.Models;

public sealed class RequestRuleTests : ScriptedServerTest, IPassRewardPresenter
{
    /// <summary>
    /// Filled by the two presenter methods at the end of the class. OnClose is stored rather than
    /// called, so a test decides when, and how often, the player closes a popup. xUnit builds a new
    /// instance for each test, so the list starts empty.
    /// </summary>
    private readonly List<(string Popup, string Rewards, Action? OnClose)> _popups = [];

    [Fact]
    public void Requests_for_the_same_profile_share_one_reply()
    {
        // Of the three early asks for a, one is disposed and hears nothing, which leaves two
        // entries for a and two for b. Nothing is sent by the server after the last Ask, so its
        // entry has to come from the stored profile. Six asks thus cost two messages.
        var heard = new List<string>();
        Ask("a");
        Ask("b");
        Ask("a").Dispose();
        Ask("a");
        Ask("b");
        // The second reply gives no openid, only an error, and still has to end both waits for b
        // through their failure callbacks.
        Say(new SCUserProfile { user_profile = new() { openid = "a", social_data = new() } }, new SCUserProfile { result = ErrorCode.EC_IGNORE_SHOW_PROFILE });
        Ask("a");
        Assert.Equal(["a is a", "a is a", "b failed", "b failed", "a is a"], heard);
        Assert.Equal(2, Sent.Count);

        // A later reply that carries only game_data is merged into the stored profile. Replacing
        // the entry would lose the social_data received above.
        Facade.SendRequestGameData("a", _ => { });
        Say(new SCUserProfile { user_profile = new() { openid = "a", game_data = new() } });
        Assert.NotNull(DataManager.Profiles.CustomData.UserProfiles.Value["a"].social_data);

        // Disposing the returned handle withdraws this one listener and leaves the shared request
        // to the others.
        IDisposable Ask(string id) =>
            Facade.SendRequestSocialProfile(id, profile => heard.Add($"{id} is {profile.openid}"), false, _ => heard.Add($"{id} failed"));
    }

    [Fact]
    public void A_flower_for_a_player_of_whom_only_the_basics_are_known_is_paid()
    {
        // This profile has an openid and no social_data, so the handler can't count on a place to
        // put target_charisma. The reply as built here names no receiver either, so the "a"
        // checked below has to come from what the client already knows.
        DataManager.Profiles.ServerData.LastReceivedUserProfile.Value = new() { openid = "a" };
        Facade.SendRequestSendFlower("a", new CSSendFlower());
        Say(new SCSendFlower { free_flower_count = 2, target_charisma = 5 });
        Assert.Equal((2, "a"), (Inventory.ServerData.FreeFlowerCount.Value, DataManager.Profiles.CustomData.LastUserSentFlower.Value));
    }

    [Fact]
    public void Pages_of_a_ranking_are_kept_once_and_a_first_page_begins_anew()
    {
        var totals = new List<int>();
        // Rank 0 is dropped and the rest sorted, so 3, 1, 0, 2 is kept as 1, 2, 3. The page from
        // 20 then adds 4 and 5.
        Assert.Equal([1, 2, 3], Fetch(0, 3, 1, 0, 2));
        Assert.Equal([1, 2, 3, 4, 5], Fetch(20, 5, 4));
        // A page without ranks marks the end of the list. It is the one call that reports a total,
        // 5 for the entries kept so far, while the pages with ranks report -1.
        Fetch(40);
        Assert.Equal([7], Fetch(0, 7));
        Assert.Equal([-1, -1, 5, -1], totals);

        // Requests a page of twenty, answers it and returns the stored ranks. The method body runs
        // at once, but the returned query is lazy and reads the entries when enumerated, so a
        // result must be compared before the next Fetch.
        IEnumerable<long> Fetch(int start, params int[] ranks)
        {
            Facade.SendRequestRankingData(default, default, RankingTimespan.RTS_SEASON, start, start + 19, (_, total) => totals.Add(total));
            // The page is stored under the time span of the request, even if the reply names another.
            var page = new SCMatchRanking { time_span = RankingTimespan.RTS_ALLTIME };
            page.ranks.AddRange(ranks.Select(rank => new SCMatchRanking.Entry { rank = rank, level = rank }));
            Say(page);
            return DataManager.Ranking.CustomData.GetRanking(default, default, RankingTimespan.RTS_SEASON)!.ranks.Select(entry => entry.rank);
        }
    }

    /// <summary>
    /// A ring already held costs nothing, so 1000 stays. Without one, and without a balance from
    /// the server, the table price is taken off: 1000 - 300 = 700. A balance in the reply replaces
    /// the stored one as it is, here 850.
    /// </summary>
    [Theory]
    [InlineData(1, null, 1000)]
    [InlineData(0, null, 700)]
    [InlineData(0, 850, 850)]
    public void A_ring_costs_what_the_server_says_or_else_what_the_table_does(int held, int? balance, int left)
    {
        Use<PartnerItemTable>("{'ItemID':100,'MoneyType':1,'Price':300}");
        // Coins arrive as an item but are read back as the Virir balance, so this line sets the
        // starting 1000.
        Inventory.UpdateItems([Added(Coins, 1000), Added(Ring, held)]);
        Facade.SendRequestProposePartner("a", Ring, "you idiot");
        Say(new SCProposePartner { money_result = balance == null ? null : new() { type = ShopPriceType.SPT_VIRIR, count = balance.Value } });
        // The letter is masked before it leaves the client: the five letters of the last word
        // become five asterisks in the message the server gets.
        Assert.Equal((left, "you *****"), (User.ServerData.Virir.Value, LastSent<CSProposePartner>().love_letter));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Only_a_partnership_that_has_ended_is_forgotten(bool isFormed)
    {
        // Without an existing partner the false case would pass even if the notification did
        // nothing.
        User.ServerData.MyPartnerInfo.Value = new();
        Say(new SCPartnerNotification { accomplished = isFormed });
        Assert.Equal(isFormed, User.ServerData.MyPartnerInfo.Value != null);
    }

    /// <summary>
    /// Money must be stored before the popup closes, and closing must do no more than confirm. The
    /// server lists item 50 first and the popup shows it last, so the presenter gets a sorted list
    /// and not the server's order.
    /// </summary>
    [Fact]
    public void Rewards_of_the_pass_are_received_at_once_shown_in_order_and_confirmed_once()
    {
        Use<RewardBubblePassTable>("{'ID':1,'Grade':1,'RewardItemID1':1001,'PremiumReward1':11}, {'ID':2,'Grade':2,'RewardItemID1':50,'PremiumReward1':1010}");
        Facade.PassRewardPresenter = this;
        var confirmed = 0;
        var pass = new PbBubblePass { status = BubblePassStatus.BUBBLE_PASS_PREMIUM, last_normal_complete = 2, last_premium_complete = 2 };
        var reward = new PbBubblePassReward { rewards = { Added(50, 1), Added(Coins, 5), Added(Gems, 1), Added(Hat, 1), Added(Ring, 1) } };
        Facade.SendCSSCBuyPremiumBubblePass(new CSBuyPremiumBubblePass(), _ => confirmed++);
        // The client first asks for the price.
        Say(new SCShowBubblePass(), new SCBuyPremiumBubblePass { bubble_pass_info = pass, bubble_pass_reward = reward });
        Assert.Equal((5, 0, "100 11 1009 1001 50"), (User.ServerData.Virir.Value, confirmed, _popups.Single().Rewards));
        // The balance is changed while the popup is open. If closing applied the rewards again,
        // the 9 would not survive, and if the second close counted, confirmed would be 2.
        User.UpdateMoney(EMoneyType.kVirir, 9);
        _popups[0].OnClose!();
        _popups[0].OnClose!();
        Assert.Equal((9, 1), (User.ServerData.Virir.Value, confirmed));

        // The blank info sets the known status back, so the next push differs in both premium
        // status and completed grades. It brings one purchase popup and then one rank popup.
        Say(new SCBubblePassNotification { bubble_pass_info = new() }, new SCBubblePassNotification { bubble_pass_info = pass });
        Assert.Equal(["purchase", "purchase", "rank"], _popups.Select(popup => popup.Popup));
        // The returned message is not needed; the call itself asserts the type of the last message
        // sent.
        LastSent<CSShowBubblePass>();
    }

    [Fact]
    public void Mail_brings_goods_of_both_parts_of_the_game_before_the_caller_hears()
    {
        (long, long)? seen = null;
        // Both stores are read inside the callback, so goods added after it would show up as
        // zeros. If the callback never ran, seen would stay null and the comparison would fail.
        Facade.SendCSSCMailReceive(new CSMailReceive(), _ => seen = (User.ServerData.Virir, DataManager.MonsterModeInventory.GetItemCount(Scroll)));
        Say(new SCMailReceive { done_list = { new() { item = { Added(Coins, 5), Added(Scroll, 3) } } } });
        Assert.Equal((5, 3), seen);
    }

    [Fact]
    public void Maintenance_is_checked_again_after_a_refusal_and_its_mark_goes_with_a_success()
    {
        // No purchase was requested here, so the refusal by itself has to trigger the maintenance
        // check.
        Say(new SCShopBuy { result = ErrorCode.EC_CONTENT_MAINTENANCE });
        LastSent<CSCheckContentMaintenance>();
        // The handler is called directly, without the session. A refusal sets the mark, and a
        // reply with its result left unset counts as success and clears it.
        Facade.HandleReplyCSSCShowSpecialEventShop(new() { result = ErrorCode.EC_CONTENT_MAINTENANCE });
        Assert.True(DataManager.Billing.CustomData.IsOnMaintananceSpecialEvent);
        Facade.HandleReplyCSSCShowSpecialEventShop(new());
        Assert.False(DataManager.Billing.CustomData.IsOnMaintananceSpecialEvent);
    }

    [Fact]
    public void A_bought_page_is_added_whichever_is_the_main_one_and_a_ground_core_goes()
    {
        Facade.SendRequestShowCoreLab();
        Say(new SCShowCoreLab { core_pages = { new() { core_slot = { Core } } }, core_inven = { new() { core_id = Core, core_count = 1 } } });
        // The lab is known by now, so this request sends nothing. The three messages counted at
        // the end are the first show, the purchase and the grinding.
        Facade.SendRequestShowCoreLab();
        Facade.SendRequestBuyCorePage();
        Facade.SendRequestGrindCore(new CSGrindCore());
        // main_core_page names page 0, which is already there, so the new page has to be taken
        // from page itself. Grinding the single core held brings its count to zero, and its
        // inventory entry must go rather than stay with a count of 0.
        Say(new SCBuyCorePage { page = new() { page_number = 1 }, main_core_page = 0 }, new SCGrindCore { core = new() { core_id = Core } });
        Assert.Equal([1, 0], Inventory.ServerData.CorePages.Value.Select(page => page.core_slot.Count));
        Assert.Equal((3, 0), (Sent.Count, Inventory.ServerData.CoreInventory.Value.Count));
    }

    [Fact]
    public void Pushes_of_quests_fetch_what_they_cannot_update()
    {
        // Quest 99 is unknown to the client, so there is nothing to update and the main quest list
        // is requested instead.
        Say(new SCQuestNotification { type = SCQuestNotification.QuestType.Normal_Quest, updates = { new() { quest_id = 99 } } });
        Assert.Equal(QuestListType.QLT_MAIN, LastSent<CSShowQuest>().type);
        Say(new SCShowQuest(), new SCQuestNotification { type = SCQuestNotification.QuestType.Hottime_Quest, updates = { new() { event_id = 7 } } });
        Say(new SCTimedEventData());
        // Event 7 comes in four replies and must still be stored once, as Single requires below.
        Say([.. Enumerable.Repeat(new SCTimedEventShow { event_reward_infos = { new() { event_id = 7 } } }, 4)]);
        // The event is known now, so the push changes its count in place. Fetching again would
        // raise the number of sent messages above six.
        Say(new SCQuestNotification { type = SCQuestNotification.QuestType.Hottime_Quest, updates = { new() { event_id = 7, count = 2 } } });
        Assert.Equal((6, 2), (Sent.Count, User.CustomData.GetTimedEvents().Single().count));
    }

    [Fact]
    public void Leaving_a_run_shows_the_old_records_to_the_caller_and_then_opens_the_chapter()
    {
        var progress = DataManager.MMUser.ServerData;
        Facade.SendCSSCMMEnterGame(2, 4, _ => { });
        // The reply is empty, so chapter 2 and stage 4 have to be remembered from the request.
        Say(new SCMMEnterGame());
        Assert.Equal((2, 4, true), (progress.CurrentChapter.Value, progress.CurrentStage.Value, progress.IsContinuedGame.Value));
        // Starting at -1 tells a callback that never ran from one that saw the old record of 0.
        // The caller can thus compare old and new before 3 is stored.
        var seen = -1;
        Facade.SendCSSCMMExitGame(new CSMMExitGame(), _ => seen = progress.MaxChapter, _ => Assert.Fail("refused"));
        Say(new SCMMExitGame { monster_chapter = 3 });
        Assert.Equal((0, 3, 0), (seen, progress.MaxChapter.Value, progress.CurrentStage.Value));
        Assert.True(DataManager.MMUser.CustomData.IsNewChapterOpen);
    }

    [Fact]
    public void Refused_pets_and_draws_show_a_message_and_news_of_the_club_shows_one_too()
    {
        // The greeting is listed twice and must be shown once, as the three expected texts prove.
        var news = new PbClubInfo { name = "Otters", notifications = { ClubNotificationType.CNT_GREETING, ClubNotificationType.CNT_GREETING } };
        Facade.SendCSSCPetEquip(new CSPetEquip());
        Facade.SendCSSCClubInfo(new CSClubInfo());
        Facade.SendCSSCDrawGacha(new CSDrawShopGacha());
        Say(new SCPetEquip { result = ErrorCode.EC_PET_NO_EXIST }, new SCClubInfo { info = news, joined_ts = 1 });
        // This refusal has a text of its own, while the pet's refusal is shown under the name of
        // its error code.
        Say(new SCDrawShopGacha { result = ErrorCode.EC_SHOP_NOT_ENOUGH_CASH });
        Assert.Equal([I18N.Get("EC_PET_NO_EXIST"), I18N.Format("CLUB:MSG_JOIN_SUCCESS", "Otters"), I18N.Get("CORE:MSG_NOT_ENOUGH_MONEY")], Shown);
        Assert.Equal("Otters", User.ServerData.ClubName.Value);
    }

    [Fact]
    public void A_refused_request_shows_its_reason()
    {
        // An entry must send a request whose reply type is in MessageTable. The shop purchase fits
        // although it checks prices first, because the base class answers that check and keeps it
        // out of Sent.
        Action[] requests =
        [
            () => Facade.SendCSSCGetQuestReward(new()), () => Facade.SendCSSCGetQuestPointReward(new()), () => Facade.SendCSSCTimedEventReward(new()),
            () => Facade.SendCSSCSeasonEventReward(new()), () => Facade.SendCSSCTreasureIslandSelectKey(), () => Facade.SendCSSCTreasureIslandChargeDice(new()),
            () => Facade.SendCSSCMMFirstClearReward(new()), () => Facade.SendCSSCRemoveReadMail(new()),
            () => Facade.SendRequestSetCore(Core, 0), () => Facade.SendRequestUnsetCore(0), () => Facade.SendRequestSelectMainPage(1),
            () => Facade.SendRequestLevelupCore(Core), () => Facade.SendCSSCGachaInfo(new()), () => Facade.SendRequestGiftHistory(new()),
            () => Facade.SendRequestRankingData(default, default, default, 0, 9, null), () => Facade.SendCSSCShopBuy(new()),
        ];
        foreach (var ask in requests)
        {
            ask();
            Settle();
            // The reply type is looked up from the last message sent, so the requests go one at a
            // time and are settled first. A request without a registered reply throws here.
            var reply = MessageTable.GetReply(MessageTable.TypeOf(Sent[^1].GetType()))!.Value;
            Say(Replies.Create(MessageTable.GetType(reply)!, ErrorCode.EC_PET_NO_EXIST));
        }
        // Comparing the whole list also catches a refusal that is shown twice or not at all.
        Assert.Equal(Enumerable.Repeat(I18N.Get("EC_PET_NO_EXIST"), requests.Length), Shown);
    }

    void IPassRewardPresenter.CreatePopupPassRankUp(PbBubblePass lastStatus, PbBubblePass currentStatus, List<PbAddedItem> rewards, Action? onClose) =>
        _popups.Add(("rank", Describe(rewards), onClose));

    void IPassRewardPresenter.CreatePopupPremiumPassPurchase(PbBubblePass lastStatus, PbBubblePass currentStatus, List<PbAddedItem> rewards, Action? onClose) =>
        _popups.Add(("purchase", Describe(rewards), onClose));

    /// <summary>
    /// Joins the item ids in the order received; the counts are not part of the comparison.
    /// </summary>
    private static string Describe(List<PbAddedItem> rewards) => string.Join(' ', rewards.Select(reward => reward.item.item_id));
}
