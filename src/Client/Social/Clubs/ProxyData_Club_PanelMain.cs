/*
 * Holds the fields through which PanelImplClubMain drives its view: it writes texts, lists and
 * visibility flags, and assigns handlers to the buttons and inputs. The fields are grouped by
 * area, and ShowMenu and ShowSubMenu decide which areas are visible. The objects are created once
 * and are readonly, so code changes their values and never replaces them.
 */
namespace Kiv.Client.Social;

public sealed class ProxyData_Club_PanelMain : ProxyData
{
    public readonly ToggleGroupField ToggleGroupMainMenu = new(), ToggleGroupSubMenu = new(), ToggleGroupSortMembers = new();
    public readonly BoolField BoolToggleMyClub = new(), BoolTogglePendingRequest = new(), BoolEmpty = new();
    /// <summary>
    /// Set together with BoolEmpty by ShowIfEmpty, with a text that depends on the list.
    /// </summary>
    public readonly StringField StringEmpty = new();

    // The club on the left.
    public readonly ClubSummary Summary = new();
    /// <summary>
    /// BoolButtonSignUp is also read back: PreviewClub moves the focus to the join button only if
    /// it is visible.
    /// </summary>
    public readonly BoolField BoolLeftRootPanel = new(), BoolButtonSignUp = new(), BoolButtonWithdraw = new(),
        BoolButtonManage = new(), BoolButtonDisband = new(), BoolAttendance = new(), BoolAttendanceRedDot = new();
    public readonly ButtonField ButtonSignUp = new(), ButtonWithdraw = new(), ButtonManage = new(), ButtonDisband = new(), ButtonAttendance = new();
    public readonly StringField StringSignUp = new(), StringAttend = new(), StringAttendanceCount = new();
    public readonly ItemDataListField ListAttendanceReward = new();

    // The members and the board of the player's club.
    public readonly BoolField BoolMainUI = new(), BoolBoard = new(), BoolMemberList = new(), BoolColumnUserToggleGroupSort = new(),
        BoolToggleShowRequests = new(), BoolToggleShowRequestsRedDot = new(), BoolPinnedArticle = new(), BoolBoardPinToggle = new(),
        BoolEmoticonWindow = new();
    public readonly StringField ArticleInfoString = new(), StringButtonRefreshBoard = new(), StringPinArticle = new();
    public readonly ButtonField ButtonSendClubArticle = new(), ButtonRefreshBoard = new(), ButtonShowHideEmoticonWindow = new();
    public readonly ToggleField BoardPinToggle = new();
    public readonly ItemDataListField ListBoard = new(), ListMembers = new(), ListEmoticon = new();
    public readonly InputField InputArticleContents = new();
    public readonly MiniPopupField MiniPopupEmoticon = new();

    // The list of other clubs.
    public readonly BoolField BoolSearchUI = new(), BoolSearchSub = new();
    public readonly InputField InputClubNameToSearch = new();
    public readonly ButtonField ButtonSeachClub = new(), ButtonRefreshClubList = new();
    /// <summary>
    /// Shows the remaining seconds while the button is disabled, and otherwise the word for
    /// refreshing.
    /// </summary>
    public readonly StringField StringButtonRefreshClubList = new();
    /// <summary>
    /// Shared by browsing, searching and the player's own requests. BoolSearchUI covers all of
    /// these, while BoolSearchSub is set only for the browse tab.
    /// </summary>
    public readonly ItemDataListField ListClub = new();

    // The ranking of clubs.
    public readonly BoolField BoolRanking = new(), BoolHaveMyClubInfos = new();
    public readonly StringField StringClubRankingSeason = new(), StringClubRankingSeasonPeriod = new();
    public readonly ButtonField ButtonShowRankingReward = new();
    /// <summary>
    /// MyClubRank holds at most one row, built in the same way as the rows of RankingItemList.
    /// </summary>
    public readonly ItemDataListField RankingItemList = new(), MyClubRank = new();
}
