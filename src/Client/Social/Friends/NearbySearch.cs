/*
 * Runs a search through the platform and passes its answer to the server's friend list. Start
 * opens a progress window and asks the platform; OnAnswer closes it, stores the persons found,
 * requests their entries by id and then calls onDone. Stop cancels what is running, and Withdraw
 * also takes back the user's own place. A saved preference decides whether Start and Pick do
 * anything.
 */
using Kiv.Client.Platform;
using Kiv.Client.Widgets;
using R3;
using static Kiv.Client.Platform.PlatformManager;
using static Kiv.Client.Platform.PlatformManager.EPlatformResultType;

namespace Kiv.Client.Social;

/// <summary>
/// Finds players nearby. They can find this player too while the search is on. The platform finds its own players, and the server those on
/// the same network.
/// </summary>
internal sealed class NearbySearch
{
    private const string FIND_NEARBY_PERSONS_ACTIVE_FLAG_NAME = "FIND_NEARBY_PERSONS_ACTIVE_FLAG";
    /// <summary>
    /// WithdrawalTries includes the first attempt, so a deletion that keeps failing is repeated
    /// twice.
    /// </summary>
    private const int MostShown = 10, WithdrawalTries = 3;

    private static readonly TimeSpan RetryDelay = TimeSpan.FromSeconds(5);

    private readonly PopupImplCancellableProgress _progress = new();
    /// <summary>
    /// Holds the search or, after a withdrawal, the timer for the next deletion attempt. Start
    /// therefore also cancels a waiting deletion, which would otherwise remove the new place.
    /// </summary>
    private IDisposable? _running;
    private bool _hasSentPlace;
    /// <summary>
    /// Goes into the sort key of Pick together with the login id. The same number gives the same
    /// order, so redraws keep the choice and a new search changes it.
    /// </summary>
    private int _shuffle;

    public static bool IsPersonFindableFromLBS
    {
        get => PlayerPreferences.GetInt(FIND_NEARBY_PERSONS_ACTIVE_FLAG_NAME) == 1;
        set => PlayerPreferences.Set(FIND_NEARBY_PERSONS_ACTIVE_FLAG_NAME, value ? 1 : 0);
    }

    public bool LacksLocation { get; private set; }

    /// <summary>Chooses some nearby players at random. The choice stays the same until the next search.</summary>
    public IEnumerable<FollowFriendInfo> Pick(IEnumerable<FollowFriendInfo> nearby) =>
        IsPersonFindableFromLBS && !LacksLocation ? nearby.OrderBy(friend => HashCode.Combine(_shuffle, friend.OpenID)).Take(MostShown) : [];

    public void Start(Action onDone)
    {
        if (!IsPersonFindableFromLBS)
            return;
        Stop();
        _progress.Open<ProxyData_CancellableProgressUI>();
        // The cancel handler reads _running when it is clicked, so it finds the search that is
        // assigned below.
        _progress.Setup(I18N.Get("FRIEND:MSG_NEARBY_FRIEND_SEARCHING"), () => _running?.Dispose());
        (_hasSentPlace, _shuffle) = (true, _shuffle + 1);
        _running = PlatformManager.Instance.UpdateNearbyPersons(answer => OnAnswer(answer, onDone));
    }

    public void Stop()
    {
        _running?.Dispose();
        if (_progress.IsShowing)
            _progress.Unload();
    }

    /// <summary>Ends the search, so that other players can't find this player any more.</summary>
    public void Withdraw()
    {
        Stop();
        KivGameServerManager.Instance.SendCSSCFriendList(new CSFriendList { list_type = FriendListType.FLT_NEAR, is_hiding = true });
        if (_hasSentPlace)
            DeletePlace(WithdrawalTries);
    }

    private void DeletePlace(int tries) =>
        PlatformManager.Instance.UnregisterGeometryLocationFromPlatform(answer =>
        {
            if (answer.Result == kFailure && tries > 1)
                _running = Observable.Timer(RetryDelay).Subscribe(_ => DeletePlace(tries - 1));
        });

    private void OnAnswer(RelationInfoToken answer, Action onDone)
    {
        Stop();
        if (answer.Result == kLbsNeedOpenLocationService)
            SharedTitledOkMessageBox.Instance.Add(I18N.Get("FRIEND:WORD_SEARCH_NEAR_FRIEND"), I18N.Get("FRIEND:MSG_NEARBY_FRIEND_GPS_DISABLED"));
        // Cancelling and timing out count as a missing location too. The stored list isn't changed
        // then, but Pick returns nothing while this is true.
        LacksLocation = answer.Result is kLbsNeedOpenLocationService or kUserCancelled or kTimeout;
        if (LacksLocation)
        {
            onDone();
            return;
        }
        DataManager.Friend.CustomData.YRVONearByFriendInfos.Value = [.. answer.Persons];
        StageImplFriendBase.RequestFriendList(
            FriendsData.EFriendType.kNearByFriend, new(OpenIDs: [.. answer.Persons.Select(person => person.UserID)]), _ => onDone());
    }
}
