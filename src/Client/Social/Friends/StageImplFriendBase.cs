using Kiv.Client.Platform;
using Kiv.Client.Widgets;
using Kiv.Engine.Text;
using R3;
using static Kiv.Client.Models.FriendsData;

namespace Kiv.Client.Social;

/// <param name="IsForce">True to send the request even if the list may not be refreshed yet.</param>
/// <param name="OpenIDs">The login ids of the players nearby.</param>
public readonly record struct StFollowRequestConfig(int PageIndex = 0, bool IsForce = false, Gender GenderType = default, List<string>? OpenIDs = null);

/// <summary>
/// The base class of all screens with lists of friends: the requests, the sorting, and the time that must pass between following and
/// unfollowing a player.
/// </summary>
public abstract class StageImplFriendBase : StageImpl
{
    public const int CONT_FOLLOW_AVAILABLE_TIME = 30;

    /// <summary>The name of the tab for friends from the platform; null if the platform has no friends.</summary>
    public static string? PlatformTabName => PlatformManager.Instance.HasFriends ? I18N.Get("FRIEND:WORD_SNS_FRIEND") : null;

    protected static KivGameServerManager Server => KivGameServerManager.Instance;

    private static Dictionary<string, double> FollowAvailableTime => Singleton<FollowCooldowns>.Instance.Ends;

    /// <summary>Requests a list. If it may not be refreshed yet, returns null, and <paramref name="onReply"/> isn't called.</summary>
    public static IDisposable? RequestFriendList(EFriendType type, StFollowRequestConfig config = default, Action<ErrorCode>? onReply = null)
    {
        if (!config.IsForce && !IsRefreshAvailable(type))
            return null;
        if (!config.IsForce && (type == EFriendType.kSocialRecommend || (type == EFriendType.kFan && config.PageIndex >= Math.Max(1, type.MaxPage()))))
        {
            onReply?.Invoke(ErrorCode.EC_OK);
            return Disposable.Empty;
        }
        if (type == EFriendType.kSocialRecommend)
            return Server.SendCSSCRecommendUserList(new() { page_number = config.PageIndex, gender = config.GenderType }, reply =>
                onReply?.Invoke(reply.result));
        var request = new CSFriendList { list_type = Enum.GetValues<FriendListType>().First(list => list.ConvertClientEnum() == type),
            page = config.PageIndex };
        request.open_ids.AddRange(config.OpenIDs ?? []);
        return Server.SendCSSCFriendList(request, reply => onReply?.Invoke(reply.result));
    }

    /// <summary>
    /// Requests the status of these friends and updates the data before <paramref name="onReply"/> runs. Returns null if there are no
    /// friends.
    /// </summary>
    public static IDisposable? RequestFriendStatus(IEnumerable<FollowFriendInfo> friends, Action<SCUserStatus>? onReply = null)
    {
        var request = new CSUserStatus();
        request.user_open_ids.AddRange(friends.Select(friend => friend.OpenID));
        return request.user_open_ids.Count == 0 ? null : Server.SendCSSCUserStatus(request, onReply);
    }

    public static bool IsRefreshAvailable(EFriendType type) => GetRefreshAvailableTimeLeft(type) == 0;

    /// <summary>
    /// The seconds until the list may be refreshed again. Only the list of players recommended for a party has such a limit.
    /// </summary>
    public static int GetRefreshAvailableTimeLeft(EFriendType type) =>
        type == EFriendType.kInvitationRecommend ? SecondsUntil(DataManager.Friend.CustomData.InvitationRecommendCacheExpireUptime) : 0;

    public static bool IsFollowAvailable(string loginID) => GetFollowAvailable(loginID) == 0;

    public static int GetFollowAvailable(string loginID) => SecondsUntil(FollowAvailableTime.GetValueOrDefault(loginID));

    public static void SetFollowAvailableTimeLeft(string loginID, float leftTime) => FollowAvailableTime[loginID] = Uptime.ElapsedSeconds + leftTime;

    public static void ClearFollowAvailable() => FollowAvailableTime.Clear();

    /// <summary>Removes the waiting times that have ended. Returns whether there were any.</summary>
    public static bool UpdateFollowAvailables()
    {
        var before = FollowAvailableTime.Count;
        foreach (var loginID in FollowAvailableTime.Keys)
        {
            if (IsFollowAvailable(loginID))
                FollowAvailableTime.Remove(loginID);
        }
        return FollowAvailableTime.Count < before;
    }

    /// <summary>Sorts the partner first, then players who can be invited, and then by level and name.</summary>
    public static List<FollowFriendInfo> SortFriendLON(IEnumerable<FollowFriendInfo> friends) =>
        [.. SortFriendLN(friends).OrderBy(friend => (!friend.IsPartner(), !friend.PlayerStatus.CanInvite()))];

    public static List<FollowFriendInfo> SortFriendLN(IEnumerable<FollowFriendInfo> friends) =>
        [.. friends.OrderByDescending(friend => friend.Level).ThenBy(friend => friend.NickName, NameOrder.Of(I18N.Tag))];

    /// <summary>Sorts players from the latest match first, and within a match the team-mates before the opponents.</summary>
    public static List<FollowFriendInfo> SortTogetherPlayedFriend(IEnumerable<FollowFriendInfo> friends) =>
        [.. friends.OrderBy(friend => (friend.Order, friend.IsEnemy, -friend.Level))];

    private static int SecondsUntil(double uptime) => (int)Math.Clamp(uptime - Uptime.ElapsedSeconds, 0, CONT_FOLLOW_AVAILABLE_TIME);

    private sealed class FollowCooldowns
    {
        public Dictionary<string, double> Ends { get; } = [];
    }
}
