namespace Kiv.Client.Models;

/// <summary>A player's "new" tag, kept on the device. Once seen it stays seen, however often it is added.</summary>
internal static class StoredTag
{
    private const int Unseen = 0;
    private const int Seen = 1;

    public static bool IsUnseen(string key) => PlayerPreferences.GetInt(key, Seen) == Unseen;

    public static void Add(string key)
    {
        if (!PlayerPreferences.Has(key))
            PlayerPreferences.Set(key, Unseen);
    }

    public static void MarkSeen(string key)
    {
        if (PlayerPreferences.Has(key))
            PlayerPreferences.Set(key, Seen);
    }
}
