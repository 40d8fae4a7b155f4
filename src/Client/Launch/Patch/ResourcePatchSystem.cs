using System.Collections;

namespace Kiv.Client.Launch;

public enum EPatchState { kIdle, kPatchInProgress, kPatchComplete, kPatchFailed }

/// <summary>A question for the player, with one to three answers.</summary>
public sealed record UserInteractiveCommand(string Message, params (string Label, Action? Action)[] Reactions)
{
    /// <summary>The answer that the back key gives. Null keeps the question open.</summary>
    public Action? BackwardAction { get; init; }
}

/// <summary>Updates the patched content and opens it.</summary>
public abstract class ResourcePatchSystem : StrategicSingleton<ResourcePatchSystem>
{
    static ResourcePatchSystem()
    {
        AddCandidate(0, static () => new QdPatcherImpl());
        AddCandidate(int.MinValue, static () => new EmptyPatcherImpl());
    }

    /// <summary>Gets the current step, and its progress if that is known.</summary>
    public event Action<string, float?>? OnAnnouncementEvent;

    /// <summary>Gets each question for the player.</summary>
    public event Action<UserInteractiveCommand>? OnReactionEvent;

    public EPatchState PatchState { get; private set; }

    /// <summary>The reason why the last patch failed.</summary>
    public Exception? Error { get; private set; }

    /// <summary>True if the open files have changed since the last run began.</summary>
    public bool HasChangedFiles { get; protected set; }

    /// <summary>
    /// Updates and opens the content. Without an address there is nothing to update. After a failure, the next run checks the whole content
    /// of every file.
    /// </summary>
    public IEnumerator Run(string? address)
    {
        var verifies = PatchState == EPatchState.kPatchFailed;
        (PatchState, Error, HasChangedFiles) = (EPatchState.kPatchInProgress, null, false);
        var folder = AssetBundleSystem.Folder;
        AssetBundleSystem.UnloadCurrentResources();
        yield return Patch(address ?? "", verifies).Catch(error => Error = error);
        if (Error == null)
            yield return OpenBundles(isPatched: !string.IsNullOrEmpty(address)).Catch(error => Error = error);
        // Another server may have no patch, so that the files of the last one are closed now.
        HasChangedFiles |= AssetBundleSystem.Folder != folder;
        PatchState = Error == null ? EPatchState.kPatchComplete : EPatchState.kPatchFailed;
    }

    protected abstract IEnumerator Patch(string address, bool verifies);

    protected void SendAnnouncement(string message, float? share = null) => OnAnnouncementEvent?.Invoke(message, share);

    protected void SendUserInteractionRequest(UserInteractiveCommand command) => OnReactionEvent?.Invoke(command);

    private static IEnumerator OpenBundles(bool isPatched)
    {
        AssetBundleSystem.Initialize(isPatched);
        yield break;
    }
}

/// <summary>Leaves the content as it is.</summary>
internal sealed class EmptyPatcherImpl : ResourcePatchSystem
{
    protected override IEnumerator Patch(string address, bool verifies)
    {
        SendAnnouncement(I18N.Get("LAUNCHER_UPDATE_DONE"));
        yield break;
    }
}
