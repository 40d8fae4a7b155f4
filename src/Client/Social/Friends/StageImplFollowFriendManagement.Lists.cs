/*
 * Draws the current tab from the state that the rest of the class keeps. RefreshScrollView
 * switches between the three lists, takes the rows from Entries or from the news, and sets the
 * header and the text for an empty list. Nothing is requested from the server here: replies and
 * filters change the state first and then cause a redraw. Most choices depend on ListType, which
 * follows from the tab and the kind of recommendation.
 */
using Kiv.Client.Widgets;
using static Kiv.Client.Models.FriendsData;

namespace Kiv.Client.Social;

// The content of each tab.
public sealed partial class StageImplFollowFriendManagement
{
    private static SocialRecommendUsers Recommends => Model.CustomData.SocialRecommends.Value;

    /// <summary>
    /// Meant for replies and changes within a tab; opening a tab scrolls back to the start instead.
    /// </summary>
    private void Redraw() => RefreshScrollView(keepsPosition: true);

    private void RefreshScrollView(bool keepsPosition)
    {
        // Replies can arrive after Close, when there is no view to write to.
        if (!IsVisible)
            return;
        var isNews = _tab == EFollowFriendMgtTab.kNotifications;
        var isBig = ListType is EFriendType.kSocialRecommend or EFriendType.kNearByFriend;
        View.InfoItemDataActive.Value = isNews;
        View.BigFriendItemDataActive.Value = isBig;
        View.SmallFriendItemDataActive.Value = !isNews && !isBig;
        ShowHeader();
        List<JOVScrollItemData> rows = isNews
            ? [.. FollowFriendInfoScrollItemData.Fold(_news?.actions ?? [], _downloader)]
            : [.. Entries().Select(friend => new FollowFriendScrollItemData(friend, ListType)
            {
                IsNewTag = _newFans.Contains(friend.OpenID), OnBookmarkChanged = Redraw,
            })];
        (isNews ? View.InfoItemDataList : isBig ? View.BigFriendItemDataList : View.SmallFriendItemDataList).SetValueExtension(rows, new(keepsPosition));
        // _news is null until a reply comes, so the news tab doesn't claim to be empty while it
        // loads. The other tabs show the text as soon as they have no rows.
        View.NoFriendActive.Value = rows.Count == 0 && (!isNews || _news != null);
        View.EmptyGuideString.Value = I18N.Get(EmptyGuide());
    }

    private IEnumerable<FollowFriendInfo> Entries()
    {
        var listed = Model.GetFriendList(ListType);
        var filtered = listed.Where(friend => _gender == Gender.GENDER_NONE || friend.Gender == _gender);
        // Recommended players are filtered by gender through the request, not here. The lists of
        // followed players and fans ignore the gender, and the default case is the search tab with
        // at most one player.
        return ListType switch
        {
            EFriendType.kSocialRecommend => Model.GetFriendList(Model.CustomData.CurrentSocialUsers.Value),
            EFriendType.kNearByFriend => _nearby.Pick(filtered),
            EFriendType.kPlayedTogetherFriend => SortTogetherPlayedFriend(filtered),
            EFriendType.kPlatform => SortFriendLON(filtered),
            EFriendType.kGameFriend => SortFriendLON(listed.Where(friend =>
                (!View.EachOtherFriendFilter.Value || friend.FollowStatus.IsEachOtherFriend()) && (!View.BookmarkFriendFilter.Value || friend.IsFavourite))),
            EFriendType.kFan => listed,
            _ => _found == null ? [] : [_found],
        };
    }

    private void ShowHeader()
    {
        var type = ListType;
        View.HeaderActive.Value = _tab != EFollowFriendMgtTab.kNotifications;
        View.RecommendToggleGroupActive.Value = _tab == EFollowFriendMgtTab.kRecommend;
        View.GPSShareToggleActive.Value = type == EFriendType.kNearByFriend;
        View.FriendFiltersActive.Value = type == EFriendType.kGameFriend;
        View.FollowerNoticeActive.Value = type == EFriendType.kFan;
        View.SearchFriendInputActive.Value = _tab == EFollowFriendMgtTab.kAddFriend;
        // A tab without a list has nothing to refresh, and a nearby search would return at once
        // while sharing is off.
        View.RefreshFriendListButton.Enable = type != EFriendType.kMax && (type != EFriendType.kNearByFriend || NearbySearch.IsPersonFindableFromLBS);
        View.FriendCountStringActive.Value = type is EFriendType.kPlatform or EFriendType.kGameFriend or EFriendType.kFan;
        View.CurrentFriendCountString.Value = type == EFriendType.kGameFriend
            ? I18N.Format("COMMON:WORD_SOCIAL_NUM_FRIEND_3", type.FriendCount(), Manager.CONST_GAMEFREIND_LIMITED_COUNT)
            : I18N.Format("COMMON:WORD_SOCIAL_NUM_FRIEND_2", type.FriendCount());
        // Counted from the whole list, so the filters on the tab don't change the number.
        var favourites = Model.GetFriendList(EFriendType.kGameFriend).Count(friend => friend.IsFavourite);
        View.BookmarkFriendCountString.Value = I18N.Format("COMMON:WORD_SOCIAL_NUM_MARKEDFRIEND", favourites, FriendActions.MostFavourites);
    }

    /// <summary>
    /// Sharing that is switched off is tested before a missing location, because LacksLocation may
    /// still hold the result of an older search.
    /// </summary>
    private string EmptyGuide() => _tab == EFollowFriendMgtTab.kNotifications ? "FRIEND:MSG_NO_NEWS" : ListType switch
    {
        EFriendType.kSocialRecommend => "FRIEND:MSG_NO_SUGGESTIONS",
        EFriendType.kNearByFriend when !NearbySearch.IsPersonFindableFromLBS => "FRIEND:MSG_NOT_SHARING",
        EFriendType.kNearByFriend => _nearby.LacksLocation ? "FRIEND:MSG_NO_LOCATION" : "FRIEND:MSG_NO_NEARBY",
        EFriendType.kPlayedTogetherFriend => "FRIEND:MSG_NO_PLAYED",
        EFriendType.kPlatform => "FRIEND:MSG_NO_CONTACTS",
        EFriendType.kGameFriend => "FRIEND:MSG_NO_FOLLOWED",
        EFriendType.kFan => "FRIEND:MSG_NO_FANS",
        _ => "FRIEND:MSG_NO_SEARCH",
    };
}
