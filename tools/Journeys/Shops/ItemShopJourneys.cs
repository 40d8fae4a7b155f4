/*
 * Plays through the item shop as a player does: browsing, trying on, buying, giving, wishing and
 * being refused. A journey enters the lobby, opens a tab, picks a card by its position or by a
 * condition on its table row, and compares what the client shows and holds with what was expected,
 * in some cases also with the mail on the server. BuySet, WearAndRelaunch, EnterWithFriend and
 * ChoosePassword hold steps that several journeys share. The player's state is reached through
 * static objects such as DataManager and LobbyDriver.TheLobby, so entering comes before reading
 * it.
 */
using System.Text;
using Kiv.Client.Lobby;
using Kiv.Client.Models;
using Kiv.Client.Net;
using Kiv.Client.Shops;
using Kiv.Client.Ui;
using Kiv.Client.Widgets;
using Kiv.Engine.Input;
using Kiv.Engine.Ui;
using Kiv.Journeys.Lobby;
using Kiv.Journeys.Widgets;
using Kiv.Protocol;
using Kiv.Server;
using Kiv.Tables;
using Kiv.Tables.Characters;
using Kiv.Tables.Economy.Shops;
using Kiv.Tables.Items;
using Kiv.Tables.Menus;
using static Kiv.Client.Ui.UISlotType;

namespace Kiv.Journeys.Shops;

internal static class ItemShopJourneys
{
    [Journey("Shops")]
    private static void No_tab_is_empty(Driver game)
    {
        game.EnterRich();
        game.OpenShop("Set");
        // An entry names a tab, the number of its pages and the list that shows its goods. The
        // numbers are kept by hand: a page beyond them would go unvisited. Set and Package have a
        // single page, so SubTabList is not touched for them.
        foreach (var (tab, pages, list) in new[]
        {
            ("Set", 1, "GoodsPageList"), ("Costume", 5, "GoodsPageList"), ("Decoration", 4, "GoodsPageList"), ("Etc", 4, "GoodsPageList"),
            ("Piece", 4, "PiecePageList"), ("Money", 3, "MoneyPageList"), ("Package", 1, "PackagePageList"),
        })
        {
            game.Click($"Shop_Main/{tab}");
            for (var page = 0; page < pages; page++)
            {
                if (page > 0)
                    game.Row(page, "SubTabList").Click();
                // The result is not used. Row 0 is asked for because a page without goods has
                // none.
                game.Row(0, list);
                if (page < 2)
                    game.Shot($"{tab}{page}");
            }
        }

        // The loop left Costume on the last of its five pages, so returning to the tab shows
        // whether it starts again from the first.
        game.Click("Shop_Main/Costume");
        game.Check(game.Row(0, "SubTabList").Object.Get<ShopCostumeTabScrollItem>()!.Data.IsSelect, "a tab opens on its first page");
    }

    [Journey("Shops")]
    private static void Arrows_stop_once_on_each_card(Driver game)
    {
        game.EnterRich();
        game.OpenShop("Costume");
        game.Row(2, "SubTabList").Click();
        game.Run(0.5f);
        // Opening a page need not put the focus on a card, so Down is pressed up to four times and
        // no more once a card has it.
        for (var presses = 0; presses < 4 && Focused() == null; presses++)
            game.Key(Key.Down);
        // Null is in the set from the start, so Add returns false for a card that was visited
        // before and also when the focus is on no card at all. The four keys therefore have to
        // reach four new cards.
        HashSet<ShopGoodsScrollItem?> cards = [null, Focused()];
        foreach (var key in new[] { Key.Right, Key.Down, Key.Left, Key.Down })
        {
            game.Key(key);
            game.Run(0.3f);
            game.Check(cards.Add(Focused()), $"{key} leads to the next card");
        }
        game.Key(Key.Return);
        game.See(kShop_PurchasePopup);

        // The focus may be on a control inside a card, so the card is searched for upwards from
        // there. The result is null when nothing has the focus or when it lies outside the cards.
        ShopGoodsScrollItem? Focused() => game.Focused?.Object.FindAbove<ShopGoodsScrollItem>();
    }

    [Journey("Shops")]
    private static void Goods_for_higher_levels_name_their_price_too(Driver game)
    {
        game.EnterLobby(4, account => account.Rich());
        game.OpenShop("Decoration");
        game.Row(1, "SubTabList").Click();
        // The player is at level 4, so a row with a MinLevel above 4 is out of reach. Its card has
        // to show that level as well as the price.
        var card = game.Card("GoodsPageList", row => row.MinLevel > 4);
        game.ShotAtRest("too-low");
        game.Check(card.Shows($"{card.Goods().MinLevel}") && card.Shows($"{card.Goods().SalePrice1}"));
        card.Click();
        // A window that stays away gives nothing to wait for, so the game runs for half a second
        // before the journey checks that none has opened.
        game.Run(0.5f);
        game.Check(!game.IsShown(kShop_PurchasePopup));
    }

    [Journey("Shops")]
    private static void Who_lacks_gems_learns_how_many_and_finds_them_in_the_shop(Driver game)
    {
        game.EnterLobby(13);
        game.OpenShop("Costume");
        var gems = game.Holds(EMoneyType.kDiamond);
        // The price has to be in gems and higher than what the player holds, so that the
        // difference is above zero. With 50 gems and a price of 120, the message below has to say
        // "70 missing".
        var card = game.Card("GoodsPageList", row => row.SalePriceType == (int)EMoneyType.kDiamond && row.SalePrice1 > gems);
        var (goods, price) = (card.Goods(), card.Goods().SalePrice1);
        card.Click();
        game.See(kShop_PurchasePopup);
        game.ShotAtRest("too dear");
        game.Click("PurchasePopup/Buy");
        game.See($"{price - gems} missing");
        game.Shot("missing");
        game.Click("OkCancelMessageBox/Cancel");
        // The message box has time to go, so that the next check is about the purchase window
        // beneath it, which has to outlast the refusal.
        game.Run(0.6f);
        game.Check(game.IsShown(kShop_PurchasePopup), "the player can still choose less");
        game.Click("PurchasePopup/Buy");
        game.See("SHOP:WORD_GET_MORE");
        game.Key(Key.Return);
        game.See("Gifts left:");
        // Leaving here takes no gift. The same goods are then found again by their ID, and the
        // loop below still starts with the full number of gifts.
        game.Key(Key.Escape);
        game.OpenShop("Costume");
        game.Card("GoodsPageList", row => row.ID == goods.ID).Click();
        game.Click("PurchasePopup/Buy");
        game.See("SHOP:WORD_GET_MORE");
        game.Key(Key.Return);
        // One round takes one gift. With a PurchaseCount of 3, the text has to read 3, then 2,
        // then 1.
        for (var left = BillingShopItemTable.GetTableRow(1)!.PurchaseCount; left > 0; left--)
        {
            game.See($"Gifts left: {left}");
            // Return acts on whatever has the focus, so the journey waits until that is the Buy
            // button of the first row. Pressing earlier could reach something else.
            game.Until(() => game.Focused?.Object == game.Row(0, "MoneyPageList").Find("Buy").Object);
            game.ShotAtRest($"{left} left");
            // The holding is read anew in each round, because the gift before has raised it and
            // the wait below needs a further rise.
            gems = game.Holds(EMoneyType.kDiamond);
            game.Key(Key.Return);
            game.Until(() => game.Holds(EMoneyType.kDiamond) > gems);
            game.Run(0.5f);
            game.Key(Key.Return);
        }
        game.Until(() => game.Focused?.Shows("COMMON:WORD_CASH") == true);
        game.ShotAtRest("nothing left");
        // Even with the gems from the gifts, the player must not be able to pay for a multiple
        // draw. The end of this journey therefore depends on the prices and gift amounts in the
        // tables.
        LobbyDriver.TheLobby.ExecuteLobbyCommand(ELobbyCommandType.kOpenGacha);
        var machine = game.Row(0, "GoodsDisplayStand_Gacha");
        game.ShotAtRest("draws too dear");
        machine.Click("Multiple");
        game.Confirm();
        game.See("SHOP:MSG_PURCHASE_FAIL_MONEY");
    }

    [Journey("Shops")]
    private static void Goods_bring_the_style_points_that_they_promise(Driver game)
    {
        game.EnterLobby(30, static account =>
        {
            account.Rich();
            // Goods of a character that the player lacks can be refused, as the journey with the
            // emoticon shows. Owning them all keeps such a refusal from ending the series of
            // purchases.
            foreach (var character in CharacterTable.Get()!.Rows)
                account.WithCharacter(character.ID);
        });
        // From the shortest time to the whole set, so that the player already has some of the goods.
        foreach (var row in ShopTable.Get()!.Rows.Where(static row => row.IsOnSale).OrderBy(static row => row.PackID.Length))
        {
            // Options with a negative count are left out, and the others are bought from 3 down to
            // 1. The order matters, because what is already owned can change the points of a later
            // purchase.
            foreach (var choice in Enumerable.Range(1, 3).Where(choice => row.GetOption(choice).Count >= 0).OrderByDescending(choice => choice))
            {
                // The promise is worked out right before the request, from the total at that
                // moment. A total of 100 and goods worth 20 points make 120, which the total has
                // to equal after the reply.
                var promised = DataManager.User.ServerData.CostumePointTotal.Value + ShopUtil.GetCostumePoint(row, isGift: false);
                SCShopBuy? reply = null;
                KivGameServerManager.Instance.SendCSSCShopBuy(new CSShopBuy { id = { row.ID }, subtype = { choice } }, answer => reply = answer);
                // The request returns before its answer is there. The game has to go on running
                // until the callback has set the reply, or the total would be compared too early.
                game.Until(() => reply != null);
                // The ID is the same on both sides and takes no part in the outcome. It ties a
                // difference in points to the goods that caused it.
                game.Equal((row.ID, promised), (row.ID, DataManager.User.ServerData.CostumePointTotal.Value));
            }
        }
    }

    [Journey("Shops")]
    private static void A_hat_is_tried_on_and_bought(Driver game)
    {
        game.EnterRich();
        game.OpenShop("Costume");
        game.Click("Filter");
        game.ShotAtRest("filter");
        game.Row(0, "Character_FilterDropdown_PopupList").Click();
        // A second option with a price is needed because Period1 is clicked below. The buttons
        // count from 0 and the options from 1, so Period1 stands for GetOption(2).
        var card = game.Card("GoodsPageList", row => row.GetOption(2).Price > 0);
        var hat = card.Goods();
        // Both values are taken before the purchase: which currency the hat costs, and how much of
        // it the player holds.
        var (money, before) = ((EMoneyType)hat.SalePriceType, game.Holds((EMoneyType)hat.SalePriceType));
        card.Click();
        game.See(kShop_PurchasePopup);
        game.Click("Period1");
        game.Hover("PurchasePopup/CostumePoints");
        game.See("GROWTH:MSG_COSTUME_POINTS", atMost: 1);
        game.Shot("style points");
        game.Shot("bill");
        game.Click("PurchasePopup/Buy");
        game.Run(1.5f);
        game.Shot("bought");
        // The price of the chosen option has to be missing exactly. With 1000 held and 300 for
        // option 2, 700 has to be left.
        game.Equal(before - hat.GetOption(2).Price, game.Holds(money));
        game.Equal(1, game.Holds(hat.ID));
        WearAndRelaunch(game, hat.ID);
    }

    [Journey("Shops")]
    private static void A_price_that_changes_meanwhile_is_shown_before_it_is_paid(Driver game)
    {
        game.EnterRich();
        game.OpenShop("Costume");
        var hat = Card().Goods();
        var (money, tables) = ((EMoneyType)hat.SalePriceType, game.Server.Server.Service<ServedTables>());
        var (before, price) = (game.Holds(money), hat.GetOption(1).Price);
        // The server's table changes while the shop is already open, so the client still shows the
        // old price when the card is clicked.
        Change(price, 77);
        Card().Click();
        game.See("SHOP:MSG_NEW_PRICES");
        // After the notice the purchase window must not follow by itself. Two seconds are left for
        // it to turn up before the check.
        game.Run(2);
        game.Check(!game.IsShown(kShop_PurchasePopup));
        game.Equal(77, Card().Goods().GetOption(1).Price);
        Card().Click();
        game.Click("Period0");
        game.Click("PurchasePopup/Buy");
        // The player has seen the new price and pays that one, so 77 has to go, not the sum that
        // was read at the start.
        game.Until(() => game.Holds(money) == before - 77);

        // The host changes it again while the window is open.
        game.Click("LAUNCHER:WORD_BUTTON_NOT_NOW");
        // Change(77, 88) reaches only goods that cost 77 by now. This row therefore has to have
        // had the same price as the hat, so that the first change lowered it too.
        var other = game.Row(1, "GoodsPageList");
        other.Click();
        game.Click("Period0");
        game.Run(0.5f);
        Change(77, 88);
        game.Click("PurchasePopup/Buy");
        game.See("SHOP:MSG_NEW_PRICES");
        game.Run(1);
        game.ShotAtRest("new price");
        // The holding is still what the first purchase left, so the refused one has cost nothing,
        // and the card already shows 88.
        game.Equal((before - 77, 88), (game.Holds(money), other.Goods().GetOption(1).Price));

        // Works on the text of the whole table. The price is changed wherever it occurs as
        // SalePrice1, not just for one hat, and the result is served in place of the old table.
        void Change(int from, int to) => tables.Replace<ShopTable>(
            Encoding.UTF8.GetString(tables.TextOf<ShopTable>()).Replace($"\"SalePrice1\": {from}", $"\"SalePrice1\": {to}"));

        // Searches the list on each call instead of keeping a card, so a price is read from the
        // row that is shown at that moment.
        Place Card() => game.Card("GoodsPageList", static row => row.GetOption(2).Price > 0);
    }

    [Journey("Shops")]
    private static void A_link_to_a_set_for_another_character_shows_its_card(Driver game)
    {
        game.EnterRich();
        var tables = game.Server.Server.Service<ServedTables>();
        // Set 1003 is given to character 2 by adding a field to its row in the served text. This
        // has to happen before the link opens the shop.
        tables.Replace<ShopTable>(Encoding.UTF8.GetString(tables.TextOf<ShopTable>()).Replace("\"ID\": 1003,", "\"ID\": 1003, \"CharacterID\": 2,"));
        LobbyDriver.TheLobby.FollowLink("kOpenShop:1003");
        game.See(kShop_Main);
        game.Run(1);
        game.Shot("set for another character");
        // The search covers the cards on the page that the link led to. It finds the set only if
        // the set is shown although it belongs to another character.
        game.Card("GoodsPageList", static row => row.ID == 1003).Click("Buy");
        game.See(kShop_PurchasePopup);
    }

    [Journey("Shops")]
    private static void A_hat_that_takes_on_the_colour_of_its_wearer_says_so(Driver game)
    {
        game.EnterRich();
        game.OpenShop("Costume");
        game.Row(2, "SubTabList").Click();
        game.Run(0.5f);
        // One hat has to bring the note about the colour and the other must not, so a note that is
        // shown for everything would be noticed as well.
        foreach (var (hat, takesColour) in new[] { (120003, true), (120001, false) })
        {
            game.Card("GoodsPageList", row => row.ItemID == hat).Click();
            game.See(kShop_PurchasePopup);
            game.ShotAtRest($"hat {hat}");
            game.Equal(takesColour, game.IsShown("SHOP:MSG_OWN_COLOUR"));
            game.Click("PurchasePopup/Cancel");
            game.Run(0.1f);
            // The pointer still rests where Cancel was, so this click meets whatever lies beneath
            // the closing window. It must not open a new purchase.
            game.ClickPointer();
            game.Run(0.6f);
            game.Check(!game.IsShown(kShop_PurchasePopup), "a double click on Cancel offers nothing else");
        }
    }

    [Journey("Shops")]
    private static void A_beginner_who_presses_on_is_still_asked_to_wear_their_first_hat(Driver game)
    {
        const int hat = 120004;
        game.EnterLobby(2, account => account.Rich());
        game.OpenShop("Costume");
        game.Row(2, "SubTabList").Click();
        game.Run(0.5f);
        game.Card("GoodsPageList", row => row.ItemID == hat).Click();
        game.See(kShop_PurchasePopup);
        game.Click("PurchasePopup/Buy");
        // The key comes 0.4 seconds after the click on Buy, as from a player who does not wait.
        // The question whether to put the hat on has to be there afterwards all the same.
        game.Run(0.4f);
        game.Key(Key.Return);
        game.See("SHOP:DRESS_AUTO_EQUIP");
        game.Shot("asked");
        game.Click("Confirm");
        game.Run(0.1f);
        // The second click falls on the spot where Confirm was, and there it must not open another
        // purchase window.
        game.ClickPointer();
        game.Run(1);
        game.Check(!game.IsShown(kShop_PurchasePopup), "a double click on 'Put on' offers nothing else");
        game.Check(DataManager.Characters.GetLocalCharacterData(DataManager.Characters.ServerData.CurrentCharacterID)!.IsEquiped(hat));
    }

    [Journey("Shops")]
    private static void Only_a_hat_that_is_owned_for_good_is_not_sold_again(Driver game)
    {
        const int hat = 120001, hatForAnHour = 120002;
        // The first hat is given without a limit. The 60 limits the time of the second, so that
        // one may be bought again while the first may not.
        game.EnterLobby(2, static account => account.Rich().With(hat).With(hatForAnHour, 60));
        game.OpenShop("Costume");
        game.Row(2, "SubTabList").Click();
        game.Run(0.5f);
        foreach (var (item, isSold) in new[] { (hat, false), (hatForAnHour, true) })
        {
            game.Card("GoodsPageList", row => row.ItemID == item).Click();
            game.See(kShop_PurchasePopup);
            game.ShotAtRest($"owned {item}");
            // Reads the state of the Buy button from the window's own data: disabled for the hat
            // that is owned for good, enabled for the one that runs out.
            game.Equal(isSold, KivUIs.Instance.FindProxyBySlotType<ProxyData_ShopPurchasePopup>(kShop_PurchasePopup)!.ActionBuyBtn.Enable);
            game.Click("PurchasePopup/Cancel");
            game.Run(0.5f);
        }
    }

    [Journey("Shops")]
    private static void What_the_mail_brings_meanwhile_is_marked_as_owned(Driver game)
    {
        game.EnterRich();
        game.OpenShop("Costume");
        var card = game.Row(1, "GoodsPageList");
        game.Check(!card.Shows("SHOP:WORD_OWN"));
        // The item goes straight into the client's inventory, with no purchase and no server
        // involved, while the shop stays open. The card has to follow the inventory without the
        // page being opened again.
        DataManager.Inventory.UpdateItems([new() { item = new() { item_id = card.Goods().ItemID, item_count = 1 } }]);
        game.Run(0.1f);
        game.Check(game.Row(1, "GoodsPageList").Shows("SHOP:WORD_OWN"));
    }

    [Journey("Shops")]
    private static void A_set_arrives_as_its_pieces(Driver game) => BuySet(game, owned: 0);

    [Journey("Shops")]
    private static void What_was_owned_of_a_set_is_not_paid_again(Driver game) => BuySet(game, owned: 1);

    /// <summary>
    /// The number of leading pieces that the account holds beforehand is given by owned, and the
    /// rest is to be paid. With pieces at 100, 200 and 300 and owned 1, the card has to show 500,
    /// and two pieces are bought and worn.
    /// </summary>
    private static void BuySet(Driver game, int owned)
    {
        game.EnterRich();
        game.OpenShop("Set");
        var set = game.Row(0, "GoodsPageList").Goods();
        var pieces = ShopUtil.GetItemIds(set);
        if (owned > 0)
        {
            // The piece is added to the account on the server, so the client is started again to
            // load it, and the shop has to be opened a second time.
            game.WithAccount(account => account.With(pieces[0].ItemID, 0));
            game.Relaunch();
            game.OpenShop("Set");
        }

        // Read after the possible relaunch, because a card from before it would belong to the shop
        // that is gone.
        var (card, before, price) = (game.Row(0, "GoodsPageList"), game.Holds(EMoneyType.kDiamond), pieces.Skip(owned).Sum(piece => piece.SalePrice1));
        game.Check(card.Shows($"{price}"));
        card.Click("Buy");
        game.See(kShop_PurchasePopup);
        game.Check(game.IsShown("SHOP:MSG_OWN_COLOUR"), "the figure may have another colour than the pictures");
        game.Shot("bill");
        game.Click("PurchasePopup/Buy");
        game.Run(1.5f);
        game.Shot("bought");
        game.Equal(before - price, game.Holds(EMoneyType.kDiamond));
        // Only the pieces that were paid for now are passed on, without those that the player had
        // before.
        WearAndRelaunch(game, [.. pieces.Skip(owned).Select(piece => piece.ItemID)]);
    }

    [Journey("Shops")]
    private static void An_emoticon_and_a_frame_stay_owned(Driver game)
    {
        game.EnterRich();
        // The first round buys on both pages and relaunches. The second buys nothing and finds the
        // same marks again, which shows that they outlast the session.
        foreach (var isBought in new[] { false, true })
        {
            game.OpenShop("Etc");
            for (var page = 1; page <= 2; page++)
            {
                game.Row(page, "SubTabList").Click();
                if (!isBought)
                {
                    game.Row(0, "GoodsPageList").Click("Buy");
                    game.ShotAtRest("tried-on");
                    game.Click("PurchasePopup/Buy");
                    // The purchase on page 2 asks one more question than the one on page 1.
                    if (page == 2)
                        game.Confirm();
                    game.Dismiss();
                }

                game.Check(game.Row(0, "GoodsPageList").Shows("SHOP:WORD_OWN"));
            }

            // The inner loop ends on page 2, so row 0 is the frame here. Its item has to be the
            // border of the player's profile, in the second round also after the relaunch.
            game.Equal(game.Row(0, "GoodsPageList").Goods().ItemID, DataManager.User.ServerData.ProfileBorderImageIndex.Value);
            if (!isBought)
                game.Relaunch();
        }
    }

    [Journey("Shops")]
    private static void An_emoticon_of_another_character_is_refused(Driver game)
    {
        game.EnterRich();
        game.OpenShop("Etc");
        game.Row(1, "SubTabList").Click();
        game.Click("Filter");
        // The filter is needed to reach a row of a character that this account does not own.
        game.Row(11, "Character_FilterDropdown_PopupList").Click();
        game.Row(0, "GoodsPageList").Click("Buy");
        game.Click("PurchasePopup/Buy");
        game.See("SHOP:MSG_UNOWNED_CHARACTER_CANNOT_PURCHASE");
        // The refusal leaves the window open, so the player is not thrown back to the list.
        game.Check(game.IsShown(kShop_PurchasePopup));
    }

    [Journey("Shops")]
    private static void A_trail_makes_the_figure_walk(Driver game)
    {
        game.EnterRich();
        game.OpenShop("Decoration");
        // Not each item on the page has to be a character part. For one that is missing from the
        // part table the lookup gives null, and the comparison with true passes it over.
        game.Card("GoodsPageList", row => CharacterPartTable.GetTableRow(row.ItemID)?.IsAfterImageEffect == true).Click();
        game.See(kShop_PurchasePopup);
        var walker = game.Find("PurchasePopup").Object.Find<CharacterWalkerComponent>()!;
        game.Until(() => walker.IsWalking, atMost: 6);
        game.Run(1.6f);
        game.Shot("walking");
        // The walk in the window has to end by itself, without any input, within seven seconds.
        game.Until(() => !walker.IsWalking, atMost: 7);
        game.Click("PurchasePopup/Buy");
        game.Confirm();
        // The window and the shop behind it have a figure each, so the walker is looked up again
        // in Shop_Main after the purchase.
        walker = game.Find("Shop_Main").Object.Find<CharacterWalkerComponent>()!;
        game.Until(() => walker.IsWalking, atMost: 3);
        var place = walker.Object.Get<UiRect>()!;
        game.Until(() => place.AnchoredPosition.X > 40, atMost: 3);
        game.Row(1, "SubTabList").Click();
        // The figure was past 40 before the page changed. A value that is still above 25 right
        // afterwards shows that it was not put back.
        game.Check(place.AnchoredPosition.X > 25, "the figure walks on while the player looks at another page");
        game.Key(Key.Down);
        // E is held down rather than tapped, so the walk is checked while the key is still
        // pressed, and the release comes last.
        game.Press(Key.E);
        game.Run(0.5f);
        game.Shot("turned");
        game.Check(!walker.IsWalking, "a key ends the walk, as a drag does");
        game.Release(Key.E);
    }

    [Journey("Shops")]
    private static void An_emoticons_balloon_goes_with_it(Driver game)
    {
        game.EnterRich();
        game.OpenShop("Etc");
        game.Row(1, "SubTabList").Click();
        game.Row(0, "GoodsPageList").Click();
        var balloon = game.Find("PurchasePopup").Object.Find<EmojiBalloonController>()!;
        game.Check(balloon.Object.ActiveSelf);
        // The preview above the balloon is told to show an empty list of items. The balloon
        // belongs to the emoticon and has to vanish with it.
        balloon.Object.FindAbove<ProxyData_ShopPreview>()!.Show(0, []);
        game.Check(!balloon.Object.ActiveSelf);
    }

    [Journey("Shops")]
    private static void A_shop_under_maintenance_sells_nothing_and_lets_nobody_in(Driver game)
    {
        game.EnterRich();
        game.OpenShop("Costume");
        // The shop closes while the player is already inside. The steps up to Escape are about
        // somebody who is in it, the rest about somebody who wants to enter.
        game.Server.Server.Switches.ClosedContents.Add(MaintenanceContent.MC_SHOP);
        game.Row(0, "GoodsPageList").Click();
        game.Click("PurchasePopup/Buy");
        game.See("COMMON:MSG_INSPECT_CONTENTS");
        // Both have to come true: the shop counts as unavailable, and the figure has lost what the
        // player tried on.
        game.Until(() => !ShopEntrances.IsShopAvailable && game.TriedOn().Count == 0);
        game.Run(1);
        game.Key(Key.Escape);
        game.Until(() => !game.IsShown(kShop_Main));
        // Opens the screen in code instead of through a button of the lobby, so the refusal has to
        // come from the opening itself and lead back to the lobby.
        LobbyDriver.TheLobby.Screens.OpenAlone(ELobbyScreen.kShop);
        game.See("COMMON:MSG_INSPECT_CONTENTS");
        game.Until(() => !game.IsShown(kShop_Main) && game.IsShown(kLobby_Main), atMost: 3);
    }

    /// <summary>
    /// To be called right after a purchase, while the question whether to wear the goods waits for
    /// an answer, as the first step confirms it. The items have to be those just bought, at least
    /// one, since an empty list would pass the checks on clothes. It relaunches the game and ends
    /// in the Costume tab, so places found before are of no use to the caller.
    /// </summary>
    private static void WearAndRelaunch(Driver game, params int[] items)
    {
        game.Confirm();
        game.Run(1);
        game.Shot("worn");
        game.Check(items.All(game.Worn().Contains), "the shop's figure wears it too");
        game.Click("Shop_Main/Decoration");
        game.ShotAtRest("still-worn");
        game.Check(items.All(game.Worn().Contains), "the shop's figure still wears it on the other pages");
        // What is already worn must not be announced as new on the character screen.
        game.Equal(0, ((IHasNews)LobbyDriver.TheLobby.Screens.Find(ELobbyScreen.kCharacter)!).CountNews());
        game.Relaunch();
        // Looked up after the relaunch, so the parts come from the data of the new session and not
        // from what the shop had set.
        var wearer = DataManager.Characters.GetLocalCharacterData(DataManager.Characters.ServerData.CurrentCharacterID)!;
        game.Check(items.All(wearer.PartIDs.Contains), "the character wears what was bought");
        game.OpenShop("Costume");
        game.Check(!items.Any(game.Worn().Contains), "the shop's figure begins without the player's clothes");
    }

    [Journey("Shops")]
    private static void Who_lacks_dust_learns_how_much_and_how_to_make_it(Driver game)
    {
        game.EnterLobby(4);
        game.OpenShop("Piece");
        var card = game.Row(0, "PiecePageList");
        var price = card.Goods().SalePrice1;
        card.Click("Buy");
        game.ShotAtRest("quantity");
        game.Click("MassPurchasePopup/Buy");
        game.See("You don't have enough character dust.");
        // The whole price is expected to be missing. That holds only because this account starts
        // without dust and the quantity is left at a single piece.
        game.See($"{price} missing");
        game.See("TIP:MSG_GROW_03");
        game.Shot("missing");
    }

    [Journey("Shops")]
    private static void Pieces_are_bought_by_the_heap(Driver game)
    {
        game.EnterRich();
        game.OpenShop("Piece");
        var card = game.Row(0, "PiecePageList");
        var piece = card.Goods();
        card.Click("Buy");
        game.See(kShop_MassPurchasePopup);
        game.Click("Max");
        game.Shot("max");
        game.Click("MassPurchasePopup/Buy");
        game.Run(1.5f);
        game.Shot("bought");
        var count = game.Holds(piece.ID);
        // Max has to have chosen more than one piece. How many depends on the account and the
        // price, so the count is kept for the comparison after the relaunch.
        game.Check(count > 1);
        game.Relaunch();
        game.Run(1);
        // Notices of achievements can lie over the lobby after the relaunch, and there may be
        // several. Each is closed with Escape, followed by a second in which the next can appear.
        for (; game.IsShown(kProfile_Popup_AchievementNoticePopup); game.Run(1))
            game.Key(Key.Escape);
        game.OpenShop("Piece");
        game.Row(0, "PiecePageList").Click("Buy");
        // The count before the slash has to be the one from before the relaunch, so the heap was
        // kept and the window knows of it.
        game.Until(() => game.Find("MassPurchasePopup").Text.Contains($"{count}/"));
    }

    [Journey("Shops")]
    private static void What_is_tried_on_stays_and_can_be_given_at_once(Driver game)
    {
        var friend = EnterWithFriend(game);
        game.OpenShop("Costume");
        TryOn(0, kShop_PurchasePopup);
        // Cancel takes off what was tried on, whereas Escape, used in the loop below, closes the
        // window and leaves it on the figure. The journey relies on this difference up to its end.
        game.Click("PurchasePopup/Cancel");
        game.Equal(0, game.TriedOn().Count);
        for (var card = 0; card < 2; card++)
        {
            var hood = TryOn(card, kShop_PurchasePopup);
            game.Key(Key.Escape);
            game.Run(0.3f);
            // Single also makes sure that the second hood has replaced the first instead of
            // joining it.
            game.Equal(hood, game.TriedOn().Single());
        }

        // Going over to the gift shop empties the figure, and with nothing tried on the basket
        // cannot be clicked.
        game.Click("SwitchGiftShop");
        game.Equal(0, game.TriedOn().Count);
        game.Check(!game.Find("Basket").Object.Get<JOVButton>()!.Interactable);
        game.ShotAtRest("nothing-to-give");
        TryOn(1, kShop_PresentPopup);
        game.Click("PresentPopup/Cancel");
        game.Equal(0, game.TriedOn().Count);
        TryOn(0, kShop_PresentPopup);
        game.Click("PresentPopup/TryOn");
        game.ShotAtRest("gift-tried-on");
        game.Key(Key.Escape);
        game.Run(0.3f);
        // A copy of what is worn at this point. Its count is compared after the change of tab,
        // where nothing may be lost, and after the next item, where something has to be added.
        var set = game.TriedOn().ToList();
        game.Click("Shop_Main/Decoration");
        game.Equal(set.Count, game.TriedOn().Count);
        TryOn(0, kShop_PresentPopup);
        game.Key(Key.Escape);
        game.Run(0.3f);
        game.Check(game.TriedOn().Count > set.Count, "the clothes of several pages can be given at once");
        game.ShotAtRest("basket");
        // Copied before the gift is sent, as sending clears the figure. It is sorted because the
        // mail may list the items in another order.
        var look = game.TriedOn().Order().ToList();
        game.Click("Basket");
        game.Click("ChooseFriend");
        game.Click("SelectFriendPopup/Choose");
        game.Type("Message", "All of it");
        game.Click("PresentButton");
        game.Confirm();
        ChoosePassword(game);
        // Looks into the friend's mailbox on the server. There has to be exactly one gift, with
        // the same items as the figure wore, and more than one of them.
        game.Server.Server.Run(call => game.Check(look.Count > 1 && look.SequenceEqual(
            call.Find(friend.OpenId)!.Get<Mailbox>().In(MailboxType.MBT_GIFT).Single().item_list.Select(item => item.item_id).Order())));
        game.Click("PresentPopup/ConfirmButton");
        game.Until(() => game.TriedOn().Count == 0 && !game.Find("Basket").Object.Get<JOVButton>()!.Interactable);

        var glasses = TryOn(0, kShop_PresentPopup);
        game.Key(Key.Escape);
        game.Run(0.3f);
        game.Click("Shop_Main/Set");
        TryOn(0, kShop_PresentPopup);
        game.Key(Key.Escape);
        game.Run(0.3f);
        // Trying on a set may replace what shares its places but must keep the item from the other
        // tab.
        game.Check(game.TriedOn().Contains(glasses), "a set leaves room for what is tried on elsewhere");
        TryOn(0, kShop_PresentPopup);
        // Cancel on the set clears the whole figure, also what was tried on in another tab.
        game.Click("PresentPopup/Cancel");
        game.Equal(0, game.TriedOn().Count);

        // Clicks a card, waits for the expected window and returns the card's item, which is read
        // before the click. The window stays open, so the caller decides between Cancel and
        // Escape.
        int TryOn(int card, Client.Ui.UISlotType popup)
        {
            var item = game.Row(card, "GoodsPageList").Goods().ItemID;
            game.Row(card, "GoodsPageList").Click();
            game.See(popup);
            game.Run(0.3f);
            return item;
        }
    }

    [Journey("Shops")]
    private static void The_window_of_an_item_shows_nothing_that_was_looked_at_before(Driver game)
    {
        game.EnterRich();
        game.OpenShop("Recommend");
        for (var section = 0; section < 2; section++)
        {
            // The sections share one parent, so the section is chosen by its index and its first
            // card is wrapped in a Place to be clicked like any other.
            var cards = game.Find("Recommendations").Object.FindAll<ShopRowLayoutScrollItem>()[section].Object;
            var card = new Place(game, cards.Find<ShopGoodsScrollItem>()!.Object);
            card.Click();
            game.See(kShop_PurchasePopup);
            game.ShotAtRest("window");
            // Goods can be a set, so they are split into their pieces. Both sides are sorted,
            // because only the content counts and not the order.
            var goods = ShopUtil.GetItemIds(card.Goods()).Select(static piece => piece.ItemID).Order();
            game.Check(goods.SequenceEqual(game.TriedOn(kShop_PurchasePopup).Order()), "the character wears only what is for sale here");
            game.Key(Key.Escape);
            game.Run(0.5f);
            // Scrolls on so that the next section comes into reach.
            game.Wheel("Recommendations/VerticalBar", 5);
        }
    }

    [Journey("Shops")]
    private static void A_gift_and_a_wish_reach_a_friend(Driver game)
    {
        EnterWithFriend(game);
        game.OpenShop("Costume");
        game.Click("SwitchGiftShop");
        game.Click("Shop_Main/Costume");
        var hood = game.Row(0, "GoodsPageList").Goods();
        // The player buys the first hood without the window, so that the gift in the loop is
        // something they already own.
        KivGameServerManager.Instance.SendCSSCShopBuy(new CSShopBuy { id = { hood.ID }, subtype = { hood.GetDefaultChoice() } }, static _ => { });
        game.Until(() => ShopUtil.HasForNow(hood));
        game.Click("OkCancelMessageBox/Cancel");
        // The first round sends a gift and the second a wish. They share most steps but differ in
        // the button, in the mailbox that the letter reaches and in the refusal that is tried
        // first.
        foreach (var (index, button, box) in new[] { (0, "PresentButton", MailboxType.MBT_GIFT), (1, "RequestButton", MailboxType.MBT_REQUEST) })
        {
            game.Row(index, "GoodsPageList").Click("Buy");
            game.See(kShop_PresentPopup);
            game.Check(game.IsShown("PresentPopup/CostumPointText"), "the friend gets the style points, also for what the player already has");
            game.Click("ChooseFriend");
            game.Click("SelectFriendPopup/Choose");
            game.Type("Message", "For you!");
            game.Shot("card");
            if (box == MailboxType.MBT_GIFT)
            {
                var level = DataManager.User.ServerData.Level;
                var own = level.Value;
                // Level 4 is one below the limit of 5, so the first click is refused. The real
                // level is put back afterwards, or the proper attempt below would fail in the same
                // way.
                level.Value = 4;
                game.Click(button);
                game.See("You can send gifts from level 5.");
                level.Value = own;
                game.Run(1.5f);
            }
            else
            {
                var followed = game.Server.Server.Run(static call => call.FindByNickname("Friend")!.Get<Circle>().Followed);
                // With an empty list the friend follows nobody, and the wish is refused. The old
                // list was kept and is put back before the second attempt.
                SetFollowed([]);
                game.Click(button);
                game.Confirm();
                game.See("GIFT:MSG_ONLY_FRIENDS");
                SetFollowed(followed);
                game.Run(1.5f);
            }
            game.Click(button);
            game.Confirm();
            // Only the gift asks for a password. The wish costs the player nothing.
            if (box == MailboxType.MBT_GIFT)
                ChoosePassword(game);
            game.Run(1);
            game.Shot("sent");
            game.Server.Server.Run(call => game.Equal("For you!", call.FindByNickname("Friend")!.Get<Mailbox>().In(box).Single().body));
            game.Click("PresentPopup/ConfirmButton");
        }

        void SetFollowed(List<string> followed) => game.Server.Server.Run(call => call.FindByNickname("Friend")!.Get<Circle>().Followed = followed);
    }

    [Journey("Shops")]
    private static void A_gift_whose_price_has_changed_is_not_sent(Driver game)
    {
        EnterWithFriend(game);
        game.OpenShop("Costume");
        game.Click("SwitchGiftShop");
        game.Click("Shop_Main/Costume");
        var hood = game.Row(0, "GoodsPageList").Goods();
        var (money, tables) = ((EMoneyType)hood.SalePriceType, game.Server.Server.Service<ServedTables>());
        var before = game.Holds(money);
        OpenCard();
        game.Click("ChooseFriend");
        game.Click("SelectFriendPopup/Choose");
        game.Type("Message", "For you!");
        game.Click("PresentButton");
        game.Confirm();
        // The price changes after the player has confirmed the gift and before the password is
        // entered, so the sum they agreed to is no longer the one that the server knows.
        tables.Replace<ShopTable>(
            Encoding.UTF8.GetString(tables.TextOf<ShopTable>()).Replace($"\"SalePrice1\": {hood.SalePrice1}", "\"SalePrice1\": 77"));
        ChoosePassword(game);
        game.See("SHOP:MSG_NEW_PRICES");
        game.Run(2);
        game.ShotAtRest("gift shop with new prices");
        // Nothing was paid, and the list already shows the new price without the shop being opened
        // again.
        game.Equal((before, 77), (game.Holds(money), game.Row(0, "GoodsPageList").Goods().SalePrice1));
        OpenCard();
        // The window gets a second in which a late notice could close it, and it has to be there
        // still.
        game.Run(1);
        game.See(kShop_PresentPopup);

        void OpenCard()
        {
            game.Row(0, "GoodsPageList").Click("Buy");
            game.See(kShop_PresentPopup);
        }
    }

    [Journey("Shops")]
    private static void The_friend_whose_card_led_here_gets_what_is_tried_on(Driver game)
    {
        EnterWithFriend(game);
        game.Click("Lobby/Friends");
        game.Click("Following");
        game.Click("FollowFriendManagement_Main/Costume");
        game.Run(1);
        // A click on a single card leaves the friend open, although the player came here from the
        // friend's card. The basket further down has the name filled in.
        game.Row(1, "GoodsPageList").Click();
        game.See(kShop_PresentPopup);
        game.ShotAtRest("for-somebody");
        game.Check(!game.Find("ChooseFriend").Shows("Friend"), "the player chooses who gets a single thing");
        game.Key(Key.Escape);
        game.Run(0.3f);
        game.Click("Basket");
        game.See(kShop_PresentPopup);
        game.ShotAtRest("for-the-friend");
        game.Check(game.Find("ChooseFriend").Shows("Friend"));
        // The gems vanish while the window is open. The gift therefore passes the question and the
        // password before it is refused for want of money.
        game.WithAccount(account => account.Inventory.Edit(EMoneyType.kDiamond.ToItemID()).Count = 0);
        game.Type("Message", "For you!");
        game.Click("PresentButton");
        game.Confirm();
        ChoosePassword(game);
        game.See("EC_PRESENT_NOT_ENOUGH_SUM");
    }

    [Journey("Shops")]
    private static void A_wish_is_paid_from_its_mail(Driver game)
    {
        var friend = EnterWithFriend(game);
        // The wish needs goods that may be given, so a row of category 2 that is not on gift is
        // passed over.
        var hat = ShopTable.Get()!.Rows.First(row => row.Category == 2 && row.IsOnGift);
        // The friend has no game of their own here. A bare connection logs in with the friend's ID
        // and sends the wish as a protocol message.
        var wisher = game.Server.Connect();
        wisher.Login(friend.OpenId);
        wisher.Succeed<SCShopPester>(new CSShopPester
        {
            target_open_id = DataManager.User.ServerData.LoginID, shop_id = hat.ID, subtype = hat.GetDefaultChoice(), body = "Please!",
        });
        game.Click("TopUserInfo/Mail");
        game.Click("Mail_Main/Wishes");
        game.See("Friend has a wish");
        game.Shot("wishes");
        game.Row(0, "Mails").Click("Open");
        game.Click("DetailMail/Grant");
        game.See(kShop_PresentPopup);
        game.Type("Message", "Here you are");
        game.Click("PresentButton");
        game.Confirm();
        ChoosePassword(game);
        game.Server.Server.Run(call =>
        {
            game.Equal(hat.ItemID, call.Find(friend.OpenId)!.Get<Mailbox>().In(MailboxType.MBT_GIFT).Single().item_list.Single().item_id);
            // Granting the wish has to remove it from the player's own mailbox, or it could be
            // granted again.
            game.Equal(0, call.FindByNickname(Driver.Nickname)!.Get<Mailbox>().In(MailboxType.MBT_REQUEST).Count);
        });
    }

    /// <summary>
    /// Adds the friend before the player enters, because the callback looks the friend up by
    /// nickname. Both follow each other, which a wish requires. The returned client carries the
    /// OpenId by which the friend's account is found on the server.
    /// </summary>
    internal static ProtocolClient EnterWithFriend(Driver game)
    {
        var player = game.Server.AddPlayer("Friend", account => account.AtLevel(12));
        game.EnterRich(me =>
        {
            var friend = me.Call.FindByNickname("Friend")!;
            me.Get<Circle>().Followed.Add(friend.OpenId);
            friend.Get<Circle>().Followed.Add(me.OpenId);
        });
        return player;
    }

    /// <summary>
    /// Fits a player who has no password yet: it is typed twice and confirmed, then entered once
    /// more to release the gift. Called right after the gift has been confirmed, it ends by
    /// dismissing what is shown last.
    /// </summary>
    private static void ChoosePassword(Driver game)
    {
        game.Type("PwSetInputField", "secret1");
        game.Type("PwSetReInputField", "secret1");
        game.Click("OKButton");
        game.Confirm();
        game.Type("PwInputField", "secret1");
        game.Shot("the new password");
        game.Click("OKButton");
        game.Dismiss();
    }

    [Journey("Shops")]
    private static void Pet_food_is_bought_once_by_a_double_click_or_over_a_broken_line(Driver game)
    {
        game.EnterRich(static account => account.Inventory.Edit(110001).Grade = 1);
        game.Click("PetOpen");
        game.Click("Pet_MainUI/Food");
        game.Click("MassPurchasePopup/Buy");
        // Together with the click before, this makes a double click on Buy. The second press must
        // not buy again, so the player holds one portion below.
        game.PressPointer();
        game.Release();
        game.Run(1);
        var food = ShopTable.GetTableRow(11000001)!;
        game.Equal(food.SaleCount1, game.Holds(food.ItemID));

        // The connection breaks off twice: before the request reaches the server, and before the reply reaches the client.
        for (var frames = 0; frames < 2; frames++)
        {
            game.Dismiss();
            KivGameServerManager.Instance.SendCSSCShopBuy(new CSShopBuy { id = { food.ID }, subtype = { 1 } });
            game.Run(frames * Driver.Frame);
            game.Server.Network.Cut();
            // A request that is cut off has to count once, neither lost nor doubled. With a
            // SaleCount1 of 10, the player holds 10 after the double click, then 20 and 30 after
            // the two breaks.
            game.Equal((2 + frames) * food.SaleCount1, game.Holds(food.ItemID));
        }
    }

    [Journey("Shops")]
    private static void Other_screens_borrow_popups(Driver game)
    {
        game.EnterRich();
        var hat = ShopTable.Get()!.Rows.First(row => row.Category == 2);
        new PopupImplPreviewCharacterCostumePopup { CurrentPreviewItemData = ItemTable.GetTableRow(hat.ID)! }.Show();
        game.See(kCostume_PreviewPopup);
        game.ShotAtRest("costume");
        game.Click("ButtonClose");
        var isTaken = false;
        // The callback only sets a flag, which the wait at OKButton turns into the proof that the
        // choice was reported.
        new PopupImplPicturePreview(StoreProduct.Find(row => row.BillingShopItemID == 12)!.Picture!.Texture, () => isTaken = true).Load();
        game.See(kProfile_PicUploadPopup);
        game.ShotAtRest("picture");
        game.Click("OKButton");
        game.Until(() => isTaken);

        // Read before the pass is bought and needed again in the last check. The points are only
        // looked at, as their window is cancelled.
        var gems = game.Holds(EMoneyType.kDiamond);
        LobbyDriver.TheLobby.ExecuteLobbyCommand(ELobbyCommandType.kOpenBubblePass);
        game.Click("ButtonPurchaseBubblePoint");
        game.Click("Increase10QuantityButton");
        game.ShotAtRest("points");
        // A typed 650 has to show 6500, which is ten for each point.
        game.Type("PurchaseBubblePointPopup/QuantityInput", "650");
        game.Shot("typed points");
        game.Check(game.IsShown("PurchaseBubblePointPopup/6500"), "the price follows while the player types, because a click on Buy ends the typing");
        game.Click("PurchaseBubblePointPopup/CancelButton");
        game.Click("COMMON:WORD_NOW_PURCHASE");
        // The price is read before the purchase, from the same data that the client received for
        // the pass.
        var price = DataManager.BubblePass.ServerData.PriceInfo.Value.premium_plus_real_price;
        game.ShotAtRest("pass");
        game.Click("PurchasePremiumPassPopup/PremiumPlus");
        game.ShotAtRest("pass-question");
        game.Confirm();
        game.See("BPASS:MSG_GOT_PREMIUM_PLUS");
        // Something has to be paid, but no more than the price. With 10000 gems and a price of
        // 900, between 9100 and 9999 may be left.
        game.Check(game.Holds(EMoneyType.kDiamond) is var left && left < gems && left >= gems - price, "the pass costs no more than it showed");
    }
}
