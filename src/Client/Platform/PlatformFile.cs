using System.Text.Json;
using System.Text.Json.Serialization;

namespace Kiv.Client.Platform;

/// <summary>The file in which the local platform stores its accounts. It contains their secrets, so only its owner may read it.</summary>
internal sealed class PlatformFile
{
    /// <summary>Properties that this version doesn't know are skipped, because another version of the game may have written them.</summary>
    private static readonly JsonSerializerOptions Options =
        new(JsonSerializerOptions.Strict) { UnmappedMemberHandling = JsonUnmappedMemberHandling.Skip };

    public List<LocalAccount> Accounts { get; init; } = [];

    /// <summary>The serial number of the account that is logged in; 0 if there is none.</summary>
    public long Current { get; set; }

    public bool AllowsAds { get; set; } = true;
    public bool AllowsNightPushes { get; set; } = true;

    private static string Place => Path.Combine(Host.Current.UserFolder, "accounts.json");

    /// <summary>Runs the slow first read in advance. Called on another thread.</summary>
    public static void Rehearse() => JsonSerializer.Deserialize<PlatformFile>("{}", Options);

    /// <summary>Reads the file. If it is damaged, reads its copy, because a player who loses the secret loses the account.</summary>
    public static PlatformFile Read() => Read(Place) ?? Read(LastingFile.CopyOf(Place)) ?? new PlatformFile();

    public void Save()
    {
        // Another running copy of the game may have added accounts to the file. Keep them; accounts are never removed.
        Update();
        Accounts.AddRange([.. Read().Accounts.ExceptBy(Accounts.Select(static known => known.Serial), static stored => stored.Serial)]);
        LastingFile.Write(Place, JsonSerializer.SerializeToUtf8Bytes(this));
    }

    /// <summary>Takes over the players who have signed up in another running copy of the game.</summary>
    public void Update()
    {
        foreach (var stored in Read().Accounts.Where(static account => account.Name != ""))
        {
            if (Accounts.Find(known => known.Serial == stored.Serial) is not { } known)
                Accounts.Add(stored);
            else if (known.Name == "")
                known.Name = stored.Name;
        }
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
}

internal sealed record LocalAccount(long Serial, string Secret)
{
    /// <summary>The player's name; empty until the player has signed up.</summary>
    public string Name { get; set; } = "";

    public bool IsDeleted { get; set; }

    /// <summary>Payments that no server has accepted yet.</summary>
    public List<OpenReceipt> Receipts { get; init; } = [];
}

internal sealed record OpenReceipt(string ProductId, string Receipt, string Payload);
