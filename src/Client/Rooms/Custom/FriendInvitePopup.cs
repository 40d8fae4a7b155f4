/*
 * Runs the window from which players are invited to a custom room. Opening it or changing the tab
 * first lists the players already known to DataManager.Friend, then asks the server and lists them
 * again when the reply arrives. Rows hold only a player and a callback; they read the state of the
 * invitation each time they are drawn, so RefreshStates can update them without building a new
 * list. FriendInviteComponent owns the popup, calls Update on each stage update and carries out
 * the invitation itself.
 */
using Kiv.Client.Models;
using Kiv.Client.Net;
using Kiv.Client.Stages;
using Kiv.Client.Ui.Framework.Binding;
using Kiv.Client.Ui.Framework.Controls;
using Kiv.Client.Ui.Framework.Lists;
using Kiv.Client.Ui.Framework.Root;
using Kiv.Client.Ui.Framework.Texts;
using Kiv.Client.Widgets.Boxes;
using Kiv.Client.Widgets.Parts;
using Kiv.Common;
using Kiv.Protocol;
using Kiv.Tables.Texts;
using R3;
using EFriendType = Kiv.Client.Models.FriendsData.EFriendType;

namespace Kiv.Client.Rooms;

/// <summary>Lists whom the owner could invite: those online of his friends, of those he played with and of those recommended, or one found by name.</summary>
internal sealed class FriendInvitePopup(Action<FollowFriendInfo> invite) : PopupImpl<AllowBackBtn>(UISlotType.kLobby_PartyInvitation)
{
    private const double RecommendationWait = FriendsData.CustomDataDef.REFRESH_FRIENDS_TIMERATE;

    /// <summary>
    /// The last search result, which is the whole list on the search tab. Open clears it.
    /// </summary>
    private FollowFriendInfo? _found;
    /// <summary>
    /// Both are times on the Uptime clock. Open doesn't reset _nextRecommendation, so closing and
    /// reopening the window doesn't shorten the wait.
    /// </summary>
    private double _nextRedraw, _nextRecommendation;

    /// <summary>
    /// The values are compared with the index of the selected toggle, so their order must match
    /// that of the toggles in FriendTypeToggleGroup.
    /// </summary>
    private enum ETab { kMyFriend, kPlayedTogetherFriend, kRecommendedFriend, kUserSearch }

    private static KivGameServerManager Server => KivGameServerManager.Instance;
    private ProxyData_InvitationPartyPopup View => (ProxyData_InvitationPartyPopup)ProxyRef!;
    /// <summary>
    /// A negative index, when no toggle is selected, counts as the first tab.
    /// </summary>
    private ETab Tab => (ETab)Math.Max(0, View.FriendTypeToggleGroup.GetSelectedIndex());
    /// <summary>
    /// The fraction is cut off: with 12.7 seconds left this is 12, and with 0.7 left it is 0. The
    /// button, the countdown text and RequestFriends all use this value, so they agree on when the
    /// wait is over.
    /// </summary>
    private int SecondsToWait => Tab == ETab.kRecommendedFriend ? (int)Math.Max(0, _nextRecommendation - Uptime.ElapsedSeconds) : 0;

    public void Open()
    {
        var view = Open<ProxyData_InvitationPartyPopup>();
        _found = null;
        (view.CloseButton.Value, view.RefreshButton.Value, view.FriendTypeToggleGroup.OnChangedToggleEvent) = (Unload, RequestFriends, OnTabChanged);
        // Search only when the input has ended, not at each typed letter, and not for an empty
        // name.
        view.UserSearchInput.OnChangeNotify = (text, hasEnded) =>
        {
            if (hasEnded && text != "")
                Server.SendCSUserSearch(new() { nickname = text, check_status = true }, OnUserSearch);
        };
        OnTabChanged();
    }

    public override void Update()
    {
        if (!IsShowing || Uptime.ElapsedSeconds < _nextRedraw)
            return;
        InvitationData.Manager.Update.UpdateSentMatchInvitation();
        RefreshStates();
    }

    private void OnTabChanged()
    {
        View.UserSearchInputActive.Value = Tab == ETab.kUserSearch;
        RefreshFriendList();
        RequestFriends();
    }

    /// <summary>
    /// Does nothing on the search tab or while recommendations must wait. The wait starts before
    /// the request is sent, so it also runs if no reply comes. The last case of the switch can only
    /// be the recommended tab, because the search tab has already returned.
    /// </summary>
    private void RequestFriends()
    {
        if (Tab == ETab.kUserSearch || SecondsToWait > 0)
            return;
        if (Tab == ETab.kRecommendedFriend)
            _nextRecommendation = Uptime.ElapsedSeconds + RecommendationWait;
        var list = Tab switch
        {
            ETab.kMyFriend => FriendListType.FLT_FRIEND,
            ETab.kPlayedTogetherFriend => FriendListType.FLT_TOGETHER,
            _ => FriendListType.FLT_INVITE_RECOMMENDED,
        };
        // The reply itself is ignored, as RefreshFriendList reads DataManager.Friend. It also uses
        // the tab selected by then, so a late reply can't put one tab's players under another.
        Server.SendCSSCFriendList(new() { list_type = list }, _ => RefreshFriendList());
    }

    private void OnUserSearch(SCUserSearch? reply)
    {
        _found = reply?.found is { } found ? new FollowFriendInfo(found) : null;
        // A missing reply is treated like a search without a result. A player who is already known
        // keeps his existing entry; a new one is added, so that FriendInviteComponent can find his
        // name when an invitation fails.
        if (_found == null)
            Shared1LineMessagePopup.Instance.AddTask(I18N.Get("COMMON:MSG_NO_SATISFIED_FRIENDS"), 1);
        else if (DataManager.Friend.GetFriendInfo(_found.OpenID) == null)
            DataManager.Friend.SetFriendInfo(_found);
        RefreshFriendList();
    }

    private void RefreshFriendList()
    {
        // Replies can arrive after the window has closed, when there is no view to fill.
        if (!IsShowing)
            return;
        var friends = Tab switch
        {
            ETab.kMyFriend => Online(EFriendType.kGameFriend).Where(friend => friend.FollowStatus == FollowStatus.FS_BOTH),
            ETab.kPlayedTogetherFriend => Online(EFriendType.kPlayedTogetherFriend),
            ETab.kRecommendedFriend => Online(EFriendType.kInvitationRecommend),
            _ => _found == null ? [] : [_found],
        };
        View.FriendItemDataList.Value = [.. friends.Select(friend => new InviteeRowData(friend, Invite))];
        View.NoFriendTextActive.Value = View.FriendItemDataList.Value!.Count == 0;
        RefreshStates();

        // False sorts before true, so favourites come first, and higher levels come first within
        // each group: a favourite of level 3 stands above another player of level 50. A player
        // found by search skips this filter and is listed even when offline.
        static IEnumerable<FollowFriendInfo> Online(EFriendType type) => DataManager.Friend.GetFriendList(type)
            .Where(friend => friend.PlayerStatus == PlayerStatus.PS_CONNECTED).OrderBy(friend => (!friend.IsFavourite, -friend.Level));
    }

    /// <summary>
    /// The rows call this instead of the constructor's callback, so that the new state shows at
    /// once and not only at the next timed redraw.
    /// </summary>
    private void Invite(FollowFriendInfo friend)
    {
        invite(friend);
        RefreshStates();
    }

    private void RefreshStates()
    {
        // Each refresh, whatever caused it, moves the next timed one, so Update doesn't redraw
        // again right after a click or a reply.
        _nextRedraw = Uptime.ElapsedSeconds + StInvitationState.RereshStateSec;
        View.RefreshButton.Enable = SecondsToWait == 0 && Tab != ETab.kUserSearch;
        View.RefreshCoolTimeString.Value = SecondsToWait == 0 ? "" : I18N.Format("COMMON:WORD_SECOND", SecondsToWait);
        View.FriendItemDataList.RefreshVisibleItemViews();
    }
}

public sealed class ProxyData_InvitationPartyPopup : ProxyData
{
    public readonly BoolField NoFriendTextActive = new(), UserSearchInputActive = new();
    public readonly StringField RefreshCoolTimeString = new();
    public readonly ButtonField CloseButton = new(), RefreshButton = new();
    public readonly ToggleGroupField FriendTypeToggleGroup = new();
    public readonly ItemDataListField FriendItemDataList = new();
    public readonly InputField UserSearchInput = new();
}

public sealed class InviteeRowData(FollowFriendInfo friend, Action<FollowFriendInfo> onInvite) : JOVScrollItemData
{
    public FollowFriendInfo Friend => friend;

    public void Invite() => onInvite(friend);
}

/// <summary>A player with the button that invites him, or with how his invitation stands.</summary>
public sealed class InviteeRow : JOVScrollItem<InviteeRowData>
{
    public PlayerCard Card = null!;
    public JOVButton InviteButton = null!;
    public JOVText State = null!;

    /// <summary>
    /// Data is read at the click, so a row that has been given another player invites the one it
    /// shows now.
    /// </summary>
    public override void Init() => InviteButton.Clicked += () => Data.Invite();

    protected override void Show(InviteeRowData data)
    {
        var friend = data.Friend;
        var sent = DataManager.Invitations.CustomData.SentMatchInviations.Value.GetValueOrDefault(friend.OpenID);
        var isInRoom = DataManager.Match.CustomData.Data.Value.Slots.Exists(slot => slot.OpenId == friend.OpenID);
        var picture = new PlayerPicture(friend.ProfileImageIndex, friend.ProfileBorderIndex, friend.PlatformPicture, friend.UploadedPicture);
        var status = friend.PlayerStatus switch
        {
            PlayerStatus.PS_DISCONNECTED => EPlayerStatus.kOffline,
            PlayerStatus.PS_CONNECTED => EPlayerStatus.kOnline,
            _ => EPlayerStatus.kPlaying,
        };
        var isComputer = ComputerAccount.Is(friend.OpenID);
        Card.Show(new PlayerCardInfo(friend.NickName, (int)friend.Level, picture) { Gender = friend.Gender, Status = status, IsComputer = isComputer });
        // The button needs all three: no invitation under way or still showing its outcome, a
        // player who is online, and one who isn't in the room yet. A status other than connected
        // or disconnected counts as playing, which hides the button too.
        InviteButton.Object.ActiveSelf = sent.State == EInvitationStateType.kNone && status == EPlayerStatus.kOnline && !isInRoom;
        State.Text = isInRoom ? I18N.Get("ROOM:WORD_IN_ROOM") : sent.StateMsg;
        if (sent.State != EInvitationStateType.kNone && !string.IsNullOrEmpty(sent.RefuseMessage))
            State.Text += "\n" + sent.RefuseMessage;
    }
}
