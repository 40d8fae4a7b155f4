/*
 * Keeps one current source and moves to a new one only when a clip must fade in over another that
 * is still playing. The replaced source is then held only by its Fade routine, which stops it at
 * silence.
 */
using System.Collections;
using Kiv.Engine.Sound;

namespace Kiv.Client.Util;

/// <summary>Plays one clip after another, for example the lines of a speaker. Each clip fades into the next.</summary>
public sealed class NamedTrack(Func<AudioSource> createSource)
{
    private AudioSource _current = createSource();

    public void Play(AudioClip clip, float volume, float crossFadeDuration)
    {
        if (crossFadeDuration > 0 && _current.IsPlaying)
        {
            var host = Host.Current;
            host.StartRoutine(Fade(_current, _current.Volume, 0, crossFadeDuration));
            _current = createSource();
            host.StartRoutine(Fade(_current, 0, volume, crossFadeDuration));
        }
        else
        {
            _current.Volume = volume;
        }
        _current.Clip = clip;
        _current.Play();
    }

    public void Stop() => _current.Stop();

    private static IEnumerator Fade(AudioSource source, float from, float to, float duration)
    {
        for (var passed = 0f; passed < duration; passed += Host.Current.Clock.UnscaledDelta)
        {
            // Halfway through a fade from 0 to 0.8, this gives 0.4.
            source.Volume = from + (to - from) * passed / duration;
            yield return null;
        }
        // The loop ends without reaching the exact target, so it is set here.
        source.Volume = to;
        if (to == 0)
            source.Stop();
    }
}
