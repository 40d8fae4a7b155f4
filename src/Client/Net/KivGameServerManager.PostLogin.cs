/*
 * Gathers the requests whose replies fill the lobby's models and sends them as one group that
 * reports its end once. PostLoginRequests yields one entry per request, most of them paired with
 * the handler that stores the reply, and SendPostLoginRequests passes them all on together.
 * PostLoginRequestsAsyncResult wraps the same call for code that waits for a result. The login
 * must have filled the user model before, because some requests contain the player's own LoginID.
 */
namespace Kiv.Client.Net;

// Requests everything that the lobby needs, all at once after the login. A failed reply counts as answered.
public sealed partial class KivGameServerManager
{
    /// <param name="onDropped">Runs instead of <paramref name="onComplete"/> if the session closes first.</param>
    public IDisposable SendPostLoginRequests(Action? onComplete, Action? onDropped = null) =>
        SendReliableMessageComplex([.. PostLoginRequests()], onComplete, onDropped);

    /// <summary>The result is false if the session closes first. There is always a result, because the login stage waits for one.</summary>
    public AsyncResult<bool> PostLoginRequestsAsyncResult()
    {
        // Both callbacks conclude this one object. Only one of them runs, since onDropped replaces
        // onComplete, so the result is true or false but is not set twice.
        var concluder = new AsyncResult<bool>.Concluder();
        SendPostLoginRequests(() => concluder.Conclude(true), () => concluder.Conclude(false));
        return concluder.Request;
    }

    /// <summary>
    /// Binds the request to a handler that wants both request and reply, so the handler can see
    /// what was asked. Handlers that need only the reply go to RequestEntry.Of directly.
    /// </summary>
    private static RequestEntry Entry<TRequest, TResponse>(TRequest request, Action<TRequest, TResponse> handle, Func<TResponse, bool>? selector = null)
        where TRequest : class =>
        RequestEntry.Of(request, reply => handle(request, reply), selector);

    /// <summary>
    /// The requests are created while the sequence is read, which SendPostLoginRequests does
    /// completely before it sends the first one. LoginID is therefore read at that moment. To load
    /// more data for the lobby, yield another entry here, with a selector if several requests share
    /// a reply type and the reply names its kind.
    /// </summary>
    private IEnumerable<RequestEntry> PostLoginRequests()
    {
        yield return Entry<CSGetUserSettingInfo, SCGetUserSettingInfo>(new(), HandleCSSCGetUserSettingInfo);
        yield return Entry<CSBoosterList, SCBoosterList>(new(), HandleCSSCBoosterList);
        yield return Entry<CSSkillPieceList, SCSkillPieceList>(new(), HandleCSSCSkillPieceList);
        yield return Entry<CSCharacterPieceList, SCCharacterPieceList>(new(), HandleCSSCCharacterPieceList);
        yield return Entry<CSShowQuest, SCShowQuest>(new() { type = QuestListType.QLT_ALL }, HandleReplyCSSCShowQuest);
        yield return RequestEntry.Of<SCShowBubblePass>(new CSShowBubblePass(), HandleReplyCSSCShowBubblePass);
        yield return RequestEntry.Of<SCPetList>(new CSPetList(), HandleReplyCSSCPetList);
        yield return RequestEntry.Of<SCCheckContentMaintenance>(new CSCheckContentMaintenance(), HandleReplyCSSCCheckContentMaintenance);
        yield return RequestEntry.Of<SCShowSpecialEventShop>(new CSShowSpecialEventShop(), HandleReplyCSSCShowSpecialEventShop);
        // Works by exclusion, so a new value of FriendListType is requested too unless it is added
        // to the exceptions.
        foreach (var list in Enum.GetValues<FriendListType>().Except([FriendListType.FLT_NONE, FriendListType.FLT_NEAR]))
        {
            // Paged lists ask for page 0 explicitly. For the others, page isn't assigned at all,
            // which is different from 0 in messages that track whether a field was set.
            var isPaged = list is FriendListType.FLT_PLATFORM or FriendListType.FLT_FAN;
            var request = isPaged ? new CSFriendList { list_type = list, page = 0 } : new CSFriendList { list_type = list };
            // All these replies have the type SCFriendList and differ only in list_type. The
            // selector keeps the reply for FLT_FAN, for example, from being taken as the answer
            // for FLT_PLATFORM. Each pass of the loop has its own list variable, so each selector
            // compares with its own value.
            yield return Entry<CSFriendList, SCFriendList>(request, HandleCSSCFriendList, reply => reply.list_type == list);
        }
        // One request for each mailbox, matched by mailbox_type for the same reason as the friend
        // lists.
        foreach (var box in Enum.GetValues<MailboxType>())
            yield return Entry<CSMailList, SCMailList>(new() { mailbox_type = box }, HandleCSSCMailList, reply => reply.mailbox_type == box);
        yield return Entry<CSEventCenterData, SCEventCenterData>(new(), HandleCSSCEventCenterData);
        yield return Entry<CSShowCoreLab, SCShowCoreLab>(new(), HandleCSSCShowCoreLab);
        yield return Entry<CSTimedEventData, SCTimedEventData>(new(), HandleCSSCTimedEventData);
        yield return Entry<CSCheckRankingSeason, SCCheckRankingSeason>(new() { check_only = false }, HandleCSSCCheckRankingSeason);
        // The reply isn't needed: the request makes the server send the reward by mail.
        yield return RequestEntry.Of<SCCheckClubRankingReward>(new CSCheckClubRankingReward(), null);
        yield return Entry<CSShowEventShop, SCShowEventShop>(new(), HandleCSSCShowEventShop);
        yield return Entry<CSGetMoneyShopHistory, SCGetMoneyShopHistory>(new(), HandleCSSCGetMoneyShopHistory);
        yield return Entry<CSDailyShopInfo, SCDailyShopInfo>(new(), HandleCSSCDailyShopInfo);
        yield return Entry<CSGetIgnoreList, SCGetIgnoreList>(new(), HandleCSSCGetIgnoreUserList);
        TimedEventType[] events =
            [TimedEventType.TET_ATTEND_CONSECUTIVE, TimedEventType.TET_ATTEND_CUMULATIVE, TimedEventType.TET_HOTTIME_QUEST, TimedEventType.TET_HOTTIME_LOGIN];
        // The requests differ only in their type, and Entry hands each one to the handler along
        // with the reply.
        foreach (var type in events)
            yield return Entry<CSTimedEventShow, SCTimedEventShow>(new() { timed_event_type = type }, HandleCSSCTimedEventShow);
        yield return Entry<CSShowTimeReward, SCShowTimeReward>(new(), HandleCSSCShowTimeReward);
        yield return Entry<CSCheckWeeklyRankingReward, SCCheckWeeklyRankingReward>(new(), HandleCSSCCheckWeeklyRankingReward);
        yield return RequestEntry.Of<SCShowAchievement>(
            new CSShowAchievement { target_open_id = DataManager.User.ServerData.LoginID }, HandleReplyCSSCShowAchievement);
        yield return Entry<CSShowPartner, SCShowPartner>(new() { target_open_id = DataManager.User.ServerData.LoginID }, HandleCSSCShowPartner);
    }
}
