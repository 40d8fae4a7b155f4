using System.Globalization;
using System.Text;

namespace Kiv.Forge.Sound;

/// <summary>
/// Measures all sounds: length, loudness, how much of the loudness is lost on a laptop, peak, and silence at the beginning. For loops it
/// also compares the step at the seam with those inside the sound.
/// </summary>
static class SoundSheet
{
    /// <summary>Small loudspeakers can't play frequencies below this one, in Hertz.</summary>
    const double LowestOfLaptops = 200;

    [Sheet("sounds")]
    static void Measure(ForgeContext context)
    {
        var instruments = Recipe.Read(SoundArt.Text("instruments"));
        var music = SoundArt.Scores().AsParallel().AsOrdered()
            .Select(score => Describe(score.Name + SoundArt.TakeSuffix(score.Take), Renderer.Music(score, instruments), score.Loops));
        var effects = Recipe.Read(SoundArt.Text("effects")).Values.AsParallel().AsOrdered()
            .Select(effect => Describe(effect.Name, Renderer.Effect(effect, 0), loops: false));
        var voices = SoundArt.Voices().AsParallel().AsOrdered()
            .Select(clip => Describe(clip.Name, Babble.Speak(clip.Speaker, clip.Syllables, 0), loops: false));
        var cries = Cries.All().AsParallel().AsOrdered().Select(clip => Describe(clip.Name, Cries.Cry(clip.Hero, clip.Tune, 0), loops: false));
        context.WriteText("sounds.txt", new StringBuilder()
            .AppendLine($"{"",-18}{"seconds",9}{"LUFS",8}{"laptop",8}{"peak dB",9}{"wait ms",9}{"seam",8}{"inside",8}")
            .AppendJoin('\n', music.Concat(effects).Concat(voices).Concat(cries)).AppendLine().ToString());
    }

    static string Describe(string name, Mix mix, bool loops)
    {
        // Effects are compared by the loudness of their loudest tenth of a second.
        double window = mix.Samples > 3 * Mix.Rate ? 0 : 0.1, loudness = mix.Loudness(window), peak = 20 * Math.Log10(mix.TruePeak());
        double lost = WithoutLows(mix).Loudness(window) - loudness, wait = 1000.0 * FirstHeard(mix) / Mix.Rate;
        var line = string.Create(CultureInfo.InvariantCulture,
            $"{name,-18}{(double)mix.Samples / Mix.Rate,9:0.00}{loudness,8:0.0}{lost,8:0.0}{peak,9:0.0}{wait,9:0}");
        if (!loops)
            return line;
        double inside = 0;
        for (int i = 1; i < mix.Samples; i++)
            inside = Math.Max(inside, Math.Abs(mix.Left[i] - mix.Left[i - 1]));
        return line + string.Create(CultureInfo.InvariantCulture, $"{Math.Abs(mix.Left[0] - mix.Left[^1]),8:0.000}{inside,8:0.000}");
    }

    static Mix WithoutLows(Mix mix)
    {
        var heard = new Mix((mix.Samples + 0.5) / Mix.Rate);
        foreach (var (from, to) in new[] { (mix.Left, heard.Left), (mix.Right, heard.Right) })
        {
            StateFilter first = new(FilterKind.Hp, 0.54), second = new(FilterKind.Hp, 1.31);
            first.Tune(LowestOfLaptops);
            second.Tune(LowestOfLaptops);
            for (int i = 0; i < to.Length; i++)
                to[i] = (float)second.Pass(first.Pass(from[i]));
        }
        return heard;
    }

    static int FirstHeard(Mix mix)
    {
        double audible = mix.Peak * 0.01;
        return Array.FindIndex(mix.Left, value => Math.Abs(value) > audible);
    }
}
