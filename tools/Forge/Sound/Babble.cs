namespace Kiv.Forge.Sound;

/// <summary>Made-up speech. Each speaker has a voice of its own, and what it says means nothing in any language.</summary>
static class Babble
{
    /// <summary>Syllables of a clip of length 1, 2, 3 and 4: from an exclamation to two full lines.</summary>
    public static readonly int[] Lengths = [3, 6, 10, 15];

    public const int Takes = 4;

    /// <summary>LUFS of the loudest tenth of a second: over the music, which players hear at half its volume, and below the effects of a match.</summary>
    const double Loudness = -15;

    const string Vowels = "aeiou";

    public static Mix Speak(Recipe speaker, int syllables, int take)
    {
        var random = new Random(take * 977 + syllables * 31 + speaker.Name[0]);
        var throat = new Throat(speaker);
        return throat.Say([.. Compose(speaker, throat, syllables, random)], Loudness, random);
    }

    /// <summary>Words of two to four syllables, which sink a little towards the end. The last one is longer, and rises in every other take.</summary>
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
