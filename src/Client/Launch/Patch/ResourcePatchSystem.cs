using System.Collections;
using Kiv.Client.Platform;
using Kiv.Engine.Content.Packs;

namespace Kiv.Client.Launch;

public enum EPatchState { kIdle, kPatchInProgress, kPatchComplete, kPatchFailed }

/// <summary>A question for the player, with one to three answers.</summary>
public sealed record UserInteractiveCommand(string Message, params (string Label, Action? Action)[] Reactions);

/// <summary>Updates the patched content and opens it. Asks the player before each download.</summary>
/// <param name="announce">Gets the current step, and its progress if that is known.</param>
public sealed class ResourcePatchSystem(Action<string, float?> announce, Action<UserInteractiveCommand> ask) : IClosePopup
{
    private QDPatcher? _patcher;

    public EPatchState PatchState { get; private set; }

    /// <summary>The reason why the last patch failed.</summary>
    public Exception? Error { get; private set; }

    /// <summary>True if the files have changed since the last run began.</summary>
    public bool HasChangedFiles { get; private set; }

    /// <summary>
    /// Updates and opens the content. Without an address there is nothing to update. After a failure, the next run checks the whole content
    /// of every file.
    /// </summary>
    public IEnumerator Run(string? address)
    {
        var verifies = PatchState == EPatchState.kPatchFailed;
        (PatchState, Error, HasChangedFiles) = (EPatchState.kPatchInProgress, null, false);
        AssetBundleSystem.UnloadCurrentResources();
        if (!string.IsNullOrEmpty(address))
            yield return Patch(address, verifies).Catch(error => Error = PatchSystemException.From(error));
        if (Error == null)
            yield return OpenBundles(isPatched: !string.IsNullOrEmpty(address)).Catch(error => Error = error);
        PatchState = Error == null ? EPatchState.kPatchComplete : EPatchState.kPatchFailed;
    }

    bool IClosePopup.CanClosePopup() => true;

    /// <summary>The back key pauses a download.</summary>
    bool IClosePopup.ClosePopup() => _patcher!.IsStopped = true;

    private static IEnumerator OpenBundles(bool isPatched)
    {
        AssetBundleSystem.Initialize(isPatched);
        yield break;
    }

    private IEnumerator Patch(string address, bool verifies)
    {
        var patcher = _patcher =
            new QDPatcher(Web.ParseAddress(address) ?? throw new PatchSystemException(EQdPatcherErrorCode.CODE_WRONG_CONFIG_SETTING), PatchFolder.OfUser);
        yield return patcher.FetchList();
        if (patcher.List.Build is { } build)
            yield return OfferNewClient(build);
        var wasComplete = PatchFolder.OfUser.IsComplete;
        yield return patcher.CheckFiles(verifies ? AnnounceVerified : null);
        HasChangedFiles = !wasComplete || patcher.Missing.Count > 0;
        if (patcher.Missing.Count == 0)
            yield break;
        for (var resumes = patcher.IsPaused; patcher.Missing.Count > 0; resumes = true)
        {
            var size = StringUtility.FormatFileSize(patcher.BytesLeft);
            yield return Ask(resumes ? I18N.Get("LAUNCHER:MSG_CONTINUE_DOWNLOAD") : I18N.Format("LAUNCHER_UPDATE_RESOURCE", size), "COMMON:WORD_OK");
            yield return Download(patcher, resumes ? patcher.List.Files.Sum(static file => file.Size) : patcher.BytesLeft);
        }
        announce(I18N.Get("LAUNCHER_CHECKING_RESOURCE"), null);
        yield return patcher.CheckFiles(AnnounceVerified);
        if (patcher.Missing.Count > 0)
            throw new PatchSystemException(EQdPatcherErrorCode.CODE_PATCH_FILES_CORRUPTION);
        announce(I18N.Get("LAUNCHER_UPDATE_DONE"), null);
    }

    private IEnumerator OfferNewClient(PatchBuild build)
    {
        var (isNeeded, isPassedOver) = (!VersionControlInfo.IsAtLeast(build.MinVersion), false);
        while (isNeeded || !isPassedOver && !VersionControlInfo.IsAtLeast(build.LatestVersion))
        {
            yield return isNeeded
                ? Ask(I18N.Get("LAUNCHER:MSG_NEED_CLIENT_UPDATE"), "LAUNCHER:WORD_BUTTON_UPDATE")
                : Ask(I18N.Get("LAUNCHER:MSG_CLIENT_UPDATE_READY"), "LAUNCHER:WORD_BUTTON_UPDATE", onNotNow: () => isPassedOver = true);
            if (!isPassedOver)
                Web.OpenPage(build.Url);
            yield return null;
        }
    }

    private IEnumerator Download(QDPatcher patcher, long total)
    {
        UISceneManager.OnPopupOpened(this);
        try
        {
            yield return patcher.Download(left => Announce("LAUNCHER_DOWN_RESOURCE", 1 - (float)left / Math.Max(1, total)));
        }
        finally
        {
            UISceneManager.OnPopupClosed(this);
        }
        if (patcher.IsStopped)
            announce(I18N.Get("LAUNCHER:MSG_DOWNLOAD_PAUSED"), null);
    }

    private WaitForCallback Ask(string message, string okKey, Action? onNotNow = null) => new(next => ask(onNotNow == null
        ? new UserInteractiveCommand(message, (I18N.Get(okKey), next))
        : new UserInteractiveCommand(message, (I18N.Get(okKey), next), (I18N.Get("LAUNCHER:WORD_BUTTON_NOT_NOW"), onNotNow + next))));

    private void AnnounceVerified(float share) => Announce("QDPATCHER:VERIFY_FILES_PROGRESS", share);

    private void Announce(string key, float share) => announce(I18N.Format(key, (share * 100).ToString("F1", I18N.Culture)), share);
}
