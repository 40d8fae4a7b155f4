using System.Text.Json;
using System.Text.Json.Serialization;

namespace Kiv.Client.Platform;

/// <summary>What the platform of this computer remembers. It holds the accounts' secrets, so only its owner may read the file.</summary>
internal sealed class PlatformFile
{
    /// <summary>What another version of the game has added is passed over. It is no damage.</summary>
    private static readonly JsonSerializerOptions Options =
        new(JsonSerializerOptions.Strict) { UnmappedMemberHandling = JsonUnmappedMemberHandling.Skip };

    public List<LocalAccount> Accounts { get; init; } = [];

    /// <summary>The serial number of the account that is logged in; 0 for none.</summary>
    public long Current { get; set; }

    public bool AllowsAds { get; set; } = true;
    public bool AllowsNightPushes { get; set; } = true;

    private static string Place => Path.Combine(Host.Current.UserFolder, "accounts.json");

    /// <summary>For another thread, before the first read, which is slow.</summary>
    public static void Rehearse() => JsonSerializer.Deserialize<PlatformFile>("{}", Options);

    /// <summary>A damaged file is put aside, and the copy beside it taken: a lost secret is a lost account.</summary>
    public static PlatformFile Read() => Read(Place) ?? Read(Place + ".copy") ?? new PlatformFile();

    public void Save()
    {
        Directory.CreateDirectory(Host.Current.UserFolder);
        // A second game on this folder may have made an account since; none is ever removed.
        Accounts.AddRange([.. Read().Accounts.ExceptBy(Accounts.Select(static known => known.Serial), static stored => stored.Serial)]);
        Write(Place);
        Write(Place + ".copy");
    }

    private static PlatformFile? Read(string file)
    {
        try
        {
            return File.Exists(file) ? JsonSerializer.Deserialize<PlatformFile>(File.ReadAllBytes(file), Options) : null;
        }
        catch (JsonException error)
        {
            File.Move(file, file + ".damaged", overwrite: true);
            Debug.LogWarning($"{file} can't be read and was kept as '{Path.GetFileName(file)}.damaged': {error.Message}");
            return null;
        }
    }

    private void Write(string file)
    {
        var options = new FileStreamOptions { Mode = FileMode.Create, Access = FileAccess.Write };
        if (!OperatingSystem.IsWindows())
            options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        using (var stream = new FileStream(file + ".new", options))
        {
            JsonSerializer.Serialize(stream, this);
            // Or a power cut could empty the file and its copy, while the server keeps the account.
            stream.Flush(flushToDisk: true);
        }
        File.Move(file + ".new", file, overwrite: true);
    }
}

internal sealed record LocalAccount(long Serial, string Secret)
{
    /// <summary>Empty until the player has signed up with it.</summary>
    public string Name { get; set; } = "";

    public bool IsDeleted { get; set; }

    /// <summary>Payments that no server has taken yet.</summary>
    public List<OpenReceipt> Receipts { get; init; } = [];
}

internal sealed record OpenReceipt(string ProductId, string Receipt, string Payload);
