using Kiv.Client.Lobby;

namespace Kiv.Client.Social;

/// <summary>
/// Shows in a corner of the lobby that a friend is online. Every half minute it names another friend, until it has named all who were online
/// when the lobby opened.
/// </summary>
[ScreenOf(StageEnum.kLobby)]
public sealed class StageImplOnlineUserNotice : StageImpl
{
    private const double CheckInterval = 30;

    /// <summary>The friends who have been shown, the latest last.</summary>
    private readonly List<string> _pickedOpenIDs = [];

    /// <summary>The friends who have been online since the lobby opened. Null before the first check.</summary>
    private List<string>? _targetOpenIDs;

    private IDisposable? _check;
    private double _nextCheck;

    public bool HasContent { get; private set; }

    private static List<FollowFriendInfo> Friends => DataManager.Friend.GetFriendList(FriendsData.EFriendType.kGameFriend);
    private ProxyData_Lobby? View => ((GameStageLobby)Stage).LobbyUI;

    public override void EnterStage()
    {
        _pickedOpenIDs.Clear();
        (HasContent, _nextCheck, _targetOpenIDs) = (false, 0, null);
    }

    public override void ExitStage(StageEnum targetStage) => _check?.Dispose();

    public override void UpdateImpl()
    {
        var isInParty = DataManager.Invitations.CustomData.HasParty;
        // After a party, the notice comes back only when the server has said again who is online, because the friend's logout may have ended the
        // party.
        if (isInParty)
            (HasContent, _nextCheck) = (false, 0);
        View?.OnlineUserNoticeActive.Value = HasContent;
        if (isInParty || Uptime.ElapsedSeconds < _nextCheck)
            return;
        _nextCheck = Uptime.ElapsedSeconds + CheckInterval;
        _check = StageImplFriendBase.RequestFriendStatus(Friends, _ => PickNext());
        if (_check == null)
            _targetOpenIDs = [];
    }

    private void PickNext()
    {
        var targets = Friends.FindAll(friend => friend.PlayerStatus.IsOnline() && _targetOpenIDs?.Contains(friend.OpenID) != false);
        _targetOpenIDs = targets.ConvertAll(static friend => friend.OpenID);
        var next = targets.MinBy(friend => (_pickedOpenIDs.Contains(friend.OpenID), !friend.PlayerStatus.CanInvite(), !friend.IsPartner(),
            friend.OpenID != _pickedOpenIDs.LastOrDefault()));
        HasContent = next != null;
        if (next == null)
            return;
        _pickedOpenIDs.Remove(next.OpenID);
        _pickedOpenIDs.Add(next.OpenID);
        View?.OnlineUserNoticeLabel.Value = I18N.Format("FRIEND:MSG_ONLINE", next.NickName);
    }
}
