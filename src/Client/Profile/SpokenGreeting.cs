/*
 * Shows and plays the voice greeting of a profile. Show stores the owner, the greeting and the
 * recording callback; OnPlay starts or stops the SpeechPlayer, and Update drives it and redraws
 * the marks. Dispose serves as the stop here, and the same player is used again afterwards.
 */
using Kiv.Client.Chat;

namespace Kiv.Client.Profile;

/// <summary>Plays the voice greeting of a profile, and lets players record their own: <c>use UI/Profile/Parts/voice</c>.</summary>
public sealed class SpokenGreeting : Component, IUpdate
{
    private readonly SpeechPlayer _player = new();
    private string _owner = "";
    private PbUserProfile.SocialData.VoiceInfo? _greeting;
    private Action? _onRecord;

    public JOVButton PlayButton = null!, RecordButton = null!;
    public JOVText Length = null!, PlayCount = null!;
    public SceneObject PlayMark = null!, StopMark = null!, LoadingMark = null!;

    /// <param name="onRecord">Starts a recording; null if the player can't record here.</param>
    public void Show(PbUserProfile player, Action? onRecord)
    {
        // Playback goes on if the same greeting is shown again; a different address, or none,
        // stops it.
        if (player.social_data?.voice_info?.voice_url != _greeting?.voice_url)
            _player.Dispose();
        (_owner, _greeting, _onRecord) = (player.openid, player.social_data?.voice_info, onRecord);
        RecordButton.Object.ActiveSelf = onRecord != null;
        PlayButton.Object.ActiveSelf = _greeting != null;
        Object.ActiveSelf = onRecord != null || _greeting != null;
        Refresh();
    }

    public void OnRecord()
    {
        // Silences the greeting before the recording starts.
        _player.Dispose();
        _onRecord?.Invoke();
    }

    public void OnPlay()
    {
        // A press while the player is busy stops it, and no play is reported to the server.
        if (_player.IsBusy)
        {
            _player.Dispose();
            return;
        }
        // Kept in a local, so that the reply updates this greeting even if Show has stored another
        // one since. A negative count leaves the old number.
        var greeting = _greeting!;
        _player.Play(greeting.voice_url);
        KivGameServerManager.Instance.SendRequestIncreaseVoicePlayCount(_owner, count => greeting.play_count = count < 0 ? greeting.play_count : (int)count);
    }

    public void Update()
    {
        _player.Update();
        Refresh();
    }

    protected override void OnDisable() => _player.Dispose();

    private void Refresh()
    {
        if (_greeting == null)
            return;
        Length.Text = I18N.Format("COMMON:WORD_SECOND", _greeting.voice_length);
        PlayCount.Text = $"{_greeting.play_count}";
        PlayMark.ActiveSelf = !_player.IsBusy;
        // The player can be busy while it still loads, so the stop mark waits until loading has
        // ended.
        StopMark.ActiveSelf = _player is { IsBusy: true, IsLoading: false };
        LoadingMark.ActiveSelf = _player.IsLoading;
    }
}
