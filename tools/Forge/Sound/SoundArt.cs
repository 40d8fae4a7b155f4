namespace Kiv.Forge.Sound;

/// <summary>All music and effects, and the table that gives them the names by which the game plays them.</summary>
static class SoundArt
{
    [Forge("music")]
    static void MakeMusic(ForgeContext context)
    {
        var instruments = Recipe.Read(Text("instruments"));
        Parallel.ForEach(Scores(), score =>
        {
            using var file = context.Create($"sounds/music/{score.Name}.ogg");
            SoundFiles.WriteOgg(file, Renderer.Music(score, instruments));
        });
    }

    [Forge("effects")]
    static void MakeEffects(ForgeContext context)
    {
        Parallel.ForEach(Recipe.Read(Text("effects")).Values, effect =>
        {
            for (int take = 0; take < (int)effect.Get("takes", 3); take++)
            {
                using var file = context.Create($"sounds/effects/{effect.Name}{(take == 0 ? "" : $"_{take + 1}")}.wav");
                SoundFiles.WriteWav(file, Renderer.Effect(effect, take));
            }
        });
    }

    /// <summary>The table of sounds, so that names can't drift.</summary>
    [Forge("soundtable")]
    static void MakeTable(ForgeContext context)
    {
        var files = Recipe.Read(Text("effects")).Keys.Select(name => (Name: name, File: $"Sounds/Effects/{name}", Time: Once))
            .Concat(Scores().Select(score => (score.Name, File: $"Sounds/Music/{score.Name}", Time: score.Loops ? "BGM" : Once)))
            .ToDictionary(sound => sound.Name);
        var rows = files.Values.ToList();
        foreach (var line in Text("clips").Split('\n').Where(line => line.Contains('=')))
        {
            var (sound, names) = (line[..line.IndexOf('=')].Trim(), line[(line.IndexOf('=') + 1)..]);
            rows.AddRange(names.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(name => files[sound] with { Name = name }));
        }
        var json = rows.Select(row => $$"""  { "_clipName": "{{row.Name}}", "_filePath": "{{row.File}}", "_packages": ["GLOBAL"], "_time": "{{row.Time}}" }""");
        context.WriteText("tables/json/resourcepathsoundclips/forge.json", $"[\n{string.Join(",\n", json)}\n]\n");
    }

    /// <summary>How often an effect plays, in the words of the table.</summary>
    const string Once = "1/번";

    public static IEnumerable<Score> Scores() =>
        typeof(SoundArt).Assembly.GetManifestResourceNames().Where(name => name.StartsWith("Sound/scores/", StringComparison.Ordinal))
            .Select(name => ScoreReader.Read(Path.GetFileNameWithoutExtension(name), Text(name["Sound/".Length..^".txt".Length])));

    public static string Text(string name)
    {
        using var stream = typeof(SoundArt).Assembly.GetManifestResourceStream($"Sound/{name}.txt")
            ?? throw new FileNotFoundException($"{name}.txt is no part of the forge");
        using var reader = new StreamReader(stream);
        return reader.ReadToEnd();
    }
}
