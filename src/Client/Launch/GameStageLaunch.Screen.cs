/*
 * Drives the launcher's own screen: its labels, gauge, black cover and message boxes. LoadUI has
 * to run first, because it sets _ui, which the other methods write to, and InitializeUI then
 * resets what an earlier attempt left visible. Say is the common way to show the current activity,
 * also for the login queue, whose changes arrive through a subscription that ends with
 * _disposables.
 */
using System.Collections;
using Kiv.Client.Platform;
using R3;

namespace Kiv.Client.Launch;

public sealed partial class GameStageLaunch
{
    private ProxyData_Launcher _ui = null!;

    /// <summary>Shows the background from the first frame on, and prepares the message box for failed steps.</summary>
    private void LoadUI()
    {
        _ui = KivUIs.Instance.Open<ProxyData_Launcher>(UISlotType.kLauncher_Main);
        _disposables.Add(_ui.StartClock());
        // The first value after subscribing is dropped, so the label changes only with later news
        // about the queue.
        _disposables.Add(DataManager.Version.ServerData.RemainWaitingCount.Skip(1).Subscribe(UpdateWaitingCount));
    }

    private void InitializeUI()
    {
        _ui.ProcessLabel.Value = I18N.Get("LAUNCHER_CHECKING_LOADING");
        _ui.BottomActive.Value = false;
        _ui.LodingGaugeActive.Value = false;
        _ui.BlockerVisible.Value = false;
        _ui.VersionInfoActivation.Value = false;
    }

    private void UnLoadUI()
    {
        _messageWindow.Unload();
        _modalWindow.Unload();
        KivUIs.Instance.UnloadUI(UISlotType.kLauncher_Main);
    }

    private void Say(string activity) => (_ui.ProcessLabel.Value, _ui.BottomActive.Value) = (activity, true);

    private void HandleVersionLabel()
    {
        _ui.VersionLabel.Value = VersionControlInfo.GetVersionLabel(VersionServer.Host);
        _ui.VersionInfoActivation.Value = true;
    }

    /// <summary>
    /// The order of the cases matters. A count of 12 together with EC_OK still says that the
    /// connection comes soon; with another result, apart from the missing server, it shows 12.
    /// </summary>
    private void UpdateWaitingCount(VersionData.StWaitingQueueInfo queue) => Say(queue switch
    {
        { ServerResult: ErrorCode.EC_LOGIN_TICKET_NO_SERVER } => I18N.Get("LAUNCHER:MSG_NO_SERVER_AVAILABLE"),
        { ServerResult: ErrorCode.EC_OK } or { WaitingCount: <= 0 } => I18N.Get("LAUNCHER:MSG_CONNECTING_SOON"),
        _ => I18N.Format("LAUNCHER:WORD_LOGIN_QUEUE_REMAINING", queue.WaitingCount),
    });

    /// <summary>Fades to black if the first tutorial comes next, because the tutorial starts from a black screen.</summary>
    private IEnumerator FadeInTutorialBlocker()
    {
        if (!StageTutorials.AreDue(StageEnum.kLogin))
            yield break;
        // The cover is hidden by InitializeUI, so it must be made visible before its colour can
        // fade.
        _ui.BlockerVisible.Value = true;
        yield return _ui.BlockerSprite.FadeToBlack();
    }

    private void TryLoadTutorialLoading()
    {
        if (StageTutorials.Current is { } tutorials && tutorials.HasScriptToRun(MyStage))
            _run.Add(tutorials.ShowLoadingScreen());
    }
}
