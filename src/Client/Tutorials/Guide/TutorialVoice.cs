using R3;

namespace Kiv.Client.Tutorials;

/// <summary>The babble of the one who speaks, one voice at a time.</summary>
internal static class TutorialVoice
{
    /// <summary>Reads out the tasks, tips and pages, which show no speaker.</summary>
    private const string Guide = "Pemmo";

    private const string Track = "tutorial_voice";
    private const float CrossFade = 0.25f;

    private static int _last;

    /// <summary>Speaks about as long as the text deserves, until the result is disposed or the next voice takes over.</summary>
    public static IDisposable Speak(string textKey, string speaker = Guide) => Play($"voice-{speaker.ToLowerInvariant()}-{LengthOf(I18N.Get(textKey))}");

    public static IDisposable Play(string clip)
    {
        var sounds = SoundClipController.Instance;
        sounds.PlayWithTrack(clip, Track, CrossFade);
        var number = ++_last;
        return Disposable.Create(() =>
        {
            if (number == _last)
                sounds.StopTrack(Track);
        });
    }

    /// <summary>A Chinese, Japanese or Korean character is a syllable of its own, and counts as three.</summary>
    public static int CountLetters(string text) => text.Sum(static letter => letter >= '\u2E80' ? 3 : 1);

    /// <summary>The number of the clip: from 1 for an exclamation to 4 for two full lines.</summary>
    private static int LengthOf(string text) => CountLetters(text) switch { < 15 => 1, < 35 => 2, < 70 => 3, _ => 4 };
}
