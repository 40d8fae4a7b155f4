/*
 * Drives the shops through the client protocol against a stepped server and checks prices,
 * deliveries and refusals. A test creates its buyer, usually with Shopper, sends requests through
 * the ProtocolClient, and then compares the replies with the account that the server holds, which
 * it reads with With and Count. Tests that walk through a whole table go through Buy, which calls
 * Prepare to put the account into a known state, runs the purchase it was handed, and checks money
 * and goods. The expected values come from the loaded tables, so changed table data moves the
 * expectations along with the prices.
 */
using System.Text.Json;
using Kiv.Tables.Economy.Growth;
using Kiv.Tables.Economy.Shops;
using Kiv.Tables.Items;

namespace Kiv.Server.Tests;

public sealed class ShopTests : ServerTest
{
    /// <summary>
    /// Plenty is the balance that Prepare sets before a purchase, so the money left afterwards can
    /// be computed as Plenty minus the price. Gems is the item whose count the store test compares.
    /// </summary>
    private const int Gems = 1009, Plenty = 5_000_000;

    /// <summary>
    /// Picked from the table at each access: the first gift row of category 2 whose second choice
    /// has a price. First throws if the table has no such row.
    /// </summary>
    private static ShopTable.ShopData Hat => ShopTable.Get()!.Rows.First(row => row.Category == 2 && row.IsOnGift && row.GetOption(2).Price > 0);

    /// <summary>
    /// Buys each row on sale once per choice that it offers. One buyer is enough, because Buy takes
    /// the pieces away again before each purchase.
    /// </summary>
    [Fact]
    public void Every_choice_of_every_row_costs_and_gives_what_it_shows()
    {
        var ann = Shopper();
        foreach (var row in ShopTable.Get()!.Rows.Where(row => row.IsOnSale))
        {
            // A negative count rules a choice out. Zero stays in, since it is a real choice: goods
            // without an end date, as the check of expires in Buy shows.
            foreach (var choice in Enumerable.Range(1, 3).Where(choice => row.GetOption(choice).Count >= 0))
            {
                // A set must cost the sum of its pieces for the same choice. Pieces at 300 and 200
                // demand a row price of 500; 450 would fail here before anything is bought.
                var (pieces, price) = (ShopTable.Get()!.GetPieces(row), row.GetOption(choice).Price);
                Assert.True(price > 0 && price == pieces.Sum(piece => piece.GetOption(choice).Price), $"row {row.ID} is free, or not the sum of its pieces");
                Buy(ann, row, choice, price, () => ann.Succeed<SCShopBuy>(new CSShopBuy { id = { row.ID }, subtype = { choice } }).get_items);
            }
        }
    }

    /// <summary>
    /// Each request breaks a different rule, and several of them start with a row that could be
    /// bought alone. A server that charged or delivered row by row would be caught by the final
    /// comparison.
    /// </summary>
    [Fact]
    public void A_refused_purchase_charges_nothing()
    {
        // Bob gets the level but no money, which the last check needs.
        var (ann, poor) = (Shopper(), World.AddPlayer("Bob", account => account.AtLevel(30)));
        // Count 0 means without an end date, so the Hat bought below is still owned when the
        // requests follow.
        var forGood = Enumerable.Range(1, 3).First(choice => Hat.GetOption(choice).Count == 0);
        // A second row of the same category that Ann doesn't buy. It is the valid half of the
        // mixed requests.
        var other = ShopTable.Get()!.Rows.First(row => row.Category == 2 && row != Hat);
        // Must come before the loop: the first request expects EC_SHOP_ALREADY_HAS_PARTS because
        // of this purchase.
        ann.Succeed<SCShopBuy>(new CSShopBuy { id = { Hat.ID }, subtype = { forGood } });
        // Read after the Hat is paid for, so that its price doesn't look like a charge for a
        // refused request.
        var before = Count(ann, MoneyOf(other));
        // The cases in order: a piece that is owned already, the same row twice, a choice outside
        // 1 to 3, a row without a choice, a negative amount, and a row that isn't on sale.
        foreach (var (request, error) in new (CSShopBuy, ErrorCode)[]
        {
            (new() { id = { other.ID, Hat.ID }, subtype = { 1, forGood } }, EC_SHOP_ALREADY_HAS_PARTS),
            (new() { id = { other.ID, other.ID }, subtype = { 1, 1 } }, EC_WRONG_ARGUMENT),
            (new() { id = { other.ID }, subtype = { 4 } }, EC_WRONG_ARGUMENT),
            (new() { id = { other.ID } }, EC_WRONG_ARGUMENT),
            (new() { id = { 11000001 }, subtype = { 1 }, amount = -5 }, EC_WRONG_ARGUMENT),
            (new() { id = { 20001 }, subtype = { 1 } }, EC_SHOP_NOT_FOR_SALE_NOW),
        })
            Assert.Equal(error, ann.Ask<SCShopBuy>(request).result);
        // Compares the item count as well as the money, so a free delivery of the valid half would
        // fail too.
        Assert.Equal((before, 0), (Count(ann, MoneyOf(other)), Count(ann, other.ItemID)));
        // Guards against overflow of price times amount. In 32 bits, 2 * 2147483647 wraps to -2,
        // which a player without money could pay. The kind of refusal is left open.
        Assert.NotEqual(EC_OK, poor.Ask<SCShopBuy>(new CSShopBuy { id = { 11000001 }, subtype = { 1 }, amount = int.MaxValue }).result);
    }

    /// <summary>
    /// Buys each product of the store, then repeats all the requests after a restart to show that
    /// the used receipts are kept in the saved data and not just in memory.
    /// </summary>
    [Fact]
    public void Every_product_of_the_store_is_delivered_once_for_its_receipt()
    {
        var ann = World.AddPlayer("Ann");
        var paid = new List<CSMoneyShopBuy>();
        foreach (var product in BillingPIDTable.Get()!.Rows)
        {
            // The gems are counted anew for each product, because the earlier ones have already
            // added some.
            var (item, gems) = (BillingShopItemTable.GetTableRow(product.BillingShopItemID)!, Count(ann, Gems));
            // The request is kept so that exactly the same one, receipt included, can be sent
            // again after the restart.
            paid.Add(new CSMoneyShopBuy { id = product.ID, receipt = item.IsFree ? "" : TestReceipt.Create(product.PID) });
            // A receipt made out for another product must be refused. It is tried before the right
            // one, while the product is still unpaid. Free products skip this check.
            Assert.True(item.IsFree || ann.Ask<SCMoneyShopBuy>(new CSMoneyShopBuy { id = product.ID, receipt = TestReceipt.Create("x") }).result != EC_OK);
            ann.Succeed<SCMoneyShopBuy>(paid[^1]);
            // Each product is bought for the first time here, so the first bonus is due on top of
            // the gems among the goods. With 20 gems before, a bonus of 10 and 50 gems in the
            // goods, 80 are expected.
            Assert.Equal(gems + item.FirstBonus + item.GetGoods().Where(goods => goods.ItemID == Gems).Sum(goods => goods.Count), Count(ann, Gems));
        }

        // The old connection is not used after the restart. A new client logs in to the same
        // account by its OpenId.
        World.Restart();
        var again = World.Connect();
        again.Login(ann.OpenId);
        Assert.All(paid, request => Assert.NotEqual(EC_OK, again.Ask<SCMoneyShopBuy>(request).result));
    }

    /// <summary>
    /// Empties the shop slot by slot, uses up the refreshes, and then lets the day end.
    /// </summary>
    [Fact]
    public void The_daily_shop_sells_each_slot_once_until_the_day_ends()
    {
        var ann = Shopper();
        foreach (var slot in ann.Succeed<SCDailyShopInfo>(new CSDailyShopInfo()).infos)
        {
            var reply = ann.Succeed<SCDailyShopBuy>(new CSDailyShopBuy { slot = slot.slot });
            Assert.Equal(ShopTable.GetTableRow(slot.daily_shop_id)!.ItemID, reply.rewards.Single().item.item_id);
            // The same slot a second time, while the stock is unchanged.
            Assert.Equal(EC_ALREADY_BUY_GOODS, ann.Ask<SCDailyShopBuy>(new CSDailyShopBuy { slot = slot.slot }).result);
        }

        // The table lists one price per refresh, so its length is the number of refreshes in a
        // day. With three prices, three succeed and the fourth is refused below.
        foreach (var _ in DailyShopConfigTable.Get()!.Row.RefreshPrice)
            ann.Succeed<SCDailyShopRefresh>(new CSDailyShopRefresh());
        Assert.Equal(EC_DAILY_SHOP_EXCEEDED_REFRESH_COUNT, ann.Ask<SCDailyShopRefresh>(new CSDailyShopRefresh()).result);
        // The stock now belongs to the day before. A purchase without asking for the shop again is
        // refused, even though the refreshes have filled the slots anew.
        World.MoveClock(TimeSpan.FromDays(1));
        Assert.Equal(EC_DAILY_SHOP_NEED_TO_REFRESH, ann.Ask<SCDailyShopBuy>(new CSDailyShopBuy { slot = 1 }).result);
    }

    /// <summary>
    /// Puts the offers into the shop one by one, so that none of them depends on being picked for
    /// the day.
    /// </summary>
    [Fact]
    public void Every_offer_of_the_daily_shop_costs_and_gives_what_it_shows()
    {
        var ann = Shopper();
        // Asks for the shop before the slots are replaced, since a purchase from the stock of
        // another day is refused.
        ann.Succeed<SCDailyShopInfo>(new CSDailyShopInfo());
        foreach (var row in DailyShopTable.Get()!.Rows.Select(offer => ShopTable.GetTableRow(offer.ShopID)!))
        {
            // Replaces the whole stock with one unsold offer in slot 0. Without a new slot for
            // each row, the second purchase would count as a repeated one.
            With(ann, account => account.Get<DailyShop>().Slots = [new() { slot = 0, daily_shop_id = row.ID }]);
            Buy(ann, row, 1, row.SalePrice1, () => ann.Succeed<SCDailyShopBuy>(new CSDailyShopBuy { slot = 0 }).rewards);
        }
    }

    /// <summary>
    /// Goes from sale to sale until each configured product has been on offer and bought once.
    /// </summary>
    [Fact]
    public void Every_product_of_the_event_shop_comes_round_and_gives_what_it_shows()
    {
        var (ann, unsold) = (Shopper(), ConfigEventShopTable.GetTableRow("Products")!.StringValue.Split(',').Select(int.Parse).ToHashSet());
        // Each sale should bring at least one product that was not sold yet, so as many sales as
        // products are enough. The limit ends the loop if one never comes round, and the last
        // assertion then names it.
        for (var sales = unsold.Count; sales > 0 && unsold.Count > 0; sales--)
        {
            // Mails that have run out pay their rewards now, and not during a purchase.
            ann.Succeed<SCMailList>(new CSMailList());
            // The shop is opened before the rate is drawn; the draw then returns the products and
            // prices of this sale.
            ann.Succeed<SCShowEventShop>(new CSShowEventShop());
            var sale = ann.Succeed<SCDrawDiscountRate>(new CSDrawDiscountRate { is_first = true }).data;
            // Remove both tests and marks: it returns true only for a product still unsold. Where
            // runs lazily and Take stops at the limit, so products behind it stay in the set. With
            // a limit of 2 and A, B and C unsold, A and B are removed and C waits for a later
            // sale.
            foreach (var product in sale.products.Where(product => unsold.Remove(product.shop_id)).Take(sale.max_purchase_count))
            {
                Buy(ann, ShopTable.GetTableRow(product.shop_id)!, 1, product.discount_price,
                    () => ann.Succeed<SCBuyEventShop>(new CSBuyEventShop { shop_id = product.shop_id }).get_items);
            }

            // Moves on by the full length of the sale, so the next round meets a new one.
            World.MoveClock(TimeSpan.FromSeconds(sale.end_ts - sale.start_ts));
        }

        Assert.Empty(unsold);
    }

    /// <summary>
    /// Buys all the boxes at the start, lets enough days pass for the longest of them, and then
    /// claims each step.
    /// </summary>
    [Fact]
    public void Every_box_costs_its_price_and_pays_each_step_that_it_shows()
    {
        // Waiting can't fulfil boxes of type PQT_LEVEL, so the player starts with a high level for
        // them.
        var ann = World.AddPlayer("Ann", account => account.AtLevel(50).Rich());
        var boxes = ann.Succeed<SCPackageBoxData>(new CSPackageBoxData()).running_package_info;
        foreach (var box in boxes)
            Assert.Equal(-box.price, ann.Succeed<SCBuyPackageBox>(new CSBuyPackageBox { package_id = box.package_id }).money_info.delta);
        // The last step of a box is taken as its highest goal. The box with the largest one sets
        // the number of days.
        for (var day = boxes.Where(box => box.package_type != PackageQuestType.PQT_LEVEL).Max(box => box.reward_info[^1].goal_count); day > 0; day--)
        {
            // Goes day by day with a request on each, so that the player is present on every day
            // that a goal may count. A single jump would leave the days between without a visit.
            World.MoveClock(TimeSpan.FromDays(1));
            ann.Succeed<SCShowPackageBox>(new CSShowPackageBox());
        }

        foreach (var box in boxes)
        {
            Assert.All(box.reward_info, step => Assert.Equal(step.reward_items.Select(item => item.item_id),
                ann.Succeed<SCGetPackageReward>(new CSGetPackageReward { package_id = box.package_id, reward_index = step.reward_index })
                    .rewards.Select(added => added.item.item_id)));
        }
    }

    /// <summary>
    /// Sends each gift row to a player without a connection. The goods must wait in the mailbox on
    /// the server.
    /// </summary>
    [Fact]
    public void Every_row_of_the_gift_shop_reaches_a_friend_who_is_away()
    {
        var (ann, bob) = (Shopper(), World.AddPlayer("Bob", account => account.AtLevel(30)));
        // Friendship needs both directions, so each account is made to follow the other.
        With(ann, account => account.Get<Circle>().Followed = [bob.OpenId]);
        With(bob, account => account.Get<Circle>().Followed = [ann.OpenId]);
        ann.Succeed<SCChangeSecondaryPass>(new CSChangeSecondaryPass { change_pass = "secret1" });
        // Closes only the connection. With finds the account by its OpenId, so Bob can still be
        // prepared and read below.
        bob.Dispose();
        foreach (var row in ShopTable.Get()!.Rows.Where(row => row.IsOnGift))
        {
            // Clears the gifts of the earlier rows, so that Single below sees the mail of this
            // row. Prepare also takes away pieces that Bob might own.
            With(bob, account => Prepare(account, row).Get<Mailbox>().In(MailboxType.MBT_GIFT).RemoveAll(_ => true));
            With(ann, account => Prepare(account, row).OpenId);
            ann.Succeed<SCSendGift>(new CSSendGift { target_open_id = bob.OpenId, id = { row.ID }, subtype = { 1 }, body = "Hi", secondary_pass = "secret1" });

            // The row ID stands on both sides only to name the row in a failure. The middle value
            // demands that the first choice of a gift row has no end date.
            Assert.Equal((row.ID, 0, Plenty - row.SalePrice1), (row.ID, row.SaleCount1, Count(ann, MoneyOf(row))));
            Assert.Equal(ShopTable.Get()!.GetPieces(row).Select(piece => piece.ItemID),
                With(bob, account => account.Get<Mailbox>().In(MailboxType.MBT_GIFT).Single().item_list.ConvertAll(item => item.item_id)));
        }
    }

    /// <summary>
    /// Draws the discount repeatedly, then buys up to the limit and one more.
    /// </summary>
    [Fact]
    public void A_discount_never_falls_and_is_what_is_charged()
    {
        var ann = Shopper();
        ann.Succeed<SCShowEventShop>(new CSShowEventShop());
        var sale = ann.Succeed<SCDrawDiscountRate>(new CSDrawDiscountRate { is_first = true }).data;
        Assert.Equal(EC_ALREADY_SET_DISCOUNT_RATE, ann.Ask<SCDrawDiscountRate>(new CSDrawDiscountRate { is_first = true }).result);
        // The left side is read before the assignment on the right, so this compares the old
        // discount with the new one: 30 then 30 passes, 40 then 30 fails. The loop ends at the
        // maximum or after 20 draws.
        for (var draw = 0; draw < 20 && sale.discount < sale.max_discount; draw++)
            Assert.True(sale.discount <= (sale = ann.Succeed<SCDrawDiscountRate>(new CSDrawDiscountRate()).data).discount);
        foreach (var product in sale.products.Take(sale.max_purchase_count))
        {
            // Products may differ in their currency, so the balance is read for each one in its
            // own.
            var before = Count(ann, ((EMoneyType)product.price_type).ToItemID());
            ann.Succeed<SCBuyEventShop>(new CSBuyEventShop { shop_id = product.shop_id });
            Assert.Equal(before - product.discount_price, Count(ann, ((EMoneyType)product.price_type).ToItemID()));
        }

        Assert.Equal(EC_OVER_BUY_COUNT_EVENT_SHOP, ann.Ask<SCBuyEventShop>(new CSBuyEventShop { shop_id = sale.products[^1].shop_id }).result);
    }

    /// <summary>
    /// The player already owns the first piece of a set. The price shown, the charge and the
    /// delivery must agree on what is missing.
    /// </summary>
    [Fact]
    public void A_set_in_the_event_shop_completes_what_the_player_owns_for_the_price_shown()
    {
        var ann = Shopper();
        var set = ShopTable.Get()!.Rows.First(row => row.PackID.Length > 1);
        var pieces = ShopTable.Get()!.GetPieces(set).ConvertAll(piece => piece.ItemID);
        ann.Succeed<SCShowEventShop>(new CSShowEventShop());
        // Prepare removes all the pieces and With gives the first one back. This happens before
        // the rate is drawn, so that the price shown can take the owned piece into account. The
        // set becomes the only product.
        With(ann, account => Prepare(account, set).With(pieces[0]).Get<EventShop>().Products = [set.ID]);
        var price = ann.Succeed<SCDrawDiscountRate>(new CSDrawDiscountRate { is_first = true }).data.products.Single().discount_price;
        var bought = ann.Succeed<SCBuyEventShop>(new CSBuyEventShop { shop_id = set.ID });
        Assert.Equal((-price, Plenty - price), (bought.money_info.delta, Count(ann, MoneyOf(set))));
        // The owned piece must not be delivered a second time, hence Skip(1).
        Assert.Equal(pieces.Skip(1), bought.get_items.Select(added => added.item.item_id));
        Assert.Equal(EC_SHOP_ALREADY_HAS_PARTS, ann.Ask<SCBuyEventShop>(new CSBuyEventShop { shop_id = set.ID }).result);
    }

    /// <summary>
    /// Tests the machines first with tickets and then with money, and finally what a new login
    /// tells about the used free draws.
    /// </summary>
    [Fact]
    public void Every_machine_draws_from_its_pool_and_is_free_only_once()
    {
        var ann = Shopper();
        foreach (var ticket in ItemTable.Get()!.Rows.Where(item => item.Type1 == (int)EItemType1.kGachaTicket && GachaTable.GetTableRow(item.Type2) != null))
        {
            var (draw, request) = (GachaTable.GetTableRow(ticket.Type2)!, new CSDrawShopGacha { gacha_type = (ShopGachaType)ticket.Type2, use_ticket = true });
            // Exactly one ticket: the first draw must leave none, and the same request must then
            // fail.
            With(ann, account => account.Inventory.Edit(ticket.ID).Count = 1);
            var reply = ann.Succeed<SCDrawShopGacha>(request);
            Assert.Equal((draw.RewardCount, draw.BonusCount, 0), (reply.cores.Count, reply.bonus_cores.Count, reply.gacha_ticket.item.item_count));
            Assert.NotEqual(EC_OK, ann.Ask<SCDrawShopGacha>(request).result);
        }

        foreach (var draw in GachaTable.Get()!.Rows.Where(draw => draw.GetMoney() != EMoneyType.kNone))
        {
            var (request, before) = (new CSDrawShopGacha { gacha_type = (ShopGachaType)draw.ID }, Count(ann, draw.GetMoney().ToItemID()));
            var drawn = ann.Succeed<SCDrawShopGacha>(request).cores.Concat(ann.Succeed<SCDrawShopGacha>(request).cores).ToList();
            Assert.Equal(2 * draw.RewardCount, drawn.Count);
            // Each item drawn must be listed in the odds of the machine's reward type.
            Assert.All(drawn, added => Assert.Contains(GachaOdds.Pool(draw.RewardType), odds => odds.Item1.ID == added.item.item_id));
            // Of two draws in a row, a machine with a free interval charges one and the others
            // charge both. At a price of 100, that is 100 or 200.
            Assert.Equal(before - (draw.FreeInterval > 0 ? 1 : 2) * draw.Price, Count(ann, draw.GetMoney().ToItemID()));
        }

        // After the next login, the client must know which free draws are used up. Otherwise the shop would show them as free again.
        var told = World.Connect().Login(ann.OpenId).gacha_infos.Where(info => info.last_free_updated_ts > 0).Select(info => (int)info.gacha_type);
        Assert.Equal(GachaTable.Get()!.Rows.Where(draw => draw.FreeInterval > 0).Select(draw => draw.ID), told);
    }

    [Fact]
    public void A_mixed_draw_gives_only_what_can_be_used_by_now()
    {
        var ticket = ItemTable.Get()!.Rows.First(item => item.Type1 == (int)EItemType1.kGachaTicket && item.Type2 == (int)EGachaIds.kGachaFiveRandom);
        var ann = World.AddPlayer("Ann", account => account.Inventory.Edit(ticket.ID).Count = 20);
        // Repeated, because one draw shows only a few of the possible results. The first ten use
        // the full table, the last ten the reduced one.
        for (var i = 0; i < 20; i++)
        {
            // Meanwhile, the host takes out a draw of a machine that isn't open yet.
            if (i == 10)
                World.Server.Service<ServedTables>().Replace<GachaTable>(
                    JsonSerializer.Serialize(GachaTable.Get()!.Rows.Where(static draw => draw.ID != (int)EGachaIds.kGachaFivePet)));
            Assert.All(ann.Succeed<SCDrawShopGacha>(new CSDrawShopGacha { gacha_type = ShopGachaType.SGT_SPECIAL_GACHA, use_ticket = true }).cores,
                static added => Assert.Equal((int)EItemType1.kSkillPiece, ItemTable.GetTableRow(added.item.item_id)!.Type1));
        }
    }

    /// <summary>
    /// Ann buys before the reload and Bob buys the same things after it. In between, the tables in
    /// the static loader are swapped for empty ones, so code that still reads them there finds no
    /// rows.
    /// </summary>
    [Fact]
    public void After_a_reload_every_shop_reads_the_new_tables_only()
    {
        const int mixedDraw = (int)EGachaIds.kGachaFiveRandom;
        var ticket = ItemTable.Get()!.Rows.First(static item => item.Type1 == (int)EItemType1.kGachaTicket && item.Type2 == mixedDraw).ID;
        var (ann, bob) = (AddBuyer("Ann"), AddBuyer("Bob"));
        var newcomer = World.AddPlayer("Cid", account => account.Inventory.Edit(ticket).Count = 1);
        var before = Spend(ann);
        var (tables, loader) = (World.Server.Service<ServedTables>(), DataTableLoader.Instance);
        Assert.Empty(tables.Reload());
        // ItemTable is not among the tables that the service hands out.
        Assert.Throws<ArgumentException>(tables.Get<ItemTable>);
        // The list is a copy made before the swap. It serves to restore the tables and to avoid
        // changing a collection while reading it.
        var old = loader.Tables.Where(static table => table.Served is { CanReload: true }).ToList();
        Assert.Equal(old.Select(static table => table.SourceName.ToLowerInvariant()).Order(), tables.Reloadable);
        old.ForEach(table => loader.SetTableData((TableDataBase)Activator.CreateInstance(table.GetType())!));
        try
        {
            Assert.Equal(before, Spend(bob));
            newcomer.Succeed<SCDrawShopGacha>(new CSDrawShopGacha { gacha_type = (ShopGachaType)mixedDraw, use_ticket = true });
        }
        finally
        {
            // The loader is shared by the whole test process, so the tables go back even after a
            // failure. Otherwise later tests would read empty ones.
            old.ForEach(loader.SetTableData);
        }

        ProtocolClient AddBuyer(string name) => World.AddPlayer(name, account => account.AtLevel(50).Rich().With(ticket, 1));

        // What the purchases with fixed prices cost. The others only have to succeed.
        static List<int> Spend(ProtocolClient buyer)
        {
            // Both buyers must go through the same steps in the same order for their costs to be
            // comparable. Some steps also need the one before: the slot needs the shop, and the
            // event purchase needs the drawn rate.
            buyer.Succeed<SCDrawShopGacha>(new CSDrawShopGacha { gacha_type = (ShopGachaType)mixedDraw, use_ticket = true });
            buyer.Succeed<SCDailyShopInfo>(new CSDailyShopInfo());
            buyer.Succeed<SCDailyShopBuy>(new CSDailyShopBuy { slot = 1 });
            buyer.Succeed<SCShowEventShop>(new CSShowEventShop());
            var sale = buyer.Succeed<SCDrawDiscountRate>(new CSDrawDiscountRate { is_first = true }).data;
            buyer.Succeed<SCBuyEventShop>(new CSBuyEventShop { shop_id = sale.products[0].shop_id });
            buyer.Succeed<SCMoneyShopBuy>(new CSMoneyShopBuy { id = 1001, receipt = TestReceipt.Create("kiv.gems_1") });
            buyer.Succeed<SCMMDrawShopGacha>(new CSMMDrawShopGacha());
            return
            [
                buyer.Succeed<SCShopBuy>(new CSShopBuy { id = { 11000001 }, subtype = { 1 }, amount = 1 }).money_result.Single().delta,
                buyer.Succeed<SCDailyShopRefresh>(new CSDailyShopRefresh()).money_result.delta,
                buyer.Succeed<SCBuyPackageBox>(new CSBuyPackageBox { package_id = 1 }).money_info.delta,
                .. Enum.GetValues<EGachaIds>().Except([EGachaIds.kGachaOneRandom, EGachaIds.kGachaFiveRandom])
                    .Select(draw => buyer.Succeed<SCDrawShopGacha>(new CSDrawShopGacha { gacha_type = (ShopGachaType)draw }).money_delta),
                buyer.Succeed<SCBuyBubblePoint>(new CSBuyBubblePoint { count = 10 }).money_info.delta,
                buyer.Succeed<SCBuyPremiumBubblePass>(new CSBuyPremiumBubblePass { type = BubblePassStatus.BUBBLE_PASS_PREMIUM }).money_info.delta,
                buyer.Succeed<SCMMShopBuy>(new CSMMShopBuy { id = 1 }).remove_items.Single().item.count_delta,
                buyer.Succeed<SCTreasureIslandChargeDice>(new CSTreasureIslandChargeDice { charge_count = 1 }).money_delta,
            ];
        }
    }

    [Fact]
    public void A_golden_draw_gives_a_new_player_something_to_use_at_once()
    {
        var draw = GachaTable.Get()!.Rows.First(static draw => draw.CompletesSomething());
        var ticket = ItemTable.Get()!.Rows.First(item => item.Type1 == (int)EItemType1.kGachaTicket && item.Type2 == draw.ID);
        // Each round takes a new player, so nothing drawn earlier helps to reach the needed number
        // of pieces.
        for (var i = 0; i < 20; i++)
        {
            var ann = World.AddPlayer($"Ann{i}", account => account.Inventory.Edit(ticket.ID).Count = 1);
            var reply = ann.Succeed<SCDrawShopGacha>(new CSDrawShopGacha { gacha_type = (ShopGachaType)draw.ID, use_ticket = true });
            Assert.Equal((5, 1), (reply.cores.Count, reply.bonus_cores.Count));
            // Looks for at least one drawn item with a growth plan whose next step can be paid.
            // The inventory is read after the delivery, so the drawn pieces count: if the present
            // grade asks for 10, at least 10 must be there.
            Assert.Contains(reply.cores.Concat(reply.bonus_cores), added => GrowthPlan.Of(ItemTable.GetTableRow(added.item.item_id)!) is { } plan
                && With(ann, account => account.Inventory.Count(plan.PieceId) >= plan.PiecesFrom(account.Inventory.GradeOf(plan.PieceId))));
        }
    }

    /// <summary>
    /// A visit under a wrong, much older date must not reset the count of days.
    /// </summary>
    [Fact]
    public void A_start_with_an_old_date_breaks_no_streak()
    {
        var ann = Shopper();
        ann.Succeed<SCBuyPackageBox>(new CSBuyPackageBox { package_id = 2 });
        World.MoveClock(TimeSpan.FromDays(1));
        var before = CountDays();
        // The clock goes back 9000 days and then forward 9001, which is one day after the first
        // count. The visit in between is the one that must do no harm.
        World.MoveClock(TimeSpan.FromDays(-9000));
        CountDays();
        World.MoveClock(TimeSpan.FromDays(9001));
        Assert.InRange(CountDays(), before + 1, int.MaxValue);

        int CountDays() => ann.Succeed<SCShowPackageBox>(new CSShowPackageBox()).buying_package_info.Single().current_count;
    }

    /// <summary>
    /// Follows one box through its refusals: not bought, bought twice, claimed twice, and claimed
    /// too early.
    /// </summary>
    [Fact]
    public void A_step_of_a_box_is_claimed_once_when_it_is_reached()
    {
        var ann = Shopper();
        Assert.Equal(EC_INVALID_GOODS, Claim(0));
        ann.Succeed<SCBuyPackageBox>(new CSBuyPackageBox { package_id = 1 });
        Assert.Equal(EC_ALREADY_BUY_GOODS, ann.Ask<SCBuyPackageBox>(new CSBuyPackageBox { package_id = 1 }).result);
        // The claims run from left to right, so the second one meets a step that the first has
        // just paid.
        Assert.Equal((EC_OK, EC_ALREADY_GET_REWARD, EC_NOT_ENOUGH_GOAL_COUNT), (Claim(0), Claim(0), Claim(1)));
        World.MoveClock(TimeSpan.FromDays(1));
        Assert.Equal(EC_OK, Claim(1));

        ErrorCode Claim(int step) => ann.Ask<SCGetPackageReward>(new CSGetPackageReward { package_id = 1, reward_index = step }).result;
    }

    /// <summary>
    /// Sends the same gift object again and again, and removes one obstacle at a time: friendship
    /// first, then the second password.
    /// </summary>
    [Fact]
    public void A_gift_goes_to_friends_only_and_is_not_paid_twice()
    {
        var (ann, bob) = (Shopper(), World.AddPlayer("Bob", account => account.AtLevel(30)));
        var choice = Enumerable.Range(1, 3).First(choice => Hat.GetOption(choice).Count == 0);
        var gift = new CSSendGift { target_open_id = bob.OpenId, id = { Hat.ID }, subtype = { choice }, body = "For you" };
        var before = Count(ann, MoneyOf(Hat));
        Assert.Equal(EC_NOT_FRIEND, ann.Ask<SCSendGift>(gift).result);
        With(ann, account => account.Get<Circle>().Followed = [bob.OpenId]);
        With(bob, account => account.Get<Circle>().Followed = [ann.OpenId]);

        ann.Succeed<SCChangeSecondaryPass>(new CSChangeSecondaryPass { change_pass = "secret1" });
        Assert.Equal(EC_SECONDARY_PASS_WRONG, ann.Ask<SCSendGift>(gift).result);
        gift.secondary_pass = "secret1";
        // Being partners as well lets the last check see the intimacy that a gift earns.
        With(ann, account => account.Get<Circle>().PartnerId = bob.OpenId);
        With(bob, account => account.Get<Circle>().PartnerId = ann.OpenId);
        Assert.Single(ann.Succeed<SCSendGift>(gift).gift_items);
        // The request as a whole succeeds here. The refusal is reported for the single gift, so
        // the reason has to be read from failed_gift.
        Assert.Equal(EC_GIFT_CANNOT_SEND_DUPLICATE, ann.Succeed<SCSendGift>(gift).failed_gift.Single().reason);
        // One price for two attempts: the duplicate was not charged.
        Assert.Equal(before - Hat.GetOption(choice).Price, Count(ann, MoneyOf(Hat)));
        Assert.Equal(Hat.GetIncrementIntimacy(choice), With(bob, account => Partnership.Of(account)!.Exp));
    }

    /// <summary>
    /// Bob follows Ann and blocks her at once, so they are still friends by their following.
    /// </summary>
    [Fact]
    public void A_blocked_friend_can_give_presents_but_writes_nothing()
    {
        var (ann, bob) = (Shopper(), World.AddPlayer("Bob", account => account.AtLevel(30)));
        With(ann, account => account.Get<Circle>().Followed = [bob.OpenId]);
        With(bob, account => (account.Get<Circle>().Followed, account.Get<Circle>().Blocked) = ([ann.OpenId], [ann.OpenId]));
        ann.Succeed<SCChangeSecondaryPass>(new CSChangeSecondaryPass { change_pass = "secret1" });
        ann.Succeed<SCShopPester>(new CSShopPester { target_open_id = bob.OpenId, shop_id = Hat.ID, subtype = 1, body = "Give me this" });
        ann.Succeed<SCSendGift>(
            new CSSendGift { target_open_id = bob.OpenId, id = { Hat.ID }, subtype = { 1 }, body = "Read this", secondary_pass = "secret1" });
        // Single over all the boxes also shows that the request to buy something left no mail: the
        // present is the only one.
        Assert.Equal("", With(bob, static account => account.Get<Mailbox>().Boxes.Values.SelectMany(static box => box)).Single().body);
    }

    /// <summary>Takes away the items of this row, and gives the account the character for them and enough money.</summary>
    private static Account Prepare(Account account, ShopTable.ShopData row)
    {
        foreach (var piece in ShopTable.Get()!.GetPieces(row))
        {
            (account.Inventory.Edit(piece.ItemID).Count, account.Inventory.Edit(piece.ItemID).Expires) = (0, null);
            // Pieces with the ID 0 need no character.
            if (piece.CharacterID > 0)
                account.WithCharacter(piece.CharacterID);
        }

        // Set after the pieces are cleared, because a row can sell the very item it is paid with.
        // In the other order, the loop would wipe out the money.
        account.Inventory.Edit(MoneyOf(row)).Count = Plenty;
        return account;
    }

    /// <summary>
    /// Prepares the account, runs the purchase, and compares money, items, end dates and counts
    /// with the row. The caller passes the price, since a discount may change it, and returns the
    /// delivered items from the delegate.
    /// </summary>
    private void Buy(ProtocolClient buyer, ShopTable.ShopData row, int choice, int price, Func<List<PbAddedItem>> buy)
    {
        var (pieces, count) = (ShopTable.Get()!.GetPieces(row), row.GetOption(choice).Count);
        // The first piece decides for the whole set whether its goods can expire.
        var isTimed = ItemTable.GetTableRow(pieces[0].ItemID)!.IsExpirable();
        With(buyer, account => Prepare(account, row).OpenId);

        var goods = buy();

        // If the row sells its own currency, the goods flow back into the balance: 5000000 - 100 +
        // 30 = 4999930 for a price of 100 and a count of 30.
        Assert.Equal((row.ID, Plenty - price + (row.ItemID == MoneyOf(row) ? count : 0)), (row.ID, Count(buyer, MoneyOf(row))));
        Assert.Equal(pieces.Select(piece => piece.ItemID), goods.Select(added => added.item.item_id));
        Assert.All(goods, added => Assert.Equal(isTimed && count > 0, added.item.ShouldSerializeexpires()));
        // For goods that expire, the count is a time in minutes, and 1 would be a count mistaken
        // for a time. For the others, the count must be the number delivered.
        Assert.True(isTimed ? count != 1 : goods[0].item.count_delta == count, $"row {row.ID} lasts a minute, or gives another count");
    }

    private static int MoneyOf(ShopTable.ShopData row) => ((EMoneyType)row.SalePriceType).ToItemID();

    /// <summary>
    /// The name is fixed, so a test calls this once and adds further players under other names.
    /// </summary>
    private ProtocolClient Shopper() => World.AddPlayer("Ann", account => account.AtLevel(30).Rich());

    /// <summary>
    /// Reads the inventory on the server, not what the client was told.
    /// </summary>
    private int Count(ProtocolClient player, int itemId) => With(player, account => account.Inventory.Count(itemId));
}
