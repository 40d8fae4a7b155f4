using System.Security.Cryptography;
using Kiv.Client.Widgets;
using Kiv.Tables.Menus;
using R3;

namespace Kiv.Client.Platform;

/// <summary>The platform inside this program. It stores the accounts in a file and has no banners.</summary>
public partial class LocalPlatform : ZEAccountNative
{
    /// <summary>
    /// The key under which the day of the last page is stored. With an occasion's name behind it, the day of that occasion's page.
    /// </summary>
    public const string PageKey = "PromotionPage-";

    private readonly PlatformFile _file = PlatformFile.Read();
    private LocalAccount? _toRecover;

    /// <summary>True if a server has disconnected the player for maintenance and no page has explained that yet.</summary>
    private bool _isUnderMaintenance;

    public LocalPlatform() => KivGameServerManager.Instance.OnSessionEvent += (reason, _) => _isUnderMaintenance |= reason == ESessionEventType.kMaintenance;

    public override LocatedCountry Country { get; } = LocatedCountry.Of(Host.Current.Platform.Languages);

    private static int Today => (int)(ServerTime.UtcNow - DateTime.UnixEpoch).TotalDays;

    private LocalAccount? Current => _file.Accounts.Find(account => account.Serial == _file.Current);

    public override bool IsAuthCrashError(int code) => code == ZEAErrorCode.NotLoggedIn;

    public override void EnterGux(Action<QDPResult> answer) => Answer(answer, new QDPResult(Current == null ? ZEAErrorCode.NotLoggedIn : 0));

    /// <summary>Lets the player choose an account. If this computer has none yet, creates one without a question.</summary>
    public override void Login(Action<QDPResult> answer)
    {
        _file.Update();
        if (_file.Accounts.Exists(static account => account.Name != ""))
            ChooseAccount(includeDeleted: true, chosen => Answer(answer, new QDPResult(chosen == null ? ZEAErrorCode.LoginClosed : LogIn(chosen))));
        else
            Answer(answer, new QDPResult(LogIn(GetFreshAccount())));
    }

    public override void RecoverUser(Action<QDPResult> answer)
    {
        if (_toRecover is not { } account)
        {
            Answer(answer, new QDPResult(ZEAErrorCode.NotLoggedIn));
            return;
        }
        SharedOkCancelMessagebox.Instance.Add(I18N.Get("PLATFORM:WORD_ACCOUNTS"), I18N.Format("PLATFORM:MSG_RECOVER_ACCOUNT", account.Name), () =>
        {
            account.IsDeleted = false;
            Answer(answer, new QDPResult(LogIn(account)));
        }, () => Answer(answer, new QDPResult(ZEAErrorCode.LoginClosed)));
    }

    /// <summary>On this platform a new login replaces the previous one, so there is nothing to resolve.</summary>
    public override void ResolveAlreadyLoginedUser(Action<QDPResult> answer) => EnterGux(answer);

    public override void GetUserInfo(Action<QDPResult<QDPGuxUserInfo>> answer) =>
        Answer(answer, Current is { } account
            ? new QDPResult<QDPGuxUserInfo>(new QDPGuxUserInfo(account.Serial, account.Secret, GetCode(account), FullMember))
            : new QDPResult<QDPGuxUserInfo>(null, ZEAErrorCode.NotLoggedIn));

    public override void Logout(Action<QDPResult> answer)
    {
        _file.Current = 0;
        _file.Save();
        Answer(answer, new QDPResult());
    }

    public override void UnregisterService(Action<QDPResult> answer)
    {
        if (Current is not { } account)
        {
            Answer(answer, new QDPResult(ZEAErrorCode.NotLoggedIn));
            return;
        }
        account.IsDeleted = true;
        Logout(answer);
    }

    public override void ShowAccountMenu(Action<QDPResult<bool>> answer) => ChooseAccount(includeDeleted: false, chosen =>
    {
        var isAnother = chosen != Current;
        Answer(answer, new QDPResult<bool>(isAnother, chosen == null ? ZEAErrorCode.Closed : LogIn(chosen)));
    });

    public override void SetAccountName(string nickname)
    {
        if (Current is not { } account || account.Name == nickname)
            return;
        account.Name = nickname;
        _file.Save();
    }

    public override void LoadLocatedCountry(Action<QDPResult<LocatedCountry>> answer) => Answer(answer, new QDPResult<LocatedCountry>(Country));

    public override void GetPushPolicy(Action<QDPResult<PlatformManager.PushPolicy>> answer) =>
        Answer(answer, new QDPResult<PlatformManager.PushPolicy>(
            new() { IsEnabledAdPushPolicy = _file.AllowsAds, IsEnabledNightPushPolicy = _file.AllowsNightPushes }));

    public override void SetPushPolicy(PlatformManager.PushPolicy policy, Action<QDPResult> answer)
    {
        _file.AllowsAds = policy.IsEnabledAdPushPolicy;
        _file.AllowsNightPushes = policy.IsEnabledNightPushPolicy;
        _file.Save();
        Answer(answer, new QDPResult());
    }

    public override void GetPromotion(PlatformManager.PromotionData data, Action<QDPResult> answer) =>
        Answer(answer, new QDPResult(FindPage(data.ID) == null ? ZEAErrorCode.NoPromotion : 0));

    public override void ShowPromotion(string placement, Action<QDPResult<string>> answer)
    {
        if (FindPage(placement) is not { } page)
        {
            Answer(answer, new QDPResult<string>(null, ZEAErrorCode.NoPromotion));
            return;
        }
        PlayerPreferences.Set(PageKey + placement, Today);
        PlayerPreferences.Set(PageKey, Today);
        _isUnderMaintenance = false;
        new PopupImplPromotionPage(page, link => Answer(answer, new QDPResult<string>(link))).Open();
    }

    /// <summary>
    /// This platform has no banners. Answer at once: an answer in the next frame would block the lobby for a frame and could lose a click.
    /// </summary>
    public override void ShowBanner(int group, Action<QDPResult> answer) => answer(new QDPResult());

    protected static void Answer<T>(Action<T> answer, T result) => Observable.NextFrame().Subscribe(_ => answer(result));

    private static string GetCode(LocalAccount account) => $"{account.Serial:0000-0000-0000-0000}";

    /// <summary>The page for an occasion; null if it isn't due.</summary>
    private PromotionPageTable.PromotionPageData? FindPage(string occasion)
    {
        if (PromotionPageTable.GetTableRow(occasion) is not { } page || DataManager.User.ServerData.Level < page.MinLevel || !HasCome(occasion))
            return null;
        if (page.IsForRegulars && !PlayerPreferences.Has(PageKey + occasion))
            PlayerPreferences.Set(PageKey + occasion, Today);
        var isNew = PlayerPreferences.GetInt(PageKey) != Today && Today - PlayerPreferences.GetInt(PageKey + occasion) >= page.Days;
        return page.Days == 0 || isNew ? page : null;
    }

    /// <summary>
    /// Whether the occasion has come. This must be checked here, because the launch asks for all its occasions every time.
    /// </summary>
    private bool HasCome(string occasion) => occasion switch
    {
        "maintenance" => _isUnderMaintenance,
        "enter_lobby" => !DataManager.BubblePass.IsPremium,
        "blocked_countries" => HostSetting.GlobalValue.GetRegionType(HostSetting.GlobalValue.GetCountryName()) == HostSetting.ERegionType.kNotSupported,
        _ => true,
    };

    private int LogIn(LocalAccount account)
    {
        _toRecover = account.IsDeleted ? account : null;
        if (account.IsDeleted)
            return ZEAErrorCode.Recoverable;
        _file.Current = account.Serial;
        _file.Save();
        return 0;
    }

    /// <summary>An account for a new player. If an earlier sign-up wasn't finished, its account is used again.</summary>
    private LocalAccount GetFreshAccount()
    {
        _file.Update();
        // Each new player gets the first lesson, which is marked as done for the whole computer.
        if (_file.Accounts.Exists(static account => account.Name != ""))
            StageTutorials.Current?.RepeatFirstLesson();
        if (_file.Accounts.Find(static account => account is { Name: "", IsDeleted: false }) is { } unused)
            return unused;
        var serial = long.Parse(RandomNumberGenerator.GetString("123456789", 16));
        _file.Accounts.Add(new LocalAccount(serial, RandomNumberGenerator.GetHexString(64, lowercase: true)));
        return _file.Accounts[^1];
    }

    /// <summary>Lets the player choose an account. Passes null if the player closes the list.</summary>
    private void ChooseAccount(bool includeDeleted, Action<LocalAccount?> onChosen)
    {
        var accounts = _file.Accounts.FindAll(account => account.Name != "" && (includeDeleted || !account.IsDeleted));
        var names = accounts.Select(static account => account.IsDeleted ? I18N.Format("PLATFORM:WORD_DELETED_ACCOUNT", account.Name) : account.Name);
        new PopupImplAccountMenu().Open(names, index => onChosen(accounts[index]), () => onChosen(GetFreshAccount()), () => onChosen(null));
    }
}
