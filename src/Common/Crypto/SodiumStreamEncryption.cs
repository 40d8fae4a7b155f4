/*
 * Encrypts and decrypts byte arrays in two ways: as sealed boxes, which need a key pair, and with
 * the ChaCha20 stream, which needs a key and a nonce. Overloads without key arguments derive them
 * from DeviceId through GetDeviceRandomBytes, so DeviceId has to be set first. The device's box
 * key pair is kept until DeviceId is set again, while the stream key and nonce are computed at
 * each call. Array lengths are checked here before native code gets the pointers.
 */
using System.Buffers.Binary;
using System.Text;
using static Kiv.Common.NativeLibsodium;

namespace Kiv.Common;

/// <summary>
/// Two pairs are equal only if they hold the same array objects, since records compare arrays by
/// reference.
/// </summary>
public sealed record BoxKeyPairInfo(byte[] PublicKey, byte[] SecretKey);

/// <summary>
/// Encrypts files so that they can only be read on this device. The key has only 30 bits, which come from the device id. This is enough for
/// caches and saved runs, but not for secrets.
/// </summary>
public static class SodiumStreamEncryption
{
    public const int XSALSA20_KEY_BYTES = 32;
    public const int XSALSA20_NONCE_BYTES = 24;
    public const int CHACHA20_KEY_BYTES = 32;
    public const int CHACHA20_NONCEBYTES = 8;

    // This number must never change, and neither must the generator in GetDeviceRandomBytes. Otherwise no
    // stored file could be read any more.
    private const uint SeedOffset = 0x4B69_7621;

    /// <summary>
    /// Null means that the pair has not been computed for the current DeviceId. Callers get this
    /// very object, so they must not change its arrays.
    /// </summary>
    private static BoxKeyPairInfo? _deviceBoxKeyPair;

    /// <summary>At least eight hexadecimal digits. They have to be set at the start, before anything is encrypted or decrypted.</summary>
    public static string DeviceId
    {
        get;
        // Both are set together. Otherwise the pair of the previous id would stay in use.
        set => (field, _deviceBoxKeyPair) = (value, null);
    } = "";

    public static byte[] EncryptBox(string text) => EncryptBox(Encoding.UTF8.GetBytes(text));

    public static byte[] EncryptBox(byte[] bytes) => EncryptBox(bytes, GetDeviceDefaultBoxKeyPair().PublicKey);

    public static byte[] EncryptBox(string text, byte[] publicKey) => EncryptBox(Encoding.UTF8.GetBytes(text), publicKey);

    /// <summary>
    /// The box is 48 bytes longer than the input, so 10 bytes become 58. Sealing uses a new
    /// one-time key each time, so equal inputs give different boxes.
    /// </summary>
    public static byte[] EncryptBox(byte[] bytes, byte[] publicKey)
    {
        RequireLength(publicKey, crypto_box_PUBLICKEYBYTES, "invalid pk");
        var box = new byte[bytes.Length + crypto_box_SEALBYTES];
        return crypto_box_seal(box, bytes, (ulong)bytes.Length, publicKey) == 0 ? box : throw new InvalidOperationException("encrypting failure");
    }

    public static byte[] DecryptBox(byte[] box)
    {
        var pair = GetDeviceDefaultBoxKeyPair();
        return DecryptBox(box, pair.PublicKey, pair.SecretKey);
    }

    public static byte[] DecryptBox(string text) => DecryptBox(Encoding.UTF8.GetBytes(text));

    public static byte[] DecryptBox(string text, byte[] publicKey, byte[] secretKey) => DecryptBox(Encoding.UTF8.GetBytes(text), publicKey, secretKey);

    public static byte[] DecryptBox(byte[] box, byte[] publicKey, byte[] secretKey)
    {
        RequireLength(publicKey, crypto_box_PUBLICKEYBYTES, "invalid pk");
        RequireLength(secretKey, crypto_box_SECRETKEYBYTES, "invalid sk");
        // The pattern also fails for null. A box must have at least 49 bytes, which is one byte of
        // content.
        if (box is not { Length: > crypto_box_SEALBYTES })
            throw new ArgumentException("not enough cipher length");
        var plain = new byte[box.Length - crypto_box_SEALBYTES];
        return crypto_box_seal_open(plain, box, (ulong)box.Length, publicKey, secretKey) == 0
            ? plain
            : throw new InvalidOperationException("decryption failure");
    }

    public static byte[] EncryptChaCha20(byte[] bytes) => EncryptChaCha20(bytes, GetDeviceNonceChaCha20(), GetDeviceKey());

    public static byte[] EncryptChaCha20(string text) => EncryptChaCha20(Encoding.UTF8.GetBytes(text));

    public static byte[] EncryptChaCha20(string text, byte[] nonce, byte[] key) => EncryptChaCha20(Encoding.UTF8.GetBytes(text), nonce, key);

    public static byte[] EncryptChaCha20(byte[] bytes, byte[] nonce, byte[] key) => ChaCha20(bytes, nonce, key, "encrypting failure");

    public static byte[] DecryptChaCha20(byte[] bytes) => DecryptChaCha20(bytes, GetDeviceNonceChaCha20(), GetDeviceKey());

    /// <summary>
    /// The text is hexadecimal here, as Hexify writes it, whereas EncryptChaCha20 takes a string as
    /// plain text.
    /// </summary>
    public static byte[] DecryptChaCha20(string hex) => DecryptChaCha20(Unhexify(hex));

    public static byte[] DecryptChaCha20(string hex, byte[] nonce, byte[] key) => DecryptChaCha20(Unhexify(hex), nonce, key);

    /// <summary>
    /// The stream is combined with the data by XOR, so this is the same operation as encrypting.
    /// Nothing verifies the content: a wrong key gives different bytes and no exception.
    /// </summary>
    public static byte[] DecryptChaCha20(byte[] bytes, byte[] nonce, byte[] key) => ChaCha20(bytes, nonce, key, "decryption failure");

    public static BoxKeyPairInfo GetDeviceDefaultBoxKeyPair()
    {
        if (_deviceBoxKeyPair is { } known)
            return known;
        // The secret key comes first here, but second in the record and in libsodium. Both are
        // byte arrays, so the compiler wouldn't notice a mix-up.
        GetDeviceKeyPair(out var secretKey, out var publicKey);
        return _deviceBoxKeyPair = new BoxKeyPairInfo(publicKey, secretKey);
    }

    public static void GetDeviceKeyPair(out byte[] secretKey, out byte[] publicKey)
    {
        (secretKey, publicKey) = (new byte[crypto_box_SECRETKEYBYTES], new byte[crypto_box_PUBLICKEYBYTES]);
        crypto_box_seed_keypair(publicKey, secretKey, GetDeviceRandomBytes(crypto_box_SEEDBYTES, SeedOffset));
    }

    public static byte[] GetDeviceKey() => GetDeviceRandomBytes(CHACHA20_KEY_BYTES, SeedOffset);

    public static byte[] GetDeviceNonceChaCha20() => GetDeviceRandomBytes(CHACHA20_NONCEBYTES, SeedOffset);

    /// <summary>
    /// The same id, length and offset give the same bytes on every run. The first eight digits form
    /// a little-endian number, so "01000000" counts as 1. The offset is added with wrap-around in
    /// 32 bits, and the shift leaves 30 bits as the start state. Fewer than eight digits throw an
    /// exception, and digits after the eighth have no influence.
    /// </summary>
    public static byte[] GetDeviceRandomBytes(int length, uint seedOffset)
    {
        // This is a generator of our own, because the one of .NET could change with a new version.
        ulong state = unchecked(BinaryPrimitives.ReadUInt32LittleEndian(Unhexify(DeviceId)) + seedOffset) >> 2;
        var bytes = new byte[length];
        for (var i = 0; i < length; i++)
        {
            // The overflow is wanted: the state is calculated modulo 2 to the power of 64.
            state = unchecked(state * 6364136223846793005 + 1442695040888963407);
            // The byte comes from bits 33 to 40, because the lowest bits of such a generator
            // repeat after a few steps.
            bytes[i] = (byte)(state >> 33);
        }
        return bytes;
    }

    public static byte[] GetRandomBytes(int count)
    {
        var bytes = new byte[count];
        randombytes_buf(bytes, (nuint)count);
        return bytes;
    }

    public static byte[] GenerateKey() => GetRandomBytes(CHACHA20_KEY_BYTES);

    public static byte[] GenerateNonceChaCha20() => GetRandomBytes(CHACHA20_NONCEBYTES);

    public static void GetRandomKeyPair(out byte[] secretKey, out byte[] publicKey)
    {
        (secretKey, publicKey) = (new byte[crypto_box_SECRETKEYBYTES], new byte[crypto_box_PUBLICKEYBYTES]);
        crypto_box_keypair(publicKey, secretKey);
    }

    public static string Hexify(byte[] bytes) => Convert.ToHexStringLower(bytes);

    public static string Hexify(byte[] bytes, int offset, int length) => Convert.ToHexStringLower(bytes, offset, length);

    /// <summary>Reads hexadecimal digits. Spaces, hyphens, colons and a single last digit are ignored.</summary>
    public static byte[] Unhexify(string text)
    {
        if (string.IsNullOrEmpty(text))
            throw new ArgumentException("src is null or empty");
        var digits = string.Concat(text.Split(' ', '-', ':'));
        // Clearing the lowest bit makes the length even. "AB:CD:E" becomes "ABCDE", and of its 5
        // digits 4 are read, which gives AB and CD. Other characters cause a FormatException.
        return Convert.FromHexString(digits.AsSpan(0, digits.Length & ~1));
    }

    private static byte[] ChaCha20(byte[] input, byte[] nonce, byte[] key, string failure)
    {
        RequireLength(key, CHACHA20_KEY_BYTES, "invalid key");
        RequireLength(nonce, CHACHA20_NONCEBYTES, "invalid nonce");
        var output = new byte[input.Length];
        return crypto_stream_chacha20_xor(output, input, (ulong)input.Length, nonce, key) == 0 ? output : throw new InvalidOperationException(failure);
    }

    private static void RequireLength(byte[]? bytes, int length, string complaint)
    {
        // For null the left side is null, which differs from every number, so null is rejected as
        // well.
        if (bytes?.Length != length)
            throw new ArgumentException(complaint);
    }
}
