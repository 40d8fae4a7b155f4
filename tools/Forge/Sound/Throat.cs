namespace Kiv.Forge.Sound;

/// <summary>A syllable, which has one vowel.</summary>
/// <param name="Start">In seconds, like the length.</param>
/// <param name="Pitch">The frequency in the middle of the syllable, in Hertz.</param>
/// <param name="Vowel">The two resonances of the mouth.</param>
/// <param name="Slide">How many semitones the pitch changes from start to end.</param>
readonly record struct Syllable(double Start, double Length, double Pitch, (double Low, double High) Vowel, double Slide);

/// <summary>Sings syllables. It makes all voices of the game, both those that speak and those that only laugh, call or sigh.</summary>
/// <param name="speaker">The settings that make this voice special. `docs/sound.md` explains them.</param>
sealed class Throat(Recipe speaker)
{
    /// <summary>The seconds in which pitch and mouth have almost reached the next syllable.</summary>
    const double Movement = 0.018;

    /// <summary>The highest frequency of a voice, in Hertz.</summary>
    const double HighestHarmonic = 6000;

    /// <summary>The two resonances of each vowel in a large mouth.</summary>
    static readonly Dictionary<char, (double Low, double High)> Resonances = new()
    {
        ['a'] = (730, 1250), ['e'] = (500, 1850), ['i'] = (310, 2300), ['o'] = (480, 880), ['u'] = (340, 950),
    };

    readonly double _growl = speaker.Get("growl", 0), _breath = speaker.Get("breath", 0), _vibrato = speaker.Get("vibrato", 0.1);

    public (double Low, double High) Shape(char vowel)
    {
        double size = speaker.Get("size", 1);
        var (low, high) = Resonances[vowel];
        return (low * size, high * size);
    }

    /// <summary>Returns the finished clip. Most syllables begin with a consonant from the speaker's layers.</summary>
    /// <param name="loudness">The loudness of the loudest tenth of a second, in LUFS.</param>
    public Mix Say(IReadOnlyList<Syllable> said, double loudness, Random random)
    {
        var mix = new Mix(said[^1].Start + said[^1].Length + 0.2);
        Sing(mix, said, random);
        foreach (var syllable in said.Where(_ => random.Next(3) > 0))
            mix.Play(speaker, new Touch(syllable.Start, 1500 + 2500 * random.NextDouble(), 20, 0.7, 1, 0), random);
        mix = mix.Trim();
        mix.Scale(Numbers.Gain(loudness - mix.Loudness(0.1)));
        mix.Limit(0.89);
        return mix;
    }

    /// <summary>
    /// Adds up the voice's harmonics. The mouth's shape decides how loud each one is. All changes are gradual, so that there are no clicks.
    /// </summary>
    void Sing(Mix mix, IReadOnlyList<Syllable> said, Random random)
    {
        double step = 1 - Math.Exp(-1 / (Movement * Mix.Rate)), phase = 0, loudness = 0;
        var (pitch, low, high) = (said[0].Pitch, said[0].Vowel.Low, said[0].Vowel.High);
        var air = new StateFilter(FilterKind.Bp, 2);
        for (int i = 0, index = 0; i < mix.Samples; i++)
        {
            double time = (double)i / Mix.Rate;
            while (index < said.Count - 1 && time >= said[index + 1].Start)
                index++;
            var syllable = said[index];
            double part = Math.Clamp((time - syllable.Start) / syllable.Length, 0, 1);
            loudness += (Math.Sqrt(Math.Sin(Math.PI * part)) - loudness) * step * 3;
            pitch += (syllable.Pitch * Numbers.Semitones(syllable.Slide * (part - 0.5)) - pitch) * step;
            low += (syllable.Vowel.Low - low) * step;
            high += (syllable.Vowel.High - high) * step;
            phase += pitch * Numbers.Semitones(_vibrato * Math.Sin(2 * Math.PI * 6 * time)) / Mix.Rate;

            double value = 0, power = 0;
            for (int harmonic = 1; harmonic * pitch < HighestHarmonic; harmonic++)
            {
                double frequency = harmonic * pitch, fade = Math.Min(1, (HighestHarmonic - frequency) / 1500);
                double level = (Resonance(frequency, low, 130) + 0.5 * Resonance(frequency, high, 220) + 0.03) * fade / harmonic;
                value += level * Math.Sin(2 * Math.PI * harmonic * phase);
                power += level * level;
            }
            // High voices have few harmonics, and a vowel's resonances may lie between them. This makes up for half of the lost volume.
            value /= Math.Sqrt(Math.Sqrt(power));
            // A rough voice is softer at every second vibration.
            value *= 1 - _growl * (0.5 + 0.5 * Math.Sin(Math.PI * phase));
            if (_breath > 0)
            {
                air.Tune(high);
                value = (1 - _breath) * value + _breath * air.Pass(random.NextDouble() * 2 - 1);
            }
            mix.Left[i] += (float)(value * loudness);
            mix.Right[i] += (float)(value * loudness);
        }
    }

    static double Resonance(double frequency, double middle, double width) => 1 / (1 + Math.Pow((frequency - middle) / width, 2));
}
