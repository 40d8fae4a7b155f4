/*
 * Answers the requests for club details, the public list, members, applicants and notices, and
 * adds the club's name to login and room data. Reading isn't free of effects here: opening one's
 * own club or the list of applicants clears the notices which that view covers. Waiting
 * applications are shown only to a player without a club.
 */
using static Kiv.Protocol.ClubNotificationType;

namespace Kiv.Server;

/// <summary>The requests that show clubs to players.</summary>
internal static class ClubLists
{
    private const int MostListed = 30;

    [Handler]
    private static SCClubInfo Show(Call call, CSClubInfo request)
    {
        // A given name comes first, even for the player's own club, and that answer clears no
        // notices.
        if (!string.IsNullOrEmpty(request.club_name))
            return new() { info = Club.Named(call, request.club_name).Describe(call) };
        if (Club.Of(call.Me) is { } own)
            return DescribeOwn(call.Me, own);
        var reply = new SCClubInfo();
        reply.pendings.AddRange(Club.All(call).Where(club => club.Applicants.Contains(call.Me.OpenId)).Select(club => club.Describe(call)));
        return reply;
    }

    [Handler]
    private static SCClubList List(Call call, CSClubList request)
    {
        var reply = new SCClubList();
        // False sorts before true, so clubs with room come first, each group by falling
        // experience. A club with 100 points and a free place stands before a full one with 9000.
        reply.clubs.AddRange(Club.All(call).Where(club => club.OpenType != ClubOpenType.COT_HIDDEN).OrderBy(club => (club.IsFull, -club.Exp)).Take(MostListed)
            .Select(club => club.Describe(call)));
        return reply;
    }

    [Handler]
    private static SCClubMembers ListMembers(Call call, CSClubMembers request)
    {
        var club = string.IsNullOrEmpty(request.club_name) ? Club.Own(call) : Club.Named(call, request.club_name);
        var reply = new SCClubMembers { master_open_id = club.MasterId };
        foreach (var account in call.FindAll(club.Members.Select(member => member.OpenId)))
        {
            // The accounts come from this club's own members, so MemberOf finds each one. A member
            // who never attended has a null day, which equals no day number.
            var (shown, member) = (account.DescribeSimply(), club.MemberOf(account.OpenId));
            shown.club_point = member.Points;
            shown.is_attended = member.AttendedOn == call.Calendar.Day.Number;
            reply.members.Add(shown);
        }
        return reply;
    }

    [Handler]
    private static SCClubWaitingList ListApplicants(Call call, CSClubWaitingList request)
    {
        var (club, reply) = (Club.Led(call), new SCClubWaitingList());
        // Led lets only the master through, so this is the caller's own entry. Seeing the list
        // counts as having read the notice.
        club.MemberOf(club.MasterId).Notices.Remove(CNT_ADDED_WAITING_LIST);
        reply.users.AddRange(call.FindAll(club.Applicants).Select(applicant => applicant.DescribeSimply()));
        return reply;
    }

    [Handler]
    private static SCClubNotifications ListNotices(Call call, CSClubNotifications request) => Club.DescribeNotices(call.Me);

    [Listener]
    private static void NameAtLogin(Call call, LoggedIn login) => login.User.club_name = Club.Of(login.Account)?.Name;

    [Listener]
    private static void NameInRoom(Call call, SlotDescribed shown) => shown.Slot.club_name = Club.Of(shown.Account)?.Name;

    /// <summary>Removes the notices that it returns, since the client shows a message box for each one every time.</summary>
    private static SCClubInfo DescribeOwn(Account account, Club club)
    {
        var (call, me) = (account.Call, club.MemberOf(account.OpenId));
        // Runs before the club is described and the attendance counted, so that both include what
        // it changes.
        ClubPoints.LetNeighboursAttend(call, club);
        var info = club.Describe(call);
        info.notifications.AddRange(me.Notices.Where(notice => notice is CNT_GREETING or CNT_MASTER_CHANGED or CNT_CLUB_LEVEL_UP));
        // The notices must be copied into the reply before they are removed. CNT_ARTICLE_ADDED is
        // cleared without being returned, and others, such as CNT_ADDED_WAITING_LIST, stay unread.
        // The push comes last, so that it carries only what is left.
        me.Notices.ExceptWith([.. info.notifications, CNT_ARTICLE_ADDED]);
        Club.PushNotices(account);
        return new()
        {
            info = info, joined_ts = me.JoinedAt, attend_member_count = ClubPoints.CountAttending(call, club), is_attended = ClubPoints.HasAttended(account),
        };
    }
}
