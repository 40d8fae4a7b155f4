/*
 * Requests timed events, the match schedule, season events, time rewards and the treasure island,
 * and writes the replies into the models of DataManager. A caller learns the outcome through its
 * own callbacks, while the rest of the client follows the models or TimedEventUpdated. Rewards go
 * into DataManager.Inventory. The timed event methods share the families in User.CustomData: a
 * data reply fills them, a show reply reloads one, and a reward reply replaces a single event in
 * one. The public Handle methods can be called with a reply from elsewhere, so those that depend
 * on success check the result themselves.
 */
using Kiv.Tables;

namespace Kiv.Client.Net;

// Everything that is offered for a limited time: events, the modes of the day, the reward for waiting, and the treasure island.
public sealed partial class KivGameServerManager
{
    /// <summary>Raised after changes to timed events. Their fields don't notify anyone, because the events are changed in place.</summary>
    public event Action? TimedEventUpdated;

    public IDisposable SendCSSCTimedEventData(Action<SCTimedEventData>? onSucceed = null, Action<ErrorCode>? onFailed = null)
    {
        var request = new CSTimedEventData();
        // TimedEventUpdated is raised here and not in HandleCSSCTimedEventData, so code that calls
        // that handler directly has to tell the screens itself. HandleCSSCTimedEventShow does
        // raise it.
        return Attempt<SCTimedEventData>(request, reply =>
        {
            onSucceed.SafeInvoke(reply);
            TimedEventUpdated.SafeInvoke();
        }, onFailed, reply => HandleCSSCTimedEventData(request, reply));
    }

    public IDisposable SendCSSCTimedEventShow(CSTimedEventShow request, Action<SCTimedEventShow>? onSucceed = null, Action<ErrorCode>? onFailed = null) =>
        Attempt(request, onSucceed, onFailed, reply => HandleCSSCTimedEventShow(request, reply));

    public IDisposable SendCSSCTimedEventReward(CSTimedEventReward request, Action<SCTimedEventReward>? onSucceed = null, Action<ErrorCode>? onFailed = null) =>
        Attempt(request, onSucceed, onFailed, reply =>
        {
            DataManager.Inventory.UpdateItems(reply.rewards);
            // The reply names only the event, not its family, so the family comes from the type in
            // the request. Without progress in the reply, or without a family for this type, the
            // lists stay as they are, but the items are still added. With progress for event 12,
            // the held entry whose event_id is 12 is swapped for the new one.
            if (reply.event_reward_info is { } progress)
                DataManager.User.CustomData.GetHotTimeInfo(request.timed_event_type)?.List.ReplaceFirst(held => held.event_id == progress.event_id, progress);
            TimedEventUpdated.SafeInvoke();
        }, ShowFailure);

    public IDisposable SendCSSCEventCenterData(Action<SCEventCenterData>? onSucceed = null, Action<ErrorCode>? onFailed = null)
    {
        var request = new CSEventCenterData();
        // The only path to onFailed is a dropped request, which reports SessionClosed. An error
        // code inside a reply is not passed to it.
        return Request(request, onSucceed, reply => HandleCSSCEventCenterData(request, reply), onDropped: () => onFailed?.Invoke(SessionClosed));
    }

    public IDisposable SendRequestMatchSchedule(Action<SCMatchSchedule>? onSucceed = null, Action<ErrorCode>? onFailed = null) =>
        Request(new CSMatchSchedule(), onSucceed, DataManager.User.SetMatchSchedule, onDropped: () => onFailed?.Invoke(SessionClosed));

    public IDisposable SendCSSCSeasonEventInfo(CSSeasonEventInfo request, Action<SCSeasonEventInfo>? onReply = null) =>
        Ask(request, onReply, reply => DataManager.Season.ServerData.SeasonEventInfo.Value = reply);

    public IDisposable SendCSSCSeasonEventReward(CSSeasonEventReward request, Action<SCSeasonEventReward>? onReply = null) => Ask(request, onReply, reply =>
    {
        DataManager.Inventory.UpdateItems(reply.rewards);
        // Changing a field inside the stored reply doesn't assign Value, so Renotify must follow
        // or observers would not learn that the reward was taken.
        DataManager.Season.ServerData.SeasonEventInfo.Value.is_rewarded = true;
        DataManager.Season.ServerData.SeasonEventInfo.Renotify();
    }, ShowFailure);

    public IDisposable SendCSSCShowTimeReward(CSShowTimeReward request, Action<SCShowTimeReward>? onSucceed = null, Action<ErrorCode>? onFailed = null) =>
        Attempt(request, onSucceed, onFailed, reply => HandleCSSCShowTimeReward(request, reply));

    public IDisposable SendCSSCGetTimeReward(CSGetTimeReward request, Action<SCGetTimeReward>? onReply = null) => Ask(request, onReply, reply =>
    {
        DataManager.Inventory.UpdateItems(reply.rewards);
        // An optional field that the server left out reads as 0. Without this check such a reply
        // would set the time of the last reward back to 0.
        if (reply.ShouldSerializelast_received_ts())
            DataManager.User.ServerData.LastTimeBoxRewardTime.Value = reply.last_received_ts;
    });

    /// <summary>Updates the dice after a refusal too, because the reply still contains them.</summary>
    public IDisposable SendCSSCTreasureIslandEnter(Action<SCTreasureIslandEnter>? onReply = null) =>
        Ask(new CSTreasureIslandEnter(), onReply, onAny: static reply =>
        {
            // Both dice fields are optional and are checked one by one. A reply with only a
            // recharge time keeps the count: 5 dice stay 5 instead of becoming 0.
            if (reply.ShouldSerializecurrent_dice_count())
                DataManager.User.ServerData.DiceCount.Value = reply.current_dice_count;
            if (reply.ShouldSerializenext_recharge_ts())
                DataManager.User.ServerData.DiceNextUpdateTimestamp.Value = reply.next_recharge_ts;
            DataManager.Inventory.UpdateItems(reply.rewards);
        });

    public IDisposable SendCSSCTreasureIslandEnterLand(Action<SCTreasureIslandEnterLand>? onReply = null) => Ask(new CSTreasureIslandEnterLand(), onReply);

    public IDisposable SendCSSCTreasureIslandRollDice(Action<SCTreasureIslandRollDice>? onSucceed = null, Action<ErrorCode>? onFailed = null) =>
        Attempt(new CSTreasureIslandRollDice(), onSucceed, onFailed, reply => DataManager.Inventory.UpdateItems(reply.rewards));

    public IDisposable SendCSSCTreasureIslandSelectKey(Action<SCTreasureIslandSelectKey>? onSucceed = null, Action<ErrorCode>? onFailed = null) =>
        Attempt(new CSTreasureIslandSelectKey(), onSucceed, onFailed, reply => DataManager.Inventory.UpdateItems(reply.rewards), ShowFailure);

    public IDisposable SendCSSCTreasureIslandChargeDice(
        CSTreasureIslandChargeDice request, Action<SCTreasureIslandChargeDice>? onSucceed = null, Action<ErrorCode>? onFailed = null) =>
        Attempt(request, onSucceed, onFailed, reply =>
        {
            // The pattern covers all three price types, and cur_money must be present too. The
            // amount is the new balance and not the price, so it replaces the old one. The cast
            // relies on ShopPriceType and EMoneyType using the same numbers for these currencies.
            if (reply.ShouldSerializecur_money() && reply.price_type is ShopPriceType.SPT_DIAMOND or ShopPriceType.SPT_CASH or ShopPriceType.SPT_VIRIR)
                DataManager.User.UpdateMoney((EMoneyType)reply.price_type, reply.cur_money);
        }, reply =>
        {
            // Two refusals have their own texts, and any other code falls through to the general
            // message of ShowFailure.
            if (reply.result == ErrorCode.EC_TREASURE_DICE_FULL)
                Notifier.ShowLine(I18N.Get("TREASURE:MSG_PURCHASE_DICE_ERROR_1"));
            else if (reply.result == ErrorCode.EC_TREASURE_NOT_ENOUGH_MONEY)
                Notifier.ShowLine(I18N.Get("TREASURE:MSG_PURCHASE_DICE_ERROR_2"));
            else
                ShowFailure(reply);
        });

    /// <summary>
    /// Replaces the lists of all three families at once. A refused reply leaves them untouched, so
    /// the events already loaded stay visible.
    /// </summary>
    public void HandleCSSCTimedEventData(CSTimedEventData request, SCTimedEventData reply)
    {
        if (reply.result != ErrorCode.EC_OK)
            return;
        var user = DataManager.User.CustomData;
        Fill(user.AttendanceData, reply.attend_event_datas);
        Fill(user.HotTimeData, reply.hottime_event_datas);
        Fill(user.RotationSkillData, reply.rotation_skill_datas);

        // Each family gets its own list but the same refresh time, because the reply has only one
        // next_refresh_ts for all of them.
        void Fill(HotTimeData family, List<PbTimedEventData> events) => (family.List, family.NextUpdate) = (events, reply.next_refresh_ts);
    }

    /// <summary>
    /// Reloads the one family that the request asked for. A refusal or a type without a family ends
    /// the method before anything changes, and no event is raised.
    /// </summary>
    public void HandleCSSCTimedEventShow(CSTimedEventShow request, SCTimedEventShow reply)
    {
        if (reply.result != ErrorCode.EC_OK || DataManager.User.CustomData.GetHotTimeInfo(request.timed_event_type) is not { } progress)
            return;
        progress.List = reply.event_reward_infos;
        // The new list starts as not yet notified, and LastUpdate takes the server's clock rather
        // than the device's. The event comes last, so that listeners find all three fields
        // renewed.
        progress.IsUpdateNotified = false;
        progress.LastUpdate = ServerTime.UtcNow.ToTimestamp();
        TimedEventUpdated.SafeInvoke();
    }

    /// <summary>
    /// Stores the whole reply without looking at its result, so a reader of EventCenterData can't
    /// take a stored value as proof of success.
    /// </summary>
    public void HandleCSSCEventCenterData(CSEventCenterData request, SCEventCenterData reply) => DataManager.User.CustomData.EventCenterData.Value = reply;

    /// <summary>
    /// Writes the same LastTimeBoxRewardTime as SendCSSCGetTimeReward, but adds no items. A reply
    /// without a time keeps the known one.
    /// </summary>
    public void HandleCSSCShowTimeReward(CSShowTimeReward request, SCShowTimeReward reply)
    {
        if (reply.result == ErrorCode.EC_OK && reply.ShouldSerializelast_received_ts())
            DataManager.User.ServerData.LastTimeBoxRewardTime.Value = reply.last_received_ts;
    }
}
