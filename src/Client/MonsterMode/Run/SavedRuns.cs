using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using Kiv.Simulation.MonsterMode;

namespace Kiv.Client.MonsterMode;

/// <summary>What this device keeps of an account's runs: the one under way, and how far the best one got. Both open on this device only.</summary>
public static class SavedRuns
{
    private const string RunTag = "::ENB64_V1::";
    private const string RecordTag = "::ENB64_P_V1::";

    // Changing it loses all saved runs.
    private const string Salt = "Bring a bucket, bring a spade, and mind the crabs beneath the shade; the tide comes in, the tide goes out, " +
        "and no one knows what it's about, or ever will...";

    public static string GetSaveFileID(string? userID) => $"MMGameContext::{Hash(userID)}";

    /// <summary>Null when there is none, or it can't be read.</summary>
    public static MMGameContext? Load(string? userID) => Read<MMGameContext>(GetSaveFileID(userID), RunTag);

    /// <summary>A run that was begun on another device finds an older one here, whose rooms would not fit.</summary>
    public static bool ValidateSaveData(string? userID, int chapter) => Load(userID)?.CurrentChapter == chapter;

    /// <summary>A run that can't be saved is played on, and forgotten here.</summary>
    /// <param name="flush">Else it reaches the disk with the other preferences.</param>
    public static void Save(string? userID, MMGameContext context, bool flush)
    {
        if (!TryWrite(GetSaveFileID(userID), RunTag, context, flush))
            Host.Current.Preferences.Remove(GetSaveFileID(userID));
    }

    /// <summary>Keeps how far a run got if none got further.</summary>
    /// <returns>Whether it is the best of the account on this device.</returns>
    public static bool NoteEnd(string? userID, int chapter, int rooms)
    {
        var key = $"MMClientPermanentGameContext::{Hash(userID)}";
        var best = Read<MMClientPermanentGameContext>(key, RecordTag) is { } record && record.ContextID == key ? record : new(key, 0);
        if (rooms == 0 || (chapter, rooms).CompareTo((best.Chapter, best.NewRecordStage)) <= 0)
            return false;
        TryWrite(key, RecordTag, new MMClientPermanentGameContext(key, rooms, chapter), flush: true);
        return true;
    }

    private static string Hash(string? userID) => userID == null ? "Default" : Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(Salt + userID)));

    private static bool TryWrite<T>(string key, string tag, T value, bool flush)
    {
        try
        {
            Host.Current.Preferences.Set(key, tag + Convert.ToBase64String(SodiumStreamEncryption.EncryptBox(JsonSerializer.SerializeToUtf8Bytes(value))));
            if (flush)
                Host.Current.Preferences.Save();
            return true;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException or InvalidOperationException or ArgumentException)
        {
            Debug.LogError($"The run could not be saved: {error.Message}");
            return false;
        }
    }

    private static T? Read<T>(string key, string tag) where T : class
    {
        var text = Host.Current.Preferences.GetString(key);
        try
        {
            return text.Length == 0 ? null : text.StartsWith(tag, StringComparison.Ordinal)
                ? JsonSerializer.Deserialize<T>(SodiumStreamEncryption.DecryptBox(Convert.FromBase64String(text[tag.Length..])))
                : JsonSerializer.Deserialize<T>(text);
        }
        catch (Exception error) when (error is FormatException or JsonException or InvalidOperationException or ArgumentException)
        {
            return null;
        }
    }

    private sealed record MMClientPermanentGameContext(string ContextID, int NewRecordStage, int Chapter = 1);
}
