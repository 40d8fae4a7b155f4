using Kiv.Engine.Sound;
using Xunit;

namespace Kiv.Engine.Tests.Sound;

public sealed class VorbisSoundTests
{
    /// <summary>
    /// The file begins with a drum. After a jump back to 0 the decoder would skip its first
    /// samples, and at the end the decoder returns too many.
    /// </summary>
    [Fact]
    public void A_loop_has_its_exact_length_and_the_same_sound_each_time()
    {
        using var file = typeof(VorbisSoundTests).Assembly.GetManifestResourceStream("loop.ogg")!;
        var bytes = new byte[file.Length];
        file.ReadExactly(bytes);
        using var sound = new VorbisSound(bytes);

        var first = ReadAll(sound);
        Assert.Equal(57330 * 2, first.Length);
        Assert.Equal(57330f / 44100, SoundReader.Measure(bytes));
        for (var round = 0; round < 2; round++)
        {
            sound.Rewind();
            Assert.Equal(first, ReadAll(sound));
        }
    }

    private static float[] ReadAll(VorbisSound sound)
    {
        List<float> all = [];
        var part = new float[1000];
        while (sound.Read(part) is > 0 and var read)
            all.AddRange(part.AsSpan(0, read));
        return [.. all];
    }
}
