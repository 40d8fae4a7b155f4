/*
 * Turns the callbacks of Gux.Account into the results and login tokens of PlatformManager. A login
 * starts with EnterGux, whose result tells the caller to go on with GetUserInfo or with Login.
 * Login passes its answer to GoOnAfter, which may recover the account or ask the player before it
 * ends in GetUserInfo or Fail. GetUserInfo fills _userInfo, from which the membership properties
 * are read, and sets CurrentLoginToken; Fail clears that token. The located country is kept apart
 * in CountryCache, because static methods use it without an instance.
 */
using System.Collections;
using Kiv.Client.Widgets;
using R3;
using static Kiv.Client.Platform.PlatformManager.EPlatformResultType;

namespace Kiv.Client.Platform;

/// <summary>Logs the player in through the platform, and translates the platform's codes into results.</summary>
public sealed partial class GuxPlatformManager : PlatformManager
{
    /// <summary>
    /// The number of requests in one run of LoadLocatedCountry; a later run may try again if none
    /// succeeded.
    /// </summary>
    private const int CountryAttempts = 3;

    /// <summary>
    /// Null until GetUserInfo has been answered. The membership id is then empty and the type 0.
    /// </summary>
    private QDPGuxUserInfo? _userInfo;

    /// <summary>
    /// Set by EnterGux alone. It is also true after kLoginRequired, so it doesn't mean that a
    /// player is logged in.
    /// </summary>
    public bool IsEnterGux { get; private set; }

    public override string MembershipID => _userInfo?.ZEACode ?? "";
    public override int MembershipType => _userInfo?.MemType ?? 0;
    /// <summary>
    /// Both conditions are needed: before EnterGux succeeds, or with any other membership type, the
    /// player counts as a guest.
    /// </summary>
    public override PlatformType PlatformType =>
        IsEnterGux && MembershipType == ZEAccountNative.FullMember ? PlatformType.kGuxTalvoCom : PlatformType.kGuxGuest;
    public override bool IsGuestLoginIn => PlatformType == PlatformType.kGuxGuest;

    /// <summary>
    /// The located country takes precedence; the account's own country is used until one has been
    /// found.
    /// </summary>
    public static ZECountry GetCountry() => (CountryCache.Instance.Located ?? Gux.Account.Country).Country;

    public static string GetLetterCode() => (CountryCache.Instance.Located ?? Gux.Account.Country).LetterCode;

    public static IEnumerator LoadLocatedCountry(Action<ZECountry> onComplete)
    {
        var cache = CountryCache.Instance;
        // Requests run one after the other and stop at the first success. If a country is already
        // cached, no request is sent and onComplete runs directly.
        for (var attempt = 0; attempt < CountryAttempts && cache.Located == null; attempt++)
            yield return new WaitForCallback(next => Gux.Account.LoadLocatedCountry(answer =>
            {
                // A failure stores null, which keeps the loop going. The call of next must follow,
                // because the routine waits for it.
                cache.Located = answer.ErrorCode == 0 ? answer.Result : null;
                next();
            }));
        onComplete(GetCountry());
    }

    public static void GetGuxPromotion(PromotionData? data, Action<StPlatformResult> callback)
    {
        // An account without a matching promotion isn't an error here: it gives kEmptyData, unlike
        // the other codes, which give kFailure.
        if (data is { ID.Length: > 0 })
            Gux.Account.GetPromotion(data, answer => callback(answer.ErrorCode == ZEAErrorCode.NoPromotion ? new(kEmptyData) : ToResult(answer)));
        else
            callback.SafeInvoke(new StPlatformResult(kInvalidData));
    }

    public static void ShowGuxPromotion(string placementId, Action<PromotionResult> callback)
    {
        // Any error of the platform becomes kEmptyData. An empty placement is answered with
        // kInvalidData, without a request.
        if (placementId != "")
            Gux.Account.ShowPromotion(placementId, answer =>
                callback(new PromotionResult(new(answer.ErrorCode == 0 ? kSucceed : kEmptyData), IsClose: true, answer.Result ?? "")));
        else
            callback.SafeInvoke(new PromotionResult(new StPlatformResult(kInvalidData)));
    }

    /// <summary>Shows this name in the list of the players on this computer. Guests aren't on that list.</summary>
    public static void StoreName(string nickname)
    {
        if (Instance is GuxPlatformManager)
            Gux.Account.SetAccountName(nickname);
    }

    /// <summary>Shows banners. The callback runs when they are closed or couldn't be shown.</summary>
    public static void ShowBanner(int group, Action<StPlatformResult> onClosed) => Gux.Account.ShowBanner(group, answer => onClosed(ToResult(answer)));

    /// <summary>
    /// Begins the login. After kSucceed, an earlier login is still valid: call <see cref="GetUserInfo"/>. After kLoginRequired, call
    /// <see cref="Login"/>.
    /// </summary>
    public void EnterGux(Action<EPlatformResultType, int> callback)
    {
        // A second call after a successful one is refused with kFailure and code 0, and the state
        // stays as it is.
        if (IsEnterGux)
        {
            callback.SafeInvoke(kFailure, 0);
            return;
        }
        Gux.Account.EnterGux(answer =>
        {
            var result = ToLoginResult(answer.ErrorCode);
            // Set before the callback, so that the caller can go straight on with requests that
            // check it. After another result, EnterGux can be called again.
            IsEnterGux = result is kSucceed or kLoginRequired;
            callback(result, answer.ErrorCode);
        });
    }

    public override void Login(Action<LoginToken> callback) => Gux.Account.Login(answer => GoOnAfter(answer, callback));

    /// <summary>Fetches the player's data. This is the last step of every login.</summary>
    public void GetUserInfo(Action<LoginToken> callback) => Gux.Account.GetUserInfo(answer =>
    {
        // Must come before the token is built, because MembershipID and MembershipType read this
        // field. A failed answer also replaces the earlier data.
        _userInfo = answer.Result;
        if (answer is not { ErrorCode: 0, Result: { } user })
        {
            Fail(ToLoginResult(answer.ErrorCode), answer.ErrorCode, callback);
            return;
        }
        LoginID = user.ZESN.ToString();
        // The token is stored first and then passed on, so CurrentLoginToken is already set when
        // the callback runs.
        callback(CurrentLoginToken = new LoginToken
        {
            LoginID = LoginID,
            PlatformID = (int)PlatformType.kYRVOPavok,
            AuthTokens = AuthTokenFactory.CreateTokenArray(user.ZEToken),
            MembershipID = MembershipID,
            MembershipType = MembershipType,
            CountryCode = GetLetterCode(),
        });
    });

    /// <summary>
    /// The platform's answer is ignored: the game logs out even if the platform reports an error.
    /// </summary>
    public override void Logout(Action? callback = null) => Gux.Account.Logout(_ =>
    {
        InvokeLogout();
        callback.SafeInvoke();
    });

    public override void UnregisterService(Action<EPlatformResultType> callback) => Gux.Account.UnregisterService(answer =>
    {
        // The base class goes on only after the platform has agreed; otherwise its part is left
        // out and the caller gets kFailure.
        if (answer.ErrorCode == 0)
            base.UnregisterService(callback);
        else
            callback(kFailure);
    });

    public override void AccountLinking(Action<LoginToken> callback) => Gux.Account.ShowAccountMenu(answer =>
    {
        // With code 0, false leads to fetching the player's data again and so to a new token,
        // while true gives kLoginRequired. A closed menu counts as cancelled.
        if (answer is { ErrorCode: 0, Result: false })
            GetUserInfo(callback);
        else
            callback(new LoginToken { Result = answer.ErrorCode switch { 0 => kLoginRequired, ZEAErrorCode.Closed => kUserCancelled, _ => kFailure } });
    });

    /// <summary>
    /// Reports an empty list of friends right away. Nothing is left running, so the returned object
    /// has nothing to dispose.
    /// </summary>
    public override IDisposable UpdateFriendsInfo(Action<RelationInfoToken> callback)
    {
        RequireLogin("login needed");
        InvokeUpdateFriendsUpdated(RelationInfoToken.Empty, callback);
        return Disposable.Empty;
    }

    /// <summary>
    /// Uses the platform's policy, else the last known one, else a new one. A failed request
    /// therefore keeps the known settings and changes only ResultType.
    /// </summary>
    public override void GetPushPolicy(Action<PushPolicy> callback) => Gux.Account.GetPushPolicy(answer =>
        callback(GamePushPolicy = (answer.Result ?? GamePushPolicy ?? new()) with
        {
            ResultType = answer.ErrorCode switch { 0 => kSucceed, ZEAErrorCode.Closed => kUserCancelled, _ => kFailure },
        }));

    public override void SetEnableAdPolicy(PushPolicy? policy, Action<PushPolicy> callback)
    {
        if (!IsEnterGux)
        {
            callback.SafeInvoke(new PushPolicy());
            return;
        }
        Gux.Account.SetPushPolicy(policy ?? new(), answer =>
        {
            // The base class receives the policy only when the platform has accepted it. In the
            // other cases the caller gets a default PushPolicy.
            if (answer.ErrorCode == 0)
                base.SetEnableAdPolicy(policy, callback);
            else
                callback(new PushPolicy());
        });
    }

    public override void GetPromotion(PromotionData? data, Action<StPlatformResult> callback) => GetGuxPromotion(data, callback);

    public override void ShowPromotion(string placementId, Action<PromotionResult> callback) => ShowGuxPromotion(placementId, callback);

    private static StPlatformResult ToResult(QDPResult answer) => new(answer.ErrorCode == 0 ? kSucceed : kFailure, answer.ErrorCode, answer.ErrorText);

    /// <summary>
    /// Codes without a case of their own are put to the account: an authentication error asks for a
    /// new login, the rest are failures.
    /// </summary>
    private static EPlatformResultType ToLoginResult(int code) => code switch
    {
        0 => kSucceed,
        ZEAErrorCode.Maintenance => kMaintenance,
        ZEAErrorCode.LoginClosed => kUserCancelled,
        _ => Gux.Account.IsAuthCrashError(code) ? kLoginRequired : kFailure,
    };

    /// <summary>
    /// Recovery and the change of account answer with another code, which comes back here. For
    /// example, Recoverable followed by 0 leads through RecoverUser to GetUserInfo.
    /// </summary>
    private void GoOnAfter(QDPResult answer, Action<LoginToken> callback)
    {
        switch (answer.ErrorCode)
        {
            case 0:
                GetUserInfo(callback);
                break;
            case ZEAErrorCode.Recoverable:
                Gux.Account.RecoverUser(next => GoOnAfter(next, callback));
                break;
            case ZEAErrorCode.AlreadyLoggedIn:
                // The player decides. Cancelling ends the login with kFailure and the code
                // AlreadyLoggedIn.
                SharedOkCancelMessagebox.Instance.Add("", I18N.Get("COMMON:MSG_POPUP_DIFFERENT_ACCOUNT_LOGINED"),
                    () => Gux.Account.ResolveAlreadyLoginedUser(next => GoOnAfter(next, callback)), () => Fail(kFailure, answer.ErrorCode, callback));
                break;
            default:
                Fail(ToLoginResult(answer.ErrorCode), answer.ErrorCode, callback);
                break;
        }
    }

    /// <summary>
    /// Clears the stored token before the callback, so a failed login leaves none from an earlier
    /// one. The token passed on carries just the result and the platform's code as text.
    /// </summary>
    private void Fail(EPlatformResultType result, int code, Action<LoginToken> callback)
    {
        CurrentLoginToken = null;
        callback(new LoginToken { Result = result, PlatformResult = code.ToString() });
    }

    /// <summary>
    /// One cache for the whole game, so a located country stays known when another platform manager
    /// takes over.
    /// </summary>
    private sealed class CountryCache : Singleton<CountryCache>
    {
        public LocatedCountry? Located { get; set; }
    }
}
