namespace Kiv.Forge;

/// <summary>
/// Stores results by generator and source hash in a user folder that all checkouts share, and copies them into a checkout.
/// </summary>
sealed class ResultStore(string root)
{
    private static readonly TimeSpan KeptUnused = TimeSpan.FromDays(14);

    private readonly Lock _installing = new();
    private readonly string _content = Path.Combine(root, "artifacts", "content");
    private readonly string _installed = Path.Combine(root, "artifacts", "forge");
    private readonly string _shared = Path.Combine(CacheFolder(), "kiv", "forge");

    /// <summary>
    /// Creates missing results and copies them into the checkout. Returns what was done, or null if everything was there already.
    /// </summary>
    public string? Bring(Generator generator)
    {
        var hash = generator.SourceHash(root);
        var list = Path.Combine(_installed, generator.Name + ".txt");
        var before = File.Exists(list) ? File.ReadAllLines(list) : [];
        if (before.FirstOrDefault() == hash && before.Skip(1).All(file => File.Exists(Path.Combine(_content, file))))
            return null;

        var results = Path.Combine(_shared, generator.Name, hash);
        var made = MakeIfMissing(generator, results);
        Directory.SetLastWriteTimeUtc(results, DateTime.UtcNow);
        lock (_installing)
            Install(results, before.Skip(1), hash, list);
        RemoveUnused(Path.Combine(_shared, generator.Name));
        return made ? "made" : "copied";
    }

    private bool MakeIfMissing(Generator generator, string results)
    {
        using var turn = WaitForTurn(results + ".lock");
        if (Directory.Exists(results))
            return false;
        if (generator.UnbuiltSource(root) is { } source)
            throw new InvalidOperationException($"{Path.GetRelativePath(root, source)} is newer than the forge: ./forge builds it first");
        Make(generator, results);
        return true;
    }

    // If several checkouts need the same result, they wait for the first one to create it.
    private static FileStream WaitForTurn(string lockFile)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(lockFile)!);
        while (true)
        {
            try
            {
                return new FileStream(lockFile, FileMode.OpenOrCreate, FileAccess.Write, FileShare.None);
            }
            catch (IOException) when (File.Exists(lockFile))
            {
                Thread.Sleep(200);
            }
        }
    }

    // Writes to a temporary folder and renames it at the end, so that a partial result is never mistaken for a complete one.
    private static void Make(Generator generator, string results)
    {
        var unfinished = $"{results}.{Environment.ProcessId}.tmp";
        Directory.CreateDirectory(unfinished);
        try
        {
            generator.Make(new ForgeContext(unfinished));
            Rename(unfinished, results);
        }
        finally
        {
            if (Directory.Exists(unfinished))
                Directory.Delete(unfinished, recursive: true);
        }
    }

    /// <summary>Tries several times, since a virus scanner may still read the new folder.</summary>
    private static void Rename(string unfinished, string results)
    {
        for (var triesLeft = 20; ; triesLeft--)
        {
            try
            {
                Directory.Move(unfinished, results);
                return;
            }
            catch (IOException) when (triesLeft > 0 && !Directory.Exists(results))
            {
                Thread.Sleep(100);
            }
        }
    }

    private void Install(string results, IEnumerable<string> before, string hash, string list)
    {
        var files = Directory.EnumerateFiles(results, "*", SearchOption.AllDirectories)
            .Select(file => Path.GetRelativePath(results, file)).Order(StringComparer.Ordinal).ToList();
        foreach (var file in files)
        {
            var target = Path.Combine(_content, file);
            Directory.CreateDirectory(Path.GetDirectoryName(target)!);
            File.Copy(Path.Combine(results, file), target, overwrite: true);
        }
        var dropped = before.Except(files).ToList();
        Directory.CreateDirectory(_installed);
        File.WriteAllLines(list, [hash, .. files]);
        // Keeps files that another generator makes now.
        foreach (var gone in dropped.Except(Directory.EnumerateFiles(_installed).SelectMany(File.ReadAllLines)))
            File.Delete(Path.Combine(_content, gone));
    }

    private static void RemoveUnused(string folder)
    {
        foreach (var old in Directory.EnumerateDirectories(folder).Where(old => DateTime.UtcNow - Directory.GetLastWriteTimeUtc(old) > KeptUnused))
        {
            Directory.Delete(old, recursive: true);
            File.Delete(old + ".lock");
        }
    }

    private static string CacheFolder()
    {
        var home = Environment.GetFolderPath(Environment.SpecialFolder.UserProfile);
        return OperatingSystem.IsWindows() ? Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData)
            : OperatingSystem.IsMacOS() ? Path.Combine(home, "Library", "Caches")
            : Environment.GetEnvironmentVariable("XDG_CACHE_HOME") is { Length: > 0 } named ? named
            : Path.Combine(home, ".cache");
    }
}
