namespace Kiv.Forge.Sound;

/// <summary>
/// A short reverb that all sounds share: a network of eight delays with feedback, in which low
/// frequencies are cut and high ones fade faster.
/// </summary>
sealed class Room
{
    const int Before = 577;
    const double LowCut = 0.032, TopCut = 0.52;
    static readonly int[] Lengths = [1217, 1481, 1657, 1933, 2129, 2399, 2677, 2953];

    readonly double[][] _lines = [.. Lengths.Select(length => new double[length])];
    readonly double[] _damped = new double[8], _feedback = new double[8], _losses;
    readonly int[] _places = new int[8];
    readonly double[] _firstBlur = new double[251], _secondBlur = new double[379];
    double _low;

    /// <param name="seconds">The time in which the reverb falls by 60 dB.</param>
    Room(double seconds) => _losses = [.. Lengths.Select(length => Math.Pow(10, -3.0 * length / (seconds * Mix.Rate)))];

    public static void AddTo(Mix mix, double seconds = 1.1)
    {
        var room = new Room(seconds);
        for (int i = 0; i < mix.Samples; i++)
        {
            var (left, right) = room.Next(i, i >= Before ? mix.Send[i - Before] : 0);
            mix.Left[i] += (float)left;
            mix.Right[i] += (float)right;
        }
    }

    (double Left, double Right) Next(int sample, double value)
    {
        _low += (value - _low) * LowCut;
        value = Thicken(_secondBlur, sample, Thicken(_firstBlur, sample, value - _low));
        double sum = 0, left = 0, right = 0;
        for (int i = 0; i < 8; i++)
        {
            double echo = _lines[i][_places[i]];
            _damped[i] += (echo - _damped[i]) * TopCut;
            _feedback[i] = _damped[i] * _losses[i];
            sum += _feedback[i];
            if (i % 2 == 0)
                left += i % 4 == 0 ? echo : -echo;
            else
                right += i % 4 == 1 ? echo : -echo;
        }
        for (int i = 0; i < 8; i++)
        {
            _lines[i][_places[i]] = _feedback[i] - sum / 4 + value * 0.35;
            if (++_places[i] == Lengths[i])
                _places[i] = 0;
        }
        return (left, right);
    }

    /// <summary>An all-pass filter, which makes the echoes denser without changing the tone.</summary>
    static double Thicken(double[] line, int sample, double value)
    {
        double old = line[sample % line.Length], result = old - 0.6 * value;
        line[sample % line.Length] = value + 0.6 * result;
        return result;
    }
}
