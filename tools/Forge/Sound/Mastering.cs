namespace Kiv.Forge.Sound;

/// <summary>What happens to a whole mix: equalizer, limiter, measured loudness.</summary>
static class Mastering
{
    /// <summary>One bell-shaped band.</summary>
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

    /// <summary>A limiter whose window wraps around the loop, so that it leaves no seam. Returns the largest gain reduction in decibels.</summary>
    public static double Limit(this Mix mix, double ceiling)
    {
        const int block = 64, reach = 5;
        int blocks = (mix.Samples + block - 1) / block;
        double[] wanted = new double[blocks], held = new double[blocks], smooth = new double[blocks];
        for (int i = 0; i < mix.Samples; i++)
            wanted[i / block] = Math.Max(wanted[i / block], Math.Max(Math.Abs(mix.Left[i]), Math.Abs(mix.Right[i])));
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

    /// <summary>After ITU-R BS.1770, in LUFS: integrated with gates, or of the loudest window of so many seconds.</summary>
    public static double Loudness(this Mix mix, double loudestWindow = 0)
    {
        var energy = new double[mix.Samples];
        foreach (var channel in new[] { mix.Left, mix.Right })
        {
            Biquad shelf = Shelf(), highPass = HighPass();
            for (int i = 0; i < channel.Length; i++)
            {
                double value = highPass.Pass(shelf.Pass(channel[i]));
                energy[i] += value * value;
            }
        }

        int window = (int)((loudestWindow > 0 ? loudestWindow : 0.4) * Mix.Rate);
        var powers = new List<double>();
        for (int start = 0; start == 0 || start + window <= energy.Length; start += window / 4)
            powers.Add(energy.AsSpan(start, Math.Min(window, energy.Length - start)).Sum() / window);
        if (loudestWindow > 0)
            return Decibels(powers.Max());
        powers.RemoveAll(power => Decibels(power) <= -70);
        if (powers.Count == 0)
            return -70;
        double gate = Decibels(powers.Average()) - 10;
        return Decibels(powers.Where(power => Decibels(power) > gate).Average());
    }

    static double Sum(this Span<double> values)
    {
        double sum = 0;
        foreach (double value in values)
            sum += value;
        return sum;
    }

    static double Decibels(double power) => -0.691 + 10 * Math.Log10(power + 1e-12);

    // The two filters of the loudness standard, for any sample rate.
    static Biquad Shelf()
    {
        double k = Math.Tan(Math.PI * 1681.974 / Mix.Rate), q = 0.7071752, vh = Math.Pow(10, 3.999844 / 20), vb = Math.Pow(vh, 0.4996668),
            a0 = 1 + k / q + k * k;
        return new((vh + vb * k / q + k * k) / a0, 2 * (k * k - vh) / a0, (vh - vb * k / q + k * k) / a0, 2 * (k * k - 1) / a0, (1 - k / q + k * k) / a0);
    }

    static Biquad HighPass()
    {
        double k = Math.Tan(Math.PI * 38.13547 / Mix.Rate), q = 0.5003270, a0 = 1 + k / q + k * k;
        return new(1, -2, 1, 2 * (k * k - 1) / a0, (1 - k / q + k * k) / a0);
    }

    struct Biquad(double b0, double b1, double b2, double a1, double a2)
    {
        double _x1, _x2, _y1, _y2;

        public double Pass(double x)
        {
            double y = b0 * x + b1 * _x1 + b2 * _x2 - a1 * _y1 - a2 * _y2;
            (_x2, _x1, _y2, _y1) = (_x1, x, _y1, y);
            return y;
        }
    }
}
