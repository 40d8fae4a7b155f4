namespace Kiv.Engine.Sound;

/// <summary>
/// A clip that is being played. It belongs to the mixer's thread. Only <see cref="Stop"/> and <see cref="IsOver"/> can be used on other
/// threads.
/// </summary>
internal sealed class Voice(AudioSource source, AudioClip clip, float delay)
{
    // PERF: the buffer is small, because every footstep needs one.
    private readonly float[] _samples = new float[512];
    private SoundReader? _reader;
    private double _started;

    // The curve between two samples also needs the sample before them. At the start this is silence, so playing begins at 1.
    private double _place = 1;
    private int _filled = 1;

    private int _delay = (int)(delay * Mixer.Rate);
    private float _left;
    private float _right;
    private bool _isFirst = true;

    // The values of the source at the moment when the sound was stopped.
    private (float Pitch, bool Loop) _last;
    private float _fadeLeft;

    private volatile bool _isStopped;
    private volatile bool _isOver;

    public bool IsOver => _isOver || _isStopped;

    /// <summary>Whether the sound has completely ended, so that the mixer can remove it.</summary>
    public bool IsSilent => _isOver;

    /// <summary>Null before the first sample and after the last one.</summary>
    public PlayingSound? Playing => _isFirst || _isOver ? null : new(clip, _started, Math.Max(_left, _right));

    public bool IsLoading => _reader == null && !IsOver && !clip.IsLoaded && !clip.IsBroken;

    /// <summary>From then on, the settings of the source belong to its next sound.</summary>
    public void Stop(float fadeSeconds)
    {
        _last = (source.Pitch, source.Loop);
        _fadeLeft = fadeSeconds * Mixer.Rate;
        _isStopped = true;
    }

    /// <summary>Adds the next part of the sound to the samples that are already in the buffer.</summary>
    public void Mix(Span<float> output, float masterVolume, double time)
    {
        var start = Math.Min(_delay, output.Length / 2);
        _delay -= start;
        _isOver |= _isStopped && _isFirst || clip.IsBroken;
        if (_delay > 0 || _isOver || (_reader ??= clip.TryOpen()) == null)
            return;
        var (left, right, isEnding) = _isStopped ? Fade(output.Length / 2) : Follow(masterVolume, time);
        if (_isFirst)
            (_left, _right, _isFirst, _started) = (left, right, false, time);

        // A paused sound fades out during this part and then doesn't advance.
        if (left != 0 || right != 0 || _left != 0 || _right != 0)
            Write(output[(start * 2)..], left, right);
        _isOver |= isEnding;
        if (_isOver)
            _reader!.Dispose();
    }

    /// <summary>Returns the volumes that the source's settings give, and whether the sound ends.</summary>
    private (float Left, float Right, bool IsEnding) Follow(float masterVolume, double time)
    {
        var isEnding = source.EndsAt <= time;
        var volume = isEnding || source.IsSilent ? 0 : source.Volume * masterVolume;
        return (volume * Math.Min(1, 1 - source.Pan), volume * Math.Min(1, 1 + source.Pan), isEnding);
    }

    private (float Left, float Right, bool IsEnding) Fade(int frames)
    {
        var left = Math.Max(0, _fadeLeft - frames);
        var share = _fadeLeft > 0 ? left / _fadeLeft : 0;
        _fadeLeft = left;
        return (_left * share, _right * share, share == 0);
    }

    private void Write(Span<float> output, float left, float right)
    {
        var frames = output.Length / 2;
        var step = Math.Clamp(_isStopped ? _last.Pitch : source.Pitch, 0.01f, 16) * _reader!.Rate / (double)Mixer.Rate;
        var leftStep = (left - _left) / Math.Max(frames, 1);
        var rightStep = (right - _right) / Math.Max(frames, 1);
        for (var i = 0; i < frames; i++)
        {
            while ((int)_place + 2 >= _filled)
                if (!Refill())
                {
                    _isOver = true;
                    return;
                }
            var at = (int)_place * 2;
            var share = (float)(_place - (int)_place);
            _left += leftStep;
            _right += rightStep;
            output[2 * i] += _left * Between(at, share);
            output[2 * i + 1] += _right * Between(at + 1, share);
            _place += step;
        }
        (_left, _right) = (left, right);
    }

    /// <summary>
    /// Calculates a value between two samples with a smooth curve. A straight line would weaken high notes and add wrong ones.
    /// </summary>
    private float Between(int at, float share)
    {
        var (before, from, to, after) = (_samples[at - 2], _samples[at], _samples[at + 2], _samples[at + 4]);
        return from + share / 2 * (to - before + share * (2 * before - 5 * from + 4 * to - after + share * (3 * (from - to) + after - before)));
    }

    /// <summary>Reads more samples, and keeps those that are still needed. Starts again from the beginning if the source repeats.</summary>
    private bool Refill()
    {
        var heard = Math.Min((int)_place - 1, _filled);
        _samples.AsSpan(heard * 2, (_filled - heard) * 2).CopyTo(_samples);
        _filled -= heard;
        _place -= heard;
        var read = _reader!.Read(_samples.AsSpan(_filled * 2));
        if (read == 0 && (_isStopped ? _last.Loop : source.Loop))
        {
            BeginAnew();
            read = _reader.Read(_samples.AsSpan(_filled * 2));
        }
        _filled += read / 2;
        return read > 0;
    }

    private void BeginAnew()
    {
        if (clip.Next?.TryOpen() is { } next)
        {
            _reader!.Dispose();
            (_reader, clip) = (next, clip.Next);
        }
        else
            _reader!.Rewind();
    }
}
