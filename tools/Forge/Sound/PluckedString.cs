namespace Kiv.Forge.Sound;

/// <summary>
/// The sound of a plucked string. A rounded step runs around in a delay line of one period, and loses high frequencies each time.
/// </summary>
static class PluckedString
{
    /// <summary>The weight of the previous sample in the average that removes high frequencies.</summary>
    const double Blur = 0.28;

    public static double[] Render(double frequency, int samples, Layer layer, double brightness, Random random)
    {
        double period = Mix.Rate / frequency - Blur;
        int length = (int)(period - 0.3);
        double fraction = period - length, tuning = (1 - fraction) / (1 + fraction);
        var line = Pluck(length, layer.Softness, brightness, random, out double loudness);
        double level = 0.35 / Math.Sqrt(loudness + 1e-9), loss = Math.Pow(10, -3 * 1000 / (frequency * layer.Ring));

        var sound = new double[samples];
        double last = 0, tunerIn = 0, tunerOut = 0;
        for (int i = 0, place = 0; i < samples; i++)
        {
            double value = line[place];
            sound[i] = value * level;
            double damped = loss * ((1 - Blur) * value + Blur * last);
            last = value;
            double tuned = tuning * (damped - tunerOut) + tunerIn; // an all-pass tunes finer than whole samples
            (tunerIn, tunerOut) = (damped, tuned);
            line[place] = tuned;
            if (++place == length)
                place = 0;
        }
        return sound;
    }

    /// <summary>
    /// The step with which the sound begins. It lies at a fifth of the string, is rounded by the finger, and a little rough.
    /// </summary>
    static double[] Pluck(int length, double softness, double brightness, Random random, out double loudness)
    {
        var line = new double[length];
        double first = 0, second = 0, mean = 0, follow = 1 - Math.Clamp(softness / (0.5 + brightness * 0.5), 0.02, 0.95);
        for (int i = 0; i < 2 * length; i++)
        {
            int place = i % length;
            double value = (place < length / 5.0 ? 1 : 0) + (random.NextDouble() * 2 - 1) * 0.12;
            first += (value - first) * follow;
            second += (first - second) * follow;
            if (i >= length)
                line[place] = second;
        }
        for (int i = 0; i < length; i++)
            mean += line[i] / length;
        loudness = 0;
        for (int i = 0; i < length; i++)
        {
            line[i] -= mean;
            loudness += line[i] * line[i] / length;
        }
        return line;
    }
}
