using System.Security.Cryptography;

namespace Kiv.Engine.Content.Packs;

/// <summary>What a web server offers as a patch. The files lie beside the list, under their names.</summary>
public sealed record PatchList(PatchFile[] Files, PatchBuild? Build = null)
{
    public const string FileName = "patch.json";
}

/// <summary>Which clients the patch is for, and where to get a newer one.</summary>
public sealed record PatchBuild(string MinVersion = "", string LatestVersion = "", string Url = "");

public sealed record PatchFile(string Name, long Size, string Sha256)
{
    /// <summary>The name stays inside the folder it is joined to, and the hash can serve as a file's name.</summary>
    public bool IsSound() =>
        Size >= 0 && Sha256.Length == 64 && Sha256.All(char.IsAsciiHexDigitLower)
        && Name.Split('/').All(static part =>
            part is [not '.', ..] && part.All(static letter => char.IsAsciiLetterOrDigit(letter) || letter is '.' or '-' or '_'));

    public static string HashOf(string file)
    {
        using var stream = File.OpenRead(file);
        return Convert.ToHexStringLower(SHA256.HashData(stream));
    }
}
