namespace Kiv.Wire;

/// <summary>The keys of one side. A server always uses the same pair, and a client makes a new one for every connection.</summary>
public sealed class KeyPair(byte[] publicKey, byte[] secretKey)
{
    public const int Length = 32;

    public byte[] PublicKey => publicKey;
    public byte[] SecretKey => secretKey;

    public static KeyPair Create()
    {
        var pair = new KeyPair(new byte[Length], new byte[Length]);
        NativeLibsodium.crypto_kx_keypair(pair.PublicKey, pair.SecretKey);
        return pair;
    }

    public static byte[] ParsePublicKey(string? hex) => hex?.Length == 2 * Length
        ? Convert.FromHexString(hex)
        : throw new ArgumentException("Length of public key is not 64. The length should be 64 bytes.");
}
