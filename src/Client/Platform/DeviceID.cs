using System.Security.Cryptography;
using System.Text;

namespace Kiv.Client.Platform;

public static class DeviceID
{
    public const string DEVICE_ID_KEY = "CLIENT_DEVICE_ID";

    /// <summary>The device's id of 32 hexadecimal digits. It is created by the first call and then stored.</summary>
    public static string Get() => Kept(DEVICE_ID_KEY, 32);

    internal static string Kept(string key, int digits)
    {
        var preferences = Host.Current.Preferences;
        if (preferences.GetString(key) is var kept && kept.Length == digits && kept.All(char.IsAsciiHexDigit))
            return kept;
        preferences.Set(key, RandomNumberGenerator.GetHexString(digits, lowercase: true));
        preferences.Save();
        return preferences.GetString(key);
    }
}

/// <summary>A guest's login id. It is stored in the user's folder, so it stays the same when the game is moved.</summary>
public static class UserCustomLoginId
{
    public const string CACHE_KEY = "CUSTOM_USER_LOGIN_ID";
    private const int LongestId = 39;

    public static string Value
    {
        get
        {
            if (Host.Current.Preferences.GetString(CACHE_KEY, DeviceID.Get()) is { Length: <= LongestId } id)
                return id;
            Regenerate();
            return Value;
        }
        set
        {
            Host.Current.Preferences.Set(CACHE_KEY, value);
            Host.Current.Preferences.Save();
        }
    }

    /// <summary>Proves the login id. Other players can see the id, so the server also checks this secret.</summary>
    public static string Secret => DeviceID.Kept("CUSTOM_USER_LOGIN_SECRET", 64);

    public static void Regenerate() =>
        Value = Convert.ToHexStringLower(MD5.HashData(Encoding.UTF8.GetBytes($"{DeviceID.Get()}{Host.Current.UserFolder}{DateTime.Now:MMddHHmmss}")));
}
