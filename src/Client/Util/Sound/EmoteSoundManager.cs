namespace Kiv.Client.Util;

/// <summary>Plays the sounds of emotes. When another player's emote plays, the earlier ones of other players become quieter.</summary>
public sealed class EmoteSoundManager : Singleton<EmoteSoundManager>
{
    private static readonly SoundPlace Other = new(0.5f, 0);
    private const float QuietRatio = 0.1f;
    private const float QuietTweenInSec = 0.5f;
    private readonly List<AudioPlayInfo> _others = [];

    public AudioPlayInfo Play(bool isMine, string clipName)
    {
        if (!isMine)
            MakeQuietOthers();
        var playing = SoundClipController.Instance.PlayFXClip(clipName, place: isMine ? SoundPlace.Near : Other);
        if (isMine)
            return playing;
        _others.RemoveAll(static old => !old.IsValid);
        _others.Add(playing);
        return playing;
    }

    private void MakeQuietOthers()
    {
        var volume = SoundClipController.Instance.EffectVolume;
        foreach (var playing in _others)
            playing.TweenVolume(playing.Volume, volume * QuietRatio, QuietTweenInSec);
    }
}

/// <summary>Plays a sound when an animation sends an event.</summary>
public sealed class AnimationSoundPlayerComponent : Component
{
    public void TryPlaySoundClip(string name) => SoundClipController.Instance.PlayFXClip(name);
}
