/*
 * Runs the forge from the command line: it makes generated content, draws contact sheets or packs
 * a folder as a patch. The arguments choose between Pack and Run, and Run applies one piece of
 * work to the chosen generators in parallel. The root is looked up first, so even packing needs a
 * current directory within the repository. The exit code is 0 on success and 1 if a name or folder
 * is unknown or a generator failed.
 */
using System.Diagnostics;
using Kiv.Engine.Content;
using Kiv.Engine.Content.Packs;
using Kiv.Forge;

const string Usage = """
    ./forge               makes everything that is missing
    ./forge NAME...       these generators only
    ./forge sheet [NAME]  contact sheets, into artifacts/sheets
    ./forge pack FOLDER OUTPUT [--plain]  packs a folder of content as a patch, to be put on a web server
    """;

var root = FindRoot();
// The first matching pattern wins. "pack" with fewer than two further arguments falls through to
// Run and is treated as a generator's name.
return args switch
{
    ["pack", var folder, var output, .. var options] => Pack(folder, output, options),
    ["sheet", .. var names] => Run(Generator.Sheets, names, DrawSheet),
    _ => Run(Generator.All, args, new ResultStore(root).Bring),
};

int Run(IReadOnlyList<Generator> all, string[] names, Func<Generator, string?> work)
{
    // Checked before any work starts, so a mistyped name leaves nothing half done.
    if (names.Except(all.Select(one => one.Name)).FirstOrDefault() is { } unknown)
    {
        Console.Error.WriteLine($"{unknown}: no such name. Known: {string.Join(", ", all.Select(one => one.Name))}\n{Usage}");
        return 1;
    }
    var chosen = all.Where(one => names.Length == 0 || names.Contains(one.Name)).ToList();
    var ready = 0;
    var failed = 0;
    Parallel.ForEach(chosen, one =>
    {
        var start = Stopwatch.GetTimestamp();
        try
        {
            var done = work(one);
            // Counts results that were there already too, though null prints nothing, so the
            // printed numbers can skip.
            var count = Interlocked.Increment(ref ready);
            if (done != null)
                Console.WriteLine($"{count} of {chosen.Count}: {one.Name} {done} in {Stopwatch.GetElapsedTime(start).TotalSeconds:0.0} s");
        }
        catch (Exception error)
        {
            // Caught here so that one failing generator does not stop the others; it only turns
            // the exit code to 1.
            Console.Error.WriteLine($"{one.Name}: {error}");
            Interlocked.Increment(ref failed);
        }
    });
    return failed == 0 ? 0 : 1;
}

int Pack(string folder, string output, string[] options)
{
    if (!Directory.Exists(folder))
    {
        Console.Error.WriteLine($"There is no folder '{folder}'.");
        return 1;
    }
    PackWriter.Write(folder, output, options is ["--plain"] ? null : PatchSecret.Of(Resources.OfProgram()), revision: CountCommits());
    Console.WriteLine($"The host entry's PatchUrl is the address of {Path.Combine(output, PatchList.FileName)}");
    return 0;
}

// The number of a build is the number of its commits, as in the game's own version label. Without git it is 0.
int CountCommits()
{
    try
    {
        using var git = Process.Start(new ProcessStartInfo("git", ["rev-list", "--count", "HEAD"]) { WorkingDirectory = root, RedirectStandardOutput = true })!;
        // Reading to the end waits for git to close its output. If git prints no number, parsing
        // fails and gives 0.
        return int.TryParse(git.StandardOutput.ReadToEnd(), out var count) ? count : 0;
    }
    catch (System.ComponentModel.Win32Exception)
    {
        return 0;
    }
}

string DrawSheet(Generator sheet)
{
    sheet.Make(new ForgeContext(Path.Combine(root, "artifacts", "sheets")));
    return "drawn";
}

static string FindRoot()
{
    // GetDirectoryName returns null above the topmost folder, which ends the search.
    for (var folder = Environment.CurrentDirectory; folder != null; folder = Path.GetDirectoryName(folder))
        if (File.Exists(Path.Combine(folder, "Kiv.slnx")))
            return folder;
    throw new DirectoryNotFoundException("Run the forge inside the repository: no Kiv.slnx in this folder or above");
}
