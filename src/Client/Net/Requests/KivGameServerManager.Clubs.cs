/*
 * Sends the club requests and mostly hands the replies straight to the caller through Ask. Club
 * news comes in two ways. The reply to SendCSSCClubInfo turns it into message boxes, while the
 * SCClubNotifications push turns it into marks for the lobby and the club. Both can also set the
 * player's club name in the User model, and both run outside code before they touch that model.
 */
using Kiv.Client.Widgets;
using static Kiv.Protocol.ClubNotificationType;

namespace Kiv.Client.Net;

// Clubs. Their screens store what they show. Only money, the club's name and the "new" marks go into the models.
public sealed partial class KivGameServerManager
{
    public IDisposable SendCSSCClubCreate(CSClubCreate request, Action<SCClubCreate>? onReply = null) =>
        Ask(request, onReply, reply => DataManager.User.UpdateMoney(reply.money_result));

    /// <summary>
    /// The money is updated in onAny, so a refusal that carries money_result counts too.
    /// SendCSSCClubCreate does this only after a success.
    /// </summary>
    public IDisposable SendCSSCClubChangeInfo(CSClubChangeInfo request, Action<SCClubChangeInfo>? onReply = null) =>
        Ask(request, onReply, onAny: reply => DataManager.User.UpdateMoney(reply.money_result));

    /// <summary>Runs the callback before it updates the models, so that the caller can still read the club's old name.</summary>
    public IDisposable SendCSSCClubInfo(CSClubInfo request, Action<SCClubInfo>? onReply = null) => Ask<SCClubInfo>(request, reply =>
    {
        onReply.SafeInvoke(reply);
        // All of this is in the reply callback, so it also runs with the EC_SERVER_ERROR reply
        // that Ask makes when the session closes. That reply ends here, after the caller has
        // received it.
        if (reply is not { result: ErrorCode.EC_OK, info: { } club })
            return;
        // The name is stored only if the reply has joined_ts. Information about a club without it
        // leaves the player's club name alone.
        if (reply.ShouldSerializejoined_ts())
            DataManager.User.ServerData.ClubName.Value = club.name ?? "";
        // Repeated types give one box, and types without a text give none. For example,
        // CNT_GREETING, CNT_GREETING and CNT_ARTICLE_ADDED show a single box, the greeting.
        foreach (var text in club.notifications.Distinct().Select(type => DescribeClubNews(type, club)).Where(text => text != ""))
            Notifier.ShowBox(text);
    });

    public IDisposable SendCSSCClubMembers(CSClubMembers request, Action<SCClubMembers>? onReply = null) => Ask(request, onReply);

    /// <summary>
    /// ShowFailure shows a refusal to the player, and the caller still receives the reply. If the
    /// session closes first, only the caller is told.
    /// </summary>
    public IDisposable SendCSSCClubList(CSClubList request, Action<SCClubList>? onReply = null) => Ask(request, onReply, onAny: ShowFailure);

    public IDisposable SendCSSCClubArticles(CSClubArticles request, Action<SCClubArticles>? onReply = null) => Ask(request, onReply);

    public IDisposable SendCSSCClubJoin(CSClubJoin request, Action<SCClubJoin>? onReply = null) => Ask(request, onReply);

    public IDisposable SendCSSCClubWaitingList(CSClubWaitingList request, Action<SCClubWaitingList>? onReply = null) => Ask(request, onReply);

    public IDisposable SendCSSCClubJoinCancel(CSClubJoinCancel request, Action<SCClubJoinCancel>? onReply = null) => Ask(request, onReply);

    public IDisposable SendCSSCClubArticleCreate(CSClubArticleCreate request, Action<SCClubArticleCreate>? onReply = null) => Ask(request, onReply);

    public IDisposable SendCSSCClubArticleMakeNotice(CSClubArticleMakeNotice request, Action<SCClubArticleMakeNotice>? onReply = null) => Ask(request, onReply);

    public IDisposable SendCSSCClubAcceptMember(CSClubAcceptMember request, Action<SCClubAcceptMember>? onReply = null) => Ask(request, onReply);

    public IDisposable SendCSSCClubRefuseMember(CSClubRefuseMember request, Action<SCClubRefuseMember>? onReply = null) => Ask(request, onReply);

    public IDisposable SendCSSCClubKickMember(CSClubKickMember request, Action<SCClubKickMember>? onReply = null) => Ask(request, onReply);

    public IDisposable SendCSSCClubWithdraw(CSClubWithdraw request, Action<SCClubWithdraw>? onReply = null) => Ask(request, onReply);

    public IDisposable SendCSSCClubDelegateTo(CSClubDelegateTo request, Action<SCClubDelegateTo>? onReply = null) => Ask(request, onReply);

    public IDisposable SendCSSCClubDisassemble(CSClubDisassemble request, Action<SCClubDisassemble>? onReply = null) => Ask(request, onReply);

    public IDisposable SendCSSCClubAttendance(Action<SCClubAttendance>? onReply) => Ask(new CSClubAttendance(), onReply);

    public IDisposable SendCSSCClubRanking(CSClubRanking request, Action<SCClubRanking>? onReply = null) => Ask(request, onReply);

    public IDisposable SendCSSCCheckClubRankingReward(CSCheckClubRankingReward request, Action<SCCheckClubRankingReward>? onReply = null) =>
        Ask(request, onReply);

    public event Action<SCClubNotifications>? OnClubNotice;

    /// <summary>
    /// Takes no callback. SCClubNotifications is handled by the bound method below, so a caller
    /// that wants the content listens to OnClubNotice.
    /// </summary>
    public IDisposable SendCSClubNotifications(CSClubNotifications request) => Send(request);

    [PacketBind(MessageType.sc_club_notifications)]
    private void OnPacketReceived(SCClubNotifications message)
    {
        if (message.result != ErrorCode.EC_OK)
            return;
        // Raised before the updates below, so a listener that reads the models here still sees the
        // previous name and marks.
        OnClubNotice.SafeInvoke(message);
        if (message.ShouldSerializeclub_name())
            DataManager.User.ServerData.ClubName.Value = message.club_name;
        var (marks, news) = (DataManager.User.CustomData, message.notifications);
        // Each mark is set from this message alone, so a type that is missing turns its mark off.
        // With only CNT_ADDED_WAITING_LIST, the lobby and waiting list marks are on and the
        // attendance mark is off. An empty list turns off all three.
        marks.IsClubNotificationAtLobby.Value =
            news.Exists(type => type is CNT_GREETING or CNT_ARTICLE_ADDED or CNT_ADDED_WAITING_LIST or CNT_NOT_YET_ATTENDANCE);
        marks.IsClubWaitingListNotificationAtClub.Value = news.Contains(CNT_ADDED_WAITING_LIST);
        marks.IsClubAttendanceNotificationAtClub.Value = news.Contains(CNT_NOT_YET_ATTENDANCE);
    }

    /// <summary>
    /// An empty string means that the type has no message box, and SendCSSCClubInfo filters it out.
    /// A new type needs a case here before the player sees a box for it.
    /// </summary>
    private static string DescribeClubNews(ClubNotificationType type, PbClubInfo club) => type switch
    {
        CNT_GREETING => I18N.Format("CLUB:MSG_JOIN_SUCCESS", TypedText.Plain(club.name)),
        CNT_MASTER_CHANGED => I18N.Format("CLUB:MSG_NEW_LEADER_CHOSEN", TypedText.Plain(club.master?.nickname ?? ""), TypedText.Plain(club.name)),
        CNT_CLUB_LEVEL_UP => I18N.Format("CLUB:MSG_CLUB_LEVEL_UP", club.club_level),
        _ => "",
    };
}
