using Kiv.Engine.Sound;
using R3;

namespace Kiv.Client.Util;

/// <summary>
/// A sound effect that is playing. If a newer effect takes over its source, this object loses the source, and its methods do nothing any
/// more.
/// </summary>
public sealed class AudioPlayInfo : IDisposable
{
    /// <summary>Stands for an effect that couldn't be played.</summary>
    public static readonly AudioPlayInfo Empty = new(null, null, "", 0);

    private readonly Track? _track;
    private readonly AudioClip? _clip;
    private IDisposable? _fade;
    private float _delay;
    private float _pitch = 1;

    internal AudioPlayInfo(Track? track, AudioClip? clip, string clipName, float totalPlayTime)
    {
        _track = track;
        _clip = clip;
        ClipName = clipName;
        TotalPlayTime = totalPlayTime;
        if (track != null)
            track.Owner = this;
    }

    public string ClipName { get; }

    /// <summary>The planned length in seconds, or the largest number for an endless effect.</summary>
    public float TotalPlayTime { get; }

    /// <summary>The volume set by <see cref="SetVolume"/>, which ignores the player's settings.</summary>
    public float? OverriddenVolume { get; private set; }

    /// <summary>The current volume, or 0 after the effect has lost its source.</summary>
    public float Volume => Source?.Volume ?? 0;

    public bool IsDisposed { get; private set; }

    /// <summary>True from the start, including the delay, until the end.</summary>
    public bool IsPlaying => Source is { IsPlaying: true };

    public bool IsValid => _track != null && _track.Owner == this;

    /// <summary>Null after the effect has lost its source.</summary>
    internal Track? Track => IsValid ? _track : null;

    private AudioSource? Source => Track?.Source;

    public AudioPlayInfo SetDelay(float seconds)
    {
        _delay = seconds;
        return this;
    }

    /// <summary>Returns the playing speed that raises a sound by this many semitones.</summary>
    public static float ToPitch(float semitones) => MathF.Pow(2, semitones / 12);

    /// <summary>Must be called before the effect plays.</summary>
    public AudioPlayInfo SetPitch(float semitones)
    {
        _pitch = ToPitch(semitones);
        return this;
    }

    public AudioPlayInfo SetVolume(float volume)
    {
        if (Source is not { } source)
            return this;
        OverriddenVolume = source.Volume = volume;
        return this;
    }

    /// <summary>Changes the volume gradually, in real time. A newer fade replaces an older one.</summary>
    public AudioPlayInfo TweenVolume(float start, float end, float duration = 0, JOVInterpoatorDelegate? easing = null)
    {
        if (!IsValid)
            return this;
        _fade?.Dispose();
        var passed = 0f;
        var isOver = false;
        _fade = Observable.EveryUpdate().TakeWhile(_ => IsValid && !isOver).Subscribe(_ =>
        {
            passed += Host.Current.Clock.UnscaledDelta;
            isOver = passed >= duration;
            if (Source is { } source)
                source.Volume = start + (end - start) * (easing ?? JOVEasing.Linear)(isOver ? 1 : passed / duration, 0, 1, 1);
        });
        return this;
    }

    public AudioPlayInfo Play() => Start(isLoop: false);

    public AudioPlayInfo PlayRepeat(int count) => count == 1 ? Play() : PlayUntil(count * (_clip?.Length ?? 0));

    /// <summary>Repeats the clip for this many seconds. The last repetition may be cut off.</summary>
    public AudioPlayInfo PlayUntil(float seconds)
    {
        Start(isLoop: true);
        if (Source is { } source)
            source.EndsAt = Host.Current.Sound.Time + _delay + seconds;
        return this;
    }

    public AudioPlayInfo PlayInfinite() => Start(isLoop: true);

    public AudioPlayInfo Stop(float fadeSeconds = 0)
    {
        Source?.Stop(fadeSeconds);
        return this;
    }

    public void Dispose()
    {
        if (IsDisposed || _track == null)
            return;
        IsDisposed = true;
        _fade?.Dispose();
        Stop();
    }

    private AudioPlayInfo Start(bool isLoop)
    {
        if (Source is not { } source)
            return this;
        (source.Clip, source.Loop, source.Pitch) = (_clip, isLoop, _pitch);
        source.Play(_delay);
        return this;
    }
}
