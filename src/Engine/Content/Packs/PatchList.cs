using System.Security.Cryptography;

namespace Kiv.Engine.Content.Packs;

/// <summary>The files of a patch on a web server. They are in the same folder as this list.</summary>
public sealed record PatchList(PatchFile[] Files, PatchBuild? Build = null)
{
    public const string FileName = "patch.json";
}

/// <summary>The client versions for which the patch is meant, and the address of a newer client.</summary>
public sealed record PatchBuild(string MinVersion = "", string LatestVersion = "", string Url = "");

public sealed record PatchFile(string Name, long Size, string Sha256)
{
    /// <summary>Returns whether the name can't lead out of its folder, and whether the hash can be used as a file name.</summary>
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
