using System.Collections;
using Kiv.Client.Lobby;

namespace Kiv.Client.Tutorials;

/// <summary>
/// A window that looks as if a match had been found. Seven other players seem to have accepted, and the window waits until the user accepts
/// too.
/// </summary>
public sealed class ConfirmView : IDisposable
{
    private const int Players = 8, Seconds = 20, LaterSeconds = 10;

    private readonly Popup _popup = new();
    private bool _isAccepted;

    public ConfirmView()
    {
        var (view, user) = (_popup.Open(), DataManager.User.ServerData);
        view.SetMembers([.. Enumerable.Range(0, Players).Select(index => new MatchConfirmProfileScrollItemData(index > 0 ? new() { confirmed = true } : new()
        {
            open_id = user.LoginID, profile_image_index = user.ProfileImageIndex, profile_border = user.ProfileBorderImageIndex,
            platform_picture = user.ProfileUrl, uploaded_picture_url = user.UploadedPictureUrl,
        }))]);
        view.PlayersJoiningStatusLabel.Value = I18N.Format("MATCHING:WORD_PLAYERS_READY", Players - 1, Players);
        view.LazyConfirmButtonLabel.Value = I18N.Format("COMMON:WORD_READY_{0}_SEC", LaterSeconds);
        view.LazyConfirmButton.Enable = false;
        view.ConfirmButton.Value = () => _isAccepted = true;
    }

    /// <summary>Waits until the player accepts. The time on the screen runs out, but the player can still accept afterwards.</summary>
    public IEnumerator WaitForClicked()
    {
        _isAccepted = false;
        using var request = new TargetRequest("kGuide_MatchingConfirm/Accept").Open();
        for (var elapsed = 0f; !_isAccepted; elapsed += Host.Current.Clock.Delta)
        {
            _popup.View.ProgressView.Value = Math.Max(0, 1 - elapsed / Seconds);
            _popup.View.TimeLeftLabel.Value = I18N.Format("COMMON:WORD_SECOND", Math.Max(0, Seconds - (int)elapsed));
            yield return null;
        }
    }

    public void Dispose() => _popup.CloseIfOpen();

    private sealed class Popup() : PopupImpl(UISlotType.kGuide_MatchingConfirm)
    {
        public ProxyData_MatchingConfirm View { get; private set; } = null!;

        public ProxyData_MatchingConfirm Open() => View = Open<ProxyData_MatchingConfirm>();
    }
}
