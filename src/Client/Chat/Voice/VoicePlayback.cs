using Kiv.Client.Platform;
using Kiv.Client.Widgets;
using Kiv.Engine.Sound;
using static Kiv.Client.Net.KivGameServerManager;

namespace Kiv.Client.Chat;

/// <summary>Fetches and plays one memo at a time. The music is silent meanwhile.</summary>
internal sealed class VoicePlayback(ChatVisit chat)
{
    private const int LargestFile = 64 << 10;

    private Task<AudioClip>? _download;
    private AudioSource? _source;
    private int _bgmVolumeKey;

    public ChatMessage? PlayingLine { get; private set; }

    public void Toggle(ChatMessage memo)
    {
        var wasPlaying = PlayingLine == memo;
        Stop();
        if (wasPlaying)
            return;
        PlayingLine = memo;
        memo.NewVoiceFile = false;
        _download = Fetch(memo.VoiceFileId);
        chat.Window.View?.Lines.Rows.RefreshVisibleItemViews();
    }

    public void Stop()
    {
        if (_source != null)
            SoundClipController.Instance.RemoveBgmVolumeMultiplier(_bgmVolumeKey);
        _source?.Stop();
        (PlayingLine, _download, _source) = (null, null, null);
        chat.Window.View?.Lines.Rows.RefreshVisibleItemViews();
    }

    public void Update()
    {
        if (_download is { IsCompletedSuccessfully: true })
        {
            Play(_download.Result);
        }
        else if (_download is { IsCompleted: true })
        {
            Stop();
            Tell.Line("CHATTING:MSG_VOICE_GONE", 2);
        }
        else if (_source is { IsPlaying: false })
        {
            Stop();
        }
    }

    /// <param name="id">The port on which the player's own server hands out files, a dash, and the file's id.</param>
    private static async Task<AudioClip> Fetch(string id)
    {
        var parts = id.Split('-');
        var address = new UriBuilder("http", KivGameServerManager.Instance.Host!.Address, ushort.Parse(parts[0]), "files/" + parts[1]);
        var file = await Web.Instance.GetAsync(address.ToString(), LargestFile).ConfigureAwait(false);
        return await Task.Run(() => SpeechCodec.Decode(file)).ConfigureAwait(false);
    }

    private void Play(AudioClip clip)
    {
        _download = null;
        _source = Host.Current.Sound.CreateSource();
        _bgmVolumeKey = SoundClipController.Instance.AddBgmVolumeMultiplier(0);
        _source.Clip = clip;
        _source.Play();
    }
}
