using Kiv.Client.Lobby;
using Kiv.Client.Platform;
using Kiv.Client.Social;
using Kiv.Client.Widgets;
using static Kiv.Protocol.ServerPushCategory;

namespace Kiv.Client.Settings;

/// <summary>
/// Shows notices as a line in the lobby and a flash of the task bar. The settings can switch them off, but mail and red dots still appear.
/// </summary>
[ScreenOf(StageEnum.kLobby)]
public sealed class StageImplPushNotice : StageImpl
{
    private const double CheckInterval = 60;

    private readonly Queue<string> _announced = [];
    private Lifetime _stay = new();

    /// <summary>The favourite friends who were offline at the last check. A notice appears when one of them comes online.</summary>
    private HashSet<string> _favouritesOffline = [];

    private List<ClubNotificationType> _clubNews = [];
    private double _nextCheck;

    private bool IsInView => UISceneManager.GetLastScene() == Stage && !UISceneManager.HasOpenPopup;

    public override void InitializeOnce() => KivGameServerManager.Instance.PlayerChanged += () => _clubNews = [];

    public override void EnterStage()
    {
        var server = KivGameServerManager.Instance;
        _stay = new();
        _favouritesOffline = [];
        _nextCheck = Uptime.ElapsedSeconds + 1;
        _announced.Clear();
        server.OnMailNotify += OnMail;
        server.OnClubNotice += OnClub;
        _stay.Add(() => server.OnMailNotify -= OnMail);
        _stay.Add(() => server.OnClubNotice -= OnClub);
        _stay.Follow(DataManager.Profiles.ServerData.ReceiveSocialNotification, news => Notify(SPC_PROFILE, news.type == SocialNotificationType.SNT_ARTICLE));
        _stay.Follow(DataManager.User.CustomData.PartnerChanged, _ => Notify(SPC_PARTNER));
    }

    public override void ExitStage(StageEnum targetStage) => _stay.Dispose();

    public override void UpdateImpl()
    {
        if (IsInView)
            foreach (var reminder in Reminders.Instance.TakeDue())
                Announce(reminder.Message);
        while (GameStageLobby.Instance.IsIdle && !UISceneManager.HasOpenPopup && _announced.TryDequeue(out var text))
            Tell.Words(text, 1.5f, isModal: false);
        if (Uptime.ElapsedSeconds >= _nextCheck)
            CheckFavourites();
    }

    private void CheckFavourites()
    {
        _nextCheck = Uptime.ElapsedSeconds + CheckInterval;
        var favourites = DataManager.Friend.GetFriendList(FriendsData.EFriendType.kGameFriend).FindAll(friend => friend.IsFavourite);
        StageImplFriendBase.RequestFriendStatus(favourites, _stay.Guard<SCUserStatus>(_ =>
        {
            if (favourites.Find(friend => friend.PlayerStatus.IsOnline() && _favouritesOffline.Contains(friend.OpenID)) is { } arrived)
                Notify(SPC_FAVOURITE_LOGIN, name: arrived.NickName);
            _favouritesOffline = [.. favourites.Where(friend => !friend.PlayerStatus.IsOnline()).Select(friend => friend.OpenID)];
        }));
    }

    private void OnMail(SCMailNotification mail) => Notify(SPC_GIFT, mail.mailbox_type != MailboxType.MBT_SYSTEM);

    /// <summary>Shows only new notices, because the server repeats those that the player hasn't looked at.</summary>
    private void OnClub(SCClubNotifications club)
    {
        Notify(SPC_CLUB, club.notifications.Exists(notice => notice != ClubNotificationType.CNT_NOT_YET_ATTENDANCE && !_clubNews.Contains(notice)));
        _clubNews = club.notifications;
    }

    private void Notify(ServerPushCategory category, bool applies = true, string name = "")
    {
        if (applies && DataManager.Preferences.ServerData.ServerPushEnableDict.Value.GetValueOrDefault(category))
            Announce(I18N.Format($"SETTINGS:MSG_NOTICE_{category}", TypedText.Plain(name)));
    }

    /// <summary>
    /// Shows a notice as soon as the lobby is ready. While a screen or popup is open, no line is shown, because the player is busy and has
    /// probably caused the event.
    /// </summary>
    private void Announce(string text)
    {
        Host.Platform.Vibrate(TimeSpan.Zero);
        if (IsInView)
            _announced.Enqueue(text);
    }
}
