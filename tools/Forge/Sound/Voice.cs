/*
 * Calculates one layer of a note as a stream of samples. The constructor turns the layer's
 * envelope and the touch into times in milliseconds and a sample count. Next must then be called
 * for the samples from 0 upwards without gaps, because phases, noise and filter carry over from
 * one sample to the next. It refreshes pitch and cutoff in Steer, takes a raw value from
 * Oscillate, and applies filter, drive and loudness in that order. StateFilter also works without
 * a Voice, as long as Tune comes before Pass.
 */
namespace Kiv.Forge.Sound;

/// <summary>The way in which a note is played: its start, pitch, length in seconds, force from 0 to 1, volume and place.</summary>
readonly record struct Touch(double Start, double Frequency, double Length, double Velocity, double Gain, double Pan)
{
    /// <summary>The part of the sound that goes through the reverb.</summary>
    public double Room { get; init; }

    /// <summary>Makes the whole recipe slower above 1, or faster below 1.</summary>
    public double Stretch { get; init; } = 1;

    /// <summary>The frequency from which the pitch slides, or 0.</summary>
    public double From { get; init; }

    /// <summary>
    /// Without this constructor, new Touch() would skip the initializers and leave Stretch at 0, by
    /// which Steer divides. A default value still skips them.
    /// </summary>
    public Touch() : this(0, 1, 0, 0, 0, 0) { }
}

/// <summary>One layer of a note, which is calculated sample by sample.</summary>
sealed class Voice
{
    const int Rate = Mix.Rate;
    const double SlideTime = 70;

    readonly Layer _layer;
    readonly Touch _touch;
    /// <summary>
    /// The times are in milliseconds. Attack, hold, decay and release already include the stretch,
    /// but _gate follows the touch's length alone.
    /// </summary>
    readonly double _bend, _gate, _release, _end, _attack, _hold, _decay, _brightness, _vibratoPhase;
    readonly double[]? _string;
    readonly StateFilter _filter;

    double _phase, _modulatorPhase, _frequency;
    uint _noise;

    /// <param name="bend">The factor by which the pitch of this copy is changed.</param>
    public Voice(Layer layer, Touch touch, double bend, Random random)
    {
        (_layer, _touch, _bend) = (layer, touch, bend);
        var envelope = layer.Envelope;
        // The minimum keeps Loudness from dividing by zero and softens the start.
        _attack = Math.Max(0.5, envelope.Attack) * touch.Stretch;
        _hold = envelope.Hold * touch.Stretch;
        _decay = envelope.Decay * touch.Stretch;
        _release = Math.Max(8, envelope.Release * touch.Stretch);
        _gate = touch.Length * 1000;
        _end = _gate + _release;
        // With no sustain, the sound has faded to a thousandth when the decay is over, so the rest
        // needn't be calculated. An attack of 1, a decay of 200 and a length of one second end at
        // 201 ms instead of 1000 ms plus release.
        if (envelope.Sustain == 0)
            _end = Math.Min(_end, _attack + _hold + _decay);
        Samples = (int)(_end * Rate / 1000);
        _brightness = 0.45 + 0.8 * touch.Velocity;
        // A string is rendered in advance at its starting pitch, so slides, vibrato and later
        // pitch changes from Steer don't reach it.
        if (layer.Wave == Wave.String)
            _string = PluckedString.Render(touch.Frequency * bend * (layer.Pitch.IsRelative ? layer.Pitch.At(0) : 1), Samples, layer, _brightness, random);
        // Sine and triangle are zero at phase 0 and so start without a click. The others start
        // anywhere, which keeps copies of a layer from running in step.
        _phase = layer.Wave is Wave.Sine or Wave.Tri ? 0 : random.NextDouble();
        _vibratoPhase = random.NextDouble() * 0.2;
        // The seed must not be 0, since the shifts and XORs in Oscillate would then yield 0
        // forever.
        _noise = (uint)random.Next(1, int.MaxValue);
        _filter = new StateFilter(layer.Filter, layer.Resonance);
    }

    public int Samples { get; }

    public double Next(int sample)
    {
        const int controlStep = 16;
        double time = sample * 1000.0 / Rate;
        // Sample 0 passes this test, so frequency and filter are set before their first use.
        if (sample % controlStep == 0)
            Steer(time);
        double step = _frequency / Rate;
        _phase += step;
        if (_phase >= 1)
            _phase -= Math.Floor(_phase);

        double value = Oscillate(sample, time, step);
        if (_layer.Filter != FilterKind.None)
            value = _filter.Pass(value);
        // Dividing by Tanh(Drive) keeps an input of 1 at 1. It runs before the envelope, so the
        // distortion doesn't fade with the note.
        if (_layer.Drive > 0)
            value = Math.Tanh(value * _layer.Drive) / Math.Tanh(_layer.Drive);
        return value * Loudness(time);
    }

    /// <summary>Updates pitch and filter, which change slowly.</summary>
    void Steer(double time)
    {
        double recipeTime = time / _touch.Stretch;
        _frequency = _layer.Pitch.At(recipeTime) * (_layer.Pitch.IsRelative ? _touch.Frequency : 1) * _bend;
        // The slide is even in semitones. From 220 to 440 Hz it passes 311 Hz after 35 ms and
        // arrives after 70 ms.
        if (_touch.From > 0 && time < SlideTime)
            _frequency *= Math.Pow(_touch.From / _touch.Frequency, 1 - time / SlideTime);
        // The vibrato grows from nothing to its full depth within 250 ms after its delay.
        if (_layer.Vibrato is { } vibrato)
            _frequency *= Math.Pow(2, vibrato.Cents / 1200 * Math.Min(1, Math.Max(0, time - vibrato.Delay) / 250)
                * Math.Sin(2 * Math.PI * (time / 1000 * vibrato.Frequency + _vibratoPhase)));
        if (_layer.Filter == FilterKind.None)
            return;
        double cutoff = _layer.Cutoff.At(recipeTime) * (_layer.Cutoff.IsRelative ? _touch.Frequency : 1);
        if (_layer.Filter == FilterKind.Lp && _layer.Cutoff.IsRelative)
            cutoff *= _brightness; // harder is brighter
        _filter.Tune(cutoff);
    }

    double Oscillate(int sample, double time, double step)
    {
        switch (_layer.Wave)
        {
            case Wave.Sine:
                double modulation = 0;
                if (_layer.Modulation is { } fm)
                {
                    _modulatorPhase += step * fm.Ratio;
                    // The modulation falls to a thousandth after fm.Time milliseconds, so a note
                    // starts bright and becomes purer.
                    modulation = fm.Index * _brightness * Math.Exp(-6.9 * time / fm.Time) * Math.Sin(2 * Math.PI * _modulatorPhase);
                }
                return Math.Sin(2 * Math.PI * _phase + modulation);
            case Wave.Tri:
                // Phases 0, 0.25, 0.5 and 0.75 give 0, 1, 0 and -1.
                return 4 * Math.Abs((_phase + 0.75) % 1 - 0.5) - 1;
            case Wave.Saw:
                return 2 * _phase - 1 - SoftCorner(_phase, step);
            case Wave.Pulse:
                // The phase as counted from the falling edge. With a width of 0.25, phase 0.25
                // gives 0 and phase 0.5 gives 0.25.
                double fall = _phase + 1 - _layer.PulseWidth;
                if (fall >= 1)
                    fall--;
                // The last term removes the constant offset of an uneven pulse, which is -0.5 at a
                // width of 0.25.
                return (_phase < _layer.PulseWidth ? 1 : -1) + SoftCorner(_phase, step) - SoftCorner(fall, step) - (2 * _layer.PulseWidth - 1);
            case Wave.String:
                return _string![sample];
            default:
                _noise ^= _noise << 13;
                _noise ^= _noise >> 17;
                _noise ^= _noise << 5;
                return _noise / 2147483648.0 - 1;
        }
    }

    /// <summary>Rounds the jump in a wave (PolyBLEP), which would otherwise cause false tones.</summary>
    static double SoftCorner(double phase, double step)
    {
        // The correction rises from 0 to 1 in the step before the jump and from -1 to 0 in the
        // step after it. Subtracted from a saw, it makes both sides meet at 0.
        if (phase < step)
        {
            phase /= step;
            return phase + phase - phase * phase - 1;
        }
        if (phase > 1 - step)
        {
            phase = (phase - 1) / step;
            return phase * phase + phase + phase + 1;
        }
        return 0;
    }

    double Loudness(double time)
    {
        double sustain = _layer.Envelope.Sustain;
        double loudness = time < _attack ? time / _attack
            : time < _attack + _hold ? 1
            : sustain + (1 - sustain) * Math.Exp(-6.9 * (time - _attack - _hold) / _decay);
        if (time > _gate)
            loudness *= Math.Exp(-6.9 * (time - _gate) / _release);
        // The last 4 ms run down to zero in a straight line, since the exponential fades never
        // quite reach it.
        if (_end - time < 4)
            loudness *= (_end - time) / 4;
        if (_layer.Tremolo is { } tremolo)
            loudness *= 1 - tremolo.Depth * (0.5 + 0.5 * Math.Sin(2 * Math.PI * tremolo.Frequency * time / 1000));
        return loudness;
    }
}

/// <summary>A state-variable filter.</summary>
sealed class StateFilter(FilterKind kind, double resonance)
{
    readonly double _damping = 1 / resonance;
    double _first, _second, _a1, _a2, _a3;

    public void Tune(double cutoff)
    {
        // The tangent has no limit near half of Mix.Rate, so the upper bound must stay below that.
        double g = Math.Tan(Math.PI * Math.Clamp(cutoff, 30, 19000) / Mix.Rate);
        _a1 = 1 / (1 + g * (g + _damping));
        _a2 = g * _a1;
        _a3 = g * _a2;
    }

    public double Pass(double value)
    {
        double v3 = value - _second, band = _a1 * _first + _a2 * v3, low = _second + _a2 * _first + _a3 * v3;
        _first = 2 * band - _first;
        _second = 2 * low - _second;
        // The factor _damping keeps the band-pass at full level, but no louder, at its cutoff.
        // Kinds other than Lp and Bp come out as high-pass.
        return kind switch { FilterKind.Lp => low, FilterKind.Bp => band * _damping, _ => value - _damping * band - low };
    }
}
