using Kiv.Tables;
using Kiv.Tables.Economy.Passes;
using R3;

namespace Kiv.Client.Net;

// The season pass, and bingo.
public sealed partial class KivGameServerManager
{
    /// <summary>Shows the rewards. If null, the player receives them without a screen.</summary>
    public IPassRewardPresenter? PassRewardPresenter { get; set; }

    private static BubblePassData.ServerDataDef Pass => DataManager.BubblePass.ServerData;

    /// <summary>
    /// Sorts premium rewards first, and then by the rank that gives them. Rewards that belong to no rank come before all others.
    /// </summary>
    public static List<PbAddedItem> GetSortedRewards(PbBubblePassReward? reward, PbBubblePass previous, PbBubblePass current)
    {
        var ranks = RewardBubblePassTable.Get()?.Rows.OrderBy(row => row.Grade).ToList() ?? [];
        var places = new Dictionary<int, (bool IsNormal, int Rank)>();
        foreach (var rank in ranks.Where(row => row.Grade > previous.last_premium_complete && row.Grade <= current.last_premium_complete))
            rank.GetPremiumRewards().ForEach(item => places.TryAdd(item.ItemID, (false, rank.Grade)));
        foreach (var rank in ranks.Where(row => row.Grade > previous.last_normal_complete && row.Grade <= current.last_normal_complete))
            places.TryAdd(rank.RewardItemID1, (true, rank.Grade));
        // The table lists free diamonds, but the server sends them as ordinary diamonds.
        if (places.TryGetValue(EMoneyType.kFreeDiamond.ToItemID(), out var place))
            places.TryAdd(EMoneyType.kDiamond.ToItemID(), place);
        return [.. (reward?.rewards ?? []).OrderBy(added => places.GetValueOrDefault(added.item?.item_id ?? -1))];
    }

    public IDisposable SendCSSCShowBubblePass(CSShowBubblePass request, Action<SCShowBubblePass>? onSucceed = null, Action<ErrorCode>? onFailed = null) =>
        Attempt(request, onSucceed, onFailed, HandleReplyCSSCShowBubblePass);

    /// <param name="onSucceed">Runs after the player has closed the rewards. The same holds for buying points.</param>
    public IDisposable SendCSSCBuyPremiumBubblePass(
        CSBuyPremiumBubblePass request, Action<SCBuyPremiumBubblePass>? onSucceed = null, Action<ErrorCode>? onFailed = null) =>
        Attempt<SCBuyPremiumBubblePass>(request, reply =>
        {
            if (!DataManager.BubblePass.IsPremium)
                DataManager.Quest.CustomData.DailyQuestContext.Value.IsDirty = true;
            Pass.PriceInfo.Value = reply.premium_price_info ?? Pass.PriceInfo;
            PayForPass(reply.money_info);
            DataManager.Inventory.UpdateItems(reply.premium_plus_rewards);
            Present(AdvancePass(reply.bubble_pass_info, reply.bubble_pass_reward), isPurchase: true, () => onSucceed.SafeInvoke(reply));
        }, onFailed, onAny: ShowFailure);

    public IDisposable SendCSSCBuyBubblePoint(CSBuyBubblePoint request, Action<SCBuyBubblePoint>? onSucceed = null, Action<ErrorCode>? onFailed = null) =>
        Attempt<SCBuyBubblePoint>(request, reply =>
        {
            PayForPass(reply.money_info);
            Present(AdvancePass(reply.bubble_pass_info, reply.bubble_pass_reward), isPurchase: false, () => onSucceed.SafeInvoke(reply));
        }, onFailed, onAny: reply =>
        {
            if (reply.result == ErrorCode.EC_SHOP_NOT_ENOUGH_DIAMOND)
                Notifier.ShowLine(I18N.Get("SHOP:MSG_PURCHASE_FAIL_MONEY"), isModal: true);
            else
                ShowFailure(reply);
        });

    public IDisposable SendCSSCOpenBubblePointBox(CSOpenBubblePointBox request, Action<SCOpenBubblePointBox>? onReply = null) => Ask(request, onReply, reply =>
    {
        Pass.BubblePassInfo.Value = reply.bubble_pass_info ?? Pass.BubblePassInfo;
        DataManager.Inventory.UpdateItems(reply.rewards);
        DataManager.User.UpdateMoney(reply.money_info);
    });

    public IDisposable SendCSSCBingoInfo(CSBingoInfo request, Action<SCBingoInfo>? onReply = null) => Ask(request, onReply);

    public IDisposable SendCSSCBingoPlay(CSBingoPlay request, Action<SCBingoPlay>? onReply = null) => Ask(request, onReply);

    public IDisposable SendCSSCBingoClear(CSBingoClear request, Action<SCBingoClear>? onReply = null) => Ask(request, onReply);

    public IDisposable SendCSSCBingoBuyTicket(CSBingoBuyTicket request, Action<SCBingoBuyTicket>? onReply = null) => Ask(request, onReply);

    public IDisposable SendCSSCBingoReset(CSBingoReset request, Action<SCBingoReset>? onReply = null) => Ask(request, onReply);

    public void HandleReplyCSSCShowBubblePass(SCShowBubblePass reply)
    {
        if (reply.result != ErrorCode.EC_OK)
            return;
        Pass.BubblePassInfo.Value = reply.bubble_pass_info ?? new PbBubblePass();
        Pass.PriceInfo.Value = reply.premium_price_info ?? new PbPremiumPriceInfo();
    }

    [PacketBind(MessageType.sc_bubble_pass_notification)]
    private void OnPacketReceived(SCBubblePassNotification message)
    {
        var wasPremium = DataManager.BubblePass.IsPremium;
        var step = AdvancePass(message.bubble_pass_info, message.bubble_pass_reward);
        // The price of the upgrade depends on the current pass, so the client requests it again.
        if (step.Previous.status != step.Current.status)
            SendCSSCShowBubblePass(new CSShowBubblePass());
        // A pass only loses its premium status when a new season begins. Then there is nothing to show.
        if (wasPremium && !DataManager.BubblePass.IsPremium)
            return;
        if (step.Previous.status < step.Current.status)
            Present(step, isPurchase: true, null);
        Present(step, isPurchase: false, null);
    }

    private static void PayForPass(PbMoneyInfo? balance)
    {
        if (balance != null)
            UpdateUserMoney(balance.type, balance.count);
    }

    /// <summary>Applies the rewards now and not when they are shown. Their counts are totals, which could be out of date by then.</summary>
    private static PassStep AdvancePass(PbBubblePass? pass, PbBubblePassReward? reward)
    {
        var previous = Pass.BubblePassInfo.Value;
        Pass.BubblePassInfo.Value = pass ??= previous;
        DataManager.Inventory.UpdateItems(reward?.rewards ?? []);
        return new PassStep(previous, pass, GetSortedRewards(reward, previous, pass));
    }

    private void Present(PassStep step, bool isPurchase, Action? onClose)
    {
        var once = Disposable.Create(() => onClose?.Invoke());
        if (PassRewardPresenter == null)
            once.Dispose();
        else if (isPurchase)
            PassRewardPresenter.CreatePopupPremiumPassPurchase(step.Previous, step.Current, step.Rewards, once.Dispose);
        else
            PassRewardPresenter.CreatePopupPassRankUp(step.Previous, step.Current, step.Rewards, once.Dispose);
    }

    private sealed record PassStep(PbBubblePass Previous, PbBubblePass Current, List<PbAddedItem> Rewards);
}
