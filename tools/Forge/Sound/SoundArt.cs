/*
 * Turns embedded texts and the clips of Cries into the game's audio files, and into the JSON table
 * that lists them. Four forge methods render their clips in parallel and write one file per take,
 * while MakeTable walks the same lists without rendering anything. Files and table are linked by
 * clip names and folders alone, so a change to either has to be made on both sides. Scores, Voices
 * and Text keep no state and read the resources anew each time they are used.
 */
namespace Kiv.Forge.Sound;

/// <summary>Makes all music and effects, and the table with the names by which the game plays them.</summary>
static class SoundArt
{
    [Forge("music")]
    static void MakeMusic(ForgeContext context)
    {
        var instruments = Recipe.Read(Text("instruments"));
        // The instruments are read once and used by several threads at the same time, so rendering
        // must not change them.
        Parallel.ForEach(Scores(), score =>
        {
            using var file = context.Create($"sounds/music/{score.Name}{TakeSuffix(score.Take)}.ogg");
            SoundFiles.WriteOgg(file, Renderer.Music(score, instruments));
        });
    }

    [Forge("effects")]
    static void MakeEffects(ForgeContext context)
    {
        Parallel.ForEach(Recipe.Read(Text("effects")).Values, effect =>
        {
            // An effect without a takes setting gets three files: name.wav, name_2.wav and
            // name_3.wav.
            for (int take = 0; take < (int)effect.Get("takes", 3); take++)
            {
                using var file = context.Create($"sounds/effects/{effect.Name}{TakeSuffix(take)}.wav");
                SoundFiles.WriteWav(file, Renderer.Effect(effect, take));
            }
        });
    }

    [Forge("voices")]
    static void MakeVoices(ForgeContext context)
    {
        Parallel.ForEach(Voices(), clip =>
        {
            for (int take = 0; take < Babble.Takes; take++)
            {
                using var file = context.Create($"sounds/voices/{clip.Name}{TakeSuffix(take)}.wav");
                SoundFiles.WriteWav(file, Babble.Speak(clip.Speaker, clip.Syllables, take));
            }
        });
    }

    [Forge("cries")]
    static void MakeCries(ForgeContext context)
    {
        Parallel.ForEach(Cries.All(), clip =>
        {
            for (int take = 0; take < Cries.Takes; take++)
            {
                using var file = context.Create($"sounds/voices/{clip.Name}{TakeSuffix(take)}.wav");
                SoundFiles.WriteWav(file, Cries.Cry(clip.Hero, clip.Tune, take));
            }
        });
    }

    /// <summary>Makes the table of sounds from the same list, so that the names always fit.</summary>
    [Forge("soundtable")]
    static void MakeTable(ForgeContext context)
    {
        // Further takes of a score share its name, so they are left out here: ToDictionary throws
        // on a duplicate key. For the same reason an effect, a score, a voice and a cry can't have
        // the same name.
        var files = Recipe.Read(Text("effects")).Keys.Select(name => new TableRow(name, $"Sounds/Effects/{name}"))
            .Concat(Scores().Where(score => score.Take == 0)
                .Select(score => new TableRow(score.Name, $"Sounds/Music/{score.Name}", score.Loops ? "BGM" : Once)))
            .Concat(Voices().Select(clip => clip.Name).Concat(Cries.All().Select(clip => clip.Name))
                .Select(name => new TableRow(name, $"Sounds/Voices/{name}", Package: "VOICES")))
            .ToDictionary(sound => sound.Name);
        var rows = files.Values.ToList();
        foreach (var line in Text("clips").Split('\n').Where(line => line.Contains('=')))
        {
            // The line "pop = click tap" adds the rows click and tap with the file of pop. TrimEnd
            // also removes a carriage return, which would otherwise stick to the last name.
            var (sound, names) = (line[..line.IndexOf('=')].Trim(), line[(line.IndexOf('=') + 1)..].TrimEnd());
            // Aliases go into rows but not into files, so an alias can't be the source of another
            // one. A sound that is missing from files throws.
            rows.AddRange(names.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(name => files[sound] with { Name = name }));
        }
        var json = rows.Select(row => $$"""  { "_clipName": "{{row.Name}}", "_filePath": "{{row.File}}", "_packages": ["{{row.Package}}"], "_time": "{{row.Time}}" }""");
        context.WriteText("tables/json/resourcepathsoundclips/forge.json", $"[\n{string.Join(",\n", json)}\n]\n");
    }

    /// <summary>How often an effect plays, in the table's notation.</summary>
    const string Once = "1/번";

    /// <param name="Package">The game loads GLOBAL at its start. It loads other sounds when they are first played.</param>
    sealed record TableRow(string Name, string File, string Time = Once, string Package = "GLOBAL");

    /// <summary>
    /// The resource "Sound/scores/x.txt" is read as Text("scores/x") and passed on under the name
    /// "x". One text may hold several scores.
    /// </summary>
    public static IEnumerable<Score> Scores() =>
        typeof(SoundArt).Assembly.GetManifestResourceNames().Where(name => name.StartsWith("Sound/scores/", StringComparison.Ordinal))
            .SelectMany(name => ScoreReader.Read(Path.GetFileNameWithoutExtension(name), Text(name["Sound/".Length..^".txt".Length])));

    /// <summary>The clips of all speakers, numbered by length. The shortest one is "voice-pemmo-1", for example.</summary>
    public static IEnumerable<(string Name, Recipe Speaker, int Syllables)> Voices() =>
        from speaker in Recipe.Read(Text("voices")).Values
        from length in Babble.Lengths.Index()
        select ($"voice-{speaker.Name}-{length.Index + 1}", speaker, length.Item);

    public static string TakeSuffix(int take) => take == 0 ? "" : $"_{take + 1}";

    public static string Text(string name)
    {
        using var stream = typeof(SoundArt).Assembly.GetManifestResourceStream($"Sound/{name}.txt")
            ?? throw new FileNotFoundException($"{name}.txt is no part of the forge");
        using var reader = new StreamReader(stream);
        return reader.ReadToEnd();
    }
}
