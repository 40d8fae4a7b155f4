namespace Kiv.Client.Models;

/// <summary>A "new" tag that is stored on this device. Once the player has seen it, adding it again doesn't bring it back.</summary>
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
