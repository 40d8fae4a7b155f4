using System.Collections;

namespace Kiv.Client.Widgets;

/// <summary>Covers the screen from its creation until it is disposed.</summary>
public sealed class UploadInProgressPopup : IDisposable
{
    private const UISlotType Slot = UISlotType.kGlobal_UploadInProgressPopup;

    private readonly Routine _showing;

    /// <param name="showAfter">The number of seconds until the spinner appears. After a short wait the player doesn't see it at
    /// all.</param>
    public UploadInProgressPopup(float showAfter = 0, string? message = null)
    {
        var popup = KivUIs.Instance.Open<ProxyData_UploadInProgressPopup>(Slot);
        popup.MessageLabel.Value = string.IsNullOrEmpty(message) ? I18N.Get("COMMON:WORD_UPLOADING") : message;
        _showing = popup.Host.StartRoutine(ShowSpinner(popup, showAfter));
    }

    public bool IsDisposed { get; private set; }

    public void Dispose()
    {
        if (IsDisposed)
            return;
        IsDisposed = true;
        _showing.Stop();
        KivUIs.Instance.UnloadUI(Slot);
    }

    private static IEnumerator ShowSpinner(ProxyData_UploadInProgressPopup popup, float delay)
    {
        popup.InProgressViewActive.Value = false;
        if (delay > 0)
            yield return Wait.RealSeconds(delay);
        popup.InProgressViewActive.Value = true;
    }
}

public sealed class ProxyData_UploadInProgressPopup : ProxyData
{
    public readonly BoolField InProgressViewActive = new();
    public readonly StringField MessageLabel = new();
}
