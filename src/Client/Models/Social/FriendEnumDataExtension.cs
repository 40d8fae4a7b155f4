using static Kiv.Client.Models.FriendsData;

namespace Kiv.Client.Models;

public static class FriendEnumDataExtension
{
    public static bool IsFollowing(this FollowStatus type) => type is FollowStatus.FS_FOLLOW or FollowStatus.FS_BOTH;

    public static bool IsFollower(this FollowStatus type) => type is FollowStatus.FS_FOLLOWER or FollowStatus.FS_BOTH;

    public static bool IsEachOtherFriend(this FollowStatus type) => type == FollowStatus.FS_BOTH;

    /// <summary>Returns the share of the shown recommendations that should have this reason.</summary>
    public static float GetRenderingRatio(this RecommendReason type) => type is RecommendReason.RR_LADDER or RecommendReason.RR_CHARISMA ? 0.5f : 0.2f;

    public static int GetRenderingCount(this RecommendReason type, int totalCount) => (int)(totalCount * type.GetRenderingRatio());

    public static bool IsPageType(this EFriendType type) => type is EFriendType.kFan or EFriendType.kPlatform;

    /// <summary>Returns the total number of players that the server has in this list.</summary>
    public static uint FriendCount(this EFriendType type) =>
        type is >= EFriendType.kNearByFriend and <= EFriendType.kFan ? DataManager.Friend.CustomData.FriendTypePageInfos.Value[type].FriendCount : 0;

    /// <summary>May return 0. Callers that show page numbers use at least 1.</summary>
    public static int MaxPage(this EFriendType type)
    {
        var recommends = DataManager.Friend.CustomData.SocialRecommends.Value;
        return type switch
        {
            // The list shows the first two pages of fans.
            EFriendType.kFan => type.FriendCount() > 1 ? 1 : 0,
            EFriendType.kPlatform => (int)Math.Ceiling(type.FriendCount() / (double)Manager.CONST_PLATFORMFRIEND_COUNT_IN_PAGE),
            EFriendType.kSocialRecommend => recommends.MaxPageCount == int.MaxValue ? recommends.RecvPageIndex + 1 : recommends.MaxPageCount,
            _ => 1,
        };
    }
}

public static class ServerFriendListEnumExtension
{
    /// <summary>Returns kMax for a list that the client doesn't store.</summary>
    public static EFriendType ConvertClientEnum(this FriendListType type) => type switch
    {
        FriendListType.FLT_PLATFORM => EFriendType.kPlatform,
        FriendListType.FLT_FRIEND => EFriendType.kGameFriend,
        FriendListType.FLT_FAN => EFriendType.kFan,
        FriendListType.FLT_NEAR => EFriendType.kNearByFriend,
        FriendListType.FLT_TOGETHER => EFriendType.kPlayedTogetherFriend,
        FriendListType.FLT_INVITE_RECOMMENDED => EFriendType.kInvitationRecommend,
        _ => EFriendType.kMax,
    };
}
