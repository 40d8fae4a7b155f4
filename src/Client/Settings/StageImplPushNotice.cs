using Kiv.Client.Friends;
using Kiv.Client.Lobby;
using Kiv.Client.Models;
using Kiv.Client.Net;
using Kiv.Client.Stages;
using Kiv.Client.Widgets.Parts;
using Kiv.Common;
using Kiv.Engine.Scene;
using Kiv.Protocol;
using Kiv.Tables.Texts;
using static Kiv.Protocol.ServerPushCategory;

namespace Kiv.Client.Settings;

/// <summary>The notifications of the settings: a line in the lobby and a flash of the task bar. Switching one off holds back no mail and no red dot.</summary>
[ScreenOf(StageEnum.kLobby)]
public sealed class StageImplPushNotice : StageImpl
{
    private const double CheckInterval = 60;

    private Lifetime _stay = new();
    private HashSet<string>? _favouritesOnline;
    private double _nextCheck;

    public override void EnterStage()
    {
        var server = KivGameServerManager.Instance;
        (_stay, _favouritesOnline, _nextCheck) = (new(), null, Uptime.ElapsedSeconds + 1);
        server.OnMailNotify += OnMail;
        server.OnClubNotice += OnClub;
        _stay.Add(() => server.OnMailNotify -= OnMail);
        _stay.Add(() => server.OnClubNotice -= OnClub);
        _stay.Follow(DataManager.Profiles.ServerData.ReceiveSocialNotification, news => Notify(SPC_PROFILE, news.type == SocialNotificationType.SNT_ARTICLE));
        _stay.Follow(DataManager.User.CustomData.PartnerNews, _ => Notify(SPC_PARTNER));
    }

    public override void ExitStage(StageEnum targetStage) => _stay.Dispose();

    public override void UpdateImpl()
    {
        if (Uptime.ElapsedSeconds < _nextCheck)
            return;
        _nextCheck = Uptime.ElapsedSeconds + CheckInterval;
        var favourites = DataManager.Friend.GetFriendList(FriendsData.EFriendType.kGameFriend).FindAll(friend => friend.IsFavourite);
        StageImplFriendBase.RequestFriendStatus(favourites, _stay.Guard<SCUserStatus>(_ =>
        {
            var online = favourites.FindAll(friend => friend.PlayerStatus.IsOnline());
            if (_favouritesOnline != null && online.Find(friend => !_favouritesOnline.Contains(friend.OpenID)) is { } arrived)
                Notify(SPC_FAVOURITE_LOGIN, name: arrived.NickName);
            _favouritesOnline = [.. online.Select(friend => friend.OpenID)];
        }));
    }

    private void OnMail(SCMailNotification mail) => Notify(SPC_GIFT, mail.mailbox_type != MailboxType.MBT_SYSTEM);

    private void OnClub(SCClubNotifications club) =>
        Notify(SPC_CLUB, club.notifications.Exists(notice => notice != ClubNotificationType.CNT_NOT_YET_ATTENDANCE));

    /// <summary>Inside a screen the player is at work, and most news is his own doing.</summary>
    private void Notify(ServerPushCategory category, bool applies = true, string name = "")
    {
        if (!applies || !DataManager.Preferences.ServerData.ServerPushEnableDict.Value.GetValueOrDefault(category))
            return;
        Host.Platform.Vibrate(TimeSpan.Zero);
        if (GameStageLobby.Instance.IsIdle && !UISceneManager.HasOpenPopup)
            Tell.Words(I18N.Format($"SETTINGS:MSG_NOTICE_{category}", TypedText.Plain(name)), 1.5f, isModal: false);
    }
}
