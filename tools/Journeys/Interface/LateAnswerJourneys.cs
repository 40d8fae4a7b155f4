using Kiv.Client.Models;
using Kiv.Client.Net;
using Kiv.Client.Stages;
using Kiv.Engine.Input;
using Kiv.Journeys.Events;
using Kiv.Journeys.Lobby;
using Kiv.Journeys.Rooms;
using Kiv.Journeys.Shops;
using Kiv.Journeys.Social;
using Kiv.Journeys.Widgets;
using Kiv.Protocol;
using Kiv.Server;
using Kiv.Tables;
using Kiv.Tables.Economy.Events;
using Kiv.Tables.Economy.Shops;
using Kiv.Tables.Items;
using Kiv.Tables.Menus;
using static Kiv.Client.Ui.UISlotType;

namespace Kiv.Journeys.Interface;

/// <summary>Tests what happens if the player has gone on before the server answers.</summary>
internal static class LateAnswerJourneys
{
    private static readonly TimeSpan Slow = TimeSpan.FromMilliseconds(400);

    [Journey("LateAnswers")]
    private static void The_shop_forgets_what_another_screen_wanted_once_the_player_goes_on(Driver game)
    {
        game.EnterRich();
        game.Line.Latency = Slow;
        var lobby = LobbyDriver.TheLobby;
        var ticket = ShopTable.Get()!.Rows.First(static row => row.GetCategory() == ShopTableEnums.ECategory.kGameItem).ItemID;

        lobby.Shops.OnUIShowShopToBuyGameItem(ticket);
        game.Click("SwitchGiftShop");
        game.Run(2);
        game.Check(!game.IsShown(kShop_PresentPopup));
        game.Back();

        lobby.Shops.OnUIShowShopToBuyGameItem(ticket);
        game.Row(1, "GoodsPageList").Click();
        game.See(kShop_MassPurchasePopup);
        game.Run(2);
        game.Check(!game.IsShown(kShop_PurchasePopup));
        game.Back();
        game.Back();

        lobby.Shops.OnUIShowShopToBuyGameItem(ticket);
        game.See(kShop_MassPurchasePopup);
    }

    [Journey("LateAnswers")]
    private static void A_gift_and_a_wish_are_told_of_after_their_card_was_closed(Driver game)
    {
        ItemShopJourneys.EnterWithFriend(game);
        game.OpenShop("Costume");
        game.Click("SwitchGiftShop");
        game.Click("Shop_Main/Costume");
        game.Line.Latency = Slow;
        foreach (var (button, outcome) in new[]
        {
            ("PresentButton", "GIFT:WORD_COMPLETE_PRESENT_GIFT"), ("RequestButton", "GIFT:MSG_SEND_GIFT_COMPLETE"), ("PresentButton", "GIFT:WORD_NOTHING_SENT"),
        })
        {
            game.Row(0, "GoodsPageList").Click("Buy");
            Send(game, button);
            game.See(outcome, atMost: 2);
            game.ShotAtRest(outcome);
            game.Run(3);
        }
    }

    [Journey("LateAnswers")]
    private static void A_click_counts_although_its_list_is_filled_again_meanwhile(Driver game)
    {
        game.EnterRich(static account => Club.Found(account, "Otters", "We otter win.", ClubOpenType.COT_APPROVE));
        var (ann, ben) = (game.AddPerson("Ann"), game.AddPerson("Ben"));
        game.Click("Lobby/Friends");
        game.Click("FollowFriend/Discover");
        game.Row(0, "Cards").Press("Flowers");
        ann.Succeed<SCFollowUser>(new CSFollowUser { follow_open_id = SocialDriver.MyId });
        Release("PresentFlowerPopup");

        ann.Succeed<SCClubJoin>(new CSClubJoin { club_name = "Otters" });
        game.Click("Lobby/ClubOpen");
        game.Click("Panel_Main/Applicants");
        game.RowWith("People", "Ann").Press("Accept");
        ben.Succeed<SCClubJoin>(new CSClubJoin { club_name = "Otters" });
        Release("OkMessageBox");

        // Sets have no item of their own.
        game.OpenShop("Set");
        game.Row(0, "GoodsPageList").Press("Buy");
        DataManager.Inventory.CustomData.PartItemList.Renotify();
        Release("PurchasePopup");

        void Release(string outcome)
        {
            game.Run(0.5f);
            game.Release();
            game.Find(outcome);
            game.Restart();
            game.UntilStage(StageEnum.kLobby);
        }
    }

    [Journey("LateAnswers")]
    private static void A_click_never_counts_for_the_record_that_takes_the_place(Driver game)
    {
        game.EnterLobby(build: static account => Club.Found(account, "Otters", "We otter win.", ClubOpenType.COT_APPROVE));
        var (ann, ben) = (game.AddPerson("Ann"), game.AddPerson("Ben", static account => account.Rated(RankingMode.RM_LADDER_CASUAL, 3000)));
        ann.Succeed<SCClubJoin>(new CSClubJoin { club_name = "Otters" });
        game.Click("Lobby/ClubOpen");
        game.Click("Panel_Main/Applicants");
        game.RowWith("People", "Ann").Hover("Accept");
        game.Line.Latency = TimeSpan.FromMilliseconds(100);
        ben.Send(new CSClubJoin { club_name = "Otters" });
        game.PressPointer();
        game.Run(0.2f);
        game.Release();
        game.Run(2);
        game.Check(game.Row(0, "People").Shows("Ben"), "Ben has the higher tier, and still waits");
    }

    [Journey("LateAnswers")]
    private static void Pet_food_is_offered_at_once_and_only_once(Driver game)
    {
        game.EnterRich(static account => account.Inventory.Edit(110001).Grade = 1);
        game.Click("Lobby/Pets");
        game.Run(2);
        game.Line.Latency = Slow;
        game.Click("Food");
        game.PressPointer();
        game.Release();
        game.Run(2);
        game.See(kShop_MassPurchasePopup);
        game.Key(Key.Escape);
        game.Key(Key.Escape);
        game.Find("Lobby/Play");
    }

    [Journey("LateAnswers")]
    private static void Play_goes_before_what_the_lobby_asks_for_itself(Driver game)
    {
        game.EnterLobby(level: 3);
        game.Line.Latency = Slow;
        game.Relaunch();
        game.Until(static () => LobbyDriver.TheLobby.IsIdle);
        game.Check(KivGameServerManager.Instance.DueReplies.Count() > 5, "the lobby still asks for much");
        game.Click("Lobby/Play");
        // The request in flight is answered first.
        game.Until(static () => LobbyDriver.TheLobby.Matching.IsUnderWay, atMost: 1.8f);
    }

    [Journey("LateAnswers")]
    private static void A_wish_stays_until_it_is_granted(Driver game)
    {
        var friend = ItemShopJourneys.EnterWithFriend(game);
        var wisher = game.Server.Connect();
        wisher.Login(friend.OpenId);
        var hat = ShopTable.Get()!.Rows.First(static row => row.Category == 2 && row.IsOnGift);
        wisher.Succeed<SCShopPester>(new CSShopPester
        {
            target_open_id = DataManager.User.ServerData.LoginID, shop_id = hat.ID, subtype = hat.GetDefaultChoice(), body = "Please!",
        });
        game.Line.Latency = Slow;

        // The player leaves before the card appears, and sends another present.
        Grant(game);
        game.Back();
        game.OpenShop("Costume");
        game.Click("SwitchGiftShop");
        game.Click("Shop_Main/Decoration");
        game.Row(0, "GoodsPageList").Click("Buy");
        Send(game, "PresentButton");
        game.Run(3);
        game.Equal(1, Wishes());
        game.Back();

        Grant(game);
        Send(game, "PresentButton", isFriendChosen: true);
        game.Until(() => Wishes() == 0, atMost: 4);

        int Wishes()
        {
            var count = 0;
            game.WithAccount(account => count = account.Get<Mailbox>().In(MailboxType.MBT_REQUEST).Count);
            return count;
        }
    }

    [Journey("LateAnswers")]
    private static void A_closed_window_still_tells_what_came_and_what_it_cost(Driver game)
    {
        game.EnterRich(static me => me.PostMail(RegularMailing.MAINTENANCE, MailContentType.MCT_NONE, [new(EMoneyType.kVirir.ToItemID(), 150)]));
        game.Line.Latency = Slow;
        game.Click("TopUserInfo/Mail");
        game.Click("Mail_Main/ReceiveAll");
        game.Back();
        game.Click("ReceiveSuccessPopup/OkButton");

        game.OpenShop("Costume");
        game.Row(0, "GoodsPageList").Click("Buy");
        game.Click("PurchasePopup/Buy");
        game.Back();
        game.See("You received: Frog Prince hood", atMost: 5);
        game.See("You paid: Gems x60");
        game.ShotAtRest("hat");

        // This line is still there. It isn't the window that the player closes.
        game.Click("DailyShopOpen");
        game.Click("DailyShopPopup/Refresh");
        game.Confirm();
        game.Back();
        game.See("You paid: Coins", atMost: 5);

        game.Click("Lobby/Play");
        game.Click("MatchingConfirm/Later");
        game.OpenShop("Costume");
        game.Row(1, "GoodsPageList").Click("Buy");
        game.Click("PurchasePopup/Buy");
        game.Back();
        game.See("You received: ", atMost: 5);
        game.ShotAtRest("during a search");
    }

    [Journey("LateAnswers")]
    private static void What_was_asked_for_stays_away_once_the_player_has_gone_back(Driver game)
    {
        game.EnterLobby();
        game.AddFriend("Ann");
        game.Line.Latency = Slow;
        foreach (var (page, ask) in new (string?, Action)[]
        {
            ("Lobby/Friends", () => game.RowWith("Players", "Ann").Click("Profile")),
            // On the way to the plaza, Escape would ask whether to quit the game.
            (null, () => game.Click("Lobby/Plaza")),
            (null, () => game.Click("TopUserInfo/Profile")),
            (null, static () => LobbyDriver.TheLobby.ExecuteLobbyCommand(ELobbyCommandType.kOpenGacha)),
        })
        {
            if (page != null)
                game.Click(page);
            if (page == "Lobby/Friends")
                game.Click("FollowFriend/Following");
            ask();
            game.Run(0.2f);
            game.GoBack();
            var (scene, popups) = (UISceneManager.GetLastScene(), UISceneManager.HasOpenPopup);
            game.Run(3);
            game.Equal((LobbyDriver.TheLobby, page == null), (scene, popups));
            game.Equal((scene, popups), (UISceneManager.GetLastScene(), UISceneManager.HasOpenPopup));
            game.Shot("where the player is");
            if (popups)
                game.GoBack();
        }
        game.Until(static () => LobbyDriver.TheLobby.IsIdle);
        var others = game.Server.AddPlayer("Bob").Succeed<SCPlazaJoin>(new CSPlazaJoin()).users;
        game.Check(!others.Exists(static user => user.open_id == SocialDriver.MyId));
    }

    [Journey("LateAnswers")]
    private static void Offers_appear_with_their_data_unless_the_player_has_gone_back(Driver game)
    {
        game.EnterLobby();
        game.Line.Latency = Slow;
        foreach (var (button, window) in new[] { ("SpecialEventShop", kGlobal_SpecialEventPopup), ("PackageShopOpen", kPackageShop) })
        {
            game.Click(button);
            game.Run(0.2f);
            game.Check(!game.IsShown(window));
            game.Shot("still the lobby");
            game.GoBack();
            game.Run(3);
            game.Check(!game.IsShown(window) && !UISceneManager.HasOpenPopup);
            game.Click(button);
            game.See(window);
            game.ShotAtRest("with its data");
            game.GoBack();
        }
    }

    [Journey("LateAnswers")]
    private static void Offers_give_way_to_a_page_but_wait_behind_an_invitation(Driver game)
    {
        game.EnterLobby();
        game.Line.Latency = Slow;
        foreach (var (button, window) in new[] { ("PackageShopOpen", kPackageShop), ("OpenFirstPaidPurchase", kGlobal_PaidPurchasePopup) })
        {
            foreach (var (page, shown) in new[] { ("TopUserInfo/Mail", kMail_Main), ("Lobby/Ranking", kRanking_MainWnd) })
            {
                game.Click(button);
                game.Click(page);
                game.Run(4);
                game.Shot($"{page} after {button}");
                game.Check(game.IsShown(shown) && !game.IsShown(window));
                game.GoBack();
                game.Until(static () => LobbyDriver.TheLobby.IsIdle && !UISceneManager.HasOpenPopup);
            }

            game.Click(button);
            game.AddPerson(window == kPackageShop ? "Ann" : "Bob").Succeed<SCPairingInvite>(new CSPairingInvite { invitee_id = SocialDriver.MyId });
            game.See(kGlobal_InvitePartyPopup);
            game.Run(4);
            game.GoBack();
            game.Check(game.IsShown(window) && !game.IsShown(kGlobal_InvitePartyPopup));
            game.GoBack();
        }

        // If the player opens the shop twice, both requests are answered.
        game.Click("PackageShopOpen");
        game.Run(0.5f);
        game.GoBack();
        game.Click("PackageShopOpen");
        game.Click("PackageShop/InfoButton");
        game.Run(4);
        game.Check(game.IsShown(kPackageShop));
    }

    [Journey("LateAnswers")]
    private static void A_reward_is_shown_after_its_page_was_left(Driver game) => ClaimAndLeave(game, "Lobby/GrowthGuide", "ClaimLevel");

    [Journey("LateAnswers")]
    private static void A_reward_is_shown_after_the_pass_was_left(Driver game) => ClaimAndLeave(game, "Lobby/PassQuest", "QuestScrollData/Claim");

    [Journey("LateAnswers")]
    private static void A_prize_is_shown_after_its_board_was_left(Driver game)
    {
        game.Begin(14, static account =>
        {
            var island = account.Get<TreasureIsland>();
            (island.LandId, island.WonLandId) = (1023, 1002);
            BingoBook.Of(account.With((int)EBingoItemIds.kTicketEasy, 2)).Boards[0].Cleared.AddRange([0, 1, 2, 3, 5, 6, 7, 8]);
        });
        TreasureIslandGoldKeyTable.Get()!.LoadDataFromText("""[{"ID": 7, "RewardType": 3, "ItemId": 1001, "ItemCount": 300}]""");
        game.Line.Latency = Slow;
        game.Click("Lobby/TreasureIslandOpen");
        Leave(afterSeconds: 0.2f);
        game.Click("Lobby/TreasureIslandOpen");
        game.Click("TREASURE:WORD_ROLL");
        Leave(afterSeconds: 0.2f);
        game.OnServer(static account => account.Get<TreasureIsland>().NextAction = TreasureActionType.TIAT_SELECT_GOLD_KEY);
        game.Click("Lobby/TreasureIslandOpen");
        game.Click("Card1");
        game.Click("GoldKeyConfirm");
        game.TakeReward();
        game.See("TREASURE:WORD_ROLL");
        game.GoBack();
        game.OnServer(static account =>
        {
            var island = account.Get<TreasureIsland>();
            (island.LandId, island.NextAction) = (1023, TreasureActionType.TIAT_ROLL_DICE);
        });
        game.Click("Lobby/TreasureIslandOpen");
        game.Click("TREASURE:WORD_ROLL");
        game.Click("RollDiceConfirm");
        Leave(afterSeconds: 0.2f);

        foreach (var (cell, seconds) in new[] { ("Cell4", 0.2f), ("Cell9", 2) })
        {
            game.Click("Lobby/ButtonBingoBook");
            if (cell == "Cell4")
                game.Click("NewSeason/COMMON:WORD_OK");
            game.Click(cell);
            game.Click("Sweep");
            Leave(seconds);
        }

        void Leave(float afterSeconds)
        {
            game.Run(afterSeconds);
            game.GoBack();
            game.See(kLobby_Main);
            game.TakeReward();
            game.Run(0.5f);
            game.Check(!game.IsShown(kQuest_ReceiveSuccessPopup));
        }
    }

    private static void ClaimAndLeave(Driver game, string page, string button)
    {
        game.Begin(10, static account => account.Get<DailyQuests>().Day = null);
        game.DoEverything();
        game.Line.Latency = Slow;
        game.Click(page);
        game.Click(button);
        game.Run(0.2f);
        game.GoBack();
        game.TakeReward();
        game.Run(1.5f);
        // The points in the reward may also bring a new rank of the pass.
        while (!LobbyDriver.TheLobby.IsIdle || game.IsShown(kBubblePass_RankUpPopup))
        {
            game.GoBack();
            game.Run(1);
        }
    }

    [Journey("LateAnswers")]
    private static void A_room_is_left_at_once_though_its_match_is_about_to_start(Driver game)
    {
        game.LogInAsVeteran();
        game.Line.Latency = Slow;
        game.EnterCustomRoom();
        game.Click("AddBot");
        game.Run(1);
        game.Click("Start");
        game.Run(0.2f);
        game.GoBack();
        game.UntilStage(StageEnum.kLobby, atMost: 2);
        // The client is still changing its session.
        game.Click("Lobby/Practice");
        game.See(kPractice);
        game.Run(6);
        game.Check(game.IsShown(kPractice) && !game.WithAccount(static account => Matches.IsIn(account)));
    }

    [Journey("LateAnswers")]
    private static void Escape_closes_the_menu_while_the_lobby_waits_for_an_answer(Driver game)
    {
        game.EnterLobby();
        game.Line.Latency = Slow;
        game.Click("Menu");
        KivGameServerManager.Instance.SendCSSCInventoryList(new());
        game.Run(0.1f);
        game.Key(Key.Escape);
        game.Check(KivGameServerManager.Instance.IsWaitingReply && !LobbyDriver.TheLobby.TopUserInfo.MenuPopupActive);
        game.Check(!game.IsShown(kGlobal_QuitGamePopup));
    }

    private static void Grant(Driver game)
    {
        game.Click("TopUserInfo/Mail");
        game.Click("Mail_Main/Wishes");
        game.See("Friend has a wish");
        game.Row(0, "Mails").Click("Open");
        game.Click("DetailMail/Grant");
    }

    /// <summary>Sends the card, and closes it before the server answers.</summary>
    private static void Send(Driver game, string button, bool isFriendChosen = false)
    {
        game.See(kShop_PresentPopup);
        if (!isFriendChosen)
        {
            game.Click("ChooseFriend");
            game.Click("SelectFriendPopup/Choose");
        }
        game.Type("Message", "For you!");
        game.Click(button);
        game.Confirm();
        if (game.IsShown("PwSetReInputField"))
        {
            game.Type("PwSetInputField", "secret1");
            game.Type("PwSetReInputField", "secret1");
            game.Click("OKButton");
            game.Click("OkMessageBox/Confirm");
        }
        if (button == "PresentButton")
        {
            game.Type("PwInputField", "secret1");
            game.Click("OKButton");
        }
        game.Until(() => !game.IsShown("PwInputField") && !game.IsShown("PwSetReInputField"));
        game.Back();
        game.Check(!game.IsShown(kShop_PresentPopup));
    }
}
