using R3;

namespace Kiv.Client.Net;

// What players leave on each other's profiles, such as articles, flowers and praise, and the files that profiles show.
public sealed partial class KivGameServerManager
{
    /// <param name="targetOpenId">An empty id means the player's own board. The same holds for writing and changing articles.</param>
    public IDisposable SendRequestArticleList(string? targetOpenId, int pageNumber, Action<ErrorCode>? onResult = null) => Ask<SCArticleList>(
        new CSArticleList { target_open_id = targetOpenId.ReplaceIfNullOrEmpty(null), include_notice = true, page_number = pageNumber },
        reply => onResult?.Invoke(reply.result),
        reply => DataManager.Profiles.ServerData.ReceivedArticleList.Value = reply);

    public IDisposable SendRequestCreateArticle(string? targetOpenId, string content, Action<SCCreateArticle>? onReply = null) =>
        Ask(new CSCreateArticle { target_open_id = targetOpenId.ReplaceIfNullOrEmpty(null), content = content }, onReply, onAny: RecheckMaintenance);

    public IDisposable SendRequestUpdateArticle(string? targetOpenId, long articleId, ArticleUpdateType type, Action<SCUpdateArticle>? onReply = null) =>
        Ask(new CSUpdateArticle { target_open_id = targetOpenId.ReplaceIfNullOrEmpty(null), target_article_index = articleId, type = type }, onReply);

    public IDisposable SendRequestSendFlower(string targetID, CSSendFlower request, Action<SCSendFlower>? onReply = null) => Ask(request, onReply, reply =>
    {
        DataManager.Inventory.UpdateItem(reply.flower_info);
        if (reply.ShouldSerializefree_flower_count())
            DataManager.Inventory.ServerData.FreeFlowerCount.Value = reply.free_flower_count;
        if (reply.ShouldSerializetarget_charisma() && CachedProfiles.Value.GetValueOrDefault(targetID)?.social_data is { } social)
        {
            social.charisma = reply.target_charisma;
            CachedProfiles.Renotify();
        }
    }, reply =>
    {
        DataManager.Profiles.CustomData.LastUserSentFlower.Value = targetID;
        DataManager.Profiles.ServerData.LastReceivedSendFlower.Value = reply;
    });

    public IDisposable SendRequestBuyFlower(CSBuyFlower request, Action<SCBuyFlower>? onReply = null) => Ask(request, onReply, reply =>
    {
        DataManager.Inventory.UpdateItem(reply.flower_info);
        DataManager.User.UpdateMoney(reply.money_result);
    });

    public IDisposable SendRequestGiftHistory(CSGiftHistory request, Action<SCGiftHistory>? onReply = null) => Ask(request, onReply, onAny: ShowFailure);

    /// <summary>Sends a request only if the player may have received free flowers since the last one.</summary>
    public IDisposable EnsureFreeFlowerUpToDate(Action? onSucceed, Action? onFailed = null)
    {
        var flowers = DataManager.Inventory.ServerData;
        if (ServerTime.UtcNow.ToTimestamp() < flowers.FreeFlowerNextRefreshTs)
        {
            onSucceed.SafeInvoke();
            return Disposable.Empty;
        }
        return Attempt<SCCheckFreeFlower>(new CSCheckFreeFlower(), _ => onSucceed?.Invoke(), _ => onFailed?.Invoke(), reply =>
        {
            if (reply.ShouldSerializefree_flower_count())
                flowers.FreeFlowerCount.Value = reply.free_flower_count;
            if (reply.ShouldSerializenext_refresh_ts())
                flowers.FreeFlowerNextRefreshTs.Value = reply.next_refresh_ts;
        });
    }

    /// <summary>
    /// The first step of an upload. The caller then sends the file to the returned address, and confirms the upload with the next request.
    /// </summary>
    public IDisposable SendFileUploadUrl(CSFileUploadUrl request, Action<SCFileUploadUrl>? onReply = null) => Ask(request, onReply, onAny: RecheckMaintenance);

    public IDisposable SendFileUploadComplete(CSFileUploadComplete request, Action<SCFileUploadComplete>? onReply = null) => Ask(request, onReply, reply =>
    {
        var replays = DataManager.User.ServerData.SavedReplayCount;
        if (request.file_upload_type == FileUploadType.FUT_REPLAY)
            // If the list was full, the server has deleted the oldest replay.
            replays.Value = Math.Min(replays.Value + 1, StReplayInfo.CAPACITY_FOR_REPLAYS);
        else if (request.file_upload_type == FileUploadType.FUT_PICTURE && DataManager.Profiles.CustomData.GetMyProfile()?.social_data is { } social)
        {
            social.picture_list.Clear();
            social.picture_list.AddRange(reply.picture_list);
        }
    }, RecheckMaintenance);

    public IDisposable SendFileDelete(CSFileDelete request, Action<SCFileDelete>? onReply = null) => Ask(request, onReply, _ =>
    {
        if (request.file_upload_type != FileUploadType.FUT_REPLAY)
            return;
        var profiles = DataManager.Profiles.CustomData;
        DataManager.User.ServerData.SavedReplayCount.Value--;
        profiles.GetMyProfile()?.game_data?.replay_list.RemoveAll(replay => replay.replay_id == request.file_id);
        profiles.LastReceivedReplayInfos.Value.RemoveAll(replay => replay.ReplayID == request.file_id);
    });

    public IDisposable SendImageAction(CSImageAction request, Action<SCImageAction>? onReply = null) => Ask(request, onReply);

    /// <param name="onCompleted">Receives the new count, or -1 after a failure.</param>
    public IDisposable SendRequestIncreaseVoicePlayCount(string loginId, Action<long>? onCompleted = null) => Ask<SCVoicePlay>(
        new CSVoicePlay { user_id = loginId }, reply =>
            onCompleted?.Invoke(reply.result == ErrorCode.EC_OK && reply.ShouldSerializecount() ? reply.count : -1));

    /// <summary>Sends at once instead of waiting in the queue. Returns false if the session can't send now.</summary>
    public bool SendCSSendPraise(CSSendPraise request) => SendNow(request);

    [PacketBind(MessageType.sc_social_notification)]
    private void OnPacketReceived(SCSocialNotification message)
    {
        var kind = message.type == SocialNotificationType.SNT_ARTICLE
            ? ProfileData.EProfileNewTagType.kMessageBoard
            : ProfileData.EProfileNewTagType.kReceivedFlowerGift;
        DataManager.Profiles.UpdateReceivedNewDataTimestamp(kind, message.timestamp);
        DataManager.Profiles.ServerData.ReceiveSocialNotification.Value = message;
    }
}
