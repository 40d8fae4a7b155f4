namespace Kiv.Forge.Sound;

/// <summary>Finishes a whole mix with equalizer and limiter, and measures its loudness.</summary>
static class Mastering
{
    /// <summary>Raises or lowers the frequencies around this one.</summary>
    public static void Bell(this Mix mix, double frequency, double decibels, double q)
    {
        double turn = 2 * Math.PI * frequency / Mix.Rate, a = Math.Pow(10, decibels / 40), alpha = Math.Sin(turn) / 2 / q, a0 = 1 + alpha / a;
        var band = new Biquad((1 + alpha * a) / a0, -2 * Math.Cos(turn) / a0, (1 - alpha * a) / a0, -2 * Math.Cos(turn) / a0, (1 - alpha / a) / a0);
        foreach (var channel in new[] { mix.Left, mix.Right })
        {
            var filter = band;
            for (int i = 0; i < channel.Length; i++)
                channel[i] = (float)filter.Pass(channel[i]);
        }
    }

    /// <summary>
    /// Limits the peaks. At the end of the loop it looks ahead to the beginning, so that there is no audible
    /// seam. Returns the largest reduction in decibels.
    /// </summary>
    public static double Limit(this Mix mix, double ceiling)
    {
        const int block = 64, reach = 5;
        int blocks = (mix.Samples + block - 1) / block;
        double[] wanted = new double[blocks], held = new double[blocks], smooth = new double[blocks];
        PeakMeter left = new(), right = new();
        for (int i = 0; i < mix.Samples; i++)
            wanted[i / block] = Math.Max(wanted[i / block], Math.Max(left.Add(mix.Left[i]), right.Add(mix.Right[i])));
        for (int i = 0; i < blocks; i++)
            wanted[i] = Math.Min(1, ceiling / Math.Max(1e-9, wanted[i]));
        int Round(int i) => (i % blocks + blocks) % blocks;
        for (int i = 0; i < blocks; i++)
        {
            held[i] = 1;
            for (int j = -reach; j <= reach; j++)
                held[i] = Math.Min(held[i], wanted[Round(i + j)]);
        }
        for (int i = 0; i < blocks; i++)
            for (int j = 1 - reach; j < reach; j++)
                smooth[i] += held[Round(i + j)] / (2 * reach - 1);
        for (int i = 0; i < mix.Samples; i++)
        {
            double place = (double)i / block - 0.5;
            int before = (int)Math.Floor(place);
            double part = place - before, gain = smooth[Round(before)] * (1 - part) + smooth[Round(before + 1)] * part;
            mix.Left[i] *= (float)gain;
            mix.Right[i] *= (float)gain;
        }
        return 20 * Math.Log10(wanted.Min());
    }

    /// <summary>The highest value that a loudspeaker reaches, including the curve between samples.</summary>
    public static double TruePeak(this Mix mix)
    {
        PeakMeter left = new(), right = new();
        for (int i = 0; i < mix.Samples; i++)
        {
            left.Add(mix.Left[i]);
            right.Add(mix.Right[i]);
        }
        return Math.Max(left.Peak, right.Peak);
    }

    /// <summary>The loudness in LUFS, either of the whole mix or of its loudest stretch with this many seconds.</summary>
    public static double Loudness(this Mix mix, double loudestWindow = 0)
    {
        var meter = new LoudnessMeter();
        for (int i = 0; i < mix.Samples; i++)
            meter.Add(mix.Left[i], mix.Right[i]);
        return loudestWindow > 0 ? meter.Loudest(.., loudestWindow) : meter.Integrated(..);
    }
}
