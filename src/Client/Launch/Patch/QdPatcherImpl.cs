/*
 * Runs a patch from the list to the final check, as one routine that waits for the player in
 * between. Patch wraps Update and turns its errors into a PatchSystemException. Update fetches the
 * list, offers a newer client, checks the files, and then asks and downloads until none is
 * missing. A paused download returns to the question instead of failing.
 */
using System.Collections;
using Kiv.Client.Platform;
using Kiv.Engine.Content.Packs;

namespace Kiv.Client.Launch;

/// <summary>Downloads the content that has changed. Asks the player before each download.</summary>
internal sealed class QdPatcherImpl : ResourcePatchSystem, IClosePopup
{
    private QDPatcher? _patcher;

    bool IClosePopup.CanClosePopup() => true;

    /// <summary>The back key pauses a download.</summary>
    bool IClosePopup.ClosePopup()
    {
        // Update has set the field by then, because Download registers this popup later. The call
        // only sets a flag, which the download routine checks as it runs.
        _patcher!.StopDownload();
        return true;
    }

    protected override IEnumerator Patch(string address, bool verifies)
    {
        if (address == "")
            yield break;
        Exception? failure = null;
        // C# allows no yield return in a try block with a catch, so the error is stored here and
        // thrown below.
        yield return Update(address, verifies).Catch(error => failure = error);
        if (failure != null)
            throw PatchSystemException.From(failure);
    }

    private IEnumerator Update(string address, bool verifies)
    {
        var patcher = _patcher =
            new QDPatcher(Web.ParseAddress(address) ?? throw new PatchSystemException(EQdPatcherErrorCode.CODE_WRONG_CONFIG_SETTING), PatchFolder.OfUser);
        yield return patcher.FetchList();
        if (patcher.List.Build is { } build)
            yield return OfferNewClient(build);
        // Read this before CheckResource, which overwrites the mark. A folder without the mark
        // counts as changed even if no file is missing.
        var wasComplete = PatchFolder.OfUser.IsComplete;
        yield return patcher.CheckResource(verifies ? AnnounceVerified : null);
        HasChangedFiles = !wasComplete || patcher.Missing.Count > 0;
        if (patcher.Missing.Count == 0)
            yield break;
        // Only the first question can offer a new download. Each later round follows a stop, so it
        // offers to continue.
        for (var resumes = patcher.IsPaused; patcher.Missing.Count > 0; resumes = true)
        {
            var size = StringUtility.FormatFileSize(patcher.BytesLeft);
            yield return Ask(resumes ? I18N.Get("LAUNCHER:MSG_CONTINUE_DOWNLOAD") : I18N.Format("LAUNCHER_UPDATE_RESOURCE", size), "COMMON:WORD_OK");
            // A resumed download is measured against the whole list: with 40 of 100 MB left, it
            // begins at 60%. A new one begins at 0%.
            yield return Download(patcher, resumes ? patcher.List.Files.Sum(static file => file.Size) : patcher.BytesLeft);
        }
        SendAnnouncement(I18N.Get("LAUNCHER_CHECKING_RESOURCE"));
        // This reads all files in full. It also sets the complete mark, without which
        // AssetBundleSystem doesn't open the patch.
        yield return patcher.CheckResource(AnnounceVerified);
        if (patcher.Missing.Count > 0)
            throw new PatchSystemException(EQdPatcherErrorCode.CODE_PATCH_FILES_CORRUPTION);
        SendAnnouncement(I18N.Get("LAUNCHER_UPDATE_DONE"));
    }

    private IEnumerator OfferNewClient(PatchBuild build)
    {
        var (isNeeded, isPassedOver) = (!VersionControlInfo.IsAtLeast(build.MinVersion), false);
        // A client below the minimum version stays in this loop, and the player is asked again
        // after each visit to the page. An optional update ends it with "not now".
        while (isNeeded || !isPassedOver && !VersionControlInfo.IsAtLeast(build.LatestVersion))
        {
            yield return isNeeded
                ? Ask(I18N.Get("LAUNCHER:MSG_NEED_CLIENT_UPDATE"), "LAUNCHER:WORD_BUTTON_UPDATE")
                : Ask(I18N.Get("LAUNCHER:MSG_CLIENT_UPDATE_READY"), "LAUNCHER:WORD_BUTTON_UPDATE", onNotNow: () => isPassedOver = true);
            if (!isPassedOver)
                _patcher!.MoveToMarket();
            yield return null;
        }
    }

    private IEnumerator Download(QDPatcher patcher, long total)
    {
        UISceneManager.OnPopupOpened(this);
        try
        {
            // The lower limit of 1 avoids a division by zero if all the files are empty.
            yield return patcher.StartDownload(left => Announce("LAUNCHER_DOWN_RESOURCE", 1 - (float)left / Math.Max(1, total)));
        }
        finally
        {
            UISceneManager.OnPopupClosed(this);
        }
        // A lost connection ends here too, so Update asks whether to continue.
        if (patcher.IsStopped)
            SendAnnouncement(I18N.Get("LAUNCHER:MSG_DOWNLOAD_PAUSED"));
    }

    /// <summary>
    /// Both buttons resume the routine. The combined delegate runs onNotNow first, so the caller
    /// sees the choice when it continues.
    /// </summary>
    private WaitForCallback Ask(string message, string okKey, Action? onNotNow = null) => new(next => SendUserInteractionRequest(onNotNow == null
        ? new UserInteractiveCommand(message, (I18N.Get(okKey), next))
        : new UserInteractiveCommand(message, (I18N.Get(okKey), next), (I18N.Get("LAUNCHER:WORD_BUTTON_NOT_NOW"), onNotNow + next))));

    private void AnnounceVerified(float share) => Announce("QDPATCHER:VERIFY_FILES_PROGRESS", share);

    /// <summary>
    /// A share of 0.4567 is shown as 45.7, with the decimal sign of the player's language.
    /// </summary>
    private void Announce(string key, float share) => SendAnnouncement(I18N.Format(key, (share * 100).ToString("F1", I18N.Culture)), share);
}
