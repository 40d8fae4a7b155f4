/*
 * Sends the partner requests and keeps the partner state in the friend and user models. Small
 * lambdas reduce a reply to the one value the caller needs, or to a plain signal. Text from the
 * player goes through HideBannedWords before it is sent. Proposing and changing the ring share
 * PayForRing, which settles the money first and the inventory second. The state also changes
 * without a request, when an SCPartnerNotification arrives.
 */
using Kiv.Tables;
using Kiv.Tables.Economy;
using Kiv.Tables.Economy.Clubs;
using static Kiv.Protocol.SCShowPartner;

namespace Kiv.Client.Net;

// Partners: proposals, rings, greetings and separations.
public sealed partial class KivGameServerManager
{
    /// <summary>
    /// The handler needs the request as well, because it takes from target_open_id whose partner
    /// the reply describes.
    /// </summary>
    public IDisposable SendCSSCShowPartner(CSShowPartner request, Action<SCShowPartner>? onReply = null) =>
        Ask(request, onReply, reply => HandleCSSCShowPartner(request, reply));

    public IDisposable SendRequestSetShownPartner(Action<SCSetShownPartner>? onReply = null) => Ask(new CSSetShownPartner(), onReply);

    public IDisposable SendRequestProposePartner(
        string loginIdToPropose, int ringId, string proposeMessage, Action<ProposeInfo?>? onSucceeded = null, Action<ErrorCode>? onFailed = null) =>
        Attempt<SCProposePartner>(
            new CSProposePartner { target_open_id = loginIdToPropose, ring_id = ringId, love_letter = HideBannedWords(proposeMessage) },
            reply => onSucceeded?.Invoke(reply.send_propose), onFailed, reply => PayForRing(ringId, reply.money_result, reply.ring_info));

    public IDisposable SendRequestCancelPropose(Action? onSucceeded = null, Action<ErrorCode>? onFailed = null) =>
        Attempt<SCCancelPropose>(new CSCancelPropose(), _ => onSucceeded?.Invoke(), onFailed);

    /// <summary>
    /// Writes no model itself. The friend model's PartnerInfo is set when the notification about
    /// the partnership arrives.
    /// </summary>
    public IDisposable SendRequestAnswerPropose(string proposeId, bool accept, Action<PartnerInfo?>? onSucceeded = null, Action<ErrorCode>? onFailed = null) =>
        Attempt<SCAnswerPropose>(
            new CSAnswerPropose { propose_id = proposeId, answer = accept ? InviteAnswer.INVITE_ACCEPT : InviteAnswer.INVITE_REFUSE_BY_USER },
            reply => onSucceeded?.Invoke(reply.partner_info), onFailed);

    public IDisposable SendRequestChangePartnerRing(int ringId, string userMessage, Action<PartnerInfo?>? onSucceeded = null,
        Action<ErrorCode>? onFailed = null) =>
        Attempt<SCChangePartnerRing>(new CSChangePartnerRing { ring_id = ringId, msg = HideBannedWords(userMessage) },
            reply => onSucceeded?.Invoke(reply.partner_info), onFailed, reply => PayForRing(ringId, reply.money_result, reply.ring_info));

    public IDisposable SendRequestChangePartnerGreeting(string greetingMessage, Action<PartnerInfo?>? onSucceeded = null, Action<ErrorCode>? onFailed = null) =>
        Attempt<SCChangePartnerGreeting>(new CSChangePartnerGreeting { greeting = HideBannedWords(greetingMessage) }, reply =>
            onSucceeded?.Invoke(reply.partner_info), onFailed);

    public IDisposable SendRequestDivorcePartner(Action? onSucceeded = null, Action<ErrorCode>? onFailed = null) =>
        Attempt<SCDivorcePartner>(new CSDivorcePartner(), _ => onSucceeded?.Invoke(), onFailed, _ =>
        {
            // Does nothing if the player's own profile isn't loaded. The edit happens inside a
            // held profile, so the cache is told about it in the next step.
            DataManager.Profiles.CustomData.GetMyProfile()?.partner_profile = null;
            CachedProfiles.Renotify();
            DataManager.Friend.CustomData.PartnerInfo.Value = null;
        });

    /// <summary>
    /// Can be called with any reply, so it checks the result itself. Otherwise a failed reply
    /// without send_propose would be read as "no proposal sent".
    /// </summary>
    public void HandleCSSCShowPartner(CSShowPartner request, SCShowPartner reply)
    {
        if (reply.result != ErrorCode.EC_OK)
            return;
        DataManager.Friend.CustomData.HasAnyProposeSent.Value = reply.send_propose != null;
        // MyPartnerInfo describes the player alone, so a reply about somebody else's partner must
        // not overwrite it. For the player, a null partner_info clears it.
        if (DataManager.User.IsMe(request.target_open_id))
            DataManager.User.ServerData.MyPartnerInfo.Value = reply.partner_info;
    }

    [PacketBind(MessageType.sc_partner_notification)]
    private void OnPacketReceived(SCPartnerNotification message)
    {
        DataManager.Friend.CustomData.PartnerInfo.Value = message.accomplished ? message.partner_friend_info : null;
        // Otherwise the lobby would go on to celebrate the days of a partnership that has ended.
        if (!message.accomplished)
            DataManager.User.ServerData.MyPartnerInfo.Value = null;
        // Comes after the partner fields, so code that reacts to it finds them already updated.
        DataManager.User.CustomData.PartnerChanged.Value = message.accomplished;
    }

    /// <summary>
    /// If the player didn't own the ring, the request has also bought it. Uses the balance from the server, or subtracts the table's price
    /// if the reply has none.
    /// </summary>
    private static void PayForRing(int ringId, PbMoneyInfo? balance, PbAddedItem? ring)
    {
        // Ownership has to be checked before UpdateItem below, which stores the new ring and would
        // make it look as if the player had owned it all along. A ring that is missing from
        // SocialItems and one with a count of 0 both count as not owned. An owned ring costs
        // nothing.
        if (balance != null)
            UpdateUserMoney(balance.type, balance.count);
        else if (DataManager.Inventory.CustomData.SocialItems.Value.GetValueOrDefault(ringId) is not { item_count: > 0 })
            UpdateUserMoneyAfterRingPayment(ringId);
        DataManager.Inventory.UpdateItem(ring);
    }

    private static void UpdateUserMoneyAfterRingPayment(int ringId)
    {
        // An unknown ring or a price in any other currency leaves the balance as it is.
        if (PartnerItemTable.GetTableRow(ringId) is not { } ring
            || (EMoneyType)ring.MoneyType is not (EMoneyType.kVirir or EMoneyType.kCash or EMoneyType.kDiamond))
            return;
        // A balance of 500 and a price of 300 leave 200. With a balance of 200 the result would be
        // -100, and the balance isn't touched.
        var left = DataManager.User.GetMoneyQuantity((EMoneyType)ring.MoneyType) - ring.Price;
        // The table's number is read as EMoneyType in the check and as ShopPriceType here, so the
        // two enums must agree on these three currencies.
        if (left >= 0)
            UpdateUserMoney((ShopPriceType)ring.MoneyType, left);
    }
}
