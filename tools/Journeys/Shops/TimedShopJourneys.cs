/*
 * Plays the capsule machines, the daily shop, the event shop and the package boxes through the
 * client's screens, and compares them with what the account holds on the server. A typical journey
 * prepares the account, notes a balance or a list of goods, buys, and then checks the difference.
 * Days moves the clock to another day or to just before a sale ends, and Relaunch shows what
 * outlasts a session. OpenCapsules and Buy hold the steps that several journeys share: a draw has
 * to be under way before OpenCapsules is called, and the caller closes its window with Button_OK.
 */
using System.Text.Json;
using Kiv.Client.Events;
using Kiv.Client.Growth;
using Kiv.Client.Lobby;
using Kiv.Client.Models;
using Kiv.Client.Shops;
using Kiv.Client.Stages;
using Kiv.Client.Ui;
using Kiv.Client.Util;
using Kiv.Client.Widgets;
using Kiv.Common;
using Kiv.Engine.Input;
using Kiv.Engine.Ui;
using Kiv.Journeys.Growth;
using Kiv.Journeys.Interface;
using Kiv.Journeys.Lobby;
using Kiv.Journeys.Rooms;
using Kiv.Journeys.Widgets;
using Kiv.Server;
using Kiv.Tables;
using Kiv.Tables.Characters;
using Kiv.Tables.Economy.Shops;
using Kiv.Tables.Menus;
using static Kiv.Client.Ui.UISlotType;
using static Kiv.Journeys.Lobby.LobbyDriver;

namespace Kiv.Journeys.Shops;

internal static class TimedShopJourneys
{
    [Journey("Shops")]
    private static void Capsules_are_drawn_and_opened(Driver game)
    {
        game.EnterRich();
        // The three currencies are added up so that a charge in one of them shows in the
        // comparison after the four free draws.
        var gems = game.Holds(EMoneyType.kDiamond) + game.Holds(EMoneyType.kCash) + game.Holds(EMoneyType.kVirir);
        game.Hands = Hands.Keys;
        game.Click("Button_Gacha");
        game.See(kGacha_Main);
        // The focus leads from free draw to free draw, and never to one that costs gems.
        for (var machine = 0; machine < 4; machine++)
        {
            game.CheckFocus("Single");
            game.Shot($"free {machine}");
            // The name of the focused button is the same in each row, so its place below the row
            // tells which machine it belongs to.
            game.Check(EventSystem.Current!.Selected!.IsBelow(game.Row(machine, "GoodsDisplayStand_Gacha").Object));
            game.Submit();
            game.See(kCoreGachaOpenPopup);
            game.Run(0.5f);
            // The first press skips the machine, and the second one opens the capsule.
            for (var frame = 0; frame < 120; frame++, game.Run(1 / 60f))
            {
                // The 120 frames last two seconds, and the condition holds at frames 0 and 60, so
                // the two presses are one second apart. The focus is checked in between, on each
                // frame.
                if (frame % 60 == 0)
                    game.Submit();
                game.Check(game.Focused?.Object.Name != "Capsule", "the focus waits for the button below the capsule");
            }
            OpenCapsules(game, "free");
            game.Click("Button_OK");
            game.Run(0.6f);
        }
        game.Equal(gems, game.Holds(EMoneyType.kDiamond) + game.Holds(EMoneyType.kCash) + game.Holds(EMoneyType.kVirir));
        // No free draw is left, so the focus goes to the tab and not to a draw that has to be paid
        // for.
        game.CheckFocus("Growth");
        // The mouse is needed from here on, because OpenCapsules sweeps over the capsules only
        // when Hands is Mouse.
        game.Hands = Hands.Mouse;
        game.Click("Rates");
        game.See(kGacha_RatesPopup);
        game.Click("CloseButton");

        game.Row(0, "GoodsDisplayStand_Gacha").Click("Multiple");
        game.Confirm();
        game.Shot("machine");
        OpenCapsules(game, "six", sweeps: true);
        game.Click("OneMore");
        game.Run(0.6f);
        // The question about the price is answered only if it appears. Clicking Confirm regardless
        // would make the journey depend on it.
        if (game.IsShown("Confirm"))
            game.Confirm();
        OpenCapsules(game, "again");
        game.Click("Button_OK");
        game.Click("Special");
        game.Shot("special");
        game.Click("Rates");
        // The range drops the leading k of the enum name, which turns kGacha_RatesPopup into
        // Gacha_RatesPopup, the name the window is found by. Searching inside the window keeps the
        // click off the page behind it.
        game.Find(kGacha_RatesPopup.ToString()[1..]).Find("GACHA:NAME_GOLDEN").Click();
        game.See("GACHA:MSG_COMPLETES");
        game.Run(0.4f);
        game.Shot("chances of the golden draw");
        game.Click("CloseButton");
        game.Click("Growth");
        // The button is looked up again after the other tab was shown, and its price must have the
        // colour of one the player can pay.
        var price = game.Row(0, "GoodsDisplayStand_Gacha").Find("Multiple").Object.Get<GachaButton>()!.Cost;
        game.Equal(GraphicConstant.Instance.GetPaymentLook(canPay: true).TextColor, price.Color);

        // The free draw must still count as used after a restart, so the same button now leads to
        // a purchase.
        game.Relaunch();
        game.Click("Button_Gacha");
        game.Row(0, "GoodsDisplayStand_Gacha").Click("Single");
        game.See("SHOP:WORD_PURCHASE");
        game.Shot("no-longer-free");
    }

    [Journey("Shops")]
    private static void Draws_that_the_host_takes_out_leave_the_screen(Driver game)
    {
        game.EnterRich(static account => account.AtLevel(20));
        game.Click("Button_Gacha");
        game.Row(2, "GoodsDisplayStand_Gacha").Click("Multiple");
        game.Confirm();
        OpenCapsules(game, "pets");
        // The table is replaced in the running server while the capsule window is open. The new
        // one holds the old rows without the three draws named here.
        game.Server.Server.Service<ServedTables>().Replace<GachaTable>(JsonSerializer.Serialize(
            GachaTable.Get()!.Rows.Where(static row =>
                (EGachaIds)row.ID is not (EGachaIds.kGachaFivePet or EGachaIds.kGachaOneCharacter or EGachaIds.kGachaOneRandom))));
        // The window was opened before the change and still offers another draw. Trying it must
        // take the button away instead of leaving the player with a draw that no longer exists.
        game.Click("OneMore");
        game.Confirm();
        game.Until(() => !game.IsShown("OneMore"));
        game.Click("Button_OK");
        game.Check(!game.Row(2, "GoodsDisplayStand_Gacha").Has("Multiple"));
        game.Click("Rates");
        game.See(kGacha_RatesPopup);
        game.Shot("chances without the single draw");
        game.Click("CloseButton");
        game.Click("Special");
        // The rates are opened on both tabs, since the removed rows must not keep either list from
        // being shown.
        game.Click("Rates");
        game.See("GACHA:MSG_COMPLETES");
    }

    [Journey("Shops")]
    private static void An_arrow_leads_from_the_tabs_to_the_machines(Driver game)
    {
        // At this level the fourth machine is still locked, which the last steps need.
        game.EnterLobby(3);
        game.Click("Button_Gacha");
        game.Click("Growth");
        game.Key(Key.Down);
        game.ShotAtRest("below the tab");
        // The objects themselves are compared, because other machines have a control of the same
        // name.
        game.Equal(game.Row(0, "GoodsDisplayStand_Gacha").Find("Single").Object, game.Focused?.Object, "the control below the tab");
        game.MovePointer(Looks.AreaOf(game.Row(3, "GoodsDisplayStand_Gacha").Find("UnlockText").Object).Center);
        game.ClickPointer();
        game.ShotAtRest("locked machine");
    }

    [Journey("Shops")]
    private static void Escape_right_after_a_draw_still_shows_what_came_out(Driver game)
    {
        game.EnterLobby();
        game.Click("Button_Gacha");
        game.See(kGacha_Main);
        // With this delay Escape is pressed before the server has answered the draw, so the prize
        // arrives when the player is already leaving.
        game.Server.Network.Latency = TimeSpan.FromMilliseconds(300);
        game.Row(0, "GoodsDisplayStand_Gacha").Click("Single");
        game.Key(Key.Escape);
        game.Until(() =>
        {
            // The check stands inside the condition so that it is repeated at each poll. A short
            // notice that is gone before the window opens would otherwise go unseen.
            game.Check(!game.View.Shows("You received"), "only the window tells the prize");
            return game.IsShown(kQuest_ReceiveSuccessPopup);
        });
        game.Check(!game.IsShown(kGacha_Main));
        game.Shot("drawn");
    }

    [Journey("Shops")]
    private static void Capsules_that_a_room_closes_are_shown_after_it(Driver game)
    {
        game.EnterRich();
        game.Click("Button_Gacha");
        DrawAndVisitRoom();
        game.See(kQuest_ReceiveSuccessPopup);
        game.ShotAtRest("what was in the capsules");
        game.Click("ReceiveSuccessPopup/OkButton");
        // The wait gives the window time to open a second time, which it must not do once the
        // prizes have been seen.
        game.Run(2);
        game.Check(!game.IsShown(kQuest_ReceiveSuccessPopup));

        // A player who returns to the machines at once sees it there, before the next draw.
        game.Click("Button_Gacha");
        DrawAndVisitRoom();
        // The command opens the machines directly as soon as the lobby is back, ahead of the
        // prizes that are still to be shown.
        TheLobby.ExecuteLobbyCommand(ELobbyCommandType.kOpenGacha);
        game.See(kQuest_ReceiveSuccessPopup);

        // Leaves a draw with its capsules still shut: the custom room takes the player out of the
        // lobby, and Escape brings them back. It returns when the lobby stage is reached, so the
        // caller decides what happens first there.
        void DrawAndVisitRoom()
        {
            game.Row(0, "GoodsDisplayStand_Gacha").Click("Multiple");
            game.Confirm();
            game.See(kCoreGachaOpenPopup);
            game.EnterCustomRoom();
            game.Key(Key.Escape);
            game.UntilStage(StageEnum.kLobby);
        }
    }

    [Journey("Shops")]
    private static void Tickets_are_used_one_by_one_or_all_at_once(Driver game)
    {
        const int surpriseTicket = 16000009;
        // Of the 15 tickets, the single draw uses one, which leaves 14, and the button for all of
        // them takes the count to 0.
        game.EnterRich(account => account.With(surpriseTicket, 15));
        game.Click("Button_Gacha");
        game.Click("Special");
        game.Check(game.Row(0, "GoodsDisplayStand_Gacha").Object.Find<ShopGachaScrollItem>()!.FreeGachaAvailableObj.ActiveSelf, "tickets are marked too");
        game.Row(0, "GoodsDisplayStand_Gacha").Click("Single");
        game.Run(0.6f);
        if (game.IsShown("Confirm"))
            game.Confirm();
        OpenCapsules(game, "ticket");
        game.Equal(14, game.Holds(surpriseTicket));
        game.Click("TicketAllButton");
        game.Confirm();
        game.Shot("all-tickets-popping");
        game.Run(1);
        game.Shot("all-tickets");
        game.Equal(0, game.Holds(surpriseTicket));

        // The announcement of a rise from grade 1 to 2 is made directly, so that it falls in the
        // time when the capsule window is still open.
        LobbyDriver.TheLobby.GetStageImpl<PassAnnouncer>()!.CreatePopupPassRankUp(new() { grade = 1 }, new() { grade = 2 }, [], null);
        game.Run(0.5f);
        // Escape must not close the capsules. If it did, the announcement would appear at once and
        // the check below would fail.
        game.Key(Key.Escape);
        game.Run(0.5f);
        game.Check(!game.IsShown(kBubblePass_RankUpPopup), "news of the pass wait for the capsules, which only OK closes");
        game.Click("Button_OK");
        game.See(kBubblePass_RankUpPopup);
    }

    [Journey("Shops")]
    private static void A_free_thing_in_the_daily_shop_needs_one_press(Driver game)
    {
        game.EnterLobby(2, static account => account.Rich());
        game.Click("DailyShopOpen");
        game.See(kLobby_DailyShopPopup);
        // The card is found by its price of 0 in the default choice, so the journey doesn't depend
        // on the order of the goods.
        var gift = game.Card("Products", static row => row.GetOption(row.GetDefaultChoice()).Price == 0);
        gift.Click("Buy");
        game.See(kQuest_ReceiveSuccessPopup);
        game.Shot("a free thing needs one press");
        game.Check(!game.IsShown(kShop_PurchasePopup));
    }

    [Journey("Shops")]
    private static void A_guest_star_joins_with_enough_pieces(Driver game)
    {
        const int ticket = 16000011, piece = 140013, nova = 13;
        // The player starts with 12 pieces, so the draw has to bring at least 3 for the 15 that
        // are checked below. The one ticket pays for the whole draw.
        game.EnterRich(account => account.With(ticket, 1).With(piece, 12));
        game.Shot("ticket-in-the-lobby");
        game.Click("Button_Gacha");
        game.ShotAtRest("guest-machine");
        game.Click("Rates");
        game.Row(2, "Machines").Click();
        game.ShotAtRest("guest-rates");
        game.Click("CloseButton");
        game.Row(2, "GoodsDisplayStand_Gacha").Click("Multiple");
        game.Shot("guest-machine-rolls");
        OpenCapsules(game, "guest");
        game.Equal((0, true), ((int)game.Holds(ticket), game.Holds(piece) >= 15));
        game.Click("Button_OK");
        game.Run(2);
        game.Shot("guest-joins");
        // The character joins after the window is closed, so the model is polled until it has
        // them.
        game.Until(() => DataManager.Characters.IsAvailableCharacter(nova));
        game.Run(5);

        // The ticket is gone, so this draw asks for confirmation, unlike the first one.
        game.Row(2, "GoodsDisplayStand_Gacha").Click("Multiple");
        game.Confirm();
        OpenCapsules(game, "guest-again");
        game.Click("Button_OK");
        game.Key(Key.Escape);
        var characters = game.Open<ProxyData_ChangeCharacter>("Characters", kChangeCharacter_Main);
        game.RowOf(characters.QuickCharList, "CharacterScrollView", nova).Click();
        game.ShotAtRest("guest-among-characters");
        game.Click("Grades");
        game.ShotAtRest("guest-information");
    }

    [Journey("Shops")]
    private static void The_daily_shop_keeps_its_goods_for_a_day(Driver game)
    {
        game.EnterRich();
        var first = Open();
        game.Hands = Hands.Keys;
        game.Row(0, "Products").Click();
        game.CheckFocus("Buy");
        game.Shot("preview");
        game.Hands = Hands.Mouse;
        game.Hands = Hands.Keys;
        game.Row(0, "Products").Click("Buy");
        // The first product goes straight to the received window, while the second one below
        // passes through the purchase popup that Buy handles.
        game.Click("ReceiveSuccessPopup/OkButton");
        game.Check(game.Row(0, "Products").Has("Dim"));
        // A product that has been taken can't be bought again, so the focus falls back from its
        // button to the card.
        game.CheckFocus("Card");
        game.Hands = Hands.Mouse;
        game.Row(1, "Products").Click("Buy");
        Buy(game);
        game.Shot("bought");
        game.Click("Refresh");
        game.Confirm();
        // New goods arrive only after the server's answer, so the list is read until it differs
        // from the first one.
        game.Until(() => Slots() != first);
        var second = Slots();
        game.Row(0, "Products").Click("Buy");
        game.See(kQuest_ReceiveSuccessPopup);
        game.Relaunch();
        // A restart must bring back the same goods in the same order, and the mark on the one
        // already taken.
        game.Equal(second, Open());
        game.Check(game.Row(0, "Products").Has("Dim"));
        game.Days(1);
        Open();
        game.Check(!game.Row(0, "Products").Has("Dim"));
        // The clock stops 20 seconds before the day ends. The question about a refresh is then
        // left open, and it must close by itself when the new day begins, for which 40 seconds are
        // enough.
        game.Days(game.Server.Server.Run(static call => call.Calendar.Day.End - call.Now - 20) / 86400.0);
        Open();
        game.Click("Refresh");
        game.See(kGlobal_OkCancelMessageBox);
        game.Until(() => !game.IsShown(kGlobal_OkCancelMessageBox), atMost: 40);

        // Joins the ids of the six goods into one text, such as "4 8 15 16 23 42", so that
        // comparing two texts compares both the goods and their order.
        string Slots() => string.Join(' ', Enumerable.Range(0, 6).Select(index => game.Row(index, "Products").Goods().ID));

        // Opens the shop from the lobby and returns its goods, so a caller can compare them or
        // just use it to get there.
        string Open()
        {
            game.Click("DailyShopOpen");
            game.See(kLobby_DailyShopPopup);
            return Slots();
        }
    }

    [Journey("Shops")]
    private static void The_event_shop_sells_at_the_drawn_discount(Driver game)
    {
        game.EnterRich();
        game.Click("EventShopOpen");
        game.See(kEventShop_DrawDiscountRate_Popup);
        game.Key(Key.Escape);
        game.Run(0.5f);
        game.Check(game.Find("Redraw").Has("EVENTSHOP:WORD_DRAW"), "nothing has been drawn yet");
        game.ShotAtRest("nothing drawn");
        // Nothing has been drawn, so Buy leads to the draw and not to a purchase. That is why the
        // first round below presses DrawButton without Redraw.
        game.Row(0, "Products").Click("Buy");
        for (var draw = 0; draw < 2; draw++)
        {
            if (draw > 0)
                game.Click("Redraw");
            game.Click("DrawButton");
            game.See(kEventShop_DrawResult_Popup);
            game.Run(3);
            game.Shot("drawn");
            game.Click("DrawResult/CloseButton");
        }

        var card = game.Row(0, "Products");
        // The goods and the price are read from the card before the purchase, since the card may
        // change with it.
        var (goods, price) = (card.Goods(), card.Object.Get<ShopGoodsScrollItem>()!.Data.DynamicPrice);
        var before = game.Holds((EMoneyType)goods.SalePriceType);
        game.Shot("goods");
        card.Click("Buy");
        game.Click("PurchasePopup/Buy");
        game.See("SHOP:MSG_PURCHASE_SUCCESS");
        game.Check(price > 0 && price < goods.SalePrice1);
        // Exactly the discounted price must be taken. With a full price of 1000, a card that shows
        // 700 and a balance of 5000, 4300 must be left.
        game.Equal(before - price, game.Holds((EMoneyType)goods.SalePriceType));

        var rate = game.Find("DiscountRateText").Text;
        // The gems are removed on the server, and the relaunch below lets the client start with
        // the empty balance.
        game.WithAccount(account => account.Inventory.Edit(EMoneyType.kDiamond.ToItemID()).Count = 0);
        game.Relaunch();
        game.Click("EventShopOpen");
        // One of three purchases is used up, and the drawn rate must also be the same after the
        // restart.
        game.See("2/3");
        game.Equal(rate, game.Find("DiscountRateText").Text);
        game.Row(1, "Products").Click("Buy");
        game.Click("PurchasePopup/Buy");
        game.See("EC_SHOP_NOT_ENOUGH_DIAMOND");
        game.Confirm();
        // Confirming the message leads to the page where gems are sold, so its list must be there
        // and the event shop closed.
        game.Row(0, "MoneyPageList");
        game.Check(!game.IsShown(kEventShop_Popup));

        game.WithAccount(account => account.Rich());
        game.Relaunch();
        game.Click("EventShopOpen");
        // The refused purchase didn't count, so two are left. The rounds expect "1/3" and then
        // "0/3", and each buys another row.
        for (var purchase = 1; purchase < 3; purchase++)
        {
            game.Row(purchase, "Products").Click("Buy");
            game.Click("PurchasePopup/Buy");
            game.See($"{2 - purchase}/3");
        }
        // The fourth product was never bought, so its mark comes from the used-up limit and not
        // from a purchase of its own.
        game.Check(game.Row(3, "Products").Has("Dim"), "nothing more can be bought");
        game.ShotAtRest("sold out");
    }

    [Journey("Shops")]
    private static void A_player_with_all_clothes_of_the_lucky_sale_finds_pieces_and_tickets_there(Driver game)
    {
        game.EnterRich(static account =>
        {
            // The setting is a list of shop ids with commas between them. Each id is turned into
            // the item it sells, and the account gets them all, so no piece of clothing is left to
            // offer.
            foreach (var id in ConfigEventShopTable.GetTableRow("Products")!.StringValue.Split(',').Select(int.Parse))
                account.With(ShopTable.GetTableRow(id)!.ItemID);
        });
        game.Days(7);
        game.Click("EventShopOpen");
        game.Click("DrawButton");
        game.Click("DrawResult/CloseButton");
        game.ShotAtRest("pieces and tickets");
        var goods = game.Row(7, "Products").Goods();
        var before = game.Holds(goods.ItemID);
        game.Row(7, "Products").Click("Buy");
        game.ShotAtRest("purchase");
        game.Click("PurchasePopup/Buy");
        game.See("SHOP:MSG_PURCHASE_SUCCESS");
        // One purchase can hold several pieces, so the balance must rise by the count in the row:
        // with a SaleCount1 of 5, from 12 to 17.
        game.Equal(before + goods.SaleCount1, game.Holds(goods.ItemID));
    }

    [Journey("Shops")]
    private static void A_set_in_the_lucky_sale_has_one_price_also_for_the_owner_of_a_piece(Driver game)
    {
        game.EnterRich(static account =>
        {
            // A row with more than one entry in PackID is a set. The account gets its first piece,
            // and the sale is cut down to this set alone so that it stands in the first row.
            var set = ShopTable.Get()!.Rows.First(static row => row.PackID.Length > 1);
            account.With(ShopTable.Get()!.GetPieces(set)[0].ItemID).Get<EventShop>().Products = [set.ID];
        });
        game.Click("EventShopOpen");
        game.Click("DrawButton");
        game.Click("DrawResult/CloseButton");
        var set = game.Row(0, "Products").Goods();
        var price = game.Row(0, "Products").Object.Get<ShopGoodsScrollItem>()!.Data.DynamicPrice;
        var before = game.Holds((EMoneyType)set.SalePriceType);
        game.Row(0, "Products").Click("Buy");
        game.ShotAtRest("set");
        // The owned piece must not lower the total in the popup, or the player would see two
        // different prices for the same set.
        game.Check(game.Find("PurchasePopup/Bill").Has($"{price}"), "the total price is the one on the card");
        game.Click("PurchasePopup/Buy");
        game.See("SHOP:MSG_PURCHASE_SUCCESS");
        game.Equal(before - price, game.Holds((EMoneyType)set.SalePriceType));
        game.ShotAtRest("complete");
    }

    [Journey("Shops")]
    private static void Pieces_of_full_grown_pets_become_coins_when_there_is_no_room_for_food(Driver game)
    {
        game.EnterRich(static account =>
        {
            // The account is prepared so that neither use of a piece is left: the food is at 999,
            // and each pet has the grade that equals the number of its PieceCount steps.
            account.With(Pets.Food, 999);
            foreach (var pet in PetTable.Get()!.Rows)
                account.Inventory.Edit(pet.PieceId).Grade = pet.PieceCount.Length;
        });
        var before = game.Holds(EMoneyType.kVirir);
        game.Click("Button_Gacha");
        game.Row(2, "GoodsDisplayStand_Gacha").Click("Single");
        game.Run(0.6f);
        OpenCapsules(game, "coins instead");
        // Only a rise is checked, as the number of coins isn't known before the draw.
        game.Check(game.Holds(EMoneyType.kVirir) > before);
    }

    [Journey("Shops")]
    private static void The_next_lucky_sale_begins_in_the_open_shop(Driver game)
    {
        game.EnterRich();
        // The time left comes from the client's copy of the sale. It is cut by 20 seconds and
        // turned into days, so the sale ends while the shop is open.
        game.Days((DataManager.User.ServerData.EventShop.Value.end_ts - ServerTime.UtcNow.ToTimestamp() - 20) / 86400.0);
        game.Click("EventShopOpen");
        game.Click("DrawButton");
        game.Click("DrawResult/CloseButton");
        var goods = Goods();
        game.Row(0, "Products").Click("Buy");
        game.See(kShop_PurchasePopup);
        // The purchase popup is open when the sale ends. The new sale must close it and ask for a
        // new draw, otherwise the player could go on with goods that are gone.
        game.Until(() => game.IsShown(kEventShop_DrawDiscountRate_Popup), atMost: 30);
        game.Check(!game.IsShown(kShop_PurchasePopup));
        game.Click("DrawButton");
        game.Click("DrawResult/CloseButton");
        game.Check(Goods() != goods);

        // The ids of the eight products in order identify the sale. The inner call is the
        // extension method on the card, not this function.
        string Goods() => string.Join(' ', Enumerable.Range(0, 8).Select(index => game.Row(index, "Products").Goods().ID));
    }

    [Journey("Shops")]
    private static void A_box_gives_its_rewards_day_by_day(Driver game)
    {
        game.EnterRich();
        game.Check(TheLobby.LobbyUI!.HasNews[(int)ELobbyScreen.kPackageShop]);
        game.Click("PackageShopOpen");
        game.See(kPackageShop);
        game.Click("InfoButton");
        game.See(kPackageShop_RulePopup);
        game.Click("ConfirmButton");
        game.ShotAtRest("boxes");
        // The count starts at 1, so the first box is not checked for a mark. Each of the others
        // has to lose its mark when it is selected.
        for (var box = 1; box < KivUIs.Instance.FindProxyBySlotType<ProxyData_PackageShop>(kPackageShop)!.PackageBoxList.Value!.Count; box++)
        {
            game.Check(game.Row(box, "PackageBoxList").Has("RedDot"), "a box that the player hasn't seen is marked");
            game.Row(box, "PackageBoxList").Click();
            game.Check(!game.Row(box, "PackageBoxList").Has("RedDot"));
        }
        game.Key(Key.Escape);
        // The lobby must drop its mark within a second once the boxes have been looked at, without
        // a restart.
        game.Until(static () => !TheLobby.LobbyUI!.HasNews[(int)ELobbyScreen.kPackageShop], atMost: 1);
        game.Click("PackageShopOpen");
        game.Click("PurchaseButton");
        game.Confirm();
        // The rewards stand in the list by day, so the day is also the row. Dismiss comes first
        // because messages may still cover the list, and a claimed reward must lose its button.
        for (var day = 0; day < 2; day++)
        {
            game.Dismiss();
            game.Row(day, "QuestList").Click("Receive");
            game.Run(1);
            game.Shot("received");
            game.Dismiss();
            game.Check(!game.Row(day, "QuestList").Has("Receive"));
            game.Shot("bought-box");
            game.Days(1);
            game.Run(4);
            var lobby = TheLobby.LobbyUI!;
            // The dots are compared only on day 0, as the first half of the condition is already
            // true on day 1. The tag for new boxes must then be active while the mark for news is
            // off.
            game.Check(day > 0 || (lobby.PackageShopNewTagActive && !lobby.HasNews[(int)ELobbyScreen.kPackageShop]), "the blue dot doesn't cover the red one");
            game.Click("PackageShopOpen");
        }
    }

    [Journey("Shops")]
    private static void A_price_that_is_too_high_is_still_red_after_another_purchase(Driver game)
    {
        // The balance is set to exactly 1500, enough for the first box but too little for the
        // third one after that.
        game.EnterLobby(13, static account => account.Inventory.Edit(EMoneyType.kVirir.ToItemID()).Count = 1500);
        game.Click("PackageShopOpen");
        game.Click("PurchaseButton");
        game.Confirm();
        game.Dismiss();
        game.Row(0, "QuestList").Click("Receive");
        game.Dismiss();
        game.Row(2, "PackageBoxList").Click();
        game.ShotAtRest("too high");
        // The other purchase and the claimed reward both refresh the shop, and neither may reset
        // the price to the colour of one that can be paid.
        game.Equal(GraphicConstant.Instance.GetPaymentLook(canPay: false, isEnabled: false).GradientStartColor,
            game.Find("PurchaseButton").Object.Find<PriceTag>()!.Amount.Color);
    }

    /// <summary>
    /// Completes a purchase whose popup is opening: it waits for the popup, buys, and clears the
    /// messages that follow, so the caller is back at the shop.
    /// </summary>
    private static void Buy(Driver game)
    {
        game.See(kShop_PurchasePopup);
        game.Click("PurchasePopup/Buy");
        game.Dismiss();
    }

    /// <summary>
    /// Takes a draw from the machine's animation to the opened capsules and makes one picture
    /// before and one after. It ends with Button_OK on the screen but doesn't press it, because
    /// some callers draw again from there.
    /// </summary>
    private static void OpenCapsules(Driver game, string shot, bool sweeps = false)
    {
        game.Run(0.3f);
        // The button is missing when the animation has already been skipped, as after the key
        // presses in the free draws.
        if (game.IsShown("SkipButton"))
            game.Click("SkipButton");
        // Either button will do, because the capsules may already be open when this is reached.
        // Waiting for OpenButton alone would then never end well.
        game.Until(() => game.IsShown("OpenButton") || game.IsShown("Button_OK"));
        game.Shot(shot + "-shut");
        // With the mouse, the six capsules can be opened in one stroke: press on the first, pass
        // over rows 1 to 5 and let go. Without the release, the button would stay down for the
        // steps that follow.
        if (sweeps && game.Hands == Hands.Mouse)
        {
            game.Row(0, "CoreList").Press("Capsule");
            for (var index = 1; index < 6; index++)
                game.Row(index, "CoreList").Hover("Capsule");
            game.Release();
        }
        else if (game.IsShown("OpenButton"))
            game.Click("OpenButton");
        game.Until(() => game.IsShown("Button_OK"));
        game.Run(1);
        game.Shot(shot);
    }
}
