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
    private const string SecretKey = "CUSTOM_USER_LOGIN_SECRET";
    private const int LongestId = 39, SecretDigits = 64;

    public static string Value
    {
        get
        {
            if (Host.Current.Preferences.GetString(CACHE_KEY, DeviceID.Get()) is { Length: <= LongestId } id)
                return id;
            // The secret stays, and so does the account.
            return Value = NewId();
        }
        private set
        {
            Host.Current.Preferences.Set(CACHE_KEY, value);
            Host.Current.Preferences.Save();
        }
    }

    /// <summary>
    /// Proves the login id. Other players can see the id, so the server also checks this secret. It has a file of its own, because a guest who
    /// loses it loses the account. The preferences also keep it, for older copies of the game.
    /// </summary>
    public static string Secret
    {
        get
        {
            if ((Read(SecretFile) ?? Read(LastingFile.CopyOf(SecretFile))) is { } stored)
                return stored;
            var secret = DeviceID.Kept(SecretKey, SecretDigits);
            Store(secret);
            return secret;
        }
    }

    /// <summary>The login id and its secret in one text, so that another computer can log in with them.</summary>
    public static string Full => $"{Value} {Secret}";

    private static string SecretFile => Path.Combine(Host.Current.UserFolder, "guest.txt");

    /// <summary>Takes the id and secret from another computer.</summary>
    /// <returns>False if the text isn't what <see cref="Full"/> has returned there.</returns>
    public static bool TryTake(string full)
    {
        if (full.Split(' ', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries) is not [{ Length: <= LongestId } id, var secret]
            || !IsSecret(secret))
            return false;
        Change(id, secret);
        return true;
    }

    /// <summary>Creates another id, and another secret with it. Otherwise the server would find the old account by the old secret.</summary>
    public static void Regenerate() => Change(NewId(), RandomNumberGenerator.GetHexString(SecretDigits, lowercase: true));

    private static string NewId() =>
        Convert.ToHexStringLower(MD5.HashData(Encoding.UTF8.GetBytes($"{DeviceID.Get()}{Host.Current.UserFolder}{DateTime.Now:MMddHHmmss}")));

    private static void Change(string id, string secret)
    {
        Host.Current.Preferences.Set(SecretKey, secret);
        Value = id;
        Store(secret);
    }

    private static void Store(string secret)
    {
        try
        {
            LastingFile.Write(SecretFile, Encoding.ASCII.GetBytes(secret));
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Debug.LogWarning($"{SecretFile} can't be written: {error.Message}");
        }
    }

    private static string? Read(string file) => File.Exists(file) && File.ReadAllText(file).Trim() is var secret && IsSecret(secret) ? secret : null;

    private static bool IsSecret(string text) => text.Length == SecretDigits && text.All(char.IsAsciiHexDigit);
}
