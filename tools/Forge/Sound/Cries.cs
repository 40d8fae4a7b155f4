namespace Kiv.Forge.Sound;

/// <summary>The heroes' cries. All greet, laugh and sigh to the same tunes, but each has their own voice and vowels.</summary>
static class Cries
{
    public const int Takes = 2;

    /// <summary>
    /// The loudness of the loudest tenth of a second, in LUFS. Cries are a little softer than speech,
    /// since several heroes may cry out at the same time.
    /// </summary>
    const double Loudness = -16;

    /// <summary>How many semitones each further take is higher.</summary>
    const double TakeStep = 0.8;

    /// <summary>All clips with their names, such as "emo_laugh_tiko".</summary>
    public static IEnumerable<(string Name, Recipe Hero, string[] Tune)> All()
    {
        var heroes = Recipe.Read(SoundArt.Text("heroes")).Values;
        return from line in SoundArt.Text("cries").Split('\n')
               where line.Contains('=')
               let parts = line.Split('=', StringSplitOptions.TrimEntries)
               from hero in heroes
               select ($"emo_{parts[0]}_{hero.Name}", hero, parts[1].Split(' ', StringSplitOptions.RemoveEmptyEntries));
    }

    public static Mix Cry(Recipe hero, string[] tune, int take)
    {
        var throat = new Throat(hero);
        var vowels = hero.GetText("vowels", "a");
        double time = 0.01, pitch = hero.Get("pitch", 300) * Numbers.Semitones(TakeStep * take), lilt = hero.Get("lilt", 1);
        var said = new List<Syllable>();
        foreach (var (i, note) in tune.Index())
        {
            var (height, length, slide) = Numbers.List(note, '/') is [var first, var second, var third] ? (first, second / 1000 / hero.Get("pace", 1), third)
                : throw new FormatException($"a syllable is semitones/milliseconds/slide, not: {note}");
            said.Add(new(time, length, pitch * Numbers.Semitones(lilt * height), throat.Shape(vowels[(i + take) % vowels.Length]), lilt * slide));
            time += length;
        }
        return throat.Say(said, Loudness, new Random(take * 977 + hero.Name[0]));
    }
}
