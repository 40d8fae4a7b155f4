/*
 * Plays a short tune on the sound device and draws the same tune as a wave. Bell generates a WAV
 * file in memory, which becomes the one clip that all notes share. Play schedules the notes on
 * whatever sources it is given: Sound passes the device's sources, while Record passes sources of
 * a private mixer and collects the result in a buffer. DrawWave turns that buffer into bars, so
 * the picture comes from the same notes and settings as the sound.
 */
using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Engine.Scene;
using Kiv.Engine.Sound;
using Kiv.Engine.Text;

namespace Kiv.Lab.Engine;

internal static class SoundScenes
{
    private const int Rate = Mixer.Rate;

    /// <summary>Plays a small tune that moves from left to right, and shows its wave.</summary>
    [LabScene("Engine/Sound")]
    private static void Sound(Host host)
    {
        var camera = new SceneObject("Camera").Add<Camera>();
        camera.Background = Color.Parse("#2B2F6B");
        camera.Height = 10;
        camera.LeastWidth = 16f;
        Write("Eight bells from left to right", 0, 3.9f);
        Write("left", -7.3f, 2.9f);
        Write("right", -7.2f, -0.5f);

        var bell = new AudioClip("bell", Bell);
        Play(host.Sound.CreateSource, bell);
        DrawWave(Record(bell));
    }

    private static void Write(string text, float x, float y)
    {
        var renderer = new SceneObject("Text").Add<TextRenderer>();
        renderer.Text = text;
        renderer.Transform.Position = new Vector3(x, y, 0);
    }

    private static void Play(Func<AudioSource> createSource, AudioClip bell)
    {
        int[] tune = [0, 4, 7, 12, 7, 12, 16, 24];
        for (var i = 0; i < tune.Length; i++)
        {
            var source = createSource();
            (source.Clip, source.Volume, source.Pitch, source.Pan) = (bell, 0.6f, MathF.Pow(2, tune[i] / 12f), i / 3.5f - 1);
            source.Play(delay: i * 0.25f);
        }
    }

    /// <summary>Plays the tune again into a buffer instead of the sound device.</summary>
    private static float[] Record(AudioClip bell)
    {
        // The clip may still be loading, and the mix below is made in one go, so this waits for
        // it. After five seconds it goes on even if the clip isn't ready.
        SpinWait.SpinUntil(() => bell.IsLoaded, 5000);
        var mixer = new Mixer();
        Play(() => new AudioSource(mixer), bell);
        // Room for three seconds of two channels. The last note starts after 7 * 0.25 = 1.75
        // seconds, so the whole tune fits.
        var samples = new float[Rate * 2 * 3];
        mixer.Mix(samples);
        return samples;
    }

    private static void DrawWave(float[] samples)
    {
        const int Columns = 240;
        var white = new Sprite(Pictures.Panel(8, "#FFFFFF", "#FFFFFF"));
        for (var column = 0; column < Columns; column++)
            for (var side = 0; side < 2; side++)
            {
                var loudest = 0.01f;
                // Left and right samples alternate, so half the length is the number of moments.
                // Each column covers 1/240 of them, or 1/80 of a second, and shows the loudest
                // sample of one channel. The starting value of 0.01 keeps a thin line visible in
                // silence.
                for (var i = column * (samples.Length / 2 / Columns); i < (column + 1) * (samples.Length / 2 / Columns); i++)
                    loudest = Math.Max(loudest, Math.Abs(samples[2 * i + side]));
                var bar = new SceneObject("Bar").Add<SpriteRenderer>();
                bar.Sprite = white;
                bar.Size = new Vector2(0.05f, loudest * 3.5f);
                bar.Color = Color.Parse(side == 0 ? "#8FE0FF" : "#FFC24B");
                bar.Transform.Position = new Vector3(-7.5f + column * 15f / Columns, side == 0 ? 1.4f : -2, 0);
            }
    }

    private static byte[] Bell()
    {
        const int Count = Rate * 4 / 5;
        using var file = new MemoryStream();
        using var writer = new BinaryWriter(file);
        // The u8 literals write bare bytes. Writing a string would put its length in front and
        // break the header.
        writer.Write("RIFF"u8);
        writer.Write(36 + Count * 2);
        writer.Write("WAVEfmt "u8);
        writer.Write(16);
        // Two 16-bit fields in one little-endian number: format 1 (PCM) in the low half and one
        // channel in the high half. The later 0x00100002 likewise holds 2 bytes per sample and 16
        // bits.
        writer.Write(0x00010001);
        writer.Write(Rate);
        writer.Write(Rate * 2);
        writer.Write(0x00100002);
        writer.Write("data"u8);
        writer.Write(Count * 2);
        for (var i = 0; i < Count; i++)
        {
            var time = i / (float)Rate;
            var wave = MathF.Sin(time * MathF.Tau * 392) + 0.4f * MathF.Sin(time * MathF.Tau * 784 * 1.003f) + 0.2f * MathF.Sin(time * MathF.Tau * 1960);
            // Dividing by 1.6, the sum of the three strengths, keeps the wave within -1 to 1, so
            // 32000 can't overflow a short. The exponential lets the bell die away, and the factor
            // time * 500 fades it in over 2 milliseconds to avoid a click.
            writer.Write((short)(wave / 1.6f * MathF.Exp(-5 * time) * Math.Min(1, time * 500) * 32000));
        }
        return file.ToArray();
    }
}
