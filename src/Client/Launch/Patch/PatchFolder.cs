using Kiv.Engine.Content.Packs;

namespace Kiv.Client.Launch;

/// <summary>
/// The downloaded files. Beside them lie the hash that each had when it came, the downloads that are half done, and a mark that all is there.
/// </summary>
internal sealed class PatchFolder(string root)
{
    public static PatchFolder OfUser => new(Path.Combine(Host.Current.UserFolder, "patch"));

    public string Files => Path.Combine(root, "files");

    public bool IsComplete
    {
        get => File.Exists(Path.Combine(root, "complete"));
        set
        {
            if (value)
                File.WriteAllText(Prepare(Path.Combine(root, "complete")), "");
            else if (IsComplete)
                File.Delete(Path.Combine(root, "complete"));
        }
    }

    /// <param name="verify">Reads the file; else its size and the noted hash are trusted.</param>
    public bool Has(PatchFile file, bool verify)
    {
        if (new FileInfo(PathOf(file)) is not { Exists: true } kept || kept.Length != file.Size || !File.Exists(NoteOf(file)))
            return false;
        return (verify ? PatchFile.HashOf(PathOf(file)) : File.ReadAllText(NoteOf(file))) == file.Sha256;
    }

    public long PartSize(PatchFile file) => new FileInfo(PartOf(file)) is { Exists: true } part && part.Length <= file.Size ? part.Length : 0;

    /// <summary>Open for the bytes from that place on.</summary>
    public FileStream OpenPart(PatchFile file, long from)
    {
        var part = new FileStream(Prepare(PartOf(file)), FileMode.OpenOrCreate, FileAccess.Write);
        part.SetLength(from);
        part.Position = from;
        return part;
    }

    /// <summary>Puts a finished download in its place; a damaged one is thrown away.</summary>
    public bool TryTakePart(PatchFile file)
    {
        if (PatchFile.HashOf(PartOf(file)) != file.Sha256)
        {
            File.Delete(PartOf(file));
            return false;
        }
        File.Move(PartOf(file), Prepare(PathOf(file)), overwrite: true);
        File.WriteAllText(Prepare(NoteOf(file)), file.Sha256);
        return true;
    }

    public void RemoveAllBut(IEnumerable<PatchFile> files)
    {
        var wanted = files.SelectMany(file => new[] { PathOf(file), NoteOf(file) }).Select(Path.GetFullPath).ToHashSet();
        foreach (var file in Directory.CreateDirectory(root).GetFiles("*", SearchOption.AllDirectories))
            if (!wanted.Contains(file.FullName))
                file.Delete();
    }

    private static string Prepare(string file)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        return file;
    }

    private string PathOf(PatchFile file) => Path.Combine(Files, file.Name);

    private string NoteOf(PatchFile file) => Path.Combine(root, "hashes", file.Name);

    // Named by its hash, so that the bytes of another version are never added to it.
    private string PartOf(PatchFile file) => Path.Combine(root, "parts", file.Sha256);
}
