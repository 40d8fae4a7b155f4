namespace Kiv.Forge.Sound;

/// <summary>Measures loudness in LUFS, as ITU-R BS.1770 describes it. The sound comes in at the mixer's rate.</summary>
public sealed class LoudnessMeter
{
    /// <summary>The length of one part in seconds. Energy is summed up for each part, and all measurements use whole parts.</summary>
    public const double PartSeconds = 0.025;

    const int PartSamples = (int)(PartSeconds * Mix.Rate);
    const int PartsOfGate = 16;
    const double Silence = -70;

    readonly List<double> _parts = [0];
    Biquad _leftShelf = Shelf(), _rightShelf = Shelf(), _leftHighPass = HighPass(), _rightHighPass = HighPass();
    int _inPart;

    /// <summary>The number of parts that have begun. Ranges of parts count from 0.</summary>
    public int Parts => _parts.Count;

    public void Add(float left, float right)
    {
        double first = _leftHighPass.Pass(_leftShelf.Pass(left)), second = _rightHighPass.Pass(_rightShelf.Pass(right));
        if (_inPart == PartSamples)
        {
            _parts.Add(0);
            _inPart = 0;
        }
        _parts[^1] += first * first + second * second;
        _inPart++;
    }

    /// <summary>The average loudness over a range of parts. Silent and very soft parts don't count.</summary>
    public double Integrated(Range range)
    {
        var powers = Windows(range, PartsOfGate).Where(static power => ToDecibels(power) > Silence).ToList();
        if (powers.Count == 0)
            return Silence;
        double gate = ToDecibels(powers.Average()) - 10;
        return ToDecibels(powers.Where(power => ToDecibels(power) > gate).Average());
    }

    /// <summary>The loudness of the loudest stretch with this length.</summary>
    public double Loudest(Range range, double seconds) => ToDecibels(Windows(range, (int)Math.Round(seconds / PartSeconds)).Max());

    /// <summary>The average power over a range of parts, including silent ones.</summary>
    public double Power(Range range)
    {
        var (start, length) = range.GetOffsetAndLength(_parts.Count);
        return Windows(range, length).Single();
    }

    public static double ToDecibels(double power) => -0.691 + 10 * Math.Log10(power + 1e-12);

    /// <summary>
    /// Measures stretches of this length, each of which overlaps the previous one by three quarters. If the range
    /// is shorter, it counts as if silence followed.
    /// </summary>
    IEnumerable<double> Windows(Range range, int length)
    {
        var (start, count) = range.GetOffsetAndLength(_parts.Count);
        for (int i = 0; i == 0 || i + length <= count; i += Math.Max(1, length / 4))
        {
            double sum = 0;
            for (int part = start + i; part < Math.Min(start + i + length, start + count); part++)
                sum += _parts[part];
            yield return sum / (length * PartSamples);
        }
    }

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
