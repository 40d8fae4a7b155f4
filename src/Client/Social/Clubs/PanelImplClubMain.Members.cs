/*
 * Fills one list with either the club's members or the players who want to join, and carries out
 * the actions on their rows. Both lists come from the server and pass through ShowUsers, which
 * sorts them by ladder rating. After an applicant is accepted or refused, the data is loaded again
 * instead of removing the row locally, so the list follows the server.
 */
using Kiv.Client.Widgets;
using static Kiv.Client.Social.ClubDataWrapper;

namespace Kiv.Client.Social;

// The members of the player's club, and the players who want to join.
public sealed partial class PanelImplClubMain
{
    private static void OnClickGotoWatch(PbSimpleUserProfile member)
    {
        // Checked before anything is sent: the player must still be choosing a mode and have no
        // party.
        if (DataManager.Match.CustomData.MatchingStateInLobby != EMatchingStateType.kSelectMode || DataManager.Invitations.CustomData.HasParty)
        {
            StageImplClub.TellWatchingFailed();
            return;
        }
        Server.SendCSSCWatchMatch(new CSWatchMatch { target_openid = member.openid }, reply =>
        {
            // The target is set before the flag, so that whatever reacts to the flag can already
            // read it.
            if (reply.result == ErrorCode.EC_OK)
                (Marks.WatchingTarget.Value, Marks.IsWatching.Value) = (member.openid, true);
            else
                StageImplClub.TellWatchingFailed();
        });
    }

    private void ShowMemberList()
    {
        View.ListMembers.Value = [];
        Server.SendCSSCClubMembers(new CSClubMembers(), InThisView<SCClubMembers>(reply =>
        {
            if (!Succeeded(reply.result))
                return;
            // Sort keeps the order of equal members, so putting the leader first here places them
            // ahead of members with the same tier, not at the top of the whole list.
            ShowUsers(reply.members
                .Select(member => new ClubUserScrollItemData(member)
                {
                    IsMaster = member.openid == reply.master_open_id, ShowsStatus = true, ClickedGotoWatch = OnClickGotoWatch,
                })
                .OrderByDescending(row => row.IsMaster));
        }));
    }

    private void ShowWaitingList()
    {
        // Message boxes call this when confirmed, and the panel may have been left by then.
        if (!IsShowing)
            return;
        View.ListMembers.Value = [];
        LoadWaitingList();
    }

    /// <summary>Fills the list without emptying it first. The player may be clicking on a row.</summary>
    private void LoadWaitingList()
    {
        Server.SendCSSCClubWaitingList(new CSClubWaitingList(), InThisView<SCClubWaitingList>(reply =>
        {
            if (!Succeeded(reply.result))
                return;
            ShowUsers(reply.users.Select(user => new ClubUserScrollItemData(user) { ClickedAccept = Accept, ClickedRefuse = Refuse }));
            // An empty list is explained differently for a hidden club. If the club's info is
            // missing, the general text is used.
            ShowIfEmpty(reply.users.Count, _myClub.info?.open_type == ClubOpenType.COT_HIDDEN ? "CLUB:MSG_PRIVATE" : "CLUB:MSG_NO_APPLICANTS");
            // Seeing the list settles the notification. The mark is cleared before the lobby's own
            // notification is refreshed.
            Marks.IsClubWaitingListNotificationAtClub.Value = false;
            DataManager.User.RefreshClubNotificationAtLobby();
        }));
    }

    /// <summary>
    /// Sets the toggle and the order together, so that the toggle matches the sorting of a newly
    /// loaded list.
    /// </summary>
    private void ShowUsers(IEnumerable<ClubUserScrollItemData> rows)
    {
        View.ToggleGroupSortMembers.Select((int)EMemberSorting.kLadderRating);
        ClubUserScrollItemData.Sort(View.ListMembers, EMemberSorting.kLadderRating, rows);
    }

    /// <summary>
    /// A success changes the club itself, so all of it is loaded again once the player confirms.
    /// After a failure the waiting list is enough, for example when the applicant has already
    /// cancelled.
    /// </summary>
    private void Accept(PbSimpleUserProfile applicant) => Server.SendCSSCClubAcceptMember(new CSClubAcceptMember { open_id = applicant.openid }, reply =>
    {
        if (reply.result == ErrorCode.EC_OK)
            Announce("CLUB:MSG_MEMBER_JOIN_CLUB_SUCCESS", applicant.nickname, onOk: UpdateAndShowMyClub);
        else
            ShowErrorCodeOkPopup(reply.result, ShowWaitingList);
    });

    /// <summary>
    /// A success needs no message, and the list is reloaded at once. After an error it waits for
    /// the player's OK.
    /// </summary>
    private void Refuse(PbSimpleUserProfile applicant) => Server.SendCSSCClubRefuseMember(new CSClubRefuseMember { open_id = applicant.openid }, reply =>
    {
        if (reply.result == ErrorCode.EC_OK)
            ShowWaitingList();
        else
            ShowErrorCodeOkPopup(reply.result, ShowWaitingList);
    });
}
