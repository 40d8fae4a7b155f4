namespace Kiv.Forge.Sound;

/// <summary>Turns scores and recipes into finished sounds, which are all equally loud.</summary>
static class Renderer
{
    /// <summary>The loudness of music in LUFS, before a piece's own correction.</summary>
    const double MusicLoudness = -14;

    /// <summary>The loudness of an effect's loudest tenth of a second in LUFS, before the effect's own correction.</summary>
    const double EffectLoudness = -11;

    /// <summary>The seconds in which the last notes fade.</summary>
    const double Tail = 4;

    public static Mix Music(Score score, Dictionary<string, Recipe> instruments)
    {
        var mix = Perform(score, instruments);
        mix = score.Loops ? mix.Fold(score.Seconds, score.Before == score ? mix : Perform(score.Before, instruments)) : mix.Trim();

        mix.Scale(Numbers.Gain(MusicLoudness - mix.Loudness()));
        mix.Limit(0.82);
        mix.Scale(Numbers.Gain(Math.Min(0.7, MusicLoudness - mix.Loudness()) + score.Loud));
        return mix;
    }

    static Mix Perform(Score score, Dictionary<string, Recipe> instruments)
    {
        var random = new Random(7); // a fixed seed: the same hand plays in every build
        var mix = new Mix(score.Seconds + Tail);
        foreach (var note in score.Notes)
        {
            var instrument = instruments[note.Part.Instrument];
            double late = (random.NextDouble() - 0.5) * 0.006 + note.Order * instrument.Get("strum", 0) / 1000;
            double velocity = note.Velocity * (0.94 + 0.12 * random.NextDouble());
            double gain = Math.Pow(velocity, 1.3) * Numbers.Gain(note.Part.Level + instrument.Get("gain", 0));
            double frequency = note.Key == 0 ? 1 : Numbers.Frequency(note.Key);
            mix.Play(instrument, new Touch(Math.Max(0, note.Start + late), frequency, note.Length, velocity, gain, note.Part.Pan)
            {
                Room = instrument.Get("room", 0.2), From = note.From == 0 ? 0 : Numbers.Frequency(note.From),
            }, random);
        }
        Room.AddTo(mix);
        mix.Bell(680, -3.5, 0.8); // melodies would honk
        mix.Bell(3300, 2, 0.7);
        return mix;
    }

    /// <summary>Renders one take of an effect. After the first one, takes differ a little in pitch, loudness and speed.</summary>
    public static Mix Effect(Recipe recipe, int take)
    {
        var random = new Random(take * 977 + recipe.Name.Length * 31 + recipe.Name[0]);
        var vary = recipe.GetList("vary", '/', [40, 1, 4]);
        double Wander() => take == 0 ? 0 : random.NextDouble() * 2 - 1;
        double bend = Math.Pow(2, Wander() * vary[0] / 1200), level = Wander() * vary[1], stretch = 1 + Wander() * vary[2] / 100;

        var mix = new Mix(recipe.Get("length", 3000) / 1000 + 1.2);
        mix.Play(recipe, new Touch(0.002, bend, 60, 0.7, 1, 0) { Room = recipe.Get("room", 0.1), Stretch = stretch }, random);
        Room.AddTo(mix, 0.7);
        mix = mix.Trim();
        mix.Scale(Numbers.Gain(EffectLoudness + recipe.Get("loud", 0) + level - mix.Loudness(0.1)));
        mix.Limit(0.89);
        return recipe.Get("period", 0) is > 0 and var period ? mix.Lasting(period / 1000) : mix;
    }
}
