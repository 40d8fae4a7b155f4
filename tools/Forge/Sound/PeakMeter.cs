namespace Kiv.Forge.Sound;

/// <summary>Finds the peaks of one channel. It also finds peaks between samples, since loudspeakers reach these too.</summary>
public sealed class PeakMeter
{
    const int Taps = 12, Middle = Taps / 2 - 1;

    /// <summary>The filters for a quarter, a half and three quarters of the way to the next sample.</summary>
    static readonly float[][] Between = [.. new[] { 0.25, 0.5, 0.75 }.Select(Interpolate)];

    // Each sample is stored twice, so that the last twelve always stand side by side.
    readonly float[] _samples = new float[2 * Taps];
    int _place;

    /// <summary>The highest peak so far.</summary>
    public float Peak { get; private set; }

    /// <summary>Returns the peak around the sample that came six before this one.</summary>
    public float Add(float sample)
    {
        _samples[_place] = _samples[_place + Taps] = sample;
        _place = (_place + 1) % Taps;
        var last = _samples.AsSpan(_place, Taps);
        float peak = Math.Abs(last[Middle]);
        foreach (var weights in Between)
        {
            float value = 0;
            for (int tap = 0; tap < Taps; tap++)
                value += weights[tap] * last[tap];
            peak = Math.Max(peak, Math.Abs(value));
        }
        Peak = Math.Max(Peak, peak);
        return peak;
    }

    static float[] Interpolate(double part) => [.. Enumerable.Range(0, Taps).Select(tap =>
    {
        double x = tap - Middle - part;
        return (float)(Math.Sin(Math.PI * x) / (Math.PI * x) * (0.5 + 0.5 * Math.Cos(Math.PI * x / (Taps / 2))));
    })];
}
