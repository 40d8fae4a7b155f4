using Kiv.Client.Util.Sound;
using R3;

namespace Kiv.Client.Tutorials;

/// <summary>One voice at a time, for lines and pages.</summary>
internal static class TutorialVoice
{
    private const string Track = "tutorial_voice";
    private const float CrossFade = 0.25f;

    /// <summary>Speaks until the result is disposed. Lines needn't have a voice.</summary>
    public static IDisposable Play(string? clip)
    {
        var sounds = SoundClipController.Instance;
        if (string.IsNullOrEmpty(clip))
            return Disposable.Empty;
        sounds.PlayWithTrack(clip, Track, CrossFade);
        return Disposable.Create(() => sounds.StopTrack(Track));
    }
}
