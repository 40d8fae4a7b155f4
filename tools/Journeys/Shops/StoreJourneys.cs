/*
 * Plays purchases in the client's shop against TestStore and compares the outcome with
 * DataManager.Billing, the account on the server and what the screen shows. A journey enters the
 * lobby, opens a page, clicks Buy on a row and closes the message with Receive or Dismiss before
 * it reads a count. Two static switches steer failures: TestStore.Instance.Outcome decides how a
 * payment ends, and FullDisk.IsFull makes the server refuse gems, so both are set before the click
 * or relaunch they are meant for. Journeys about time move the clock to a few seconds before a
 * week or season ends and let the rest run by.
 */
using Kiv.Client.Models;
using Kiv.Client.Platform;
using Kiv.Client.Shops;
using Kiv.Client.Ui;
using Kiv.Engine.Input;
using Kiv.Engine.Ui;
using Kiv.Journeys.Lobby;
using Kiv.Journeys.Widgets;
using Kiv.Protocol;
using Kiv.Server;
using Kiv.Tables;
using Kiv.Tables.Economy.Shops;
using Kiv.Tables.Texts;
using static Kiv.Client.Ui.UISlotType;
using static Kiv.Journeys.Lobby.LobbyDriver;

namespace Kiv.Journeys.Shops;

internal static class StoreJourneys
{
    [Journey("Shops")]
    private static void Gems_are_paid_for_and_traded(Driver game)
    {
        game.EnterLobby(level: 5, static account => account.With(EMoneyType.kCash.ToItemID(), 1));
        // The balance is read before the first purchase, and both later totals are counted from
        // it. Holds waits for pending server replies, so the number is settled.
        var (pack, before) = (BillingShopItemTable.GetTableRow(1)!, game.Holds(EMoneyType.kDiamond));
        game.Check(TheLobby.LobbyUI!.ActiveShopRedDot, "the shop has free gems");
        game.Hover("Money1002");
        game.See("ITEM:DESC_SHELL");
        game.Shot("shells explained");
        game.Click("Money1002");
        game.Run(1);
        game.Shot("shells");
        game.Click("Money1009");
        game.Run(0.5f);
        game.Shot("more gems the first time");
        game.Row(0, "MoneyPageList").Click("Buy");
        game.See("CASHSHOP:MSG_SUCCEED_PAYMENT");
        game.ShotAtRest("taken");
        game.Receive();
        // The first purchase brings the bonus as well. With an amount of 100 and a bonus of 50,
        // the balance is 150 higher here and 250 higher after the second paid purchase, which
        // brings no bonus.
        game.Equal(before + pack.DiaAmount + pack.FirstBonus, game.Holds(EMoneyType.kDiamond));

        // The outcome must be set before the click that starts the payment. The cancelled attempt
        // has to leave no trace: had it granted gems, the total checked after the next paid
        // purchase would be too high.
        TestStore.Instance.Outcome = TestStore.EOutcome.kCancelled;
        game.Row(0, "MoneyPageList").Click("Buy");
        game.See("CASHSHOP:MSG_CANCELED_PAYMENT");
        game.Confirm();
        TestStore.Instance.Outcome = TestStore.EOutcome.kPaid;
        game.Row(0, "MoneyPageList").Click("Buy");
        game.Receive();
        game.Equal(before + 2 * pack.DiaAmount + pack.FirstBonus, game.Holds(EMoneyType.kDiamond));
        game.Check(!game.Row(0, "MoneyPageList").Find("Buy").Object.Get<Selectable>()!.Interactable, "the store gives no more than the season offers");
        game.Shot("gems");

        // The trade is answered by the server later, so the coins are noted here and polled below
        // until they rise.
        var coins = game.Holds(EMoneyType.kVirir);
        game.Row(1, "SubTabList").Click();
        game.Row(0, "MoneyPageList").Click("Buy");
        game.Run(0.6f);
        game.Shot("trade");
        // The trade is confirmed from the keyboard here, not with a click on a button.
        game.Key(Key.Return);
        game.Until(() => game.Holds(EMoneyType.kVirir) > coins);
        game.See("SHOP:MSG_PURCHASE_SUCCESS");
        game.Run(0.4f);
        game.Shot("traded");
    }

    [Journey("Shops")]
    private static void A_price_is_shown_and_asked_about_before_it_is_paid(Driver game)
    {
        game.EnterLobby();
        game.OpenShop("Package");
        // The list is rebuilt from changed copies while the shop is already open, so the pages
        // must pick up the new price without a restart. The 2,000,000 micros are two whole units,
        // in line with the text.
        DataManager.Billing.CustomData.Products.Value = DataManager.Billing.CustomData.Products.Value.ConvertAll(static product =>
            product with { LocalizedPrice = "2 pearls", PriceAmountMicros = 2_000_000 });
        game.Click("Shop_Main/Money");
        game.Check(game.Row(0, "MoneyPageList").Shows("2 pearls"));
        game.Click("Shop_Main/Package");
        var bag = Offer(game, "CASHSHOP:NAME_BEACH_BAG");
        bag.Click("Buy");
        game.See(kGlobal_PaymentConfirmPopup);
        game.ShotAtRest("asked");
        game.Click("ButtonCancel");
        game.Run(0.5f);
        // Leaving the question with Cancel must not count as a purchase. The same card is then
        // bought with OK, and the count goes from 0 to 1.
        game.Equal(0, DataManager.Billing.GetPurchaseCount(12));
        bag.Click("Buy");
        game.Click("ButtonOK");
        game.Receive();
        game.Equal(1, DataManager.Billing.GetPurchaseCount(12));
    }

    [Journey("Shops")]
    private static void What_was_paid_before_quitting_comes_once(Driver game)
    {
        // The listener is registered before the lobby is entered but refuses nothing until IsFull
        // is set, so the starting balance and the first click are not disturbed by it.
        game.ServerHandlers = [typeof(FullDisk)];
        game.EnterLobby();
        var (pack, before) = (BillingShopItemTable.GetTableRow(1)!, game.Holds(EMoneyType.kDiamond));
        TestStore.Instance.Outcome = TestStore.EOutcome.kUnfinished;
        game.Click("Money1009");
        game.Row(0, "MoneyPageList").Click("Buy");
        game.See("CASHSHOP:MSG_RETRY_FAILED_PAYMENT");
        FullDisk.IsFull = true;
        // The unfinished payment is taken up again at the next start. The server refuses the gems
        // this time, and the payment must survive that refusal too.
        game.Relaunch();
        game.See("CASHSHOP:MSG_FAILED_PAYMENT");
        FullDisk.IsFull = false;
        // The first start with room on the disk delivers the gems, and the second must not deliver
        // them again. With 100 gems and a bonus of 50, both rounds expect 150 above the old
        // balance, not 300 in the second.
        for (var start = 0; start < 2; start++)
        {
            game.Relaunch();
            game.Dismiss();
            game.OpenShop("Money");
            game.Run(2);
            game.Equal(before + pack.DiaAmount + pack.FirstBonus, game.Holds(EMoneyType.kDiamond));
        }
    }

    [Journey("Shops")]
    private static void Packages_sell_out(Driver game)
    {
        game.EnterLobby();
        game.OpenShop("Package");
        game.Row(0, "PackagePageList").Click("Buy");
        game.Run(1);
        game.Shot("free");
        game.Dismiss();
        // The bag can be bought twice in a season, so two rounds use it up and its card must then
        // show that 0 are left.
        for (var time = 0; time < 2; time++)
        {
            Offer(game, "CASHSHOP:NAME_BEACH_BAG").Click("Buy");
            game.Receive();
        }

        game.Shot("sold-out");
        // Item 11 is the free package from the first row, and item 12 is the bag.
        game.Equal((1, 2), (DataManager.Billing.GetPurchaseCount(11), DataManager.Billing.GetPurchaseCount(12)));
        game.Check(Offer(game, "CASHSHOP:NAME_BEACH_BAG").Shows(I18N.Format("COMMON:WORD_PURCHASE_COUNT_LEFT", 0)));
    }

    [Journey("Shops")]
    private static void What_is_free_is_claimed_once_by_hasty_clicks(Driver game)
    {
        game.EnterLobby();
        game.OpenShop("Package");
        // The delay is longer than the 0.2 seconds between the clicks below, so further clicks
        // land while the first claim is still unanswered.
        game.Server.Network.Latency = TimeSpan.FromMilliseconds(300);
        foreach (var (name, id) in new[] { ("SEASON_GIFT", 11), ("LUCKY_BOX", 13) })
        {
            Offer(game, $"CASHSHOP:NAME_{name}").Click("Buy");
            for (var click = 0; click < 6; click++)
            {
                game.ClickPointer();
                game.Run(0.2f);
            }

            game.Run(3);
            game.Equal(1, DataManager.Billing.GetPurchaseCount(id));
            // A message box may be open here only if it reports success. A refusal of one of the
            // extra clicks must not reach the player.
            game.Check(!game.IsShown(kGlobal_OkMessageBox) || game.IsShown("CASHSHOP:MSG_SUCCEED_PAYMENT"), $"no word of failure about {name}");
            game.Dismiss();
        }
    }

    [Journey("Shops")]
    private static void A_banner_leads_to_its_offer(Driver game)
    {
        game.EnterRich();
        game.OpenShop("Recommend");
        game.ShotAtRest("recommended");
        var strip = game.Find("Strip").Object.Get<BannerStrip>()!;
        // The strip moves on by itself, and after the last of three banners it returns to the
        // first. The scroll position divided by the banner width gives the index, and rounding
        // absorbs a small remainder of the movement.
        foreach (var next in new[] { 1, 2, 0 })
        {
            game.Run(5.3f);
            game.Equal((next, next), (strip.ShowBannerIndex, (int)MathF.Round(strip.List.ScrollPosition / ShopBannerScrollItemData.BANNER_WIDTH)));
        }

        // The wait is longer than the 5.3 seconds in which the strip moved on above, so this shows
        // that a banner chosen by hand stays.
        foreach (var page in new[] { 2, 0 })
        {
            game.Click("Strip/Page" + page);
            game.Run(6);
            game.Equal(page, strip.ShowBannerIndex);
        }

        // The row is scrolled away from its start so that the check after the two purchases can
        // tell whether a refresh of the page throws the position away.
        var looks = game.Find("Recommendations").Object.Find<ShopRowLayoutScrollItem>()!.Layouts[0];
        looks.ScrollPosition = 200;
        for (var time = 1; time <= 2; time++)
        {
            game.Row(0, "BannerList").Click("Buy");
            game.Receive();
            game.Equal(time, DataManager.Billing.GetPurchaseCount(12));
        }

        game.Equal(200f, looks.ScrollPosition);
        game.Check(!game.Row(0, "BannerList").Find("Buy").Object.Get<JOVButton>()!.Interactable, "the bundle is sold out");
        game.ShotAtRest("banner-sold-out");
        for (var page = 0; page < 3; page++)
        {
            game.Wheel("Recommendations/VerticalBar", 9);
            game.ShotAtRest("sections");
        }
    }

    [Journey("Shops")]
    private static void The_welcome_and_the_offers_are_bought_once(Driver game)
    {
        game.EnterLobby();
        game.Shot("lobby");
        game.Click("OpenFirstPaidPurchase");
        game.See(kGlobal_PaidPurchasePopup);
        game.Click("PurchaseButton");
        game.Receive();
        game.Until(() => !game.IsShown("OpenFirstPaidPurchase"));

        game.Click("SpecialEventShop");
        game.See(kGlobal_SpecialEventPopup);
        game.Row(0, "Offers").Click("Buy");
        game.Receive();
        game.Shot("offer-bought");
        game.Check(game.Row(0, "Offers").Shows(I18N.Format("CASHHOP:WORD_PURCHASE_LIMIT", 1, 1)));
        // A restart makes the client build the lobby anew from the server's data, so the welcome
        // offer must stay hidden for more than this session.
        game.Relaunch();
        game.Until(() => game.IsShown("SpecialEventShop"));
        game.Check(!game.IsShown("OpenFirstPaidPurchase"));
    }

    [Journey("Shops")]
    private static void The_next_weeks_offers_follow_while_the_player_is_logged_in(Driver game)
    {
        game.EnterLobby();
        // Days takes a fraction of a day. With 172,800 seconds left in the week, it moves 172,790
        // / 86,400 days, which leaves ten seconds to play through.
        game.Days(game.Server.Server.Run(static call => call.Calendar.Week.End - call.Now - 10) / 86400.0);
        var sale = TheLobby.Shops.SpecialSale!;
        // The id is copied because the same sale object is read again below, when it must show a
        // higher one.
        var ended = sale.EventId;
        game.Until(() => sale.EventId > ended, atMost: 20);
        game.Click("SpecialEventShop");
        game.See(kGlobal_SpecialEventPopup);
    }

    [Journey("Shops")]
    private static void What_the_player_pays_for_is_hidden_while_they_have_a_party(Driver game)
    {
        game.EnterLobby();
        game.OpenShop("Money");
        DataManager.Invitations.CustomData.HasParty.Value = true;
        game.Until(() => !game.IsShown("Shop_Main/Money") && game.IsShown("Recommendations"));
        DataManager.Invitations.CustomData.HasParty.Value = false;
        game.Until(() => game.IsShown("Shop_Main/Money"));
    }

    [Journey("Shops")]
    private static void The_free_package_comes_back_with_the_next_season(Driver game)
    {
        game.EnterLobby();
        // The clock stops 20 seconds before the season ends, which leaves time to take the free
        // things of the old season first.
        game.Days(game.Server.Server.Run(static call => call.Calendar.Season.End - call.Now - 20) / 86400.0);
        game.OpenShop("Package");
        game.Row(0, "PackagePageList").Click("Buy");
        game.Dismiss();
        game.Check(PanelImplNewShop.HasAvailableFreePackageItem());
        foreach (var name in new[] { "BEACH_BAG", "LUCKY_BOX", "TREASURE_CHEST" })
        {
            Offer(game, $"CASHSHOP:NAME_{name}").Click("Buy");
            game.Receive();
        }
        game.Check(!PanelImplNewShop.HasAvailableFreePackageItem(), "no red dot, although the bag can be taken again");
        // These seconds carry the clock past the end of the season, and the free package must then
        // be on offer again.
        game.Run(20);
        game.Key(Key.Escape);
        game.Until(PanelImplNewShop.HasAvailableFreePackageItem);
    }

    [Journey("Shops")]
    private static void The_offer_wall_sells_through_the_store(Driver game)
    {
        game.EnterLobby();
        var ended = new List<string>();
        // The handler is added before the request so that it can't miss the answer. Single below
        // fails both when no notice came and when it came twice.
        TheLobby.GetStageImpl<StageImplOfferwallIAP>()!.OnNotifyBillingProcessDone += ended.Add;
        OfferwallWrapper.Instance.OnPurchaseRequest!("summer", $"{StoreProduct.Find(row => row.BillingShopItemID == 12)!.Row.ID}");
        game.Receive();
        game.Equal(("summer", 1), (ended.Single(), DataManager.Billing.GetPurchaseCount(12)));
    }

    /// <summary>
    /// Looks through the first four rows in order and stops at the first that shows the name. First
    /// throws if none does, so a missing offer ends the journey here.
    /// </summary>
    private static Place Offer(Driver game, string name) =>
        Enumerable.Range(0, 4).Select(index => game.Row(index, "PackagePageList")).First(card => card.Shows(name));

    /// <summary>The server can't store any gems while its disk is full.</summary>
    private static class FullDisk
    {
        /// <summary>
        /// The switch is static, so it keeps its value while the journey relaunches the game.
        /// </summary>
        public static bool IsFull { get; set; }

        /// <summary>
        /// Refuses a grant only if the switch is on and the item is kDiamond. Other items are still
        /// stored.
        /// </summary>
        [Listener]
        private static void Refuse(Call call, ItemGranted grant) => Refusal.If(IsFull && grant.Row.ID == EMoneyType.kDiamond.ToItemID(), ErrorCode.EC_DBERROR);
    }
}
