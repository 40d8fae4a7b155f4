using Kiv.Engine.Content.Packs;

namespace Kiv.Client.Launch;

/// <summary>
/// The folder of the downloaded files. It also contains each file's hash, unfinished downloads, and a mark that the patch is complete.
/// </summary>
internal sealed class PatchFolder(string root)
{
    public static PatchFolder OfUser => Of(Host.Current.UserFolder);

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

    public static PatchFolder Of(string userFolder) => new(Path.Combine(userFolder, "patch"));

    /// <param name="verify">True reads the whole file. False trusts its size and the stored hash.</param>
    public bool Has(PatchFile file, bool verify)
    {
        if (new FileInfo(PathOf(file)) is not { Exists: true } kept || kept.Length != file.Size || !File.Exists(NoteOf(file)))
            return false;
        return (verify ? PatchFile.HashOf(PathOf(file)) : File.ReadAllText(NoteOf(file))) == file.Sha256;
    }

    public long PartSize(PatchFile file) => new FileInfo(PartOf(file)) is { Exists: true } part && part.Length <= file.Size ? part.Length : 0;

    /// <summary>Opens the unfinished download to write the bytes from this position on.</summary>
    public FileStream OpenPart(PatchFile file, long from)
    {
        var part = new FileStream(Prepare(PartOf(file)), FileMode.OpenOrCreate, FileAccess.Write);
        part.SetLength(from);
        part.Position = from;
        return part;
    }

    /// <summary>Moves a finished download to its place, or deletes it if it is damaged.</summary>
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

    // The unfinished download. Its name is the file's hash, so that bytes of different versions never mix.
    private string PartOf(PatchFile file) => Path.Combine(root, "parts", file.Sha256);
}
