using System.Buffers.Binary;
using System.Text;
using Kiv.Engine.Content;

namespace Kiv.Client.Util;

/// <summary>
/// Encrypted preferences. They can only be read on this device; elsewhere reading throws. Read as another type than they were written, they
/// count as missing.
/// </summary>
public static class JOVSecuredPrefs
{
    private const string IntTag = "_INT_32_";
    private const string FloatTag = "_SINGLE_";
    private const string StringTag = "_STRING_";

    private static Preferences Store => Host.Current.Preferences;

    public static string GetEncryptionKey(string key) => $"_e{key}";

    public static void SetInt(string key, int value) => WriteCipher(key, IntTag, BytesOf(value));

    public static void SetFloat(string key, float value) => WriteCipher(key, FloatTag, BytesOf(BitConverter.SingleToInt32Bits(value)));

    public static void SetString(string key, string value) => WriteCipher(key, StringTag, Encoding.UTF8.GetBytes(value));

    public static int GetInt(string key, int defaultValue = 0) =>
        ReadCipher(key, IntTag) is { } bytes ? BinaryPrimitives.ReadInt32LittleEndian(bytes) : defaultValue;

    public static float GetFloat(string key, float defaultValue = 0) =>
        ReadCipher(key, FloatTag) is { } bytes ? BinaryPrimitives.ReadSingleLittleEndian(bytes) : defaultValue;

    public static string? GetString(string key, string? defaultValue = null) =>
        ReadCipher(key, StringTag) is { } bytes ? Encoding.UTF8.GetString(bytes) : defaultValue;

    public static bool HasKey(string key) => Store.Has(GetEncryptionKey(key));

    public static void DeleteKey(string key) => Store.Remove(GetEncryptionKey(key));

    /// <summary>Deletes all preferences on this device, including those that other classes have written.</summary>
    public static void DeleteAll() => Store.Keys.ToList().ForEach(Store.Remove);

    public static void Save() => Store.Save();

    private static byte[] BytesOf(int value)
    {
        var bytes = new byte[sizeof(int)];
        BinaryPrimitives.WriteInt32LittleEndian(bytes, value);
        return bytes;
    }

    private static void WriteCipher(string key, string tag, byte[] bytes) =>
        Store.Set(GetEncryptionKey(key), tag + SodiumStreamEncryption.Hexify(SodiumStreamEncryption.EncryptBox(bytes)));

    private static byte[]? ReadCipher(string key, string tag)
    {
        if (Store.GetString(GetEncryptionKey(key)) is var stored && !stored.StartsWith(tag, StringComparison.Ordinal))
            return null;
        var box = SodiumStreamEncryption.Unhexify(stored[tag.Length..]);
        // An encrypted empty text has exactly this length, and the decryption method refuses it.
        return box.Length == NativeLibsodium.crypto_box_SEALBYTES ? [] : SodiumStreamEncryption.DecryptBox(box);
    }
}
