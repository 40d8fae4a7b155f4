/*
 * Keeps two sets of notices per scene: the known ones, and those whose time span includes the
 * present. Server replies and local additions change the first set, and Filter then derives the
 * second from it, reports the scenes that differ and sets a timer for the next start or end. Code
 * that changes the known notices must therefore call Filter afterwards. Readers take the result
 * from GetNoticeData and learn of changes through ObserveNoticeChanged.
 */
using Kiv.Client.Events;
using R3;

namespace Kiv.Client.Launch;

/// <summary>
/// Stores the notices for each part of the program, and finds those to show now. The game server sends the login's notices when a session
/// opens, and the scrolling ones after the login.
/// </summary>
public sealed class NoticeManager : Singleton<NoticeManager>
{
    /// <summary>
    /// Caps the timer in Filter, and gives it a value when no start or end lies ahead.
    /// </summary>
    private static readonly TimeSpan LongestWait = TimeSpan.FromDays(1);

    /// <summary>
    /// Has a list for each scene from the beginning, so lookups by scene need no check.
    /// </summary>
    private readonly Dictionary<ENoticeSceneType, List<NoticeToken>> _known =
        Enum.GetValues<ENoticeSceneType>().ToDictionary(scene => scene, _ => new List<NoticeToken>());
    private readonly Dictionary<ENoticeSceneType, NoticeToken[]> _showing = [];
    private readonly Subject<ENoticeSceneType> _changes = new();
    /// <summary>
    /// Holds the one pending timer; assigning a new one cancels the old.
    /// </summary>
    private readonly SerialDisposable _nextChange = new();

    public NoticeManager()
    {
        EventNotices.Follow();
        KivGameServerManager.Instance.SessionOpened += () => UpdateNotices();
        // A session that is already open won't raise the event for this new subscriber, so ask at
        // once.
        if (KivGameServerManager.Instance.IsSessionAvailable)
            UpdateNotices();
    }

    /// <summary>
    /// True from the request until its reply; the login waits for this to end before it shows
    /// notices.
    /// </summary>
    public bool IsUpdating { get; private set; }

    public void UpdateNotices(Action? onComplete = null)
    {
        IsUpdating = true;
        // Chosen before sending, so that the reply is stored under the scene it was requested for,
        // even if the player logs in meanwhile.
        var scene = KivGameServerManager.Instance.IsLoggedIn ? ENoticeSceneType.kRollingBoard : ENoticeSceneType.kLoginSceneWindow;
        KivGameServerManager.Instance.SendCSSCRollingNotice(new CSRollingNotice(), reply =>
        {
            IsUpdating = false;
            // The match server sends no notices. Keep the lobby's notices then.
            if (reply != null)
            {
                _known[scene].Clear();
                // Read returns null for a notice without a suitable text, and OfType drops it. It
                // also sets no title, so notices for the login window get a general one here.
                foreach (var notice in reply.schedule_list.Select(Read).OfType<NoticeToken>())
                    Put(scene, scene == ENoticeSceneType.kRollingBoard ? notice : notice with { MessageTitle = I18N.Get("NOTICE:WORD_NEWS") });
                Filter();
            }
            onComplete.SafeInvoke();
        });
    }

    /// <summary>The notices to show now, in their order.</summary>
    public IReadOnlyList<NoticeToken> GetNoticeData(ENoticeSceneType scene) => _showing.GetValueOrDefault(scene, []);

    /// <summary>Reports several changes in quick succession as one, a frame after the last.</summary>
    public Observable<Unit> ObserveNoticeChanged(ENoticeSceneType scene) => _changes.Where(changed => changed == scene).AsUnitObservable().DebounceFrame(1);

    public void AddOrUpdateNoticeData(ENoticeSceneType scene, NoticeToken notice)
    {
        // Put recognises a notice by its ID, so notices without one would overwrite each other.
        if (notice.MessageId == "")
            throw new ArgumentException("MessageId is empty");
        Put(scene, notice);
        Filter();
    }

    public void RemoveNoticeData(ENoticeSceneType scene)
    {
        _known[scene].Clear();
        Filter();
    }

    /// <summary>Reads a notice; null if it has no text in the player's language.</summary>
    private static NoticeToken? Read(PbRollingSchedule schedule) =>
        schedule.text_list.Find(static text => text.language_type == I18N.ToServerType(I18N.Locale)) is not { } words ? null : new($"{schedule.schedule_id}")
        {
            StartTime = DateTimeExtension.FromUtcTimestamp(schedule.start_ts),
            EndTime = DateTimeExtension.FromUtcTimestamp(schedule.end_ts),
            UpdateTime = DateTimeExtension.FromUtcTimestamp(schedule.register_ts),
            MessageOrder = schedule.priority,
            RepeatInterval = TimeSpan.FromMinutes(schedule.repeat_term),
            TweenSpeed = schedule.speed,
            MessageContent = words.text,
            MessageUrl = EventNotices.LinkOf(schedule.schedule_id),
        };

    private void Put(ENoticeSceneType scene, NoticeToken notice)
    {
        // A known ID keeps its position in the list, which decides the order among notices with
        // equal MessageOrder, because OrderBy is stable.
        if (_known[scene].FindIndex(other => other.MessageId == notice.MessageId) is >= 0 and var index)
            _known[scene][index] = notice;
        else
            _known[scene].Add(notice);
    }

    private void Filter()
    {
        var now = ServerTime.UtcNow;
        foreach (var (scene, notices) in _known)
        {
            var before = GetNoticeData(scene);
            _showing[scene] = [.. notices.Where(notice => notice.StartTime <= now && now <= notice.EndTime).OrderBy(static notice => notice.MessageOrder)];
            // Records compare by value, so a notice whose text alone has changed counts as a
            // change too. Pictures is an array and compares by reference.
            if (!before.SequenceEqual(_showing[scene]))
                _changes.OnNext(scene);
        }
        var waits = _known.Values.SelectMany(static notices => notices).SelectMany(notice => new[] { notice.StartTime - now, notice.EndTime - now });
        // The extra millisecond matters because EndTime itself still counts as shown. If one
        // notice starts in 10 seconds and another ends in 30, Filter runs again after 10.001
        // seconds and then waits for the end.
        _nextChange.Disposable = Observable.Timer(waits.Where(static wait => wait >= TimeSpan.Zero).Append(LongestWait).Min() + TimeSpan.FromMilliseconds(1))
            .Subscribe(_ => Filter());
    }
}
