/*
 * Lets a player without a club browse, search, preview and apply, and lets a member attend, leave
 * or disband. A list reply goes to ShowClubs, which previews the first club; PreviewClub then
 * loads that club again and stores it in _guestClub, on which Join acts. Replies that fill the
 * view are wrapped in InThisView, so a late one cannot overwrite a newer view. Actions that change
 * the player's membership mostly end in UpdateAndShowMyClub, which reloads _myClub instead of
 * patching it.
 */
using Kiv.Client.Chat;
using Kiv.Client.Widgets;
using Kiv.Tables.Config;
using static Kiv.Client.Social.ClubDataWrapper;

namespace Kiv.Client.Social;

// How the player finds, joins and leaves a club, and marks their attendance.
public sealed partial class PanelImplClubMain
{
    /// <summary>
    /// ShowWait compares the rounded rest with 1, so right after a press the button shows one
    /// second and is disabled, and a tick later the rest rounds to 0 and it works again.
    /// </summary>
    private const double ListRefreshSeconds = 1;

    /// <summary>
    /// The club previewed on the left, or null. ShowMenu and ShowClubs clear it, so Join does
    /// nothing until a preview reply has arrived.
    /// </summary>
    private PbClubInfo? _guestClub;

    private void BindMembership()
    {
        View.ButtonSignUp.Value = Join;
        View.ButtonWithdraw.Value = Leave;
        View.ButtonAttendance.Value = Attend;
        View.ButtonSeachClub.Value = ShowClubSearchResult;
        View.InputClubNameToSearch.OnChangeNotify = (_, hasEnded) =>
        {
            if (ChatEntry.IsSubmitted(hasEnded))
                ShowClubSearchResult();
        };
        View.ButtonDisband.Value = () => SharedOkCancelMessagebox.Instance.Add("", I18N.Get("CLUB:MSG_CONFIRM_DISBAND_WARNING"), Disband,
            optionalParam: new() { PrefersCancel = true });
        View.ButtonRefreshClubList.Value = () =>
        {
            // Set before ShowMenu, whose BeginView resets _nextTick, so that the next Update
            // already shows the wait on the button.
            _listRefreshAt = Uptime.ElapsedSeconds + ListRefreshSeconds;
            ShowMenu(EMainMenu.kBrowseAndSearch);
        };
    }

    private void ShowBrowseClubs()
    {
        (View.InputClubNameToSearch.Value, View.ListClub.Value) = ("", []);
        // Hidden clubs are filtered out here, on the client; the search below applies no such
        // filter.
        Server.SendCSSCClubList(new CSClubList(), InThisView<SCClubList>(reply =>
            ShowClubs(reply.clubs.FindAll(static club => club.open_type != ClubOpenType.COT_HIDDEN))));
    }

    /// <summary>Searches for the club with exactly this name. This also finds private clubs.</summary>
    private void ShowClubSearchResult()
    {
        var name = View.InputClubNameToSearch.Value;
        // Starts a new view even within the same tab, so that a pending browse, search or preview
        // reply is dropped instead of replacing this result.
        BeginView();
        View.ListClub.Value = [];
        SetUILeft(_guestClub = null);
        // An empty name or one with white space gets the empty result at once, without a request.
        if (name == "" || name.Any(char.IsWhiteSpace))
        {
            ShowClubs([]);
            return;
        }
        Server.SendCSSCClubInfo(new CSClubInfo { club_name = name }, InThisView<SCClubInfo>(reply =>
        {
            // The list is filled before the error check, so a club that doesn't exist gives only
            // the empty message, while other errors also show a line.
            ShowClubs(reply.info is { } found ? [found] : []);
            if (reply.result is not (ErrorCode.EC_OK or ErrorCode.EC_CLUB_INFO_NOT_EXIST))
                ShowErrorCode1Line(reply.result);
        }));
    }

    private void ShowClubs(List<PbClubInfo> clubs)
    {
        // The same list serves both tabs: requests get a cancel button, and other clubs get the
        // detail popup instead.
        var isPending = MainMenuIndex == EMainMenu.kMyPendingRequests;
        View.ListClub.Value = [.. clubs.Select(club => new ClubScrollItemData(club)
        {
            SelectedClub = chosen => PreviewClub(chosen, leadsOn: true), IsSelected = () => _guestClub?.name == club.name,
            ShowClubInfo = isPending ? null : _detail.Open, ClickedCancelButton = isPending ? CancelApplication : null,
        })];
        ShowIfEmpty(clubs.Count, isPending ? "CLUB:MSG_NO_APPLICATIONS" : "CLUB:MSG_NO_CLUBS");
        SetUILeft(_guestClub = null);
        if (clubs.Count > 0)
            PreviewClub(clubs[0]);
    }

    /// <param name="leadsOn">Whether the focus then goes on to the button with which the player joins.</param>
    private void PreviewClub(PbClubInfo club, bool leadsOn = false) =>
        Server.SendCSSCClubInfo(new CSClubInfo { club_name = club.name }, InThisView<SCClubInfo>(reply =>
        {
            if (reply.result != ErrorCode.EC_OK)
                ShowErrorCode1Line(reply.result);
            SetUILeft(_guestClub = reply.info);
            // The rows' IsSelected compares names with _guestClub, so they must be redrawn after
            // it has changed.
            View.ListClub.RefreshVisibleItemViews();
            // SetUILeft has just decided whether the player may join, so this must come after it.
            if (leadsOn && View.BoolButtonSignUp)
                View.ButtonSignUp.LeadOn?.Invoke();
        }));

    private void CancelApplication(PbClubInfo club) => Server.SendCSSCClubJoinCancel(new CSClubJoinCancel { club_name = club.name }, reply =>
    {
        if (reply.result != ErrorCode.EC_OK)
            ShowErrorCodeOkPopup(reply.result);
        // InThisView is called only now, when the cancel reply has arrived, so it guards against
        // views opened from here on.
        StageImplClub.RequestMyClub(InThisView<SCClubInfo>(mine =>
        {
            // The club may have accepted the player meanwhile.
            _myClub = mine;
            ShowMenu(HasMyClub ? EMainMenu.kMyClub : EMainMenu.kMyPendingRequests);
        }));
    });

    private void Join()
    {
        // The local copy keeps the requested club for OnApplied, even if the player selects
        // another before the reply.
        if (_guestClub is not { } club)
            return;
        Server.SendCSSCClubJoin(new CSClubJoin { club_name = club.name }, reply =>
        {
            if (reply.result != ErrorCode.EC_OK)
                ShowErrorCode1Line(reply.result);
            else if (reply.open_type == ClubOpenType.COT_FREE)
                UpdateAndShowMyClub();
            else
                OnApplied(club);
        });
    }

    private void OnApplied(PbClubInfo club)
    {
        Announce("CLUB:MSG_JOIN_APPLY_SUCCESS", club.name);
        // Adding the request locally, once per name, makes SetUILeft hide the join button without
        // reloading _myClub.
        if (!_myClub.pendings.Exists(pending => pending.name == club.name))
            _myClub.pendings.Add(club);
        PreviewClub(club);
    }

    private void Leave()
    {
        if (IsClubMaster)
        {
            Tell.Box("CLUB:MSG_WARNING_LEADER_CANNOT_QUIT");
            return;
        }
        // Both sides are in seconds. With joined_ts 1000 and a cooldown of 600, leaving is refused
        // until 1600.
        if (ServerTime.UtcNow.ToTimestamp() < _myClub.joined_ts + ConfigGlobalTable.GetInt("Club:WithdrawCooltime"))
        {
            SharedOkMessageBox.Instance.Add(LeaveTooSoon);
            return;
        }
        var name = _myClub.info.name;
        SharedOkCancelMessagebox.Instance.Add(I18N.Get("CLUB:WORD_LEAVE_CLUB"), I18N.Get("CLUB:MSG_CONFIRM_LEAVE"),
            () => Server.SendCSSCClubWithdraw(new CSClubWithdraw(), reply => OnLeft(reply.result, name)),
            optionalParam: new()
            {
                PrefersCancel = true, ActiveAdditionalMessage = true, AdditionalMessage = I18N.Format("CLUB:MSG_CONFIRM_LEAVE_WARN_REJOIN", RejoinDays),
            });
    }

    private void OnLeft(ErrorCode result, string name)
    {
        if (result != ErrorCode.EC_OK)
        {
            ShowErrorCode1Line(result);
            return;
        }
        // Cleared even if the panel has been closed meanwhile; only the move back depends on it
        // still showing.
        DataManager.User.ServerData.ClubName.Value = "";
        if (IsShowing)
            UISceneManager.MoveBack();
        Announce("CLUB:MSG_LEAVE_SUCCESS", name);
    }

    private void Disband() => Server.SendCSSCClubDisassemble(new CSClubDisassemble(), reply =>
    {
        if (reply.result == ErrorCode.EC_OK)
            SharedOkMessageBox.Instance.Add(I18N.Get("CLUB:MSG_CLUB_DISBANDED"), UpdateAndShowMyClub);
        else
            ShowErrorCodeOkPopup(reply.result);
    });

    /// <summary>
    /// Updates the inventory and clears the marks first, then reloads the club for the new
    /// attendance count. With rewards, the reload is handed to the reward popup as its callback.
    /// </summary>
    private void Attend() => Server.SendCSSCClubAttendance(reply =>
    {
        if (!Succeeded(reply.result))
            return;
        DataManager.Inventory.UpdateItems(reply.rewards);
        Marks.IsClubAttendanceNotificationAtClub.Value = false;
        DataManager.User.RefreshClubNotificationAtLobby();
        if (reply.rewards.Count > 0)
            new PopupImplCommonReward(reply.rewards, UpdateAndShowMyClub).Show();
        else
            UpdateAndShowMyClub();
    });
}
