/*
 * Takes the client from start-up to the login stage through one ordered routine: boot, country,
 * language, version server, patch, tables and game server. EnterStage clears the remains of an
 * earlier session and starts the sequence a frame later. Attempt runs DoMainRoutine and turns its
 * outcome into a move onward or a message box. Step sets CurrentLaunchStep before each piece of
 * work, and Explain reads it to tell where an unknown error happened. _run belongs to one attempt
 * and _disposables to one stay in the stage, so a retry clears only the first.
 */
using System.Collections;
using System.Text.RegularExpressions;
using Kiv.Client.Figures;
using Kiv.Client.Platform;
using Kiv.Client.Widgets;
using Kiv.Engine.Templates;
using Kiv.Engine.Text;
using R3;

namespace Kiv.Client.Launch;

/// <summary>
/// Runs the steps from the program's start to a connection with a game server. If a step fails, a message box shows the reason, and its
/// button runs all steps again. The program also returns to this stage when its session has ended.
/// </summary>
[Stage(StageEnum.kLaunch)]
public sealed partial class GameStageLaunch : GameStage
{
    private readonly CompositeDisposable _disposables = [];

    /// <summary>Everything that the current run of the steps has started.</summary>
    private readonly CompositeDisposable _run = [];

    private readonly LaunchSceneMessageWindow _messageWindow = new();
    private readonly LaunchSceneModalWindow _modalWindow = new();
    /// <summary>
    /// Replaced by the server's reply to cs_version, and handed to the login stage by
    /// ProceedToNextJOVScene.
    /// </summary>
    private List<SCVersion.PushSchedule> _pushSchedules = [];
    private bool _wasEntered;

    /// <summary>Errors without a text of their own show the step's number, so don't renumber the steps.</summary>
    public enum LaunchStep
    {
        /// <summary>
        /// The members after this one count on from it, so CHECK_BOOT is 1001 and CHECK_COUNTRY
        /// 1002. Their order here isn't the order of execution: CHECK_START_REDIRECT runs before
        /// CHECK_TUTORIAL_BLOCKER.
        /// </summary>
        NONE = 1000,
        CHECK_BOOT, CHECK_COUNTRY, CHECK_LOCALIZATION, CHECK_SKIP_COMMAND, CHECK_SPLASH_SCREEN, CHECK_TUTORIAL_SKIP, CHECK_SHOW_GUX,
        CHECK_SHOW_OFFERWALL, CHECK_INIT_UI, CHECK_SET_COUNTRY_UI, CHECK_INIT_VERSION_SERVER, CHECK_HANDLE_VERSION_LABEL, CHECK_CONTENT_VERSION,
        CHECK_SEL_LANGUAGE, CHECK_PLAY_VIDEO, CHECK_ACTIVE_SLOT, CHECK_PATCH_RESOURCE, CHECK_SET_LOCAL_NOTI, CHECK_INIT_TABLE, CHECK_INIT_PATCH_UI,
        CHECK_INIT_SOUND_CLIP, CHECK_TUTORIAL_BLOCKER, CHECK_START_REDIRECT, CHECK_TUTORIAL_LOADING, CHECK_CLOSE_SESSION,
    }

    public LaunchStep CurrentLaunchStep { get; private set; } = LaunchStep.NONE;

    private static KivVersionServerManager VersionServer => KivVersionServerManager.Instance;
    private static KivGameServerManager GameServer => KivGameServerManager.Instance;

    public override void InitializeOnceAtStartup()
    {
        NetworkUIView = null;
        SplashSkipperUtility.UnsetSkipSplashExpiration();
    }

    /// <summary>
    /// Purge unloads all UI, so LoadUI must come after it. The subscription is in _disposables, so
    /// leaving the stage before the next frame cancels the start.
    /// </summary>
    public override void EnterStage(StageContext? context)
    {
        base.EnterStage(context);
        Purge();
        DataManager.Version.CustomData.ResetWaitingCount();
        LoadUI();
        _disposables.Add(Observable.NextFrame().Subscribe(_ => StartPatchSequence()));
    }

    /// <summary>
    /// The routine is stopped before the UI goes, so no later step works on unloaded screens.
    /// Clear, unlike Dispose, leaves both containers usable for the next entry.
    /// </summary>
    public override void ExitStage()
    {
        base.ExitStage();
        _run.Clear();
        _disposables.Clear();
        UnLoadUI();
    }

    /// <summary>
    /// Matches an empty text and the text that .NET gives an exception without a message, such as
    /// "Exception of type 'System.Exception' was thrown." A text like "Disk full" doesn't match,
    /// and Explain shows it.
    /// </summary>
    [GeneratedRegex("^(Exception of type '.*' was thrown.)?$")]
    private static partial Regex WordlessMessage { get; }

    private void Purge()
    {
        SharedMessageBox.Terminate();
        UISceneManager.ForgetPopups();
        KivUIs.Instance.UnloadAllUI();
        _hasPatchedUI = false;
        // The first time, only the splash has run. It is still visible, and nothing needs to be released.
        if (_wasEntered)
        {
            KivUIs.Instance.InactivateAllSlots();
            SoundClipController.Purge();
            BannedWordManager.Purge();
            JOVDefaultControls.ReleaseAllFonts();
            Fonts.LoadFiles();
            MeshesStorage.Instance.DestroyStoredMeshes();
        }
        // Set only after the check above, so the first entry skips the release and each later one
        // does it.
        _wasEntered = true;
    }

    /// <summary>
    /// Also the action of the retry buttons. Clearing _run first stops the previous attempt, so
    /// that two never run side by side.
    /// </summary>
    private void StartPatchSequence()
    {
        _run.Clear();
        var steps = Host.StartRoutine(Attempt());
        _run.AddDisposer(steps.Stop);
    }

    /// <summary>
    /// Most failures are network errors and not faults of the program. Catch them here, or the routine would log them as errors.
    /// </summary>
    private IEnumerator Attempt()
    {
        Exception? failure = null;
        yield return DoMainRoutine().Catch(error => failure = error);
        if (failure == null)
            ProceedToNextJOVScene();
        else
            OnPatchFailed(failure);
    }

    /// <summary>
    /// Steps with "yield return" may take many frames, the others finish within the call. An
    /// exception from either kind ends the routine, skips all later steps and reaches Attempt.
    /// </summary>
    private IEnumerator DoMainRoutine()
    {
        yield return Step(LaunchStep.CHECK_BOOT, Bootstrap.WaitForBootup());
        yield return Step(LaunchStep.CHECK_COUNTRY, InitializeCountryAsync());
        Step(LaunchStep.CHECK_LOCALIZATION, InitializeLocalization);
        yield return Step(LaunchStep.CHECK_SHOW_GUX, ShowGuxBanners());
        Step(LaunchStep.CHECK_SHOW_OFFERWALL, static () => OfferwallWrapper.RequestContent("launch_app"));
        Step(LaunchStep.CHECK_INIT_UI, InitializeUI);
        Step(LaunchStep.CHECK_SET_COUNTRY_UI, _ui.SetLogoByLanguage);
        yield return Step(LaunchStep.CHECK_INIT_VERSION_SERVER, InitializeVersionServerAsync());
        yield return WaitForServerAvailable(VersionServer);
        Step(LaunchStep.CHECK_HANDLE_VERSION_LABEL, HandleVersionLabel);
        yield return Step(LaunchStep.CHECK_CONTENT_VERSION, Ask<SCCheckContentVersion>("cs_check_content_version", VersionServer.SendCSSCCheckContentVersion));
        Step(LaunchStep.CHECK_SEL_LANGUAGE, SelectLanguage);
        if (IsVideoDue)
        {
            yield return LauncherStartup.WaitForSplash();
            yield return Step(LaunchStep.CHECK_PLAY_VIDEO, PlayVideo());
        }
        yield return Step(LaunchStep.CHECK_PATCH_RESOURCE, PatchResources());
        yield return WaitForServerAvailable(VersionServer);
        yield return Step(LaunchStep.CHECK_SET_LOCAL_NOTI, Ask<SCVersion>("cs_version", VersionServer.SendCSSCVersion, reply => _pushSchedules = reply.pushs));
        Step(LaunchStep.CHECK_INIT_TABLE, InitializeTables);
        yield return Step(LaunchStep.CHECK_INIT_PATCH_UI, InitializePatchedUI());
        // A missing Host counts as no, because null isn't equal to true. The notice waits for the
        // splash, as the video does.
        if (VersionServer.Host?.ShowsHealthNotices == true)
        {
            yield return LauncherStartup.WaitForSplash();
            VietnamReviewUI.Show();
        }
        Step(LaunchStep.CHECK_INIT_SOUND_CLIP, InitializeSoundClips);
        yield return Step(LaunchStep.CHECK_START_REDIRECT, PassLoginQueue());
        yield return WaitForServerAvailable(GameServer);
        yield return LauncherStartup.WaitForSplash();
        yield return Step(LaunchStep.CHECK_TUTORIAL_BLOCKER, FadeInTutorialBlocker());
        Step(LaunchStep.CHECK_TUTORIAL_LOADING, TryLoadTutorialLoading);
        // Reached only if everything before it succeeded. After a failure, this step doesn't close
        // the version server's session.
        Step(LaunchStep.CHECK_CLOSE_SESSION, static () => VersionServer.CloseSession(ESessionEventType.kClosedByClient));
    }

    /// <summary>
    /// Not an iterator itself, so the step is recorded at the call, before the work advances. The
    /// caller must yield the result: without that the step would change, but the body of an
    /// iterator would never run.
    /// </summary>
    private IEnumerator Step(LaunchStep step, IEnumerator work)
    {
        CurrentLaunchStep = step;
        return work;
    }

    private void Step(LaunchStep step, Action work)
    {
        CurrentLaunchStep = step;
        work();
    }

    /// <summary>
    /// If a tutorial has a script for this stage, it takes over, and this method makes no move to
    /// the login. Only the other branch passes the push schedules on.
    /// </summary>
    private void ProceedToNextJOVScene()
    {
        if (StageTutorials.Current is { } tutorials && tutorials.HasScriptToRun(MyStage))
            StartRoutine(tutorials.Run(MyStage, _disposables));
        else
            UISceneManager.MoveNext(StageEnum.kLogin, new GameStageLogin.LoginStageContext(_pushSchedules) { PrevStage = MyStage });
    }

    private void OnPatchFailed(Exception error)
    {
        _run.Clear();
        (_ui.ProcessLabel.Value, _ui.BlockerVisible.Value) = ("", false);
        // Offers two ways out if the host list has a recorded fault. The first answer is placed on
        // the right and the second on the left, with the middle button hidden. A HostListException
        // without a fault gets the ordinary box below.
        if (error is HostListException && HostSetting.Factory.Fault is { } fault)
        {
            _modalWindow.Show(I18N.Format("LAUNCHER:HOST_FILE_FAILED", fault), null,
                (I18N.Get("LAUNCHER_RETRY"), () => Retry(HostSetting.Factory.ReadAgain)),
                (I18N.Get("LAUNCHER:WORD_PLAY_ALONE"), () => Retry(HostSetting.Factory.PassOverOwnFile)));
            return;
        }
        _messageWindow.Show(Explain(error), StartPatchSequence, "LAUNCHER_RETRY");

        // The preparation must come before the restart, so that the new attempt works with the
        // changed host settings.
        void Retry(Action prepare)
        {
            prepare();
            StartPatchSequence();
        }
    }

    /// <summary>
    /// The order of the cases matters. A PatchException shows its inner exception's message if that
    /// says something; without an inner exception, or with a wordless one, it falls to the general
    /// patch text. A TemplateException is blamed on the patch only if the host has a patch URL, and
    /// otherwise ends in the default case.
    /// </summary>
    private string Explain(Exception error)
    {
        switch (error)
        {
            case LaunchException own:
                return own.DisplayMessage;
            case SessionClosedException:
                return I18N.Get("LAUNCHER:SESSION_CLOSED");
            case PatchException { InnerException.Message: var words } when !WordlessMessage.IsMatch(words):
                return words;
            case PatchException:
                return I18N.Get("QDPATCHER:MSG_FAILED_TO_PATCH");
            case TemplateException when !string.IsNullOrEmpty(VersionServer.Host?.PatchUrl):
                Debug.LogWarning(error.Message);
                return I18N.Get("LAUNCHER:MSG_PATCH_DOESNT_FIT");
            case ConnectionFailureException:
                return I18N.Get("LAUNCHER:NO_RESPONSE_BY_CONNECTION");
            case RequestTimeoutException:
                return I18N.Get("LAUNCHER:NO_RESPONSE_FROM_SERVER");
            default:
                Debug.LogException(error);
                // The number is that of the last step begun, so an unknown error in CHECK_COUNTRY
                // ends in "(1002)".
                return $"{I18N.Get("LAUNCHER:UNKNOWN_ERROR")}({(int)CurrentLaunchStep})";
        }
    }

    /// <summary>A failure with its own message for the player.</summary>
    public sealed class LaunchException(string message, string displayMessage) : Exception(message)
    {
        public string DisplayMessage => displayMessage;
    }

    public sealed class RequestTimeoutException(string request) : Exception($"Request timeout ({request})");

    public sealed class PatchException(string message, Exception? inner) : Exception(message, inner);
}
