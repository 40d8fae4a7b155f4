using Kiv.Client.Platform;
using Kiv.Client.WebImages;
using Kiv.Client.Widgets;
using Kiv.Engine.Sound;

namespace Kiv.Client.Chat;

/// <summary>Plays one voice recording at a time. The music is silent meanwhile.</summary>
public sealed class SpeechPlayer : IDisposable
{
    private const int LargestFile = 64 << 10;

    private Task<AudioClip>? _speech;
    private AudioSource? _source;
    private int _bgmVolumeKey;

    /// <summary>True while the recording is being downloaded.</summary>
    public bool IsLoading => _speech != null;

    public bool IsBusy => IsLoading || _source != null;

    /// <param name="url">The recording's address. If it begins with a port, the file is on the game's server.</param>
    public void Play(string url) => Play(DownloadAsync(WebPictures.Secure(url)));

    public void Play(Task<AudioClip> speech)
    {
        Dispose();
        _speech = speech;
    }

    /// <summary>Must be called once a frame.</summary>
    public void Update()
    {
        if (_speech is { IsCompletedSuccessfully: true } speech)
        {
            _speech = null;
            _source = Host.Current.Sound.CreateSource();
            _bgmVolumeKey = SoundClipController.Instance.AddBgmVolumeMultiplier(0);
            _source.Clip = speech.Result;
            _source.Play();
        }
        else if (_speech is { IsCompleted: true })
        {
            Dispose();
            Tell.Line("CHATTING:MSG_VOICE_GONE", 2, isModal: false);
        }
        else if (_source is { IsPlaying: false })
        {
            Dispose();
        }
    }

    /// <summary>Stops the recording. This object can play other recordings afterwards.</summary>
    public void Dispose()
    {
        if (_source != null)
            SoundClipController.Instance.RemoveBgmVolumeMultiplier(_bgmVolumeKey);
        _source?.Stop();
        (_speech, _source) = (null, null);
    }

    private static async Task<AudioClip> DownloadAsync(string url)
    {
        var file = await Web.Instance.GetFromServerAsync(url, LargestFile).ConfigureAwait(false);
        return await Task.Run(() => SpeechCodec.Decode(file)).ConfigureAwait(false);
    }
}
