using System.Security.Cryptography;

namespace Kiv.Common;

/// <summary>Hashes, for comparing files with those of the server and for making file names.</summary>
public static class EncryptionUtility
{
    public static byte[] MD5(byte[] bytes) => System.Security.Cryptography.MD5.HashData(bytes);

    public static byte[] Sha1Sum(byte[] bytes) => SHA1.HashData(bytes);

    public static byte[] Sha256Sum(byte[] bytes)
    {
        ArgumentNullException.ThrowIfNull(bytes);
        var digest = new byte[32];
        NativeLibsodium.crypto_hash_sha256(digest, bytes, (ulong)bytes.Length);
        return digest;
    }

    /// <summary>Writes the hash in small hexadecimal letters, with at least 32 digits.</summary>
    public static string StringifyHash(byte[] digest) => Convert.ToHexStringLower(digest).PadLeft(32, '0');
}
