using static Kiv.Client.Net.KivGameServerManager;

namespace Kiv.Client.Chat;

/// <summary>Plays one voice memo of the chat at a time.</summary>
internal sealed class VoicePlayback(ChatVisit chat)
{
    private readonly SpeechPlayer _player = new();

    public ChatMessage? PlayingLine { get; private set; }

    public void Toggle(ChatMessage memo)
    {
        var wasPlaying = PlayingLine == memo;
        Stop();
        if (wasPlaying)
            return;
        PlayingLine = memo;
        memo.NewVoiceFile = false;
        // The file id has the form "port-file". The player's own server offers the file at that port.
        _player.Play($":{memo.VoiceFileId.Replace("-", "/files/", StringComparison.Ordinal)}");
        Refresh();
    }

    public void Stop()
    {
        _player.Dispose();
        PlayingLine = null;
        Refresh();
    }

    public void Update()
    {
        if (PlayingLine == null)
            return;
        _player.Update();
        if (!_player.IsBusy)
            Stop();
    }

    private void Refresh() => chat.Window.View?.Lines.Rows.RefreshVisibleItemViews();
}
