/*
 * Handles the client's requests to see the season pass and to buy a better status, points or a box
 * for it. A purchase gets the pass through Unlocked, checks the request, charges the player and
 * only then changes the SeasonPass. Purchases of status or points then call PayRanks, which grants
 * the ranks that have become due. The replies describe the pass after these changes.
 */
using Kiv.Tables.Economy;
using static Kiv.Protocol.BubblePassStatus;

namespace Kiv.Server;

/// <summary>The purchases for the pass: premium, points, and boxes after the last rank.</summary>
internal static class PassSales
{
    private static readonly EBubblePassIds[] PlusTokens =
        [EBubblePassIds.kFreePassToken, EBubblePassIds.kVirirBoostToken, EBubblePassIds.kExpBoostToken, EBubblePassIds.kVirirLimitToken2];

    [Handler]
    private static SCShowBubblePass Show(Call call, CSShowBubblePass request)
    {
        // Even this read can change the account: when a new season has begun, Of stores a new pass
        // and sends what the old one still owed.
        var pass = SeasonPass.Of(call.Me);
        return new() { bubble_pass_info = pass.Describe(call), premium_price_info = PricesFor(call, pass) };
    }

    [Handler]
    private static SCBuyPremiumBubblePass BuyPremium(Call call, CSBuyPremiumBubblePass request)
    {
        var pass = Unlocked(call);
        // Relies on the order of the status values: only a step up is accepted, so nobody pays
        // twice for the same status.
        Refusal.Unless(request.type > pass.Status && request.type <= BUBBLE_PASS_PREMIUM_PLUS, EC_INVALID_UPGRADE_BUBBLE_PASS);
        // The prices must be read before the status changes, since PricesFor gives the lower
        // upgrade price to a pass that is already premium.
        var (prices, isPlus) = (PricesFor(call, pass), request.type == BUBBLE_PASS_PREMIUM_PLUS);
        var reply = new SCBuyPremiumBubblePass
        {
            money_info = call.Me.Inventory.Charge(EMoneyType.kDiamond, isPlus ? prices.premium_plus_real_price : prices.premium_real_price),
        };
        pass.Status = request.type;
        if (isPlus)
            reply.premium_plus_rewards.AddRange(PlusTokens.Select(token => LendForSeason(call.Me, (int)token)));
        // Comes after the new status is set, because PayRanks pays premium rewards only to a
        // premium pass.
        reply.bubble_pass_reward = pass.PayRanks(call.Me);
        reply.bubble_pass_info = pass.Describe(call);
        reply.premium_price_info = PricesFor(call, pass);
        return reply;
    }

    [Handler]
    private static SCBuyBubblePoint BuyPoints(Call call, CSBuyBubblePoint request)
    {
        var pass = Unlocked(call);
        Refusal.If(request.count < 1, EC_WRONG_ARGUMENT);
        Refusal.If(pass.PointsToTop(call) == 0, EC_BUBBLE_PASS_ALREADY_MAX_GRADE);
        // Keeps all bought points below or at the last rank, so that none of them spill into the
        // surplus.
        Refusal.If(request.count > pass.PointsToTop(call), EC_BUBBLE_POINT_OVER);
        var money = ChargeFor(call, request.count);
        pass.Add(call, request.count);
        return new() { money_info = money, bubble_pass_reward = pass.PayRanks(call.Me), bubble_pass_info = pass.Describe(call) };
    }

    [Handler]
    private static SCOpenBubblePointBox OpenBox(Call call, CSOpenBubblePointBox request)
    {
        var pass = Unlocked(call);
        var price = SeasonPass.Config(call).GetPointsPerBox();
        var missing = Math.Max(0, price - pass.Surplus);
        Refusal.If(pass.PointsToTop(call) > 0 || request.extra_bubble_point < missing, EC_NOT_ENOUGH_BUBBLE_POINT);
        var (money, prize) = (ChargeFor(call, missing), SeasonPass.DrawFromBox(call));
        // With a price of 100 and a surplus of 70, the player buys 30 and the surplus becomes 0.
        // With a surplus of 250, nothing is missing and 150 remain.
        pass.Surplus += missing - price;
        var reply = new SCOpenBubblePointBox { bubble_pass_info = pass.Describe(call), money_info = money };
        reply.rewards.AddRange(call.Me.Reward([prize]));

        // Sends the balance after the reward. The client takes this balance last, and the box may have contained the same kind of money.
        money.count = call.Me.Inventory.Count((EMoneyType)money.type);
        return reply;
    }

    private static SeasonPass Unlocked(Call call) =>
        call.Me.Reaches(EUnlockIdForContents.kBubblePass) ? SeasonPass.Of(call.Me) : throw new Refusal(EC_BUBBLE_PASS_LOCKED);

    private static PbMoneyInfo ChargeFor(Call call, int points)
    {
        var (money, price) = SeasonPass.Config(call).GetPointPrice(points);
        return call.Me.Inventory.Charge(money, price);
    }

    /// <summary>Players with a premium pass pay only the difference for the better one.</summary>
    private static PbPremiumPriceInfo PricesFor(Call call, SeasonPass pass)
    {
        // If premium costs 10 and plus 15, a premium player pays 5 for plus, while the display
        // price stays 15.
        var (premium, plus) = SeasonPass.Config(call).GetPremiumPrices();
        return new()
        {
            price_type = ShopPriceType.SPT_DIAMOND, premium_display_price = premium, premium_real_price = premium,
            premium_plus_display_price = plus, premium_plus_real_price = pass.IsPremium ? plus - premium : plus,
        };
    }

    private static PbAddedItem LendForSeason(Account account, int itemId)
    {
        // The count is set, not increased, so a token already held stays at one and expires with
        // the season.
        var holding = account.Inventory.Edit(itemId);
        (holding.Count, holding.Expires) = (1, account.Call.Calendar.PassSeason.End);
        var added = new PbAddedItem { item = account.Inventory.Describe(itemId) };
        added.item.count_delta = 1;
        return added;
    }
}
