/*
 * Keeps the friend lists, the recommendations and the follow state in step with the server's
 * replies and pushes. Player entries live once in FriendInfos, keyed by login id, while each list
 * is just a set of ids in FriendTypeOpenIDs, so a lookup by list joins the two. The callbacks
 * check the result, update entries and id sets in place, and then set or announce a field for
 * observers. Recommendations take a further step: received ids form a pool from which random sets
 * are drawn for display.
 */
using Kiv.Client.Platform;

namespace Kiv.Client.Models;

public static partial class FriendsData
{
    public sealed partial class Manager : DataManagerImplBase<ServerDataDef, CustomDataDef>
    {
        public const uint CONST_DEFAULT_LIMITED_COUNT = uint.MaxValue;
        public const int CONST_GAMEFREIND_LIMITED_COUNT = 200;
        /// <summary>
        /// MaxPage divides the platform friend count by this and rounds up: 401 players give 3
        /// pages.
        /// </summary>
        public const int CONST_PLATFORMFRIEND_COUNT_IN_PAGE = 200;
        public const int CONST_FAN_RENDER_COUNT = 200;
        public const int CONST_FRIEND_COUNT_IN_PAGE = 200;
        public const int CONST_RECOMMEND_DISPLAY_COUNT = 10;

        // The recommended players that are already drawn for the next set, and those that can still be drawn.
        private List<string> _drawn = [];
        /// <summary>
        /// Ids leave this pool when they are drawn, even if they are then rejected, so a set isn't
        /// offered the same copy twice until the pool is refilled.
        /// </summary>
        private List<string> _recommendable = [];

        public override void Reset()
        {
            base.Reset();
            (_drawn, _recommendable) = ([], []);
        }

        /// <summary>Searches in all lists.</summary>
        public FollowFriendInfo? GetFriendInfo(string? loginID) => CustomData.FriendInfos.Value.GetValueOrDefault(loginID ?? "");

        /// <summary>
        /// Finds the player only if the given list contains the id, even when another list has
        /// already created the entry.
        /// </summary>
        public FollowFriendInfo? GetFriendInfo(EFriendType type, string? loginID) => Members(type).Contains(loginID ?? "") ? GetFriendInfo(loginID) : null;

        /// <summary>Whether there is anybody whom the player follows and who follows the player.</summary>
        public bool HasFriend => GetFriendList(EFriendType.kGameFriend).Exists(static friend => friend.FollowStatus.IsEachOtherFriend());

        /// <summary>Returns the players in the order of the server's list.</summary>
        public List<FollowFriendInfo> GetFriendList(EFriendType type) => GetFriendList(Members(type));

        /// <summary>
        /// Ids without an entry are skipped, so the result can be shorter than the input. Null
        /// gives an empty list.
        /// </summary>
        public List<FollowFriendInfo> GetFriendList(IEnumerable<string>? openIDList) =>
            [.. (openIDList ?? []).Select(GetFriendInfo).OfType<FollowFriendInfo>()];

        public void SetFriendInfo(FollowFriendInfo info)
        {
            // An empty id is refused because lookups turn null into an empty id, which must not
            // find a player.
            if (!string.IsNullOrEmpty(info.OpenID))
                CustomData.FriendInfos.Value[info.OpenID] = info;
        }

        /// <summary>Adds the sender of a message. An entry that already exists stays unchanged.</summary>
        public void Introduce(FollowFriendInfo info)
        {
            if (GetFriendInfo(info.OpenID) == null)
                SetFriendInfo(info);
        }

        /// <summary>Updates the player's entry, which all lists share.</summary>
        public FollowFriendInfo Refresh(FriendInfo record)
        {
            // Changes the existing object instead of replacing it, so references held elsewhere
            // stay current. The record needs a valid id, which the callbacks check with IsOther
            // first.
            var entry = CustomData.FriendInfos.Value.GetOrAdd(record.open_id);
            entry.Set(record);
            return entry;
        }

        /// <inheritdoc cref="Refresh(FriendInfo)"/>
        public FollowFriendInfo Refresh(PbSimpleUserProfile record, string? clubName)
        {
            var entry = CustomData.FriendInfos.Value.GetOrAdd(record.openid);
            entry.Set(record, clubName);
            return entry;
        }

        /// <summary>
        /// Membership alone is not enough: UnFollow leaves the player in the list, so the follow
        /// status decides.
        /// </summary>
        public bool IsGameFriend(string? loginID) => GetFriendInfo(EFriendType.kGameFriend, loginID)?.FollowStatus.IsFollowing() == true;

        /// <summary>
        /// Either source suffices: the persons reported by the platform itself, or the server's
        /// platform list.
        /// </summary>
        public bool IsPlatformFriend(string? loginID) =>
            CustomData.PlatformFriendInfos.Value.Exists(person => person.UserID == loginID) || Members(EFriendType.kPlatform).Contains(loginID ?? "");

        public bool IsFriend(string? loginID) => IsPlatformFriend(loginID) || IsGameFriend(loginID);

        /// <summary>Returns the elements that only the second set contains.</summary>
        public List<string> DiffHashSet(HashSet<string> lhs, HashSet<string> rhs) => [.. rhs.Except(lhs)];

        /// <summary>
        /// Page indexes start at 0. With 3 pages, index 1 still allows a request (2 &lt; 3), and
        /// index 2 does not (3 &lt; 3).
        /// </summary>
        public bool NeedRequestSocialRecommendUsers() => CustomData.CurrentSocialUsers.Value.Count < CONST_RECOMMEND_DISPLAY_COUNT
            && CustomData.SocialRecommends.Value.RecvPageIndex + 1 < CustomData.SocialRecommends.Value.MaxPageCount;

        /// <summary>
        /// Draws the next recommended players to show. Returns false if too few were left. The next call then adds players to the same set.
        /// </summary>
        public bool AssignedSocialRecommendUsers(bool resetWholeRecommendableUserList)
        {
            // Refilling takes the ids of all received pages, including those shown in earlier
            // sets. Without it, drawing goes on with what is left in the pool.
            if (resetWholeRecommendableUserList)
                _recommendable = [.. CustomData.SocialRecommends.Value.Socials.Values.SelectMany(list => list.Friends)];
            while (_drawn.Count < CONST_RECOMMEND_DISPLAY_COUNT && _recommendable.Count > 0)
            {
                var index = GlobalRandom.Range(0, _recommendable.Count);
                var id = _recommendable[index];
                _recommendable.RemoveAt(index);
                // The friend check is repeated at drawing time because the player may have
                // followed someone since the page arrived. The second check keeps out an id that
                // is listed under two reasons.
                if (!IsGameFriend(id) && !_drawn.Contains(id))
                    _drawn.Add(id);
            }
            var shown = _drawn;
            var isFull = shown.Count == CONST_RECOMMEND_DISPLAY_COUNT;
            // A full set is handed over and a new list started, so later draws can't alter what is
            // shown. A short set stays shared with CurrentSocialUsers: after 7 players, the next
            // call adds up to 3 to that same list.
            if (isFull)
                _drawn = [];
            CustomData.CurrentSocialUsers.Value = shown;
            return isFull;
        }

        /// <summary>
        /// Empties the set of fan ids only. The entries stay in FriendInfos, where other lists may
        /// still use them.
        /// </summary>
        public void ResetLobbyExclusiveValue() => Members(EFriendType.kFan).Clear();

        /// <summary>
        /// For a type without a set this returns a new empty one that is not stored, so adding to
        /// the result or clearing it only has effect when the type already has a set.
        /// </summary>
        private HashSet<string> Members(EFriendType type) => CustomData.FriendTypeOpenIDs.Value.GetValueOrDefault(type) ?? [];

        internal static class Callbacks
        {
            private static Manager Friends => DataManager.Friend;
            private static CustomDataDef Held => Friends.CustomData;

            public static void FriendList(SCFriendList reply)
            {
                var type = reply.list_type.ConvertClientEnum();
                if (reply.result != ErrorCode.EC_OK || type == EFriendType.kMax)
                    return;
                var hasPartner = type is EFriendType.kPlatform or EFriendType.kGameFriend or EFriendType.kFan;
                // Replies for the other lists leave the held partner alone. For these three, a
                // reply without a partner clears it.
                if (hasPartner)
                    Held.PartnerInfo.Value = reply.partner_friend_info;
                var page = new HashSet<string>();
                foreach (var record in (hasPartner ? FilterPartnerInfo(reply) : reply.friends).Where(IsOther))
                {
                    page.Add(record.open_id);
                    var entry = Friends.Refresh(record);
                    if (PlatformManager.Instance.PersonsNearby.TryGetValue(record.open_id, out var person))
                        entry.DistanceMeter = person.DistanceInMeter;
                }

                var pages = Held.FriendTypePageInfos.Value[type];
                pages.FriendCount = (uint)reply.total_friend_count;
                pages.RecvPageIndex = reply.page;
                pages.OpenIDsInPage[reply.page] = page;
                if (type == EFriendType.kGameFriend && reply.ShouldSerializetotal_favourite_count())
                    pages.FavouriteCount = (int)reply.total_favourite_count;
                // Later pages of fans and platform friends are added to the set; page 0, or any
                // reply for another list, replaces it. The replacement is a copy, so adding page 1
                // doesn't change the ids stored for page 0.
                if (type.IsPageType() && reply.page > 0)
                    Friends.Members(type).UnionWith(page);
                else
                    Held.FriendTypeOpenIDs.Value[type] = [.. page];
                // Set last, so that observers find the entries, the page data and the id set
                // already updated.
                Held.UpdateFriendType.Value = type;
            }

            public static void SocialRecommendUserList(SCRecommendUserList reply)
            {
                var recommends = Held.SocialRecommends.Value;
                // The server has no such page, so the limit drops to the last received index.
                // NeedRequestSocialRecommendUsers then returns false: with index 2, 3 < 2 fails.
                if (reply.result == ErrorCode.EC_INVALID_PAGE_NUM)
                    recommends.MaxPageCount = recommends.RecvPageIndex;
                if (reply.result != ErrorCode.EC_OK)
                    return;
                var members = Friends.Members(EFriendType.kSocialRecommend);
                if (reply.page_number == 0)
                {
                    recommends.ClearPage();
                    // After a short draw this is the same list as _drawn, so clearing it also
                    // drops the half-filled set. After a full draw _drawn is already empty.
                    Held.CurrentSocialUsers.Value.Clear();
                    members.Clear();
                }
                foreach (var (reason, list) in recommends.Socials)
                {
                    foreach (var record in reply.recommend_list.Where(one => one.recomm_reason == reason && IsOther(one) && !Friends.IsGameFriend(one.open_id)))
                    {
                        list.Friends.Add(record.open_id);
                        members.Add(record.open_id);
                        // TryAdd leaves a known player's entry untouched, unlike Refresh, so data
                        // from other lists isn't overwritten by a recommendation.
                        Held.FriendInfos.Value.TryAdd(record.open_id, new FollowFriendInfo(record));
                    }
                }
                var pages = Held.FriendTypePageInfos.Value[EFriendType.kSocialRecommend];
                pages.RecvPageIndex = recommends.RecvPageIndex = reply.page_number;
                pages.MaxPageIndex = recommends.MaxPageCount = reply.page_limit;
                // Draws before announcing, so that observers of SocialRecommends find the new set
                // in place. If the last draw fell short, the new page tops it up.
                Friends.AssignedSocialRecommendUsers(resetWholeRecommendableUserList: true);
                Held.SocialRecommends.Announce();
            }

            public static void FriendStatus(SCUserStatus reply)
            {
                if (reply.result != ErrorCode.EC_OK)
                    return;
                foreach (var status in reply.status_list)
                    Friends.GetFriendInfo(status.openid)?.SetPlayerStatus(status.status);
                Held.UpdateFriendStatus.Value = reply;
            }

            public static void AddFollow(SCFollowUser reply)
            {
                // Refresh creates or updates the entry before the id joins the list. IsGameFriend
                // needs both, and reads the follow status from the entry.
                if (reply is { result: ErrorCode.EC_OK, friend_info: { } record } && IsOther(record))
                    Friends.Members(EFriendType.kGameFriend).Add(Friends.Refresh(record).OpenID);
            }

            /// <summary>The player stays in the list, so that following them again takes one click.</summary>
            public static void UnFollow(SCUnFollowUser reply)
            {
                if (reply.result == ErrorCode.EC_OK)
                    Friends.GetFriendInfo(reply.target_open_id)?.SetFollowStatus(reply.follow_status);
            }

            public static void NotifyFollow(SCFollowNotification push)
            {
                // A player without an entry gets none here, but the push is still recorded below
                // as a new follower.
                Friends.GetFriendInfo(push.id)?.SetFollowStatus(push.is_both ? FollowStatus.FS_BOTH : FollowStatus.FS_FOLLOWER);
                Held.UntoldFollower.Value = push;
                Held.NewFollowerLists.Value.Add(push.id ?? "");
                Held.NewFollowerLists.Announce();
            }

            public static void NotifyUnFollow(SCNotifyUnFollow push)
            {
                // Removes only the other player's half of the relation: FS_BOTH becomes FS_FOLLOW,
                // and FS_FOLLOWER becomes FS_NONE.
                if (Friends.GetFriendInfo(push.open_id) is { } friend)
                    friend.SetFollowStatus(friend.FollowStatus.IsFollowing() ? FollowStatus.FS_FOLLOW : FollowStatus.FS_NONE);
                // Withdraws the pending notice only if it is about this player; a notice about
                // another follower stays.
                if (Held.UntoldFollower.Value?.id == push.open_id)
                    Held.UntoldFollower.Value = null;
                Held.NewFollowerLists.Value.Remove(push.open_id ?? "");
                Held.NewFollowerLists.Announce();
            }

            public static void PlatformFriendInfos(PlatformManager.RelationInfoToken token)
            {
                // A failed query keeps the persons from the last successful one.
                if (token.Result == PlatformManager.EPlatformResultType.kSucceed)
                    Held.PlatformFriendInfos.Value = [.. token.Persons];
            }

            private static bool IsOther(FriendInfo record) => !string.IsNullOrEmpty(record.open_id) && !DataManager.User.IsMe(record.open_id);

            /// <summary>Puts the partner first on the first page, and removes them from all other places.</summary>
            private static IEnumerable<FriendInfo> FilterPartnerInfo(SCFriendList reply)
            {
                if (reply.partner_friend_info is not { } partner)
                    return reply.friends;
                // With partner P, page 0 of A, P, B becomes P, A, B, and a later page of C, P
                // becomes C. The partner is put first even if the server left them out of page 0.
                var others = reply.friends.Where(record => record.open_id != partner.open_id);
                return reply.page == 0 ? others.Prepend(partner) : others;
            }
        }
    }
}
