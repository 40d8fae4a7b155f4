/*
 * Sends changes of the account's settings to the server and mirrors the accepted ones in
 * DataManager.Preferences. Steps given as onOk rely on a successful reply, while those given as
 * onAny check the result themselves, because some errors also matter to the model or the player.
 * The two public handlers store the settings and the ignore list, and they serve both the single
 * requests here and the group of requests after the login. Other services, such as abuse reports
 * and coupons, just pass the reply to the caller.
 */
using Kiv.Tables.Config;

namespace Kiv.Client.Net;

// The account's settings, and small services.
public sealed partial class KivGameServerManager
{
    public IDisposable SendCSSCQAInformation(Action<SCQAInformation>? onSucceed, Action<ErrorCode>? onFailed = null) =>
        Attempt(new CSQAInformation(), onSucceed, onFailed);

    public IDisposable SendCSSCSetLanguageType(CSSetLanguageType request, Action<SCSetLanguageType>? onReply) => Ask(request, onReply);

    /// <summary>
    /// The macro that is stored comes from the request, once the server has accepted it. A refused
    /// one leaves the model unchanged.
    /// </summary>
    public IDisposable SendCSSCSetChatMacro(CSSetChatMacro request, Action<SCSetChatMacro>? onReply) =>
        Ask(request, onReply, onOk: _ => DataManager.Preferences.AddChatMacro(request.chat_macro));

    public IDisposable SendCSSCSetInviteRefuseMsg(CSSetInviteRefuseMsg request, Action<SCSetInviteRefuseMsg>? onReply) =>
        Ask(request, onReply, onOk: _ => DataManager.Preferences.AddRefusalMessage(request.idx, request.refuse_message));

    public IDisposable SendCSSCGetUserSettingInfo(CSGetUserSettingInfo request, Action<SCGetUserSettingInfo>? onReply) =>
        Ask(request, onReply, onAny: reply => HandleCSSCGetUserSettingInfo(request, reply));

    public void HandleCSSCGetUserSettingInfo(CSGetUserSettingInfo request, SCGetUserSettingInfo reply)
    {
        // Leaves before the resets below, so a reply without options doesn't empty the macros and
        // refusal messages.
        if (reply.option_info is not { } options)
            return;
        var (model, settings) = (DataManager.Preferences, DataManager.Preferences.ServerData);
        // The ShouldSerialize checks tell an omitted field from one that was sent as false. If
        // can_friend is sent as false, the setting is turned off; if it is omitted, the old value
        // stays.
        if (options.ShouldSerializecan_friend())
            settings.CanBeFriendInvitee.Value = options.can_friend;
        if (options.ShouldSerializecan_invite())
            settings.CanBePartyInvitee.Value = options.can_invite;
        if (options.ShouldSerializecan_show_profile())
            settings.AllowsProfile.Value = options.can_show_profile;
        // Macros and refusal messages are replaced as a whole. Without the resets, entries from an
        // earlier reply would remain, and an empty list from the server couldn't clear them.
        model.CustomData.ChatMacro.Reset();
        options.chat_macro.ForEach(model.AddChatMacro);
        model.CustomData.RefusalMessages.Reset();
        options.invite_refuse_message.ForEach(refusal => model.AddRefusalMessage(refusal.idx, refusal.text));
        if (options.ShouldSerializeneed_secondary_pass())
            settings.NeedSecondaryPass.Value = options.need_secondary_pass;
        if (options.ShouldSerializesecondary_pass_lock())
            settings.SecondaryPassLock.Value = options.secondary_pass_lock;
        // Push settings are merged instead: a category that the reply doesn't mention keeps its
        // value.
        foreach (var push in options.server_push_infos)
            settings.ServerPushEnableDict.Value[push.category] = push.on_off;
    }

    public IDisposable SendCSSCSetIgnoreUser(CSSetIgnoreUser request, Action<SCSetIgnoreUser>? onReply) => Ask(request, onReply, onAny: reply =>
    {
        // Stores the entry only if the reply is OK and names a user. The key is the open id, which
        // SendCSSCClearIgnoreUser later uses to remove it. A full list is the only error that is
        // shown here; others are left to the caller.
        if (reply is { result: ErrorCode.EC_OK, ignore_info: { openid: { } openId } ignored })
            DataManager.Preferences.ServerData.ChatUserBlacklist.Value[openId] = ignored;
        else if (reply.result == ErrorCode.EC_FULL_IGNORE_LIST)
            Notifier.ShowLine(I18N.Format("CHATTING:MSG_CANNOT_BLACKLIST_MORE", ConfigGlobalTable.GetInt("Chat:UserIgnoreLimit")));
    });

    public IDisposable SendCSSCGetIgnoreUserList(CSGetIgnoreList request, Action<SCGetIgnoreList>? onReply) =>
        Ask(request, onReply, onAny: reply => HandleCSSCGetIgnoreUserList(request, reply));

    public void HandleCSSCGetIgnoreUserList(CSGetIgnoreList request, SCGetIgnoreList reply)
    {
        // A failed reply must not get through, because its list, which may be empty, would replace
        // the whole blacklist.
        if (reply.result == ErrorCode.EC_OK)
            DataManager.Preferences.ReplaceChatBlacklist(reply.ignore_list);
    }

    public IDisposable SendCSSCClearIgnoreUser(CSClearIgnoreUser request, Action<SCClearIgnoreUser>? onReply) =>
        Ask(request, onReply, onOk: _ => DataManager.Preferences.ServerData.ChatUserBlacklist.Value.Remove(request.target_open_id));

    public IDisposable SendCSSCChangeSecondaryPass(CSChangeSecondaryPass request, Action<SCChangeSecondaryPass>? onReply) =>
        Ask(request, onReply, onAny: reply =>
        {
            // Comes before the check for EC_OK because the lock is reported as an error code.
            NoteSecondaryPassLock(reply.result);
            // An empty changed_pass sets NeedSecondaryPass to true, and any other text sets it to
            // false. If the reply omits the field, the setting stays as it is.
            if (reply.result == ErrorCode.EC_OK && reply.ShouldSerializechanged_pass())
                DataManager.Preferences.ServerData.NeedSecondaryPass.Value = reply.changed_pass.Length == 0;
        });

    public IDisposable SendCSSCCheckSecondaryPass(CSCheckSecondaryPass request, Action<SCCheckSecondaryPass>? onReply) =>
        Ask(request, onReply, onAny: reply => NoteSecondaryPassLock(reply.result));

    public IDisposable SendCSSCReportAbuse(CSReportAbuse request, Action<SCReportAbuse>? onReply) => Ask(request, onReply);

    /// <summary>
    /// Takes no callback: the result is visible only through CreditPoint in the user model.
    /// </summary>
    public IDisposable SendCSSCGetCreditPoint() =>
        Request<SCGetCreditPoint>(new CSGetCreditPoint(), null, onOk: static reply => DataManager.User.ServerData.CreditPoint.Value = reply.credit_point);

    public IDisposable SendCSSCRedeemCoupon(CSRedeemCoupon request, Action<SCRedeemCoupon>? onReply) => Ask(request, onReply);

    public IDisposable SendCSPromotionReward(CSPromotionReward request, Action<SCPromotionReward>? onReply) => Ask(request, onReply);

    public IDisposable SendCSSCSetServerPush(CSSetServerPush request, Action<SCSetServerPush>? onReply) => Ask(request, onReply);

    /// <summary>
    /// Only sets the lock. Another result doesn't lift it, but HandleCSSCGetUserSettingInfo takes
    /// over whatever lock state the server sends.
    /// </summary>
    private static void NoteSecondaryPassLock(ErrorCode result)
    {
        if (result == ErrorCode.EC_SECONDARY_PASS_LOCK)
            DataManager.Preferences.SetSecondaryPassLock();
    }
}
