using Kiv.Tables.Economy.Shops;
using Kiv.Tables.Items;

namespace Kiv.Server.Tests;

public sealed class ShopTests : ServerTest
{
    private const int Gems = 1009, Plenty = 5_000_000;

    private static ShopTable.ShopData Hat => ShopTable.Get()!.Rows.First(row => row.Category == 2 && row.IsOnGift && row.GetOption(2).Price > 0);

    [Fact]
    public void EveryChoiceOfEveryRowCostsAndGivesWhatItShows()
    {
        var ann = Shopper();
        foreach (var row in ShopTable.Get()!.Rows.Where(row => row.IsOnSale))
        {
            foreach (var choice in Enumerable.Range(1, 3).Where(choice => row.GetOption(choice).Count >= 0))
            {
                var (pieces, (count, price, _)) = (ShopTable.Get()!.GetPieces(row), row.GetOption(choice));
                var isTimed = ItemTable.GetTableRow(pieces[0].ItemID)!.IsExpirable();
                Assert.True(price > 0 && !(isTimed && count == 1), $"row {row.ID} is free or lasts a minute");
                Assert.True(pieces.Count == 1 || price == pieces.Sum(piece => piece.GetOption(choice).Price), $"set {row.ID} isn't the sum of its pieces");
                With(ann, account => Prepare(account, row, pieces));

                var reply = ann.Succeed<SCShopBuy>(new CSShopBuy { id = { row.ID }, subtype = { choice } });

                Assert.Equal((row.ID, Plenty - price), (row.ID, Count(ann, MoneyOf(row))));
                Assert.Equal(pieces.Select(piece => piece.ItemID), reply.get_items.Select(added => added.item.item_id));
                Assert.All(reply.get_items, added => Assert.Equal(isTimed && count > 0, added.item.ShouldSerializeexpires()));
                Assert.True(isTimed || reply.get_items[0].item.count_delta == count, $"row {row.ID} gives another count");
            }
        }

        static int Prepare(Account account, ShopTable.ShopData row, List<ShopTable.ShopData> pieces)
        {
            pieces.ForEach(piece => account.Inventory.Edit(piece.ItemID).Count = 0);
            pieces.ForEach(piece => account.Inventory.Edit(piece.ItemID).Expires = null);
            foreach (var wearer in pieces.Append(row).Select(piece => piece.CharacterID).Where(id => id > 0))
                account.WithCharacter(wearer);
            return account.Inventory.Edit(MoneyOf(row)).Count = Plenty;
        }
    }

    [Fact]
    public void ARefusedPurchaseChargesNothing()
    {
        var (ann, poor) = (Shopper(), World.AddPlayer("Bob", account => account.AtLevel(30)));
        var forGood = Enumerable.Range(1, 3).First(choice => Hat.GetOption(choice).Count == 0);
        var other = ShopTable.Get()!.Rows.First(row => row.Category == 2 && row != Hat);
        ann.Succeed<SCShopBuy>(new CSShopBuy { id = { Hat.ID }, subtype = { forGood } });
        var before = Count(ann, MoneyOf(other));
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
        Assert.Equal((before, 0), (Count(ann, MoneyOf(other)), Count(ann, other.ItemID)));
        Assert.NotEqual(EC_OK, poor.Ask<SCShopBuy>(new CSShopBuy { id = { 11000001 }, subtype = { 1 }, amount = int.MaxValue }).result);
    }

    [Fact]
    public void EveryProductOfTheStoreIsDeliveredOnceForItsReceipt()
    {
        var ann = World.AddPlayer("Ann");
        var paid = new List<CSMoneyShopBuy>();
        foreach (var product in BillingPIDTable.Get()!.Rows)
        {
            var (item, gems) = (BillingShopItemTable.GetTableRow(product.BillingShopItemID)!, Count(ann, Gems));
            paid.Add(new CSMoneyShopBuy { id = product.ID, receipt = item.IsFree ? "" : TestReceipt.Create(product.PID) });
            Assert.True(item.IsFree || ann.Ask<SCMoneyShopBuy>(new CSMoneyShopBuy { id = product.ID, receipt = TestReceipt.Create("x") }).result != EC_OK);
            ann.Succeed<SCMoneyShopBuy>(paid[^1]);
            Assert.Equal(gems + item.FirstBonus + item.GetGoods().Where(goods => goods.ItemID == Gems).Sum(goods => goods.Count), Count(ann, Gems));
        }

        World.Restart();
        var again = World.Connect();
        again.Login(ann.OpenId);
        Assert.All(paid, request => Assert.NotEqual(EC_OK, again.Ask<SCMoneyShopBuy>(request).result));
    }

    [Fact]
    public void TheDailyShopSellsEachSlotOnceUntilTheDayEnds()
    {
        var ann = Shopper();
        foreach (var slot in ann.Succeed<SCDailyShopInfo>(new CSDailyShopInfo()).infos)
        {
            var reply = ann.Succeed<SCDailyShopBuy>(new CSDailyShopBuy { slot = slot.slot });
            Assert.Equal(ShopTable.GetTableRow(slot.daily_shop_id)!.ItemID, reply.rewards.Single().item.item_id);
            Assert.Equal(EC_ALREADY_BUY_GOODS, ann.Ask<SCDailyShopBuy>(new CSDailyShopBuy { slot = slot.slot }).result);
        }

        foreach (var _ in DailyShopConfigTable.Get()!.Row.RefreshPrice)
            ann.Succeed<SCDailyShopRefresh>(new CSDailyShopRefresh());
        Assert.Equal(EC_DAILY_SHOP_EXCEEDED_REFRESH_COUNT, ann.Ask<SCDailyShopRefresh>(new CSDailyShopRefresh()).result);
        World.MoveClock(TimeSpan.FromDays(1));
        Assert.Equal(EC_DAILY_SHOP_NEED_TO_REFRESH, ann.Ask<SCDailyShopBuy>(new CSDailyShopBuy { slot = 1 }).result);
    }

    [Fact]
    public void ADiscountNeverFallsAndIsWhatIsCharged()
    {
        var ann = Shopper();
        ann.Succeed<SCShowEventShop>(new CSShowEventShop());
        var sale = ann.Succeed<SCDrawDiscountRate>(new CSDrawDiscountRate { is_first = true }).data;
        Assert.Equal(EC_ALREADY_SET_DISCOUNT_RATE, ann.Ask<SCDrawDiscountRate>(new CSDrawDiscountRate { is_first = true }).result);
        for (var draw = 0; draw < 20 && sale.discount < sale.max_discount; draw++)
            Assert.True(sale.discount <= (sale = ann.Succeed<SCDrawDiscountRate>(new CSDrawDiscountRate()).data).discount);
        foreach (var product in sale.products.Take(sale.max_purchase_count))
        {
            var before = Count(ann, ((EMoneyType)product.price_type).ToItemID());
            ann.Succeed<SCBuyEventShop>(new CSBuyEventShop { shop_id = product.shop_id });
            Assert.Equal(before - product.discount_price, Count(ann, ((EMoneyType)product.price_type).ToItemID()));
        }

        Assert.Equal(EC_OVER_BUY_COUNT_EVENT_SHOP, ann.Ask<SCBuyEventShop>(new CSBuyEventShop { shop_id = sale.products[^1].shop_id }).result);
    }

    [Fact]
    public void EveryMachineDrawsFromItsPoolAndIsFreeOnlyOnce()
    {
        var ann = Shopper();
        foreach (var draw in GachaTable.Get()!.Rows.Where(draw => draw.GetMoney() != EMoneyType.kNone))
        {
            var (request, before) = (new CSDrawShopGacha { gacha_type = (ShopGachaType)draw.ID }, Count(ann, draw.GetMoney().ToItemID()));
            var drawn = ann.Succeed<SCDrawShopGacha>(request).cores.Concat(ann.Succeed<SCDrawShopGacha>(request).cores).ToList();
            Assert.Equal(2 * draw.RewardCount, drawn.Count);
            Assert.All(drawn, added => Assert.Contains(GachaOdds.Pool(draw.RewardType), odds => odds.Item1.ID == added.item.item_id));
            Assert.Equal(before - (draw.FreeInterval > 0 ? 1 : 2) * draw.Price, Count(ann, draw.GetMoney().ToItemID()));
        }
    }

    [Fact]
    public void AStepOfABoxIsClaimedOnceWhenItIsReached()
    {
        var ann = Shopper();
        Assert.Equal(EC_INVALID_GOODS, Claim(0));
        ann.Succeed<SCBuyPackageBox>(new CSBuyPackageBox { package_id = 1 });
        Assert.Equal(EC_ALREADY_BUY_GOODS, ann.Ask<SCBuyPackageBox>(new CSBuyPackageBox { package_id = 1 }).result);
        Assert.Equal((EC_OK, EC_ALREADY_GET_REWARD, EC_NOT_ENOUGH_GOAL_COUNT), (Claim(0), Claim(0), Claim(1)));
        World.MoveClock(TimeSpan.FromDays(1));
        Assert.Equal(EC_OK, Claim(1));

        ErrorCode Claim(int step) => ann.Ask<SCGetPackageReward>(new CSGetPackageReward { package_id = 1, reward_index = step }).result;
    }

    [Fact]
    public void AGiftGoesToFriendsOnlyAndIsNotPaidTwice()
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
        Assert.Single(ann.Succeed<SCSendGift>(gift).gift_items);
        Assert.Equal(EC_GIFT_CANNOT_SEND_DUPLICATE, ann.Succeed<SCSendGift>(gift).failed_gift.Single().reason);
        Assert.Equal(before - Hat.GetOption(choice).Price, Count(ann, MoneyOf(Hat)));
    }

    private static int MoneyOf(ShopTable.ShopData row) => ((EMoneyType)row.SalePriceType).ToItemID();

    private ProtocolClient Shopper() => World.AddPlayer("Ann", account => account.AtLevel(30).Rich());

    private int Count(ProtocolClient player, int itemId) => With(player, account => account.Inventory.Count(itemId));
}
