namespace Kiv.Forge.Sound;

/// <summary>Invented speech. Each speaker has their own voice, and the words mean nothing in any language.</summary>
static class Babble
{
    /// <summary>The number of syllables in the clips 1, 2, 3 and 4, from an exclamation to two full lines.</summary>
    public static readonly int[] Lengths = [3, 6, 10, 15];

    public const int Takes = 4;

    /// <summary>
    /// The loudness of the loudest tenth of a second, in LUFS. Speech is louder than the music, which players hear at
    /// half volume, and softer than a match's effects.
    /// </summary>
    const double Loudness = -15;

    const string Vowels = "aeiou";

    public static Mix Speak(Recipe speaker, int syllables, int take)
    {
        var random = new Random(take * 977 + syllables * 31 + speaker.Name[0]);
        var throat = new Throat(speaker);
        return throat.Say([.. Compose(speaker, throat, syllables, random)], Loudness, random);
    }

    /// <summary>
    /// Invents words of two to four syllables, whose pitch falls a little towards the end. The last
    /// syllable is longer, and rises in every second take.
    /// </summary>
    static IEnumerable<Syllable> Compose(Recipe speaker, Throat throat, int count, Random random)
    {
        double time = 0.01, lilt = speaker.Get("lilt", 4), ending = random.Next(2) == 0 ? 0.6 : -0.6;
        int leftInWord = random.Next(2, 5), lastVowel = -1;
        for (int i = 0; i < count; i++)
        {
            bool isLast = i == count - 1;
            double length = (0.85 + 0.3 * random.NextDouble()) * (isLast ? 1.6 : 1) / speaker.Get("pace", 7);
            double height = isLast ? ending : random.NextDouble() - 0.4 - 0.3 * i / count;
            int vowel = random.Next(Vowels.Length - 1);
            lastVowel = vowel >= lastVowel && lastVowel >= 0 ? vowel + 1 : vowel;
            yield return new Syllable(time, length, speaker.Get("pitch", 300) * Numbers.Semitones(lilt * height), throat.Shape(Vowels[lastVowel]), Slide: -1.5);
            time += length;
            if (--leftInWord > 0)
                continue;
            time += 0.05;
            leftInWord = random.Next(2, 5);
        }
    }
}
