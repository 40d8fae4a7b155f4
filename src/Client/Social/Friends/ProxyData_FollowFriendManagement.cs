/*
 * Holds the values and callbacks that connect the friends screen to its view.
 * StageImplFollowFriendManagement fills them in Bind and on each redraw, and reads the toggles and
 * the search text back from them.
 */
namespace Kiv.Client.Social;

public sealed class ProxyData_FollowFriendManagement : ProxyData
{
    public readonly ToggleGroupField TabList = new(), RecommendTabList = new();
    public readonly ToggleField GPSSharingPlaceToggle = new(), EachOtherFriendFilter = new(), BookmarkFriendFilter = new();
    /// <summary>
    /// A redraw sets exactly one of SmallFriendItemDataActive, BigFriendItemDataActive and
    /// InfoItemDataActive to true.
    /// </summary>
    public readonly BoolField MessengerFriendToggleActive = new(), NearFriendTabActive = new(), FanTabNewTagActive = new(), HeaderActive = new(),
        RecommendToggleGroupActive = new(), GPSShareToggleActive = new(), FriendFiltersActive = new(), FollowerNoticeActive = new(),
        SearchFriendInputActive = new(), FriendCountStringActive = new(), SmallFriendItemDataActive = new(),
        BigFriendItemDataActive = new(), InfoItemDataActive = new(), NoFriendActive = new(), GenderFilterItemDataActive = new();
    public readonly StringField MessengerFriendTabNameString = new(), CurrentFriendCountString = new(), BookmarkFriendCountString = new(),
        EmptyGuideString = new(), SelectedGenderFilterString = new();
    /// <summary>
    /// The small and the big list take the same type of row data; the type of the current list
    /// decides which of them is filled.
    /// </summary>
    public readonly ItemDataListField SmallFriendItemDataList = new(), BigFriendItemDataList = new(), InfoItemDataList = new(),
        GenderFilterItemDataList = new();
    public readonly InputField SearchInputName = new();
    public readonly ButtonField SearchButton = new(), RefreshFriendListButton = new(), GenderFilterButton = new();
    public readonly MiniPopupField GenderFilterArea = new();
}
