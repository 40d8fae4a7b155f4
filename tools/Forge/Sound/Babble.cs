namespace Kiv.Forge.Sound;

/// <summary>Made-up speech. Each speaker has a voice of its own, and what it says means nothing in any language.</summary>
static class Babble
{
    /// <summary>Syllables of a clip of length 1, 2, 3 and 4: from an exclamation to two full lines.</summary>
    public static readonly int[] Lengths = [3, 6, 10, 15];

    public const int Takes = 4;

    /// <summary>LUFS of the loudest tenth of a second: over the music, which players hear at half its volume, and below the effects of a match.</summary>
    const double Loudness = -15;

    /// <summary>Seconds in which pitch and mouth have mostly arrived at the next syllable.</summary>
    const double Movement = 0.018;

    /// <summary>The two resonances of a, e, i, o and u in a large mouth.</summary>
    static readonly (double Low, double High)[] Vowels = [(730, 1250), (500, 1850), (310, 2300), (480, 880), (340, 950)];

    readonly record struct Syllable(double Start, double Length, double Pitch, (double Low, double High) Vowel);

    public static Mix Speak(Recipe speaker, int syllables, int take)
    {
        var random = new Random(take * 977 + syllables * 31 + speaker.Name[0]);
        var said = Compose(speaker, syllables, random).ToList();
        var mix = new Mix(said[^1].Start + said[^1].Length + 0.2);
        Sing(mix, said);
        foreach (var syllable in said.Where(_ => random.Next(3) > 0))
            mix.Play(speaker, new Touch(syllable.Start, 1500 + 2500 * random.NextDouble(), 20, 0.7, 1, 0), random);
        mix = mix.Trim();
        mix.Scale(Numbers.Gain(Loudness - mix.Loudness(0.1)));
        mix.Limit(0.89);
        return mix;
    }

    /// <summary>Words of two to four syllables, which sink a little towards the end. The last one is longer, and rises in every other take.</summary>
    static IEnumerable<Syllable> Compose(Recipe speaker, int count, Random random)
    {
        double time = 0.01, size = speaker.Get("size", 1), lilt = speaker.Get("lilt", 4), ending = random.Next(2) == 0 ? 0.6 : -0.6;
        int leftInWord = random.Next(2, 5), lastVowel = -1;
        for (int i = 0; i < count; i++)
        {
            bool isLast = i == count - 1;
            double length = (0.85 + 0.3 * random.NextDouble()) * (isLast ? 1.6 : 1) / speaker.Get("pace", 7);
            double height = isLast ? ending : random.NextDouble() - 0.4 - 0.3 * i / count;
            int vowel = random.Next(Vowels.Length - 1);
            lastVowel = vowel >= lastVowel && lastVowel >= 0 ? vowel + 1 : vowel;
            var (low, high) = Vowels[lastVowel];
            yield return new Syllable(time, length, speaker.Get("pitch", 300) * Numbers.Semitones(lilt * height), (low * size, high * size));
            time += length;
            if (--leftInWord > 0)
                continue;
            time += 0.05;
            leftInWord = random.Next(2, 5);
        }
    }

    /// <summary>Adds up the harmonics of the voice, each as loud as the mouth lets it through. All changes are gradual, so nothing clicks.</summary>
    static void Sing(Mix mix, List<Syllable> said)
    {
        const double slide = 1.5, vibrato = 0.006, highest = 6000;
        double step = 1 - Math.Exp(-1 / (Movement * Mix.Rate)), phase = 0, loudness = 0;
        var (pitch, low, high) = (said[0].Pitch, said[0].Vowel.Low, said[0].Vowel.High);
        for (int i = 0, index = 0; i < mix.Samples; i++)
        {
            double time = (double)i / Mix.Rate;
            while (index < said.Count - 1 && time >= said[index + 1].Start)
                index++;
            var syllable = said[index];
            double part = Math.Clamp((time - syllable.Start) / syllable.Length, 0, 1);
            loudness += (Math.Sqrt(Math.Sin(Math.PI * part)) - loudness) * step * 3;
            pitch += (syllable.Pitch * Numbers.Semitones(slide * (0.5 - part)) - pitch) * step;
            low += (syllable.Vowel.Low - low) * step;
            high += (syllable.Vowel.High - high) * step;
            phase += pitch * (1 + vibrato * Math.Sin(2 * Math.PI * 6 * time)) / Mix.Rate;

            double value = 0;
            for (int harmonic = 1; harmonic * pitch < highest; harmonic++)
            {
                double frequency = harmonic * pitch, fade = Math.Min(1, (highest - frequency) / 1500);
                value += (Resonance(frequency, low, 130) + 0.5 * Resonance(frequency, high, 220) + 0.03) * fade / harmonic
                    * Math.Sin(2 * Math.PI * harmonic * phase);
            }
            mix.Left[i] += (float)(value * loudness);
            mix.Right[i] += (float)(value * loudness);
        }
    }

    static double Resonance(double frequency, double middle, double width) => 1 / (1 + Math.Pow((frequency - middle) / width, 2));
}
