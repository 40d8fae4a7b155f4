namespace Kiv.Client.Platform;

/// <summary>Writes small files that contain the secrets of accounts. A player who loses the secret loses the account, so each file has a copy.</summary>
internal static class LastingFile
{
    public static string CopyOf(string file) => file + ".copy";

    /// <summary>Writes the file and its copy. Only the owner of this user account of the computer may read them.</summary>
    public static void Write(string file, byte[] bytes)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        WriteOne(file, bytes);
        WriteOne(CopyOf(file), bytes);
    }

    private static void WriteOne(string file, byte[] bytes)
    {
        var options = new FileStreamOptions { Mode = FileMode.Create, Access = FileAccess.Write };
        if (!OperatingSystem.IsWindows())
            options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        using (var stream = new FileStream(file + ".new", options))
        {
            stream.Write(bytes);
            // Write to the disk at once. Otherwise a power cut could empty the file and its copy, and the player would lose the account.
            stream.Flush(flushToDisk: true);
        }
        File.Move(file + ".new", file, overwrite: true);
    }
}
