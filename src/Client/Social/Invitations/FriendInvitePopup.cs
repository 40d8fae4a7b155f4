/*
 * Fills the invitation list for the chosen tab, keeps its rows current and passes a click on a row
 * to the invite callback. Open sets up the view and ends in OnTabChanged, which first lists the
 * data already held and then, except on the search tab, asks the server. Each list reply leads
 * back to RefreshFriendList, which rebuilds the rows for the tab selected at that moment. Between
 * rebuilds, Update redraws the visible rows and requests the listed players' status. The rows read
 * invitation states through the popup, which stores none itself.
 */
using Kiv.Client.Chat;
using Kiv.Client.Platform;
using Kiv.Client.Widgets;
using static Kiv.Client.Models.FriendsData;

namespace Kiv.Client.Social;

/// <summary>
/// Lists players for an invitation to the party or room: those who are online in several lists, or one found by name. Opens again at the tab
/// that the player chose last.
/// </summary>
/// <param name="stateOf">Returns the state of a player's invitation.</param>
internal sealed class FriendInvitePopup(Action<FollowFriendInfo> invite, Func<FollowFriendInfo, StInvitationState> stateOf)
    : PopupImpl<AllowBackBtn>(UISlotType.kLobby_PartyInvitation)
{
    private const double RedrawInterval = 0.25, StatusInterval = 3;

    private List<FollowFriendInfo> _found = [], _clubMates = [];
    private double _nextRedraw, _nextStatus;
    /// <summary>
    /// Null until the toggle group reports a tab; until then, Open chooses one by whether the
    /// player has friends.
    /// </summary>
    private int? _chosenTab;
    private string _typedName = "";

    /// <summary>
    /// The values are cast from and to toggle indexes, so their order must match the order of the
    /// toggles in the view.
    /// </summary>
    private enum EInvitationTab { kMyFriend, kClubFriend, kPlatformFriend, kPlayedTogetherFriend, kRecommendedFriend, kUserSearch }

    public Action<FollowFriendInfo>? OnProfile { get; init; }

    /// <summary>Whether a player is already in the room.</summary>
    public Predicate<FollowFriendInfo>? IsPresent { get; init; }

    /// <summary>Whether a row stays empty in the first second of an invitation, and then counts from 1 and not from 0.</summary>
    public bool CountsFromOne { get; init; }

    private static KivGameServerManager Server => KivGameServerManager.Instance;
    private ProxyData_InvitationPartyPopup View => (ProxyData_InvitationPartyPopup)ProxyRef!;
    /// <summary>
    /// A negative index, as for no selection, becomes 0 and so counts as kMyFriend.
    /// </summary>
    private EInvitationTab Tab => (EInvitationTab)Math.Max(0, View.FriendTypeToggleGroup.GetSelectedIndex());

    /// <summary>
    /// kMax marks the tabs that StageImplFriendBase.RequestFriendList can't serve: club mates and
    /// the search have requests of their own.
    /// </summary>
    private EFriendType ListType => Tab switch
    {
        EInvitationTab.kMyFriend => EFriendType.kGameFriend,
        EInvitationTab.kPlatformFriend => EFriendType.kPlatform,
        EInvitationTab.kPlayedTogetherFriend => EFriendType.kPlayedTogetherFriend,
        EInvitationTab.kRecommendedFriend => EFriendType.kInvitationRecommend,
        _ => EFriendType.kMax,
    };

    public void Open()
    {
        var view = Open<ProxyData_InvitationPartyPopup>();
        // Club mates from an earlier opening are dropped, while the search result stays, in step
        // with the typed name that is put back below.
        _clubMates = [];
        view.CloseButton.Value = Unload;
        view.RefreshButton.Value = RequestFriends;
        view.SendPlatformMessageButton.Value = SendPlatformMessage;
        // Only for platforms with a messenger of their own: the desktop has none.
        view.SendPlatformMessageButtonActive.Value = false;
        view.PlatformFriendToggleActive.Value = StageImplFriendBase.PlatformTabName != null;
        view.PlatformToggleNameString.Value = StageImplFriendBase.PlatformTabName;
        var firstTab = DataManager.Friend.HasFriend ? EInvitationTab.kMyFriend : EInvitationTab.kRecommendedFriend;
        view.FriendTypeToggleGroup.Bind(_chosenTab ?? (int)firstTab, tab =>
        {
            _chosenTab = tab;
            OnTabChanged();
        });
        view.Pager.OnTurned = _ => RequestFriends();
        view.UserSearchInput.Value = _typedName;
        view.UserSearchInput.OnChangeNotify = (text, hasEnded) =>
        {
            // Typing only stores the text; a search goes out once the entry counts as submitted
            // while the search tab is showing.
            _typedName = text;
            if (ChatEntry.IsSubmitted(hasEnded) && IsShowing && Tab == EInvitationTab.kUserSearch)
                RequestFriends();
        };
        OnTabChanged();
    }

    /// <summary>
    /// The status check sits behind the redraw check, so it runs only on a redraw, at the first one
    /// after its 3 seconds have passed. A new status changes how a row looks but doesn't remove or
    /// re-sort it; that waits for the next RefreshFriendList.
    /// </summary>
    public override void Update()
    {
        if (!IsShowing || Uptime.ElapsedSeconds < _nextRedraw)
            return;
        RefreshStates();
        if (Uptime.ElapsedSeconds < _nextStatus)
            return;
        _nextStatus = Uptime.ElapsedSeconds + StatusInterval;
        var request = new CSUserStatus();
        var rows = (View.FriendItemDataList.Value ?? []).Cast<FriendInvitationScrollItemData>();
        request.user_open_ids.AddRange(rows.Select(static row => row.FriendInfo.OpenID));
        if (request.user_open_ids.Count > 0)
            Server.Report<SCUserStatus>(request);
    }

    public void Invite(FollowFriendInfo friend)
    {
        invite(friend);
        // Redraws at once, so that the row needn't wait up to a quarter of a second to show the
        // new state.
        RefreshStates();
    }

    public StInvitationState StateOf(FollowFriendInfo friend) => stateOf(friend);

    /// <summary>For friends outside the game.</summary>
    private static void SendPlatformMessage()
    {
        PlatformManager.Instance.SharePictureByIntentingMessenger(PlatformManager.ESharingMediatorType.kMessengerApplication,
            I18N.Get("LAUNCHER_TITLE_LABEL"), I18N.Format("COMMON:MSG_INVITE_FRIEND_MESSENGER", DataManager.User.ServerData.Nickname.Value));
        Tell.Line("INVITATION:MSG_COPIED", isModal: false);
    }

    private void OnTabChanged()
    {
        View.UserSearchInputActive.Value = Tab == EInvitationTab.kUserSearch;
        View.PageButtonGroupActive.Value = Tab == EInvitationTab.kPlatformFriend;
        View.ActiveRecommendedFriend.Value = Tab == EInvitationTab.kRecommendedFriend;
        // The page must go back to 0 before the two calls below, because both read it from the
        // pager.
        View.Pager.Show(0, EFriendType.kPlatform.MaxPage());
        RefreshFriendList();
        if (Tab != EInvitationTab.kUserSearch)
            RequestFriends();
    }

    /// <summary>
    /// Sends nothing for a player without a club or for a blank search name. The recommended list
    /// may also be refused while its waiting time runs; then no callback comes and the rows stay as
    /// they are.
    /// </summary>
    private void RequestFriends()
    {
        if (ListType != EFriendType.kMax)
            StageImplFriendBase.RequestFriendList(ListType, new(View.Pager.Page), _ => RefreshFriendList());
        else if (Tab == EInvitationTab.kClubFriend && DataManager.User.ServerData.ClubName.Value != "")
            Server.SendCSSCClubMembers(new(), OnClubMembers);
        else if (Tab == EInvitationTab.kUserSearch && View.UserSearchInput.Value.Trim() is not "" and var name)
            Server.SendCSUserSearch(new() { nickname = name, check_status = true }, OnUserSearch);
    }

    private void OnClubMembers(SCClubMembers reply)
    {
        // After a failure the previous club mates are kept and listed again.
        if (Tell.Succeeded(reply.result))
            _clubMates = [.. reply.members.Where(static member => !DataManager.User.IsMe(member.openid))
                .Select(static member => DataManager.Friend.Refresh(member, DataManager.User.ServerData.ClubName))];
        RefreshFriendList();
    }

    private void OnUserSearch(SCUserSearch? reply)
    {
        // The player's own account counts as not found, like an empty reply.
        _found = reply?.found is { } found && !DataManager.User.IsMe(found.open_id) ? [DataManager.Friend.Refresh(found)] : [];
        if (_found.Count == 0 && IsShowing)
            Tell.Line("COMMON:MSG_NO_SATISFIED_FRIENDS");
        RefreshFriendList();
    }

    private void RefreshFriendList()
    {
        // A reply can arrive after the popup was closed.
        if (!IsShowing)
            return;
        var model = DataManager.Friend;
        // The first tab takes only friends who follow each other; the platform tab takes only the
        // ids stored for the pager's current page.
        var listed = Tab switch
        {
            EInvitationTab.kMyFriend => model.GetFriendList(ListType).FindAll(friend => friend.FollowStatus.IsEachOtherFriend()),
            EInvitationTab.kClubFriend => _clubMates,
            EInvitationTab.kPlatformFriend =>
                model.GetFriendList(model.CustomData.FriendTypePageInfos.Value[ListType].OpenIDsInPage.GetValueOrDefault(View.Pager.Page)),
            _ => model.GetFriendList(ListType),
        };
        // Friends are listed even if they are busy, so that the player sees what they are doing.
        listed = listed.FindAll(friend => Tab == EInvitationTab.kMyFriend ? friend.PlayerStatus.IsOnline() : friend.PlayerStatus.GetsInvitations());
        // The server suggests the players of the nearest level first.
        var shown = Tab switch
        {
            EInvitationTab.kUserSearch => _found,
            EInvitationTab.kRecommendedFriend => listed,
            _ => StageImplFriendBase.SortFriendLON(listed),
        };
        // A search result skips the status filter above, so it is listed even if the player can't
        // be invited; the row then hides its button.
        View.FriendItemDataList.Value = [.. shown.Select(friend => new FriendInvitationScrollItemData(friend, this))];
        View.NoFriendTextActive.Value = shown.Count == 0;
        View.NoFriendText.Value = I18N.Get(Tab switch
        {
            EInvitationTab.kMyFriend => "INVITATION:MSG_NO_FRIENDS",
            EInvitationTab.kClubFriend => "INVITATION:MSG_NO_CLUB_MATES",
            EInvitationTab.kPlayedTogetherFriend => "FRIEND:MSG_NO_PLAYED",
            EInvitationTab.kUserSearch => "FRIEND:MSG_NO_SEARCH",
            _ => "ROOM:MSG_NOBODY",
        });
        RefreshStates();
    }

    private void RefreshStates()
    {
        // Every refresh, also one after a click or a reply, puts off the next timed redraw by the
        // full interval.
        _nextRedraw = Uptime.ElapsedSeconds + RedrawInterval;
        // Above 0 only on the recommended tab. Fractions are cut off: 12.7 seconds left shows 12,
        // and 0.4 gives 0, which enables the button just when RequestFriendList accepts the
        // request too.
        var wait = StageImplFriendBase.GetRefreshAvailableTimeLeft(ListType);
        View.RefreshButton.Enable = wait == 0;
        View.RefreshCoolTimeString.Value = wait == 0 ? "" : I18N.Format("COMMON:WORD_SECOND", wait);
        View.FriendItemDataList.RefreshVisibleItemViews();
    }
}

public sealed class ProxyData_InvitationPartyPopup : ProxyData
{
    public readonly BoolField NoFriendTextActive = new(), UserSearchInputActive = new(), PlatformFriendToggleActive = new(), PageButtonGroupActive = new();
    public readonly BoolField SendPlatformMessageButtonActive = new();
    public readonly BoolField ActiveRecommendedFriend = new();
    public readonly StringField RefreshCoolTimeString = new(), PlatformToggleNameString = new(), NoFriendText = new();
    public readonly ButtonField CloseButton = new(), RefreshButton = new(), SendPlatformMessageButton = new();
    public readonly ToggleGroupField FriendTypeToggleGroup = new();
    public readonly ItemDataListField FriendItemDataList = new();
    public readonly InputField UserSearchInput = new();

    /// <summary>
    /// Starts as null despite its type, so it must be assigned before FriendInvitePopup.Open uses
    /// it.
    /// </summary>
    public Pager Pager = null!;
}
