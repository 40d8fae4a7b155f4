namespace Kiv.Client.Match;

/// <summary>A sound that repeats until it is stopped.</summary>
public sealed class SoundLoop(string clip)
{
    private AudioPlayInfo? _playing;

    public bool IsOn => _playing != null;

    public void Keep(bool wanted)
    {
        if (wanted == IsOn)
            return;
        _playing?.Dispose();
        _playing = wanted ? SoundClipController.Instance.PlayFXClipForever(clip) : null;
    }
}
