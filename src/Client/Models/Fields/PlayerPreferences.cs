namespace Kiv.Client.Models;

/// <summary>
/// Values that this device stores for each of its players, such as their last choices. Values stored before anyone has logged in count for
/// all players.
/// </summary>
internal static class PlayerPreferences
{
    private static DeviceStore Store => DeviceStore.Instance;

    public static bool Has(string key) => Store.Has(OwnKey(key)) || Store.Has(key);

    public static string GetString(string key) => Store.GetString(HeldKey(key));

    public static int GetInt(string key, int fallback = 0) => Store.GetInt(HeldKey(key), fallback);

    public static void Set(string key, string value) => Store.Set(OwnKey(key), value);

    public static void Set(string key, int value) => Store.Set(OwnKey(key), value);

    public static void Remove(string key) => Store.Remove(OwnKey(key));

    /// <param name="isObsolete">Receives each of the player's keys that start with <paramref name="beginning"/>, and returns whether to
    /// remove it.</param>
    public static void RemoveAll(string beginning, Func<string, bool> isObsolete)
    {
        var owner = OwnKey("");
        Store.RemoveAll(key => key.StartsWith(owner + beginning, StringComparison.Ordinal) && isObsolete(key[owner.Length..]));
    }

    private static string OwnKey(string key) => DataManager.User.IsValid ? $"{DataManager.User.ServerData.LoginID.Value}-{key}" : key;

    private static string HeldKey(string key) => Store.Has(OwnKey(key)) ? OwnKey(key) : key;
}
