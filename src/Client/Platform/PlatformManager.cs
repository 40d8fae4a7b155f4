using Kiv.Tables.Config;
using R3;
using static Kiv.Client.Platform.PlatformManager.EPlatformResultType;

namespace Kiv.Client.Platform;

/// <summary>
/// The services around the game: the player's account, the store, consent and pages. All answers arrive through callbacks on the main
/// thread. This base class answers like a platform that offers none of these services.
/// </summary>
public abstract partial class PlatformManager
{
    /// <summary>The delay before answers that a real platform would have to fetch from a server.</summary>
    protected static readonly TimeSpan AnswerDelay = TimeSpan.FromSeconds(2);

    public event Action<LoginToken>? OnLogin;

    /// <summary>Raised after a logout, with the token that was valid before.</summary>
    public event Action<LoginToken?>? OnLogout;

    public event Action<RelationInfoToken>? OnMyInfoUpdated, OnFriendsUpdated, OnNearbyPersonsUpdated;
    public event Action<LocationInfoToken>? OnLocationUpdated;
    public event Action<ShareInfoToken>? OnShareInfoUpdated;

    /// <summary>The platform in use. Starts with the one for guests.</summary>
    public static PlatformManager Instance => Choice.Instance.Manager ??= new BasicPlatformManager();

    public string? LoginID { get; protected set; }
    public LoginToken? CurrentLoginToken { get; protected set; }
    public bool IsLoggedIn => CurrentLoginToken != null;
    public PersonInfoToken? MyInfo { get; private set; }
    public Dictionary<string, PersonInfoToken> Friends { get; } = [];
    public Dictionary<string, PersonInfoToken> PersonsNearby { get; } = [];
    public LocationInfoToken? LastLocationInfo { get; private set; }
    public ShareInfoToken? LastShareInfo { get; private set; }

    /// <summary>The policy that was last read or written.</summary>
    public PushPolicy? GamePushPolicy { get; protected set; }

    /// <summary>The code with which players can name their account to others.</summary>
    public virtual string MembershipID => LoginID ?? "";

    public virtual int MembershipType => 0;
    public abstract PlatformType PlatformType { get; }
    public abstract bool IsGuestLoginIn { get; }

    /// <summary>The platform doesn't know the player's location, but the server can find players on the same network.</summary>
    public virtual bool IsSupportLocation => true;

    public virtual bool HasFriends => false;

    public static T Switch<T>() where T : PlatformManager, new() => (T)Switch(typeof(T));

    public static PlatformManager Switch(Type managerType) => Choice.Instance.Manager = Activator.CreateInstance(managerType) as PlatformManager
        ?? throw new InvalidProgramException($"platform manager (type:{managerType.FullName}) creation failure");

    // ---- account

    public abstract void Login(Action<LoginToken> callback);

    /// <summary>Logs in without asking the player anything.</summary>
    public virtual void AutoLogin(Action<LoginToken> callback) => Login(callback);

    /// <summary>Logs the player in with a token that already exists.</summary>
    public void TokenLogin(LoginToken token, Action<LoginToken> callback)
    {
        InvokeLogin(token);
        callback.SafeInvoke(token);
    }

    public abstract void Logout(Action? callback = null);

    /// <summary>Lets the player change to another account. The result is kLoginRequired if they did.</summary>
    public virtual void AccountLinking(Action<LoginToken> callback) => callback.SafeInvoke(new LoginToken { Result = kNotSupported });

    /// <summary>Deletes the account. The player stays logged in, because the server needs the session for the last step.</summary>
    public virtual void UnregisterService(Action<EPlatformResultType> callback) => callback.SafeInvoke(kSucceed);

    // ---- people and places

    public virtual void UpdateMyInfo(Action<RelationInfoToken> callback)
    {
        RequireLogin("login needed");
        var info = new RelationInfoToken(kSucceed, MyInfo = new PersonInfoToken(LoginID!));
        OnMyInfoUpdated.SafeInvoke(info);
        callback.SafeInvoke(info);
    }

    public virtual IDisposable UpdateFriendsInfo(Action<RelationInfoToken> callback)
    {
        RequireLogin("login needed");
        return Observable.Timer(AnswerDelay).Subscribe(_ => InvokeUpdateFriendsUpdated(RelationInfoToken.Empty, callback));
    }

    public IDisposable UpdateNearbyPersons(Action<RelationInfoToken> callback)
    {
        RequireLogin("login required");
        return Observable.Timer(AnswerDelay).Subscribe(_ => Publish(RelationInfoToken.Empty, PersonsNearby, OnNearbyPersonsUpdated + callback));
    }

    /// <summary>The invitation in the platform's messenger with which the player started the game. It is returned only once.</summary>
    public virtual Protocol.CSOfflineInvitation? TakeInvitation() => null;

    public void GetGeometryLocation(Action<LocationInfoToken> callback) => PublishLocation(kFailure, callback);

    public void UnregisterGeometryLocationFromPlatform(Action<LocationInfoToken> callback) => PublishLocation(kSucceed, callback);

    /// <summary>
    /// Finds the player's country by the computer's time zone, or else by the language, because a computer has no location.
    /// </summary>
    public IDisposable GetMyLocatedCityName(Action<StLocatedCityInfo> callback) => Observable.Timer(AnswerDelay).Subscribe(_ =>
    {
        var country = ConfigHostByCountryTable.FindByTimeZone(TimeZoneInfo.Local.Id) ?? ConfigHostByCountryTable.Get()!.Rows.FirstOrDefault(static row =>
            row.IsCountry && row.CountryName.Equals($"{GuxPlatformManager.GetCountry()}", StringComparison.OrdinalIgnoreCase));
        callback.SafeInvoke(country == null ? new StLocatedCityInfo(kFailure, "") : new StLocatedCityInfo(kSucceed, country.Region));
    });

    /// <summary>Copies the words for the player to paste into a message, since a desktop can't hand them to a messenger. The picture is left out.</summary>
    public EPlatformResultType SharePictureByIntentingMessenger(ESharingMediatorType mediator, string title, string message)
    {
        if (mediator != ESharingMediatorType.kMessengerApplication)
            return kNotSupported;
        SimpleClipboard.SetText($"{title}\n{message}");
        OnShareInfoUpdated.SafeInvoke(LastShareInfo = new ShareInfoToken(kSucceed));
        return kSucceed;
    }

    // ---- consent and reminders

    public virtual void GetPushPolicy(Action<PushPolicy> callback) => callback.SafeInvoke((GamePushPolicy ?? new()) with { ResultType = kSucceed });

    public virtual void SetEnableAdPolicy(PushPolicy? policy, Action<PushPolicy> callback) =>
        callback.SafeInvoke(GamePushPolicy = (policy ?? new()) with { ResultType = kSucceed });

    public void RegisterLocalPush(params IEnumerable<LocalPushData?> pushes) => Reminders.Instance.Register(pushes);

    public void UnregisterLocalPush(params IEnumerable<int> ids) => Reminders.Instance.Unregister(ids);

    public void UnregisterAllLocalPush() => Reminders.Instance.UnregisterAll();

    // ---- pages

    public virtual void IsAvailableOfferwall(Action<bool> callback) => callback.SafeInvoke(false);

    public virtual void GetPromotion(PromotionData? data, Action<StPlatformResult> callback) => callback.SafeInvoke(new StPlatformResult(kFailure));

    public virtual void ShowPromotion(string placementId, Action<PromotionResult> callback) =>
        callback.SafeInvoke(new PromotionResult(new StPlatformResult(kFailure), IsClose: true));

    public virtual void ShowNotice(Action onClose) => onClose.SafeInvoke();

    public void ShowWeb(string title, string url) => ShowWeb(new WebInfo(url, title));

    /// <summary>The page opens in the system's browser, so the game treats it as closed at once.</summary>
    public void ShowWeb(WebInfo info, Action<ClosedWebInfo>? onClose = null)
    {
        var isOpen = Web.OpenPage(info.Url);
        onClose.SafeInvoke(new ClosedWebInfo(new StPlatformResult(isOpen ? kSucceed : kFailure)));
    }

    public void OpenURLWithFullScreenWebView(string url) => ShowWeb("", url);

    protected void InvokeLogin(LoginToken token)
    {
        (CurrentLoginToken, LoginID) = (token, token.LoginID);
        OnLogin.SafeInvoke(token);
    }

    protected void InvokeLogout()
    {
        var token = CurrentLoginToken;
        (CurrentLoginToken, LoginID) = (null, null);
        OnLogout.SafeInvoke(token);
    }

    protected void InvokeUpdateFriendsUpdated(RelationInfoToken info, Action<RelationInfoToken> callback) =>
        Publish(info, Friends, OnFriendsUpdated + callback);

    protected void RequireLogin(string complaint)
    {
        if (!IsLoggedIn)
            throw new InvalidOperationException(complaint);
    }

    private static void Publish(RelationInfoToken info, Dictionary<string, PersonInfoToken> known, Action<RelationInfoToken>? listeners)
    {
        known.Clear();
        foreach (var person in info.Persons.Where(static person => person.UserID != ""))
            known[person.UserID] = person;
        listeners.SafeInvoke(info);
    }

    private void PublishLocation(EPlatformResultType result, Action<LocationInfoToken> callback)
    {
        RequireLogin("login required");
        (OnLocationUpdated + callback).SafeInvoke(LastLocationInfo = new LocationInfoToken(result));
    }

    private sealed class Choice : Singleton<Choice>
    {
        public PlatformManager? Manager { get; set; }
    }
}
