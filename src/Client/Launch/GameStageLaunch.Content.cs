/*
 * Brings the launch's content up to date: the opening video, the resource patch, the tables, the
 * patched user interface and the sounds. PatchResources checks the client's version, then runs the
 * patch, whose progress and questions reach the screen through the handlers that PatchSystem
 * attaches. Changed files set _areTablesOutdated, which InitializeTables reads, so the patch has
 * to come first. Both flags outlive a failed attempt, so that a repeated launch knows what is
 * already done.
 */
using System.Collections;
using Kiv.Client.Figures;
using Kiv.Client.Platform;
using Kiv.Tables;

namespace Kiv.Client.Launch;

public sealed partial class GameStageLaunch
{
    private const string VideoShownKey = "HAS_VIDEO_SHOWN";
    private const int FirstVersionWithVideo = 20;

    private bool _hasPatchedUI, _areTablesOutdated;

    /// <summary>
    /// The key's presence decides, not its value, so PlayVideo can store 0.
    /// </summary>
    private bool IsVideoDue => DataManager.Version.IsReleased(FirstVersionWithVideo) && !Host.Preferences.Has(VideoShownKey);

    /// <summary>
    /// Attaches the handlers on the first read and keeps the instance, so a repeated patch doesn't
    /// subscribe them twice.
    /// </summary>
    private ResourcePatchSystem PatchSystem
    {
        get
        {
            if (field == null)
            {
                field = ResourcePatchSystem.Instance;
                field.OnAnnouncementEvent += OnPatchAnnounced;
                field.OnReactionEvent += OnPatchAsked;
            }
            return field;
        }
    }

    private IEnumerator PlayVideo()
    {
        // Set the mark before the video starts, so that a video that the player skips isn't shown again.
        Host.Preferences.Set(VideoShownKey, 0);
        Host.Preferences.Save();
        using var video = new OpeningVideo();
        while (!video.IsOver)
            yield return null;
        // A skipped video goes away before the pause, while one that ran to its end stays until
        // after it. The using disposes a skipped video once more, so Dispose must allow a second
        // call.
        if (video.IsSkipped)
            video.Dispose();
        yield return Wait.RealSeconds(1);
    }

    private IEnumerator PatchResources()
    {
        Say(I18N.Get("LAUNCHER_CHECKING_LOADING"));
        yield return DownLoadNewBinaryRoutine();
        yield return PatchSystem.Run(VersionServer.Host?.PatchUrl);
        // Keep a mark that is already set: a repeated patch may find no changes while tables from
        // an earlier attempt still wait for their reload.
        _areTablesOutdated |= PatchSystem.HasChangedFiles;
        _ui.LodingGaugeActive.Value = false;
        if (PatchSystem.Error is not { } error)
            yield break;
        Debug.LogWarning($"The patch failed: {(error.InnerException ?? error).Message}");
        throw new PatchException(error.Message, error is PatchSystemException or InvalidOperationException ? error : null);
    }

    private void OnPatchAnnounced(string message, float? share)
    {
        Say(message);
        _ui.LodingGaugeActive.Value = share != null;
        _ui.Gauge.Value = share ?? 0;
        // The cast cuts off decimals, so a share of 0.456 shows 45%, and null shows 0%.
        _ui.ProgressLabel.Value = $"{(int)(share * 100 ?? 0)}%";
    }

    private void OnPatchAsked(UserInteractiveCommand command)
    {
        _ui.ProcessLabel.Value = "";
        _modalWindow.Show(command.Message, command.BackwardAction, command.Reactions);
    }

    /// <summary>Stops the launch if the client is older than the server's minimum version.</summary>
    private IEnumerator DownLoadNewBinaryRoutine()
    {
        if (VersionServer.Host is not { IsUseDownloadURL: true } host)
            yield break;
        // A country's rule replaces the global pair as a whole. If it has no MinVersion, the
        // global minimum isn't used in its place. The keys are looked up in lower case.
        var (minVersion, url) = host.CountryList?.GetValueOrDefault(HostSetting.GlobalValue.GetCountryName().ToLowerInvariant()) is { } rule
            ? (rule.GetValueOrDefault("MinVersion"), rule.GetValueOrDefault("DownloadURL"))
            : (host.GlobalMinVersion, host.GlobalDownloadURL);
        if (VersionControlInfo.IsAtLeast(minVersion ?? ""))
            yield break;
        var message = I18N.Get("LAUNCHER:MSG_NEED_CLIENT_UPDATE_NOT_MARKET");
        yield return new WaitForCallback(next => _modalWindow.Show(message, null, (I18N.Get("COMMON:WORD_OK"), next)));
        Web.OpenPage(url);
        _modalWindow.Show(message, Host.Quit, (I18N.Get("LAUNCHER_QUIT"), Host.Quit));
        // Never finish, so that PatchResources doesn't go on to the patch while the box offers to
        // quit.
        while (true)
            yield return null;
    }

    /// <summary>Loads the tables again if a patch has changed them since the program started.</summary>
    private void InitializeTables()
    {
        if (_areTablesOutdated)
        {
            GameTables.Load(Host.Resources);
            JOVMeshCreator.Instance.Initialize();
            BannedWordManager.Purge();
            SoundClipController.Purge();
            GraphicConstant.Purge();
            // Cleared last, so that a load that throws is repeated by the next attempt.
            _areTablesOutdated = false;
        }
        BannedWordManager.Instance.Initialize();
    }

    private IEnumerator InitializePatchedUI()
    {
        // Do this only once, because a second call would also unload the launcher.
        if (!_hasPatchedUI)
            KivUIs.Instance.LoadPatchUIs();
        _hasPatchedUI = true;
        yield return null;
    }

    private static void InitializeSoundClips()
    {
        SoundClipController.Instance.Initialize();
        SoundClipController.Instance.LoadSoundClipPackage("GLOBAL");
    }
}
