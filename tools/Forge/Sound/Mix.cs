namespace Kiv.Forge.Sound;

/// <summary>Two channels of sound, and the part of it that goes through the reverb.</summary>
sealed class Mix
{
    /// <summary>The rate at which the game plays, so that no conversion is needed.</summary>
    public const int Rate = Kiv.Engine.Sound.Mixer.Rate;

    public Mix(double seconds)
    {
        int samples = (int)(seconds * Rate);
        Left = new float[samples];
        Right = new float[samples];
        Send = new float[samples];
    }

    public float[] Left { get; }
    public float[] Right { get; }
    public float[] Send { get; }
    public int Samples => Left.Length;

    public double Peak => Math.Max(Left.Max(Math.Abs), Right.Max(Math.Abs));

    /// <summary>Adds a note, or an effect whose recipe contains its pitches.</summary>
    public void Play(Recipe recipe, Touch touch, Random random)
    {
        foreach (var layer in recipe.Layers)
            for (int copy = 0; copy < layer.Copies; copy++)
            {
                double start = touch.Start + layer.Delay * touch.Stretch / 1000, semitones = layer.Cents / 100;
                double gain = touch.Gain * layer.Gain, pan = touch.Pan + layer.Pan;
                if (layer.Scatter is { } scatter)
                {
                    start += random.NextDouble() * scatter.Time * touch.Stretch / 1000;
                    semitones += (random.NextDouble() * 2 - 1) * scatter.Semitones;
                    gain *= 0.45 + 0.55 * random.NextDouble();
                    pan += random.NextDouble() * 0.8 - 0.4;
                }
                if (layer.Arpeggio is { } arpeggio)
                {
                    semitones += arpeggio.Semitones[copy];
                    start += copy * arpeggio.Step * touch.Stretch / 1000;
                }
                var voice = new Voice(layer, touch, Numbers.Semitones(semitones), random);
                Add(voice, (int)(start * Rate), gain, Math.Clamp(pan, -1, 1), touch.Room);
            }
    }

    void Add(Voice voice, int start, double gain, double pan, double room)
    {
        double left = gain * Math.Cos((pan + 1) * Math.PI / 4), right = gain * Math.Sin((pan + 1) * Math.PI / 4);
        for (int i = 0; i < voice.Samples; i++)
        {
            double value = voice.Next(i);
            int place = start + i;
            if (place < 0 || place >= Samples)
                continue;
            Left[place] += (float)(value * left);
            Right[place] += (float)(value * right);
            Send[place] += (float)(value * gain * room);
        }
    }

    public void Scale(double gain)
    {
        for (int i = 0; i < Samples; i++)
        {
            Left[i] *= (float)gain;
            Right[i] *= (float)gain;
        }
    }

    /// <summary>
    /// Cuts everything after this length. The end of the previous take continues into the beginning, so that a loop has no audible seam.
    /// </summary>
    /// <param name="before">The previous take with the same length, or this mix itself.</param>
    public Mix Fold(double seconds, Mix before)
    {
        var loop = Lasting(seconds);
        for (int i = loop.Samples; i < before.Samples; i++)
        {
            loop.Left[i - loop.Samples] += before.Left[i];
            loop.Right[i - loop.Samples] += before.Right[i];
        }
        return loop;
    }

    /// <summary>Cuts off the silence at the end of a sound that doesn't loop.</summary>
    public Mix Trim()
    {
        const double silence = 0.002;
        int end = Samples - 1;
        double loudest = Peak;
        while (end > 400 && Math.Abs(Left[end]) < loudest * silence && Math.Abs(Right[end]) < loudest * silence)
            end--;
        var cut = new Mix((end + 1.5) / Rate);
        for (int i = 0; i < cut.Samples; i++)
        {
            float fade = Math.Min(1, (cut.Samples - i) / 300f);
            cut.Left[i] = Left[i] * fade;
            cut.Right[i] = Right[i] * fade;
        }
        return cut;
    }

    /// <summary>Adds silence or cuts off the end until the sound has this length. Use it for effects that repeat in time.</summary>
    public Mix Lasting(double seconds)
    {
        var mix = new Mix(seconds);
        int samples = Math.Min(mix.Samples, Samples);
        Left.AsSpan(0, samples).CopyTo(mix.Left);
        Right.AsSpan(0, samples).CopyTo(mix.Right);
        return mix;
    }
}
