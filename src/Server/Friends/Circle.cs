namespace Kiv.Server;

/// <summary>
/// The open ids of the accounts that an account follows, of its fans, and of the accounts that it has blocked. The oldest come first.
/// </summary>
[Stored("circle")]
public sealed class Circle
{
    public List<string> Followed { get; set; } = [];
    public List<string> Fans { get; set; } = [];

    /// <summary>Fans who began to follow while the player was away. The next login lists them.</summary>
    public List<string> MissedFans { get; set; } = [];
    public List<string> Favourites { get; set; } = [];
    public List<string> Blocked { get; set; } = [];

    /// <summary>Null if the player has no partner.</summary>
    public string? PartnerId { get; set; }
}

/// <summary>The relation between two accounts.</summary>
public static class Relations
{
    public static bool Follows(this Account account, Account other) => account.Get<Circle>().Followed.Contains(other.OpenId);

    /// <summary>Whether both accounts follow each other.</summary>
    public static bool IsFriendOf(this Account account, Account other) => account.Follows(other) && other.Follows(account);

    public static bool Blocks(this Account account, Account other) => account.Get<Circle>().Blocked.Contains(other.OpenId);

    public static FollowStatus RelationTo(this Account account, Account other) => (account.Follows(other), other.Follows(account)) switch
    {
        (true, true) => FollowStatus.FS_BOTH,
        (true, false) => FollowStatus.FS_FOLLOW,
        (false, true) => FollowStatus.FS_FOLLOWER,
        _ => FollowStatus.FS_NONE,
    };

    /// <summary>Depends on the invitee's settings and on their list of blocked players.</summary>
    public static bool TakesInvitationsOf(this Account invitee, Account inviter) => !invitee.Blocks(inviter) && invitee.Get<Settings>().CanInvite switch
    {
        AllowInvite.AIT_DENY => false,
        AllowInvite.AIT_FRIEND => invitee.Follows(inviter),
        _ => true,
    };

    /// <summary>Finds the accounts with these ids. Deleted accounts are left out.</summary>
    public static IEnumerable<Account> FindAll(this Call call, IEnumerable<string> openIds) => openIds.Select(call.Find).OfType<Account>();
}
