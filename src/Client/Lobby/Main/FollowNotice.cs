/*
 * Fills the lobby's follow popup from a follow notification and wires its two buttons.
 * OnFollowNotified runs for each notification, and once from the constructor for a follower left
 * untold; it zeroes the timer and opens the popup. Update counts the timer up and closes the
 * popup, as does a click on either button. There is one popup and one timer, so a second follower
 * replaces the first and gets the full time.
 */
using Kiv.Client.Widgets;

namespace Kiv.Client.Lobby;

/// <summary>Shows for a few seconds that another player has begun to follow the player.</summary>
internal sealed class FollowNotice : ILobbyPart
{
    private const float MaxNoticeTime = 5;

    private readonly GameStageLobby _lobby;
    private readonly ProxyData_Lobby _view;
    private float _currentNoticeTime;

    public FollowNotice(GameStageLobby lobby, ProxyData_Lobby view)
    {
        (_lobby, _view) = (lobby, view);
        lobby.During(DataManager.Friend.ServerData.NotifyFollow, OnFollowNotified);
        // The follower may have come during a match, so show them now.
        if (DataManager.Friend.CustomData.UntoldFollower.Value is { } follower)
            OnFollowNotified(follower);
    }

    public void Update()
    {
        // The banner with a megaphone message covers the notice.
        if (KivUIs.Instance.GetSlotStatus(UISlotType.kChatting_MegaphoneNotification) == UISlotStatus.kLoadedAndActive)
            return;
        // Time is added only while the popup is open, because && stops before the addition. The
        // early return above also halts the count, so a notice under the banner keeps its
        // remaining seconds.
        if (_view.ActiveFollowPopup && (_currentNoticeTime += Host.Current.Clock.UnscaledDelta) >= MaxNoticeTime)
            _view.ActiveFollowPopup.Value = false;
    }

    private void OnFollowNotified(SCFollowNotification follower)
    {
        // Cleared at once, or the next lobby's constructor would announce the same follower again.
        DataManager.Friend.CustomData.UntoldFollower.Value = null;
        (_currentNoticeTime, _view.ActiveFollowPopup.Value) = (0, true);
        _view.FollowPopupContent.Value = I18N.Format("COMMON:MSG_NOTICE_ACQUAINTED", TypedText.Plain(follower.nickname));
        // Following back makes sense only while the relation is one-sided.
        _view.ActiveFollowBackButton.Value = !follower.is_both;
        _view.FollowPopupFollowButton.Value = () =>
        {
            KivGameServerManager.Instance.SendCSFollow(new CSFollowUser { follow_open_id = follower.id });
            DataManager.Friend.CustomData.NewFollowerLists.Value.Remove(follower.id);
            _lobby.MarkAsUpdateLobbyUI();
            _view.ActiveFollowPopup.Value = false;
        };
        _view.FollowPopupProfileButton.Value = () =>
        {
            _lobby.OpenProfile(follower.id, follower.nickname);
            _view.ActiveFollowPopup.Value = false;
        };
        _lobby.MarkAsUpdateLobbyUI();
    }
}
