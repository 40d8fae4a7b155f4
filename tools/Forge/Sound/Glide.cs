using System.Globalization;

namespace Kiv.Forge.Sound;

/// <summary>
/// A value that changes over time. "800>200:60>100:300" starts at 800, reaches 200 after 60 ms, and 100 after another 300 ms. An "x" after
/// the first value ("6x>3x:90") means multiples of the note's frequency.
/// </summary>
sealed class Glide
{
    readonly double[] _values, _times;

    public Glide(string text)
    {
        IsRelative = text.Contains('x');
        var steps = text.Replace("x", "").Split('>');
        _values = new double[steps.Length];
        _times = new double[steps.Length];
        for (int i = 0; i < steps.Length; i++)
        {
            var parts = steps[i].Split(':');
            _values[i] = Numbers.Parse(parts[0]);
            _times[i] = i == 0 ? 0 : _times[i - 1] + Numbers.Parse(parts[1]);
        }
    }

    public bool IsRelative { get; }

    public double At(double milliseconds)
    {
        for (int i = 1; i < _values.Length; i++)
            if (milliseconds < _times[i])
                return _values[i - 1] * Math.Pow(_values[i] / _values[i - 1], (milliseconds - _times[i - 1]) / (_times[i] - _times[i - 1]));
        return _values[^1];
    }
}

static class Numbers
{
    public static double Parse(string text) => double.Parse(text, CultureInfo.InvariantCulture);

    public static double[] List(string text, char separator = ':') => [.. text.Split(separator).Select(Parse)];

    /// <summary>Converts decibels to a factor.</summary>
    public static double Gain(double decibels) => Math.Pow(10, decibels / 20);

    public static double Semitones(double count) => Math.Pow(2, count / 12);

    /// <summary>The frequency of a key. Keys count semitones, and 69 is the A with 440 Hertz.</summary>
    public static double Frequency(int key) => 440 * Math.Pow(2, (key - 69) / 12.0);
}
