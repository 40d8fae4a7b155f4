/*
 * Checks that a purchase is made only at the price the player was shown. Begin opens the windows
 * and then doubles the prices at the server, so a test starts with a client that knows outdated
 * ones. Buy sends one purchase by name and steps the game until its result is there; a first call
 * is refused with EC_FILE_UPDATED and brings the client up to date. AtShownPrice is tested with
 * actions that are made at one price and run at another.
 */
using System.Text;
using System.Text.Json.Nodes;
using Kiv.Client.Models;
using Kiv.Client.Net;
using Kiv.Protocol;
using Kiv.Server;
using Kiv.Tables;
using Kiv.Tables.Economy.Passes;
using Kiv.Tables.Economy.Shops;
using Kiv.Tables.Match;
using Kiv.Tables.Monster;
using Xunit;

namespace Kiv.Client.Tests.Net;

/// <summary>The host doubles all prices while the player has a window with the old ones open.</summary>
public sealed class PriceTests : NetTest, IUserNotifier
{
    [Theory]
    [InlineData("goods")]
    [InlineData("refresh")]
    [InlineData("sale")]
    [InlineData("discount")]
    [InlineData("premium")]
    [InlineData("points")]
    [InlineData("capsule")]
    [InlineData("chest")]
    [InlineData("package")]
    [InlineData("dice")]
    public void A_purchase_at_an_old_price_buys_nothing_and_the_next_one_pays_the_new_price(string purchase)
    {
        Assert.Equal(ErrorCode.EC_FILE_UPDATED, Buy(purchase));
        Assert.Equal(ErrorCode.EC_OK, Buy(purchase));
    }

    [Fact]
    public void A_window_that_still_shows_the_old_price_buys_nothing()
    {
        object[] requests =
        [
            new CSDailyShopRefresh(), new CSDrawDiscountRate(), new CSBuyBubblePoint(), new CSDrawShopGacha { gacha_type = PaidDraw() },
            new CSTreasureIslandChargeDice(),
        ];
        var (bought, refused) = (0, 0);
        // These actions are made while the client still knows the old prices, and run after the
        // purchases below have been refused and have updated it.
        var old = Array.ConvertAll(requests, Open);
        foreach (var purchase in new[] { "refresh", "discount", "points", "capsule", "dice" })
            Buy(purchase);
        Array.ForEach(old, static buy => buy());
        Assert.Equal((0, requests.Length), (bought, refused));
        // Actions made now carry the new prices: bought rises from 0 to 5, while refused stays at
        // the 5 of the old ones.
        Array.ForEach(Array.ConvertAll(requests, Open), static buy => buy());
        Assert.Equal((requests.Length, requests.Length), (bought, refused));

        Action Open(object request) => Facade.AtShownPrice(request, () => bought++, () => refused++);
    }

    [Fact]
    public void The_same_number_of_other_money_is_a_new_price()
    {
        // This refusal fetches the doubled price, so that the change of MoneyType below is the
        // only difference left.
        Buy("capsule");
        var tables = World.Server.Service<ServedTables>();
        tables.Replace<GachaTable>(Encoding.UTF8.GetString(tables.TextOf<GachaTable>()).Replace("\"MoneyType\":9", "\"MoneyType\":1"));
        Assert.Equal(ErrorCode.EC_FILE_UPDATED, Buy("capsule"));
    }

    [Fact]
    public void A_box_that_needs_more_points_has_a_new_price()
    {
        // Updates the client before the price is noted. Without this call, the doubled prices
        // alone would explain the refusal, and not the change from 100 to 200 points.
        Buy("points");
        var isBought = false;
        var buy = Facade.AtShownPrice(new CSOpenBubblePointBox { extra_bubble_point = 1 }, () => isBought = true);
        var tables = World.Server.Service<ServedTables>();
        // The search text has no spaces, which fits the compact JSON that DoublePrices wrote in
        // Begin; with another spelling Replace would change nothing.
        tables.Replace<ConfigBubblePassTable>(Encoding.UTF8.GetString(tables.TextOf<ConfigBubblePassTable>())
            .Replace("\"BubblePointToOpenBox\",\"IntValue\":100", "\"BubblePointToOpenBox\",\"IntValue\":200"));
        Buy("points");
        buy();
        Assert.False(isBought);
    }

    /// <summary>In the lobby, nobody waits for tables and packages. But a player who could use the screen now could buy twice.</summary>
    [Theory]
    [InlineData("goods")]
    [InlineData("package")]
    public void The_screen_is_blocked_from_the_press_to_the_result_of_a_purchase(string purchase)
    {
        Facade.BackgroundReplies = [MessageType.sc_check_file, MessageType.sc_package_box_data];
        // This purchase only fetches the new price. The next one goes through, and during its wait
        // a reply outside the background ones must be due.
        Buy(purchase);
        Buy(purchase, whileWaiting: () => Assert.NotEmpty(Facade.DueReplies.Except(Facade.BackgroundReplies)));
    }

    void IUserNotifier.ShowLine(string text, float seconds, bool isModal)
    {
    }

    void IUserNotifier.ShowBox(string text, Action? onClosed)
    {
    }

    protected override void Begin()
    {
        base.Begin();
        Facade.Notifier = this;
        World.Server.Run(static call => call.FindByNickname("Ann")!.AtLevel(40).Rich());
        Facade.SendCSSCShowBubblePass(new());
        Facade.SendCSSCPackageBoxData(new());
        Facade.SendCSSCDailyShopInfo(new());
        Facade.SendCSSCShowEventShop(new());
        var isDone = false;
        // Requests are answered in turn, so this last reply shows that the windows above are
        // filled, still with the old prices.
        Facade.SendCSSCDrawDiscountRate(new() { is_first = true }, _ => isDone = true);
        Game.Until(() => isDone);
        DoublePrices<ShopTable>();
        DoublePrices<DailyShopConfigTable>();
        DoublePrices<ConfigEventShopTable>();
        DoublePrices<ConfigBubblePassTable>();
        DoublePrices<GachaTable>();
        DoublePrices<MMCoreGachaTable>();
        DoublePrices<PackageBoxTable>();
        DoublePrices<InGameConfigTable>();
    }

    /// <summary>
    /// Some sends can report a failure as a code to a second callback instead of a reply; both set
    /// the result. An unknown name is treated as dice.
    /// </summary>
    private ErrorCode Buy(string purchase, Action? whileWaiting = null)
    {
        ErrorCode? result = null;
        _ = purchase switch
        {
            "goods" => Facade.SendCSSCShopBuy(new() { id = { Goods().ID }, subtype = { Goods().GetDefaultChoice() } }, reply => result = reply.result),
            "refresh" => Facade.SendCSSCDailyShopRefresh(new(), reply => result = reply.result),
            "sale" => Facade.SendCSSCBuyEventShop(
                new() { shop_id = DataManager.User.ServerData.EventShop.Value.products[0].shop_id }, reply => result = reply.result),
            "discount" => Facade.SendCSSCDrawDiscountRate(new(), reply => result = reply.result),
            "premium" => Facade.SendCSSCBuyPremiumBubblePass(
                new() { type = BubblePassStatus.BUBBLE_PASS_PREMIUM }, reply => result = reply.result, code => result = code),
            "points" => Facade.SendCSSCBuyBubblePoint(new() { count = 2 }, reply => result = reply.result, code => result = code),
            "capsule" => Facade.SendCSSCDrawGacha(new() { gacha_type = PaidDraw() }, reply => result = reply.result),
            "chest" => Facade.SendCSSCMMDrawShopGacha(new(), reply => result = reply.result),
            "package" => Facade.SendCSSCBuyPackageBox(new() { package_id = PackageBoxTable.Get()!.Rows[0].ID }, reply => result = reply.result),
            _ => Facade.SendCSSCTreasureIslandChargeDice(new() { charge_count = 1 }, reply => result = reply.result, code => result = code),
        };
        Game.Until(() =>
        {
            if (result == null)
                whileWaiting?.Invoke();
            return result != null;
        });
        return result!.Value;
    }

    private static ShopGachaType PaidDraw() => (ShopGachaType)GachaTable.Get()!.Rows.First(static row => row.FreeInterval == 0 && row.Price > 0).ID;

    private static ShopTable.ShopData Goods() => ShopTable.Get()!.Rows.First(static row => row.IsOnSale && row.GetOption(row.GetDefaultChoice()).Price > 0);

    private void DoublePrices<T>() where T : TableDataBase, new()
    {
        var tables = World.Server.Service<ServedTables>();
        var table = JsonNode.Parse(tables.TextOf<T>())!;
        Walk(table, isPrice: false);
        tables.Replace<T>(table.ToJsonString());

        // A name decides for the values in an array below it as well: Price [10, 20] becomes [20,
        // 40]. Where a row names its setting in ID, an IntValue of 100 under an ID such as
        // BoxPrice becomes 200.
        static void Walk(JsonNode? node, bool isPrice)
        {
            // ToArray copies the children first, since ReplaceWith changes the list or row that is
            // being walked. Null and values that are no int stay as they are.
            if (node is JsonArray list)
                foreach (var one in list.ToArray())
                    Walk(one, isPrice);
            else if (node is JsonObject row)
                foreach (var (name, value) in row.ToArray())
                    Walk(value, IsPrice(name) || (name == "IntValue" && IsPrice((string)row["ID"]!)));
            else if (isPrice && node is JsonValue number && number.TryGetValue(out int price))
                number.ReplaceWith(price * 2);
        }

        // Names with Type are left out, because such a number selects a kind, and doubling it
        // would select another.
        static bool IsPrice(string name) => (name.Contains("Price") || name.EndsWith("purchase_value")) && !name.Contains("Type");
    }
}
