using R3;

namespace Kiv.Client.Tutorials;

/// <summary>Plays the voice of a speaking character. Only one voice is heard at a time.</summary>
internal static class TutorialVoice
{
    /// <summary>The character whose voice reads tasks, tips and pages, which have no speaker.</summary>
    private const string Guide = "Pemmo";

    private const string Track = "tutorial_voice";
    private const float CrossFade = 0.25f, SecondsForLetter = 0.05f;

    private static int _last;

    /// <summary>
    /// Plays a voice for about as long as it takes to speak the text. It ends when the returned object is disposed or another voice starts.
    /// </summary>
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

    /// <summary>
    /// Returns the length of a text in letters. A Chinese, Japanese or Korean character is a whole syllable, so it counts as three.
    /// </summary>
    private static int CountLetters(string text) => text.Sum(static letter => letter >= '\u2E80' ? 3 : 1);

    /// <summary>Returns how long a person needs to read the text.</summary>
    public static float SecondsToRead(string text) => CountLetters(text) * SecondsForLetter;

    /// <summary>Returns the number of the voice clip, from 1 for a short exclamation to 4 for two full lines.</summary>
    private static int LengthOf(string text) => CountLetters(text) switch { < 15 => 1, < 35 => 2, < 70 => 3, _ => 4 };
}
