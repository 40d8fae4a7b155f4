using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using Kiv.Simulation.MonsterMode;

namespace Kiv.Client.MonsterMode;

/// <summary>Stores each account's current run and its best result. Only this device can read them.</summary>
public static class SavedRuns
{
    private const string RunTag = "::ENB64_V1::";
    private const string RecordTag = "::ENB64_P_V1::";

    // If this text changes, all saved runs are lost.
    private const string Salt = "Bring a bucket, bring a spade, and mind the crabs beneath the shade; the tide comes in, the tide goes out, " +
        "and no one knows what it's about, or ever will...";

    public static string GetSaveFileID(string? userID) => $"MMGameContext::{Hash(userID)}";

    /// <summary>The saved run; null if there is none or it can't be read.</summary>
    public static MMGameContext? Load(string? userID) => Read<MMGameContext>(GetSaveFileID(userID), RunTag);

    /// <summary>
    /// Whether the saved run belongs to this chapter. If the player began the current run on another device, an older one may be stored
    /// here.
    /// </summary>
    public static bool ValidateSaveData(string? userID, int chapter) => Load(userID)?.CurrentChapter == chapter;

    /// <summary>
    /// Writes the run to the disk, so that quitting the game doesn't undo what the hero has lost in a fight. If this fails, the older save is
    /// removed and the run continues unsaved.
    /// </summary>
    public static void Save(string? userID, MMGameContext context)
    {
        if (!TryWrite(GetSaveFileID(userID), RunTag, context))
            Host.Current.Preferences.Remove(GetSaveFileID(userID));
    }

    /// <summary>Stores the result of a run if it is the account's best.</summary>
    /// <returns>Whether it is the account's best result on this device.</returns>
    public static bool NoteEnd(string? userID, int chapter, int rooms)
    {
        var key = $"MMClientPermanentGameContext::{Hash(userID)}";
        var best = Read<MMClientPermanentGameContext>(key, RecordTag) is { } record && record.ContextID == key ? record : new(key, 0);
        if (rooms == 0 || (chapter, rooms).CompareTo((best.Chapter, best.NewRecordStage)) <= 0)
            return false;
        TryWrite(key, RecordTag, new MMClientPermanentGameContext(key, rooms, chapter));
        return true;
    }

    private static string Hash(string? userID) => userID == null ? "Default" : Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(Salt + userID)));

    private static bool TryWrite<T>(string key, string tag, T value)
    {
        try
        {
            Host.Current.Preferences.Set(key, tag + Convert.ToBase64String(SodiumStreamEncryption.EncryptBox(JsonSerializer.SerializeToUtf8Bytes(value))));
            Host.Current.Preferences.Save();
            return true;
        }
        catch (Exception error) when (error is InvalidOperationException or ArgumentException)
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
