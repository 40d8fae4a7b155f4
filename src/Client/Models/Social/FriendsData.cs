/*
 * Holds what the client knows about the player's friends: who is in each list, how far a list has
 * been paged, and until when it may be reused. Messages from the server land in ServerDataDef,
 * whose fields each name the Manager callback that handles them. CustomDataDef keeps the working
 * state: FriendInfos has one entry for each player, and the sets in FriendTypeOpenIDs refer to
 * players by login id. Its Reset creates the entries of the two dictionaries by kind, so it has to
 * run before code looks up a kind there.
 */
using static Kiv.Client.Platform.PlatformManager;

namespace Kiv.Client.Models;

/// <summary>All players in the friend lists: one shared entry for each player, and the login ids that each list contains.</summary>
public static partial class FriendsData
{
    /// <summary>
    /// Reset walks these values from the first up to kMax, which is a bound and not a kind. A new
    /// kind therefore belongs before kMax, without gaps in the numbering.
    /// </summary>
    public enum EFriendType { kSocialRecommend, kNearByFriend, kPlayedTogetherFriend, kPlatform, kGameFriend, kFan, kInvitationRecommend, kMax }

    public sealed class ServerDataDef : ServerDataBase
    {
        public readonly DataField<SCFriendList> FriendList = new(Manager.Callbacks.FriendList, true);
        public readonly DataField<SCRecommendUserList> SocialRecommendFriendList = new(Manager.Callbacks.SocialRecommendUserList, true);
        public readonly DataField<SCUserStatus> FriendStatus = new(Manager.Callbacks.FriendStatus, true);
        public readonly DataField<SCFollowUser> AddFollow = new(Manager.Callbacks.AddFollow, true);
        public readonly DataField<SCUnFollowUser> UnFollow = new(Manager.Callbacks.UnFollow, true);
        public readonly DataField<SCFollowNotification> NotifyFollow = new(Manager.Callbacks.NotifyFollow, true);
        public readonly DataField<SCNotifyUnFollow> NotifyUnFollow = new(Manager.Callbacks.NotifyUnFollow, true);
        public readonly DataField<RelationInfoToken> PlatformFriend = new(Manager.Callbacks.PlatformFriendInfos, true);
    }

    public sealed class CustomDataDef : CustomDataBase
    {
        public const int REFRESH_FRIENDS_TIMERATE = 30;

        public readonly DataField<FriendInfo?> PartnerInfo = DataField<FriendInfo?>.Optional();
        public readonly DataField<bool> HasAnyProposeSent = new();

        /// <summary>The keys are login ids. An entry stays when its player leaves a list.</summary>
        public readonly DataField<Dictionary<string, FollowFriendInfo>> FriendInfos = new();
        public readonly DataField<Dictionary<EFriendType, HashSet<string>>> FriendTypeOpenIDs = new();
        public readonly DataField<Dictionary<EFriendType, PageInfo>> FriendTypePageInfos = new();

        /// <summary>The kind of the list that has just arrived.</summary>
        public readonly DataField<EFriendType> UpdateFriendType = new();
        public readonly DataField<SCUserStatus> UpdateFriendStatus = new();
        public readonly DataField<SocialRecommendUsers> SocialRecommends = new();

        /// <summary>The login ids of the recommended players that the screen shows.</summary>
        public readonly DataField<List<string>> CurrentSocialUsers = new();
        public readonly DataField<PairingPlayerInfo?> PairingPlayerInfo = DataField<PairingPlayerInfo?>.Optional();
        public readonly DataField<List<string>> NewFollowerLists = new();

        /// <summary>The last new follower that the player hasn't been notified about yet.</summary>
        public readonly DataField<SCFollowNotification?> UntoldFollower = DataField<SCFollowNotification?>.Optional();

        // The uptimes until which the client uses the lists that it has, without a new request.
        public readonly DataField<double> SocialRecommendListCacheExpireUptime = new();
        public readonly DataField<double> NearByFriendListExpireUptime = new();
        public readonly DataField<double> PlayedTogetherFriendListCacheExpireUptime = new();
        public readonly DataField<double> PlatformFriendListCacheExpireUptime = new();
        public readonly DataField<double> GameFriendListCacheExpireUptime = new();
        public readonly DataField<double> FanListCacheExpireUptime = new();
        public readonly DataField<double> InvitationRecommendCacheExpireUptime = new();

        public readonly DataField<List<PersonInfoToken>> PlatformFriendInfos = new();
        public readonly DataField<List<PersonInfoToken>> YRVONearByFriendInfos = new();

        /// <summary>
        /// Gives the field itself and not its value, so that the caller can also write to it. A
        /// list type without a field here gives null, which the first SetCacheExpireTime overload
        /// accepts.
        /// </summary>
        public DataField<double>? GetCacheExpireTime(FriendListType listType) => listType switch
        {
            FriendListType.FLT_PLATFORM => PlatformFriendListCacheExpireUptime,
            FriendListType.FLT_FRIEND => GameFriendListCacheExpireUptime,
            FriendListType.FLT_FAN => FanListCacheExpireUptime,
            FriendListType.FLT_NEAR => NearByFriendListExpireUptime,
            FriendListType.FLT_TOGETHER => PlayedTogetherFriendListCacheExpireUptime,
            FriendListType.FLT_INVITE_RECOMMENDED => InvitationRecommendCacheExpireUptime,
            _ => null,
        };

        /// <summary>
        /// Turns a lifetime in seconds into an absolute uptime: at uptime 100, a lifetime of 30
        /// stores 130. With a null target nothing happens.
        /// </summary>
        public void SetCacheExpireTime(DataField<double>? target, double cacheLifeTime) => target?.Value = Uptime.ElapsedSeconds + cacheLifeTime;

        /// <summary>Only the players recommended for a party are cached. The client requests the other lists every time.</summary>
        public void SetCacheExpireTime(FriendListType target, double cacheLifeTime)
        {
            // Other list types leave their expiry fields untouched. To set one of those, pass the
            // field itself to the other overload.
            if (target == FriendListType.FLT_INVITE_RECOMMENDED)
                SetCacheExpireTime(InvitationRecommendCacheExpireUptime, cacheLifeTime);
        }

        /// <summary>
        /// A lifetime of 0 stores the current uptime, so the cached list runs out at once. The call
        /// goes through the filtered overload, and so changes nothing for types other than
        /// FLT_INVITE_RECOMMENDED.
        /// </summary>
        public void UnsetCacheExpireTime(FriendListType target) => SetCacheExpireTime(target, 0);

        public override void Reset()
        {
            base.Reset();
            // Runs after the base reset, so that the reset can't undo these entries. Each kind
            // gets an empty set and a fresh PageInfo, and code can then index both dictionaries by
            // kind without hitting a missing key.
            for (var type = EFriendType.kSocialRecommend; type < EFriendType.kMax; type++)
            {
                FriendTypeOpenIDs.Value[type] = [];
                FriendTypePageInfos.Value[type] = new PageInfo();
            }
        }
    }

    public sealed class PageInfo
    {
        /// <summary>The total number of recommended players on the server.</summary>
        public uint FriendCount { get; set; }
        public int RecvPageIndex { get; set; }
        public int MaxPageIndex { get; set; }
        public int FavouriteCount { get; set; }
        public Dictionary<int, HashSet<string>> OpenIDsInPage { get; } = [];

        public void Clear() => (FriendCount, RecvPageIndex, MaxPageIndex) = (0, 0, 0);
    }

    public sealed class SocialRecommendUsers
    {
        /// <summary>The filter of the last request.</summary>
        public Gender CurrentGender { get; set; }

        /// <summary>
        /// Both reasons have a list from the start. For a reason that isn't a key, FriendsCount
        /// gives 0 and Clear does nothing, because both go through GetValueOrDefault.
        /// </summary>
        public Dictionary<RecommendReason, SocialUserList> Socials { get; } =
            new() { [RecommendReason.RR_CHARISMA] = new(), [RecommendReason.RR_LADDER] = new() };

        /// <summary>The largest possible number until the server has sent the real one.</summary>
        public int MaxPageCount { get; set; } = int.MaxValue;
        public int RecvPageIndex { get; set; }

        /// <summary>
        /// Adds up the lengths of the lists: 3 players under one reason and 5 under the other give
        /// 8. A player in both lists counts twice.
        /// </summary>
        public int TotalFriendCount() => Socials.Keys.Sum(FriendsCount);

        public int FriendsCount(RecommendReason type) => Socials.GetValueOrDefault(type)?.Friends.Count ?? 0;

        public void Clear(RecommendReason type) => Socials.GetValueOrDefault(type)?.Clear();

        /// <summary>
        /// Keeps CurrentGender, so the filter outlasts the lists. ClearAll drops the filter as
        /// well.
        /// </summary>
        public void ClearPage()
        {
            (MaxPageCount, RecvPageIndex) = (0, 0);
            foreach (var list in Socials.Values)
                list.Clear();
        }

        public void ClearAll()
        {
            CurrentGender = Gender.GENDER_NONE;
            ClearPage();
        }

        public sealed class SocialUserList
        {
            public int PrevIndex { get; set; }
            public int NextIndex { get; set; }
            public List<string> Friends { get; } = [];

            public void Clear()
            {
                (PrevIndex, NextIndex) = (0, 0);
                Friends.Clear();
            }
        }
    }

    /// <summary>The emojis and the pet that the partner in the party brings.</summary>
    public sealed record PairingPlayerInfo(List<EmoticonInfo> Emoticons, int? EquippedPetID)
    {
        /// <summary>
        /// Needs a valid pair and takes the first slot that isn't the player's own. A null message,
        /// an invalid pair or no such slot gives null. Pet id 0 means no pet and becomes null,
        /// while 7 stays 7. The emoticon list is the slot's own list and not a copy.
        /// </summary>
        public static PairingPlayerInfo? Create(SCPairingUpdate? source) =>
            source is { is_pair_valid: true } && source.slots.Find(slot => !slot.me) is { } other
                ? new PairingPlayerInfo(other.emoticon_info, other.pet_id == 0 ? null : (int)other.pet_id)
                : null;
    }
}
