namespace Kiv.Server;

/// <summary>Whom an account follows, who follows it, and whom it has blocked: open ids, the oldest first.</summary>
[Stored("circle")]
public sealed class Circle
{
    public List<string> Followed { get; set; } = [];
    public List<string> Fans { get; set; } = [];

    /// <summary>Fans who came while the player was away; the next login lists them.</summary>
    public List<string> MissedFans { get; set; } = [];
    public List<string> Favourites { get; set; } = [];
    public List<string> Blocked { get; set; } = [];

    /// <summary>Null without a partner.</summary>
    public string? PartnerId { get; set; }
}

/// <summary>The relation between two accounts.</summary>
public static class Relations
{
    public static bool Follows(this Account account, Account other) => account.Get<Circle>().Followed.Contains(other.OpenId);

    /// <summary>Each follows the other.</summary>
    public static bool IsFriendOf(this Account account, Account other) => account.Follows(other) && other.Follows(account);

    public static bool Blocks(this Account account, Account other) => account.Get<Circle>().Blocked.Contains(other.OpenId);

    public static FollowStatus RelationTo(this Account account, Account other) => (account.Follows(other), other.Follows(account)) switch
    {
        (true, true) => FollowStatus.FS_BOTH,
        (true, false) => FollowStatus.FS_FOLLOW,
        (false, true) => FollowStatus.FS_FOLLOWER,
        _ => FollowStatus.FS_NONE,
    };

    /// <summary>By the player's settings and list of blocked players.</summary>
    public static bool TakesInvitationsOf(this Account invitee, Account inviter) => !invitee.Blocks(inviter) && invitee.Get<Settings>().CanInvite switch
    {
        AllowInvite.AIT_DENY => false,
        AllowInvite.AIT_FRIEND => invitee.Follows(inviter),
        _ => true,
    };

    /// <summary>Accounts that are gone are left out.</summary>
    public static IEnumerable<Account> FindAll(this Call call, IEnumerable<string> openIds) => openIds.Select(call.Find).OfType<Account>();
}
