/*
 * Checks the mixer by letting it fill arrays of samples and measuring how loud they are at given
 * times. Play loads a generated WAV file into a clip and starts a source on the shared _mixer, Mix
 * asks for the next seconds of sound, and Loudest finds the peak in a part of them. The mixer's
 * time moves on only through Mix, so the tests don't depend on a sound card or a real clock, and
 * each Mix goes on where the last one ended.
 */
using Kiv.Engine.Sound;
using Xunit;

namespace Kiv.Engine.Tests.Sound;

public sealed class MixerTests
{
    private const int Rate = Mixer.Rate;
    private readonly Mixer _mixer = new();

    [Fact]
    public void A_sound_plays_from_its_delay_to_its_end_at_its_volume_and_side()
    {
        // The level of 0.5 at a volume of 0.5 gives 0.25, and a pan of 1 puts all of it on the
        // right. The sound lasts from 0.1 to 0.2 seconds.
        var source = Play(Tone(0.1f, level: 0.5f), source => (source.Volume, source.Pan) = (0.5f, 1), delay: 0.1f);
        Assert.True(source.IsPlaying);

        var heard = Mix(0.3f);
        Assert.Equal(0, Loudest(heard, 0, 0.099f, right: true));
        Assert.Equal(0.25f, Loudest(heard, 0.11f, 0.19f, right: true), 2);
        Assert.Equal(0, Loudest(heard, 0.11f, 0.19f, right: false));
        Assert.Equal(0, Loudest(heard, 0.201f, 0.3f, right: true));
        Assert.False(source.IsPlaying);
    }

    [Fact]
    public void Loops_go_on_without_a_gap_until_they_are_stopped()
    {
        var source = Play(Tone(0.05f, level: 0.5f), source => source.Loop = true);
        var heard = Mix(0.4f);
        // The tone lasts 0.05 seconds, so these steps cross its end several times. Each hundredth
        // of a second must reach the full level.
        for (var time = 0.02f; time < 0.38f; time += 0.01f)
            Assert.Equal(0.5f, Loudest(heard, time, time + 0.01f), 2);
        source.Stop();
        Assert.False(source.IsPlaying);
        // Starts 0.02 seconds in, which leaves room for a short fade after Stop.
        Assert.Equal(0, Loudest(Mix(0.1f), 0.02f, 0.1f));
    }

    [Fact]
    public void A_paused_or_disabled_source_is_silent_and_goes_on_where_it_was()
    {
        var source = Play(Tone(0.2f, level: 0.5f));
        Mix(0.1f);
        source.Pause();
        Assert.Equal(0, Loudest(Mix(1), 0.02f, 1));
        // A paused source still counts as playing.
        Assert.True(source.IsPlaying);
        source.Resume();
        source.Enabled = false;
        Assert.Equal(0, Loudest(Mix(1), 0.02f, 1));
        source.Enabled = true;
        Assert.Equal(0.5f, Loudest(Mix(0.05f), 0.02f, 0.05f), 2);
        // With 0.1 seconds heard before the pause and 0.05 after it, this goes beyond the tone's
        // 0.2 seconds. The two silent seconds don't count.
        Mix(0.1f);
        Assert.False(source.IsPlaying);
    }

    [Fact]
    public void Pitch_shortens_and_a_set_end_cuts()
    {
        // At double pitch, 0.4 seconds last only 0.2. So this one is still playing after 0.15
        // seconds and done after 0.25, while the other is cut at 0.1.
        var fast = Play(Tone(0.4f), source => source.Pitch = 2);
        var cut = Play(Tone(0.4f));
        cut.EndsAt = _mixer.Time + 0.1;
        Mix(0.15f);
        Assert.True(fast.IsPlaying);
        Assert.False(cut.IsPlaying);
        Mix(0.1f);
        Assert.False(fast.IsPlaying);
    }

    [Fact]
    public void Many_loud_sounds_stay_within_bounds()
    {
        for (var i = 0; i < 12; i++)
            Play(Tone(0.1f, level: 0.9f));
        // The twelve tones start together and would add up to 10.8. The result must stay below
        // 0.9, but still be loud.
        Assert.InRange(Loudest(Mix(0.05f), 0.01f, 0.05f), 0.8f, 0.89f);
    }

    [Fact]
    public void A_stopped_sound_fades_out_while_its_source_plays_the_next()
    {
        var source = Play(Tone(0.1f, level: 0.4f), source => (source.Loop, source.Volume) = (true, 0.5f));
        Mix(0.05f);
        source.Stop(fadeSeconds: 0.4f);
        Assert.False(source.IsPlaying);
        (source.Clip, source.Loop, source.Volume) = (Load(Tone(0.02f, level: 0.1f)), false, 1);
        source.Play();
        var heard = Mix(0.5f);
        // The old sound starts its fade at 0.4 * 0.5 = 0.2 and the new one adds 0.1. Near 0.2
        // seconds the new one is over and the old one is at half, which is 0.1. After 0.4 seconds
        // nothing is left.
        Assert.Equal(0.3f, Loudest(heard, 0, 0.015f), 1);
        Assert.Equal(0.1f, Loudest(heard, 0.19f, 0.21f), 2);
        Assert.Equal(0, Loudest(heard, 0.42f, 0.5f));
    }

    [Fact]
    public void A_loop_goes_on_with_its_other_take()
    {
        var (first, second) = (Load(Tone(0.1f, level: 0.2f)), Load(Tone(0.1f, level: 0.4f)));
        (first.Next, second.Next) = (second, first);
        new AudioSource(_mixer) { Clip = first, Loop = true }.Play();
        var heard = Mix(0.4f);
        // Each take lasts 0.1 seconds. The parts measured begin 0.01 after a change and end 0.01
        // before the next, so they hold one take only.
        Assert.Equal([0.2f, 0.4f, 0.2f, 0.4f], new[] { 0.01f, 0.11f, 0.21f, 0.31f }.Select(time => MathF.Round(Loudest(heard, time, time + 0.08f), 2)));
    }

    [Fact]
    public void Bent_sounds_keep_their_treble()
    {
        const double Frequency = 9000, Bend = 1.02;
        Play(Wav(0.2f, i => 0.5 * Math.Sin(2 * Math.PI * Frequency * i / Rate)), source => source.Pitch = (float)Bend);
        var heard = Mix(0.15f);
        // Multiplying by a sine and a cosine and joining both sums gives the strength of one
        // frequency, whatever its phase. Here it is 9000 * 1.02 = 9180 Hz.
        var (sine, cosine) = (0.0, 0.0);
        for (var i = Rate / 100; i < Rate / 10; i++)
        {
            // Measures only the expected frequency, not the false tones beside it.
            var angle = 2 * Math.PI * Frequency * Bend * i / Rate;
            sine += heard[2 * i] * Math.Sin(angle);
            cosine += heard[2 * i] * Math.Cos(angle);
        }
        // The sum runs over 0.09 seconds. Divided by half its number of samples, it gives the
        // amplitude, which was 0.5 in the file.
        Assert.InRange(Math.Sqrt(sine * sine + cosine * cosine) / (Rate * 0.09 / 2), 0.46, 0.51);
    }

    [Fact]
    public void Tools_see_what_is_heard()
    {
        var source = Play(Tone(1), source => source.Volume = 0.25f, delay: 0.1f);
        Mix(0.05f);
        // A source that still waits for its delay isn't listed.
        Assert.Empty(_mixer.Playing);
        Mix(0.1f);
        var playing = Assert.Single(_mixer.Playing);
        Assert.Equal((source.Clip, 0.25f), (playing.Clip, playing.Volume));
        Assert.Equal(0.1, playing.Started, 0.01);
        source.Stop();
        Mix(0.05f);
        Assert.Empty(_mixer.Playing);
    }

    [Fact]
    public void Without_a_device_sounds_end_with_the_host_s_time()
    {
        using var test = new TestHost();
        var source = test.Host.Sound.Play(Load(Tone(0.1f)));
        // Nobody calls Mix here, so the frames have to move the sound on. Four of them are 0.08
        // seconds and eight are 0.16, on either side of the tone's 0.1.
        test.Run(frames: 4);
        Assert.True(source.IsPlaying);
        test.Run(frames: 4);
        Assert.False(source.IsPlaying);
    }

    /// <summary>
    /// The settings are made before the source starts, so they hold from the first sample.
    /// </summary>
    private AudioSource Play(byte[] file, Action<AudioSource>? setUp = null, float delay = 0)
    {
        var source = new AudioSource(_mixer) { Clip = Load(file) };
        setUp?.Invoke(source);
        source.Play(delay);
        return source;
    }

    private static AudioClip Load(byte[] file)
    {
        var clip = new AudioClip("tone", () => file);
        clip.Load();
        // Waits until the clip is loaded, so the time that loading takes can't shift what a test
        // hears.
        Assert.True(SpinWait.SpinUntil(() => clip.IsLoaded, 5000));
        return clip;
    }

    /// <summary>
    /// Returns two samples for each moment, left and then right.
    /// </summary>
    private float[] Mix(float seconds)
    {
        var samples = new float[(int)(seconds * Rate) * 2];
        _mixer.Mix(samples);
        return samples;
    }

    private static float Loudest(float[] samples, float from, float to, bool right = false)
    {
        var loudest = 0f;
        // The time is cut to a whole moment before it is doubled, so the index starts on a left
        // sample, and one more makes it a right one. The end is left out, and a part without
        // samples gives 0.
        for (var i = (int)(from * Rate) * 2 + (right ? 1 : 0); i < Math.Min((int)(to * Rate) * 2, samples.Length); i += 2)
            loudest = Math.Max(loudest, Math.Abs(samples[i]));
        return loudest;
    }

    /// <summary>A WAV file with one channel of 440 Hz. It is a square wave, so that it is always at its full level.</summary>
    private static byte[] Tone(float seconds, float level = 0.5f) => Wav(seconds, i => i / 50 % 2 == 0 ? level : -level);

    /// <summary>
    /// The wave must stay within -1 and 1, because it is scaled to 16 bits. BinaryWriter writes as
    /// many bytes as the type of a value has, so the casts to short keep the header's fields at
    /// their right width.
    /// </summary>
    private static byte[] Wav(float seconds, Func<int, double> wave)
    {
        var count = (int)(seconds * Rate);
        using var file = new MemoryStream();
        using var writer = new BinaryWriter(file);
        writer.Write("RIFF"u8);
        // The size leaves out the first eight bytes: 36 more bytes of header, then two for each
        // sample.
        writer.Write(36 + count * 2);
        writer.Write("WAVEfmt "u8);
        writer.Write(16);
        writer.Write((short)1);
        writer.Write((short)1);
        writer.Write(Rate);
        writer.Write(Rate * 2);
        writer.Write((short)2);
        writer.Write((short)16);
        writer.Write("data"u8);
        writer.Write(count * 2);
        for (var i = 0; i < count; i++)
            writer.Write((short)(wave(i) * 32767));
        return file.ToArray();
    }
}
