/*
 * Takes the player from the title to a session on the game server. EnterStage loads the screen and
 * starts EntryRoutine, which shows notices, runs a tutorial if one is due and then calls
 * OnGuxLogin, as the login button does. From there, platform callbacks lead through an automatic
 * or an ordinary login to PlatformLoginPostProcess. That method either reports a failure and shows
 * the button again, or sends the token to the server, whose reply goes to OnSCLoginReceived. The
 * push schedules come with the stage context and become local reminders after a successful
 * platform login.
 */
using System.Collections;
using Kiv.Client.Platform;
using Kiv.Client.Widgets;
using R3;
using static Kiv.Client.Platform.PlatformManager;

namespace Kiv.Client.Launch;

/// <summary>A screen of the login stage that has something to show before the login begins.</summary>
public interface ILoginNotices
{
    /// <summary>Shows everything. The routine ends when the player has seen it.</summary>
    IEnumerator ShowBeforeLogin();
}

/// <summary>Logs the player in to the platform and then to the game server, automatically. The login button is for another try.</summary>
[Stage(StageEnum.kLogin)]
public sealed partial class GameStageLogin : GameStage
{
    /// <summary>The ids for the reminders that the version server requests.</summary>
    private const int FirstPushId = 9000, MostPushes = 100;

    private readonly CompositeDisposable _disposables = [];
    private ProxyData_Login _ui = null!;
    private IReadOnlyList<SCVersion.PushSchedule>? _pushSchedules;

    private static KivGameServerManager Server => KivGameServerManager.Instance;

    public override void EnterStage(StageContext? context)
    {
        base.EnterStage(context);
        _coversLobby = false;
        // Only a LoginStageContext brings schedules. After an entry with another context, or with
        // none, the earlier list stays in use.
        _pushSchedules = (context as LoginStageContext)?.PushSchedules ?? _pushSchedules;
        LoadScreen();
        var user = DataManager.User.CustomData;
        (user.IsNoticeOpendAtLobby.Value, user.IsGuxBannerOpendAtLobby.Value) = (false, false);
        StartRoutine(EntryRoutine());
    }

    public override void ExitStage()
    {
        base.ExitStage();
        NetworkUIView!.KeepAlive = false;
        _disposables.Clear();
        // The draft is kept before the popup is unloaded, so that a later visit can continue with
        // it.
        _signupPopup?.KeepDraft();
        _signupPopup?.Unload();
        // Without a login, the player comes back, and the popup still knows the name.
        if (Server.IsLoggedIn)
            _signupPopup = null;
        // On the way to the lobby the title stays open, and LiftTitle unloads it once the lobby is
        // complete or the time is up. Unloading it here would show the lobby while it still loads.
        if (!_coversLobby)
            KivUIs.Instance.UnloadUI(UISlotType.kLogin_Main);
    }

    /// <summary>
    /// The buttons start hidden, because the login begins without a click. They appear only when an
    /// attempt has ended without success.
    /// </summary>
    private void LoadScreen()
    {
        SoundClipController.Instance.PlayBGM("bgm_login");
        _ui = KivUIs.Instance.Open<ProxyData_Login>(UISlotType.kLogin_Main);
        _ui.OnGuxLogin.Value = OnGuxLogin;
        _ui.VersionLabel.Value = VersionControlInfo.GetVersionLabel(KivVersionServerManager.Instance.Host);
        _ui.CountryLabel.Value = GuxPlatformManager.GetLetterCode();
        _ui.SetLogoByLanguage();
        _disposables.Add(_ui.StartClock());
        HandleUserIdentifierUpdated();
        ShowLoginButtons(false);
    }

    private void ShowLoginButtons(bool isShown) => _ui.LoginBtnsActive.Value = isShown;

    /// <summary>
    /// Called when the screen loads and again after UpdateMyInfo, because the id may be unknown
    /// before that. An empty id hides the label.
    /// </summary>
    private void HandleUserIdentifierUpdated()
    {
        _ui.UserIdentifierLabel.Value = Instance.MembershipID;
        _ui.UserIdentifierLabelActivation.Value = Instance.MembershipID != "";
    }

    /// <summary>
    /// OnSCLoginReceived starts this again for a new account whose tutorial is due, so
    /// ShowBeforeLogin can be called more than once in a stay.
    /// </summary>
    private IEnumerator EntryRoutine()
    {
        // Hide the title, so that it doesn't appear for a moment before a tutorial.
        using var cover = StageTutorials.Current is { IsRunning: false } due && due.HasScriptToRun(MyStage) ? due.ShowLoadingScreen() : null;
        // Wait a frame, because the stage's screens are entered after the stage itself.
        yield return null;
        foreach (var notices in StageImpls.OfType<ILoginNotices>())
            yield return notices.ShowBeforeLogin();
        if (StageTutorials.Current is { } tutorials && tutorials.HasScriptToRun(MyStage))
            yield return tutorials.Run(MyStage, _disposables);
        // If the tutorial continues in another stage, it returns here when it ends.
        if (!UISceneManager.IsTutorialRunning())
            OnGuxLogin();
    }

    /// <summary>
    /// Hiding the buttons first keeps a second click from starting another login while this one
    /// runs.
    /// </summary>
    private void OnGuxLogin()
    {
        ShowLoginButtons(false);
        if (Bootstrap.Options.AutoLoginResolver is { } resolver)
        {
            resolver.Initialize();
            resolver.TryResolveAutologin(OnAutologinResolved);
        }
        else
            LogInToPlatform();
    }

    /// <summary>
    /// Each pattern also demands the data that its branch needs. A kLoggedIn without a manager
    /// type, or a kNeedDecision without a delegate, therefore leads to the ordinary login instead
    /// of a null error.
    /// </summary>
    private void OnAutologinResolved(AutoLoginResolver.StAutoLoginResultInfo found)
    {
        if (found is { Result: AutoLoginResolver.EAutoLoginResultType.kLoggedIn, LoggedInPlatformManagerType: { } manager })
            Switch(manager).AutoLogin(PlatformLoginPostProcess);
        else if (found is { Result: AutoLoginResolver.EAutoLoginResultType.kNeedDecision, DecisionDelegate: { } decide })
            SharedOkCancelMessagebox.Instance.Add("", I18N.Get(found.DecisionMessage), () => decide(true, OnDecided), () => decide(false, OnDecided));
        else
            LogInToPlatform();

        // Both buttons of the question end here. Not the button but isSwitchComplete decides
        // whether the given token is used.
        void OnDecided(bool isSwitchComplete, LoginToken token, Type managerType)
        {
            if (isSwitchComplete)
                Switch(managerType).TokenLogin(token, PlatformLoginPostProcess);
            else
                LogInToPlatform();
        }
    }

    /// <summary>
    /// Keeps the current manager if it is already the right type. If the platform has been entered
    /// before, the state comes from IsLoggedIn alone; the 0 is then unused, because only the
    /// failure branch reads the code.
    /// </summary>
    private void LogInToPlatform()
    {
        OfferwallWrapper.TrackFirstStep("I06-1. GuxLogin");
        var platform = Instance as GuxPlatformManager ?? Switch<GuxPlatformManager>();
        if (platform.IsEnterGux)
            LogInToPlatform(platform, platform.IsLoggedIn ? EPlatformResultType.kSucceed : EPlatformResultType.kLoginRequired, 0);
        else
            platform.EnterGux((result, code) => LogInToPlatform(platform, result, code));
    }

    /// <summary>
    /// A state other than success or a required login is wrapped in a token, so that
    /// PlatformLoginPostProcess reports all failures in one place.
    /// </summary>
    private void LogInToPlatform(GuxPlatformManager platform, EPlatformResultType state, int code)
    {
        if (state == EPlatformResultType.kSucceed)
        {
            // The platform no longer knows the player if the connection broke while they deleted their account.
            platform.GetUserInfo(token => LogInToPlatform(platform, token));
        }
        else if (state == EPlatformResultType.kLoginRequired)
            platform.Login(PlatformLoginPostProcess);
        else
            PlatformLoginPostProcess(new LoginToken { Result = state, PlatformResult = code.ToString() });
    }

    private void LogInToPlatform(GuxPlatformManager platform, LoginToken token)
    {
        if (token.Result == EPlatformResultType.kLoginRequired)
            platform.Login(PlatformLoginPostProcess);
        else
            PlatformLoginPostProcess(token);
    }

    private void PlatformLoginPostProcess(LoginToken token)
    {
        // The session may have ended while the player logged in to the platform.
        if (!IsMyStageEnabled())
            return;
        if (token.Result != EPlatformResultType.kSucceed)
        {
            OnPlatformLoginFailure(token);
            return;
        }
        OfferwallWrapper.TrackFirstStep("I06-2. GuxLoginSuccess");
        QdAdsWrapper.BindUserLevel();
        QdAdsWrapper.TrackingEvent("02_ZESN");
        // HandlePush reads GamePushPolicy, so it waits for the policy's callback. The login below
        // doesn't wait for it.
        Instance.GetPushPolicy(_ => HandlePush());
        Instance.UpdateMyInfo(_ =>
        {
            HandleUserIdentifierUpdated();
            _disposables.Add(Server.SendCSSCLogin(token, true, OnSCLoginReceived));
        });
    }

    /// <summary>
    /// The code joins both results, so a failure of EnterGux with code 12 ends in "-12". A player
    /// who cancelled sees no message, but gets the buttons back as after every failure.
    /// </summary>
    private void OnPlatformLoginFailure(LoginToken token)
    {
        var code = $"{(int)token.Result}-{token.PlatformResult}";
        var isServed = HostSetting.GlobalValue.GetRegionType(HostSetting.GlobalValue.SelectedCountryName) != HostSetting.ERegionType.kNotSupported;
        if (token.Result == EPlatformResultType.kMaintenance)
            SharedOkMessageBox.Instance.Add($"{I18N.Get(isServed ? "EC_USER_KICKED_BY_MAINTENANCE" : "EC_COUNTY_DISAPPROVED_TO_CONNECT")}\n({code})");
        else if (token.Result != EPlatformResultType.kUserCancelled)
            SharedOkMessageBox.Instance.Add(I18N.Format("EC_YRVO_PLATFORM_COMMUNICATION_FAIL", token.Platform.ToI18NString(), code));
        ShowLoginButtons(true);
    }

    /// <summary>Registers the reminders of events, if the player wants them. The settings call this again after a change.</summary>
    internal void HandlePush()
    {
        if (_pushSchedules == null)
            return;
        var now = Host.Clock.UtcNow;
        // Removes the whole range of ids, 9000 to 9099, before the policy is checked. Otherwise
        // old reminders would outlive a shorter list or a player's refusal. A missing policy
        // counts as consent, because the pattern below matches only an explicit false.
        Instance.UnregisterLocalPush(Enumerable.Range(FirstPushId, MostPushes));
        if (Instance.GamePushPolicy is { IsEnabledAdPushPolicy: false })
            return;
        // The index also counts skipped entries, so the third schedule always has the id 9002.
        // Entries after the first 100 are dropped, which keeps the ids within the range removed
        // above.
        foreach (var (index, push) in _pushSchedules.Take(MostPushes).Index())
        {
            // A value of 3600 means one hour from now for PST_AFTER, but one hour after the Unix
            // epoch for PST_AT. The latter is past and is skipped, as are other types.
            var time = (push.type == PushScheduleType.PST_AFTER ? now : DateTime.UnixEpoch).AddSeconds(push.value);
            if (push.type == PushScheduleType.PST_AFTER || push.type == PushScheduleType.PST_AT && time > now)
                Instance.RegisterLocalPush(new LocalPushData(FirstPushId + index, time, I18N.Get("LAUNCHER_TITLE_LABEL"),
                    I18N.Contains(push.msg) ? I18N.Get(push.msg) : push.msg, MattersFor: TimeSpan.FromDays(1)));
        }
    }

    public sealed class LoginStageContext(IReadOnlyList<SCVersion.PushSchedule> pushSchedules) : StageContext
    {
        public IReadOnlyList<SCVersion.PushSchedule> PushSchedules => pushSchedules;
    }
}
