/*
 * Switches between the club tabs, fills the summary on the left and keeps the player's club data
 * current. Open binds the buttons and toggles first and then calls ShowMenu, which shows the parts
 * of the chosen tab and starts its requests. The chosen tabs are stored in the context, the club
 * data in _myClub. BeginView numbers each view, and InThisView drops replies that belong to an
 * older number. Update handles notification dots, countdowns and the change of day.
 */
using Kiv.Client.Lobby;
using Kiv.Client.Widgets;
using Kiv.Tables.Economy.Clubs;

namespace Kiv.Client.Social;

/// <summary>
/// The main panel for clubs: the player's club, other clubs, the ranking, and the player's requests to join. This file contains its tabs
/// and the club on the left.
/// </summary>
public sealed partial class PanelImplClubMain(SCClubInfo myClubInfo, StageImplClub.ClubContext context) : PartialPanelImpl(UISlotType.kClub_Panel_Main)
{
    private const float CONST_SHOW_LINE_MESSAGE_DURATION = 0.5f;

    private readonly PopupImplClubDetail _detail = new();
    private readonly PopupImplClubManagement _management = new();
    /// <summary>
    /// Replaced as a whole when the club is reloaded. Its info is null while the player has no
    /// club, and its pendings then hold the requests to join.
    /// </summary>
    private SCClubInfo _myClub = myClubInfo;
    /// <summary>
    /// Times on the Uptime clock, in seconds. Setting _nextTick to 0 makes the next Update refresh
    /// the countdowns at once.
    /// </summary>
    private double _boardRefreshAt, _listRefreshAt, _nextTick;

    /// <summary>The end of the day for which the club was loaded.</summary>
    private long _dayEnd = DayEnd;

    /// <summary>Counts the views that the player has opened, so that replies for an earlier view are ignored.</summary>
    private int _viewNumber;

    public enum EMainMenu { kMyClub, kBrowseAndSearch, kClubRanking, kMyPendingRequests }

    public enum ESubMenuMyClub { kBoard, kMemberList, kManagement }

    private static KivGameServerManager Server => KivGameServerManager.Instance;
    private static UserData.CustomDataDef Marks => DataManager.User.CustomData;
    private static long DayEnd => DataManager.User.ServerData.DailyShopNextRefreshTs;
    private ProxyData_Club_PanelMain View => (ProxyData_Club_PanelMain)ProxyRef!;
    private EMainMenu MainMenuIndex => (EMainMenu)context.MainMenuToggleIndex;
    private bool HasMyClub => _myClub.info != null;
    private bool IsClubMaster => _myClub.info?.master is { } master && DataManager.User.IsMe(master.openid);

    public void Open()
    {
        var view = Open<ProxyData_Club_PanelMain>();
        view.ToggleGroupMainMenu.Bind(0, index => ShowMenu((EMainMenu)index));
        view.ToggleGroupSubMenu.Bind(0, index => ShowSubMenu((ESubMenuMyClub)index));
        view.ToggleGroupSortMembers.Bind(0, index => ClubUserScrollItemData.Sort(view.ListMembers, (EMemberSorting)index));
        view.ButtonManage.Value = () => _management.Open(() => _myClub.info, UpdateAndShowMyClub);
        BindMembership();
        BindBoard();
        BindRanking();
        // A stored tab may no longer fit: "my club" needs a club and "my requests" needs none.
        // Either mismatch opens the browse tab instead.
        ShowMenu((MainMenuIndex, HasMyClub) is (EMainMenu.kMyClub, false) or (EMainMenu.kMyPendingRequests, true) ? EMainMenu.kBrowseAndSearch : MainMenuIndex);
    }

    public void Welcome()
    {
        if (!HasMyClub)
            UpdateAndShowMyClub();
    }

    public override void Unload()
    {
        _detail.Unload();
        _management.Unload();
        base.Unload();
    }

    public override void Update()
    {
        // Must be read before the next line overwrites the dot, because it detects the change from
        // off to on. Thus the waiting list is loaded once per notification, not on each call.
        var isNew = Marks.IsClubWaitingListNotificationAtClub && !View.BoolToggleShowRequestsRedDot;
        View.BoolToggleShowRequestsRedDot.Value = Marks.IsClubWaitingListNotificationAtClub;
        if (isNew && MainMenuIndex == EMainMenu.kMyClub && (ESubMenuMyClub)context.SubMenuToggleIndex == ESubMenuMyClub.kManagement)
            LoadWaitingList();
        View.BoolAttendanceRedDot.Value = Marks.IsClubAttendanceNotificationAtClub;
        if (Uptime.ElapsedSeconds < _nextTick)
            return;
        _nextTick = Uptime.ElapsedSeconds + 1;
        ShowWait(View.ButtonRefreshBoard, View.StringButtonRefreshBoard, _boardRefreshAt);
        ShowWait(View.ButtonRefreshClubList, View.StringButtonRefreshClubList, _listRefreshAt);
        RefreshRankingSeasonInfo();
        // On another tab _dayEnd stays old, so the reload is only postponed until the player
        // returns to their club.
        if (_dayEnd == DayEnd || MainMenuIndex != EMainMenu.kMyClub)
            return;
        // On a new day, the members can check in again.
        _dayEnd = DayEnd;
        UpdateAndShowMyClub();
    }

    private static void ShowWait(ProxyData.ButtonField button, ProxyData.StringField label, double until)
    {
        // With 1.6 seconds left this gives 2 and the button stays disabled; with 0.4 left it gives
        // 0 and the button is enabled.
        var seconds = (int)Math.Round(until - Uptime.ElapsedSeconds);
        button.Enable = seconds < 1;
        label.Value = seconds < 1 ? I18N.Get("ROOM:WORD_REFRESH") : I18N.Format("COMMON:WORD_SECOND", seconds);
    }

    private static void TellBriefly(ErrorCode code) => Tell.Line(code, CONST_SHOW_LINE_MESSAGE_DURATION);

    /// <summary>
    /// Returns whether the request succeeded. If not, shows the reason. If the player is no longer a member, also updates the panel.
    /// </summary>
    private bool Succeeded(ErrorCode result)
    {
        if (result != ErrorCode.EC_OK)
            TellBriefly(result);
        if (result == ErrorCode.EC_CLUB_NOT_A_MEMBER)
            UpdateAndShowMyClub();
        return result == ErrorCode.EC_OK;
    }

    /// <summary>Wraps the handler of a reply, so that it doesn't run if the player has opened another view.</summary>
    private Action<T> InThisView<T>(Action<T> onReply)
    {
        // Taken when the handler is wrapped, so call InThisView after BeginView; otherwise the
        // handler holds the old number and its reply is dropped.
        var number = _viewNumber;
        return reply =>
        {
            if (IsShowing && number == _viewNumber)
                onReply(reply);
        };
    }

    private void ShowMenu(EMainMenu menu)
    {
        // Coming from another tab, the player starts at the board. A reload while already on this
        // tab keeps the sub-tab. The check needs the old index, so it precedes the assignment
        // below.
        if (MainMenuIndex != EMainMenu.kMyClub)
            context.SubMenuToggleIndex = (int)ESubMenuMyClub.kBoard;
        (context.MainMenuToggleIndex, _guestClub) = ((int)menu, null);
        View.BoolToggleMyClub.Value = HasMyClub;
        View.BoolTogglePendingRequest.Value = !HasMyClub;
        View.ToggleGroupMainMenu.Select((int)menu);
        View.BoolLeftRootPanel.Value = menu != EMainMenu.kClubRanking;
        View.BoolRanking.Value = menu == EMainMenu.kClubRanking;
        View.BoolMainUI.Value = menu == EMainMenu.kMyClub;
        View.BoolSearchSub.Value = menu == EMainMenu.kBrowseAndSearch;
        View.BoolSearchUI.Value = menu is EMainMenu.kBrowseAndSearch or EMainMenu.kMyPendingRequests;
        BeginView();
        // SetUILeft reads MainMenuIndex, so the context must already hold the new tab.
        SetUILeft(menu == EMainMenu.kMyClub ? _myClub.info : null);
        switch (menu)
        {
            case EMainMenu.kMyClub:
                View.BoolToggleShowRequests.Value = IsClubMaster;
                // A player who is not the leader can't stay on the management sub-tab, for example
                // after handing over the club, and gets the board, the default value.
                ShowSubMenu((ESubMenuMyClub)context.SubMenuToggleIndex is var sub && (sub != ESubMenuMyClub.kManagement || IsClubMaster) ? sub : default);
                break;
            case EMainMenu.kBrowseAndSearch:
                ShowBrowseClubs();
                break;
            case EMainMenu.kClubRanking:
                ShowRanking();
                break;
            default:
                ShowClubs(_myClub.pendings);
                break;
        }
    }

    private void ShowSubMenu(ESubMenuMyClub menu)
    {
        View.ToggleGroupSubMenu.Select(context.SubMenuToggleIndex = (int)menu);
        View.BoolBoard.Value = menu == ESubMenuMyClub.kBoard;
        // The member area is also used for the waiting list; only the sort column is limited to
        // the member list.
        View.BoolMemberList.Value = menu != ESubMenuMyClub.kBoard;
        View.BoolColumnUserToggleGroupSort.Value = menu == ESubMenuMyClub.kMemberList;
        // Each sub-tab counts as a view of its own. Opening the club tab therefore raises the
        // number twice, which does no harm since numbers are only compared for equality.
        BeginView();
        if (menu == ESubMenuMyClub.kBoard)
            ShowBoard();
        else if (menu == ESubMenuMyClub.kMemberList)
            ShowMemberList();
        else
            ShowWaitingList();
    }

    /// <summary>
    /// Must run before a view sends its requests. It makes older replies stale, hides the empty
    /// message and forces a countdown refresh.
    /// </summary>
    private void BeginView() => (_viewNumber, View.BoolEmpty.Value, _nextTick) = (_viewNumber + 1, false, 0);

    private void ShowIfEmpty(int count, string key) => (View.BoolEmpty.Value, View.StringEmpty.Value) = (count == 0, I18N.Get(key));

    /// <summary>
    /// Fills the left side for the given club, or for none if null. On the player's own tab the
    /// club must not be null, because its member count is read.
    /// </summary>
    private void SetUILeft(PbClubInfo? club)
    {
        var isMine = MainMenuIndex == EMainMenu.kMyClub;
        View.Summary.Show(club);
        // Joining is offered only to a player without a club who has not already applied to this
        // one.
        View.BoolButtonSignUp.Value = club != null && !HasMyClub && !_myClub.pendings.Exists(pending => pending.name == club.name);
        View.StringSignUp.Value = I18N.Get(club?.open_type == ClubOpenType.COT_APPROVE ? "CLUB:WORD_APPLY" : "CLUB:WORD_JOIN");
        View.BoolButtonManage.Value = isMine && IsClubMaster;
        View.BoolButtonWithdraw.Value = isMine && !IsClubMaster;
        // The leader may disband only as the last member; before that, the button is hidden.
        View.BoolButtonDisband.Value = isMine && IsClubMaster && club?.member_count == 1;
        View.BoolAttendance.Value = isMine;
        if (!isMine)
            return;
        View.ButtonAttendance.Enable = !_myClub.is_attended;
        View.StringAttend.Value = I18N.Get(_myClub.is_attended ? "CLUB:WORD_ATTENDED" : "CLUB:WORD_ATTEND");
        View.StringAttendanceCount.Value = I18N.Format("CLUB:WORD_CLUB_ATTENDANCE_STATUS", _myClub.attend_member_count, club!.member_count);
        View.ListAttendanceReward.Value = [.. RewardClubAttendanceTable.Get()!.GetPreview(_myClub.is_attended, _myClub.attend_member_count)
            .Select(reward => MailRewardSlotScrollItemData.Create(reward.ItemID, reward.Count))];
    }

    /// <summary>Shows the player's club. If the player has none any more, returns to the lobby.</summary>
    private void UpdateAndShowMyClub() => StageImplClub.RequestMyClub(reply =>
    {
        // Checks only that the panel is showing, not the view number, so the reply switches to the
        // player's club from whichever tab is open.
        if (!IsShowing)
            return;
        _myClub = reply;
        if (HasMyClub)
            ShowMenu(EMainMenu.kMyClub);
        else
            GameStageLobby.Instance.Screens.ResetAllStageImpls();
    });
}
