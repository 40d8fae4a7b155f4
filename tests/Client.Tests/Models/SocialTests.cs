/*
 * Checks the social stores: friends and followers, invitations, and mail. There is no server
 * session; a test assigns a message to a ServerData property, which makes the manager update its
 * CustomData, and then reads the result through the manager. The order of assignments is the order
 * in which messages would arrive. Tests on invitations also move the clock and run the update step
 * themselves.
 */
using Kiv.Client.Models;
using Kiv.Common;
using Kiv.Protocol;
using Kiv.Tables.Texts;
using Xunit;
using static Kiv.Protocol.FollowStatus;

namespace Kiv.Client.Tests.Models;

public sealed class SocialTests : ModelTest
{
    private static FriendsData.Manager Friends => DataManager.Friend;
    private static InvitationData.Manager Invitations => DataManager.Invitations;
    private static MailData.Manager Mail => DataManager.Mail;

    /// <summary>
    /// Page 0 brings a and the player, page 1 brings b and the partner. The player is never listed.
    /// The platform and fan lists grow, with the partner in front and not repeated when page 1
    /// names them again. The friend and together lists are replaced by page 1; the first leaves the
    /// partner out, the second keeps them where the server put them. FLT_NONE stores nothing.
    /// </summary>
    [Theory]
    [InlineData(FriendListType.FLT_FRIEND, "b")]
    [InlineData(FriendListType.FLT_PLATFORM, "partner a b")]
    [InlineData(FriendListType.FLT_FAN, "partner a b")]
    [InlineData(FriendListType.FLT_TOGETHER, "b partner")]
    [InlineData(FriendListType.FLT_NONE, "")]
    public void A_second_page_replaces_or_extends_its_list_and_the_partner_leads_the_first(FriendListType type, string members)
    {
        var partner = Record("partner");
        Friends.ServerData.FriendList.Value = new() { list_type = type, partner_friend_info = partner, friends = { Record("a"), Record("me") } };
        Friends.ServerData.FriendList.Value = new() { list_type = type, partner_friend_info = partner, page = 1, friends = { Record("b"), partner } };
        Assert.Equal(members, string.Join(' ', Friends.GetFriendList(type.ConvertClientEnum()).Select(friend => friend.OpenID)));
    }

    [Fact]
    public void A_new_fan_is_listed_where_the_server_lists_them()
    {
        // The second answer has c ahead of the known a and b. Adding only the newcomer at the end
        // would give a b c.
        foreach (var ids in (string[])["a b", "c a b"])
        {
            var list = new SCFriendList { list_type = FriendListType.FLT_FAN };
            list.friends.AddRange(ids.Split(' ').Select(Record));
            Friends.ServerData.FriendList.Value = list;
            Assert.Equal(ids, string.Join(' ', Friends.GetFriendList(FriendsData.EFriendType.kFan).Select(friend => friend.OpenID)));
        }
    }

    [Theory]
    [InlineData(FS_NONE, false, FS_FOLLOWER, FS_NONE)]
    [InlineData(FS_FOLLOW, true, FS_BOTH, FS_FOLLOW)]
    public void A_follower_who_comes_and_goes_never_changes_whom_the_player_follows(FollowStatus before, bool isBoth, FollowStatus during, FollowStatus after)
    {
        // Creates the record for a with the starting status, which the two notices then change.
        Friends.ServerData.AddFollow.Value = new() { friend_info = new() { open_id = "a", follow_status = before } };
        var followers = Listen(Friends.CustomData.NewFollowerLists);
        Friends.ServerData.NotifyFollow.Value = new() { id = "a", is_both = isBoth };
        // The nested Single calls require one report with one id in it.
        Assert.Equal((during, "a"), (Friends.GetFriendInfo("a")!.FollowStatus, followers.Single().Single()));
        Friends.ServerData.NotifyUnFollow.Value = new() { open_id = "a" };
        Assert.Equal(after, Friends.GetFriendInfo("a")!.FollowStatus);
        // The follower left before the player was told, so the pending news has to go as well.
        Assert.True(Friends.CustomData is { NewFollowerLists.Value: [], UntoldFollower.Value: null }, "no news of the player is left");
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_favourite_is_none_any_more_once_either_stops_following(bool byPlayer)
    {
        Friends.ServerData.AddFollow.Value = new() { friend_info = new() { open_id = "a", follow_status = FS_BOTH, is_favourite = true } };
        Assert.True(Friends.GetFriendInfo("a")!.IsFavourite);
        if (byPlayer)
            Friends.ServerData.UnFollow.Value = new() { target_open_id = "a", follow_status = FS_FOLLOWER };
        else
            Friends.ServerData.NotifyUnFollow.Value = new() { open_id = "a" };
        // Being followed again must not bring the old mark back, so it has to be cleared when the
        // following ends and not merely hidden.
        Friends.ServerData.NotifyFollow.Value = new() { id = "a", is_both = true };
        Assert.False(Friends.GetFriendInfo("a")!.IsFavourite);
    }

    [Fact]
    public void Recommended_players_come_in_tens_without_friends_and_never_from_a_former_account()
    {
        // Player 0 is already followed. Of the fifteen records below, 0 and the player drop out,
        // which leaves thirteen: ten for the first page and three for the second.
        Friends.ServerData.AddFollow.Value = new() { friend_info = new() { open_id = "0", follow_status = FS_FOLLOW } };
        var page = new SCRecommendUserList { page_limit = 3 };
        page.recommend_list.AddRange(Enumerable.Range(0, 14).Select(number => Record($"{number}")).Append(Record("me")));
        Friends.ServerData.SocialRecommendFriendList.Value = page;
        var first = Friends.CustomData.CurrentSocialUsers.Value;
        Assert.Equal((10, false), (first.Count, Friends.NeedRequestSocialRecommendUsers()));
        // Taking the second page uses up the stock, so the need for a request appears only after
        // the call on the left has run.
        Assert.Equal((false, true), (Friends.AssignedSocialRecommendUsers(false), Friends.NeedRequestSocialRecommendUsers()));
        // first is still the list read earlier, so the manager must assign a new list for the next
        // page rather than refill the old one.
        Assert.Equal(Enumerable.Range(1, 13), first.Concat(Friends.CustomData.CurrentSocialUsers.Value).Select(int.Parse).Order());

        // An invalid page number means that there are no more pages, and the client must stop
        // asking.
        Friends.ServerData.SocialRecommendFriendList.Value = new() { result = ErrorCode.EC_INVALID_PAGE_NUM };
        Assert.False(Friends.NeedRequestSocialRecommendUsers());
        // The reset stands for a change of account; players left from the earlier stock must not
        // be offered afterwards.
        DataManager.Reset();
        Friends.AssignedSocialRecommendUsers(false);
        Assert.Empty(Friends.CustomData.CurrentSocialUsers.Value);
    }

    [Fact]
    public void Statuses_know_rooms_and_matches_by_their_names()
    {
        foreach (var status in Enum.GetValues<PlayerStatus>())
        {
            // The names act as the rule: a status ending in _ROOM is in a room and one ending in
            // _PLAY is in a match, and no others are. A new status also needs a text under its own
            // name.
            Assert.Equal(($"{status}".EndsWith("_ROOM"), $"{status}".EndsWith("_PLAY")), (status.IsInMatchingRoom(), status.IsPlayingGame()));
            Assert.True(I18N.Contains($"{status}"), $"{status}");
        }
    }

    [Fact]
    public void Old_invitations_leave_with_their_mark_and_deleting_all_keeps_the_party()
    {
        // The invitation that came first has to give way once 101 have arrived.
        for (var i = 0; i < 101; i++)
            Invitations.ServerData.ParingInvitation.Value = new() { inviter_id = $"{i}" };
        Assert.Null(Invitations.GetInvitation(0));
        // Refreshing clears the marks of the invitations still listed. A mark left behind by the
        // dropped one would keep IsNew true.
        Invitations.RefreshNewList(Invitations.CustomData.CachedInvitationList.Value);
        Assert.False(Invitations.IsNew);
        Invitations.CustomData.HasParty.Value = true;
        Invitations.DeleteAll();
        Assert.Equal((true, 0), (Invitations.CustomData.HasParty.Value, Invitations.CustomData.CachedInvitationList.Value.Count));
    }

    [Fact]
    public void A_sent_invitation_shows_its_error_or_time_out_for_a_moment()
    {
        Friends.SetFriendInfo(new FollowFriendInfo { OpenID = "a", NickName = "Ann", PlayerStatus = PlayerStatus.PS_CONNECTED });
        Invitations.MatchInviteState("a", StInvitationState.CreateInviting((float)Uptime.ElapsedSeconds));
        // An invitation that was already sent is no failure, so the countdown goes on.
        Invitations.ServerData.MatchInvite.Value = new() { invitee_id = "a", result = ErrorCode.EC_ALREADY_SENT_INVITATION };
        // The text counts whole seconds: 29 after 29.5 seconds. At 30.6 the wait is over and the
        // time-out text shows, and 1.6 seconds later the entry is gone.
        Assert.Contains("29", After(29.5));
        Assert.Equal(I18N.Get("ARENA:MSG_NO_ANSWER"), After(1.1));
        Assert.Null(After(1.6));
        // The entry was already removed, yet the error is shown again for a moment with the
        // nickname. It also tells the client that a is offline, so the friend's status changes
        // too.
        Invitations.ServerData.MacthInviteRespond.Value = new() { invitee_id = "a", result = ErrorCode.EC_INVITEE_NOT_CONNECTED };
        Assert.Contains("Ann", After(1));
        Assert.False(Friends.GetFriendInfo("a")!.PlayerStatus.IsOnline());

        // Passing time changes nothing by itself; the update has to run before the state is read.
        // Null means that the entry has been removed.
        string? After(double seconds)
        {
            Pass(seconds);
            InvitationData.Manager.Update.UpdateSentMatchInvitation();
            return Invitations.CustomData.SentMatchInviations.Value.TryGetValue("a", out var state) ? state.StateMsg : null;
        }
    }

    [Fact]
    public void Mails_leave_their_own_box_with_their_marks_whichever_box_is_shown()
    {
        // This is 4294967297, whose lower 32 bits are 1, so an id cut to 32 bits would be confused
        // with mail 1.
        const long Far = (1L << 32) + 1;
        Mail.ServerData.MailList.Value = new() { mailbox_type = MailboxType.MBT_GIFT, mails = { new() { mail_id = 1 }, new() { mail_id = Far } } };
        // Received mail leaves the box and postponed mail stays, so 1 remains.
        Mail.ServerData.ReceivedMail.Value = new() { done_list = { new() { mail_id = Far } }, postpone_list = { new() { mail_id = 1 } } };
        Assert.Equal([1], Mail.CustomData.CachedMailLists.Value[EMailType.kGift]!.Keys);
        // Removing the last mail must leave no mark, neither its own nor that of the mail received
        // before.
        Mail.ServerData.ExpiredMailReward.Value = new() { mailbox_type = MailboxType.MBT_GIFT, mail_id = 1 };
        Assert.False(Mail.IsNewMail);

        // The notice marks the category and drops the cached list, so null here means that the box
        // has to be fetched again.
        Mail.ServerData.MailNotification.Value = new() { mailbox_type = MailboxType.MBT_GIFT };
        Assert.Equal((true, null), (Mail.IsNewCategory(EMailType.kGift), Mail.CustomData.CachedMailLists.Value[EMailType.kGift]));
        // A mail with a read date does not count as new. The subject of this SYSTEM mail is a text
        // key, and the title shows the text behind it.
        var read = new PbMail { mail_id = 2, read_date = 5, from_openid = "SYSTEM", subject = "COMMON:WORD_OK" };
        Mail.ServerData.MailList.Value = new() { mailbox_type = MailboxType.MBT_GIFT, mails = { read } };
        Assert.Equal((false, I18N.Get("COMMON:WORD_OK")), (Mail.IsNewMail, Mail.CustomData.CachedMailLists.Value[EMailType.kGift]![2].Title));
    }

    private static FriendInfo Record(string id) => new() { open_id = id };
}
