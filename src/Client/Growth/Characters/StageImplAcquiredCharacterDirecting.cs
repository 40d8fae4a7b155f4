using Kiv.Client.Figures;

namespace Kiv.Client.Growth;

/// <summary>
/// Shows the animation for a new character above everything else, without music. Only one runs at a time, and the back key doesn't end it.
/// </summary>
public sealed class StageImplAcquiredCharacterDirecting : PopupImpl<DiscardBackBtn>
{
    private AcquiredCharacterDirecting? _show;
    private bool _wasBgmEnabled;

    private static StageImplAcquiredCharacterDirecting Instance => Singleton<StageImplAcquiredCharacterDirecting>.Instance;

    /// <param name="onEnd">Called when the animation ends or the player skips it, but not when <see cref="GlobalClose"/> ends it.</param>
    public static void GlobalOpen(int characterId, Action? onEnd)
    {
        GlobalClose();
        Instance.Open(characterId, onEnd);
    }

    public static void GlobalClose() => Instance.Hide();

    public override void Show() => throw new NotSupportedException("Use the Open function.");

    public override void Hide()
    {
        if (_show == null)
            return;
        _show.Object.Destroy();
        _show = null;
        base.Hide();
        SoundClipController.Instance.BgmEnabled = _wasBgmEnabled;
    }

    private void Open(int characterId, Action? onEnd)
    {
        if ((_show = AcquiredCharacterDirecting.Create()) == null)
        {
            onEnd.SafeInvoke();
            return;
        }
        base.Show();
        _wasBgmEnabled = SoundClipController.Instance.BgmEnabled;
        SoundClipController.Instance.BgmEnabled = false;
        _show.SetAcquireCharacter(characterId);
        _show.EndCallback = () =>
        {
            Hide();
            onEnd.SafeInvoke();
        };
        _show.SetVisible(true);
    }
}
