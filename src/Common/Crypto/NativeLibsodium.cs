/*
 * Binds libsodium's C functions for randomness, boxes, streams, hashing, key exchange and
 * authenticated encryption. The static constructor starts the library before the first call gets
 * through, so callers need no setup of their own. Spans reach the native side as bare pointers
 * without their lengths, so each buffer must match the size constants or the length that is passed
 * along.
 */
using System.Runtime.InteropServices;

namespace Kiv.Common;

/// <summary>
/// The functions of libsodium, with their original names. They return 0 if they succeed. The caller has to provide
/// buffers that are large enough.
/// </summary>
public static partial class NativeLibsodium
{
    // The name has the prefix "lib", because Windows doesn't try to add it.
    public const string DLL_NAME = "libsodium";
#pragma warning disable IDE1006 // These are the names in libsodium.
    public const int crypto_box_PUBLICKEYBYTES = 32;
    public const int crypto_box_SECRETKEYBYTES = 32;
    /// <summary>
    /// A sealed box holds a 32-byte one-time public key and a 16-byte tag besides the content: 32 +
    /// 16 = 48.
    /// </summary>
    public const int crypto_box_SEALBYTES = 48;
    public const int crypto_box_SEEDBYTES = 32;
#pragma warning restore IDE1006

    /// <summary>
    /// Runs once, before the first static method is used. Reading the constants doesn't trigger it,
    /// because they are compiled into the caller.
    /// </summary>
    static NativeLibsodium()
    {
        // Only a negative result is a failure. libsodium returns 1 if it has been started already.
        if (sodium_init() < 0)
            throw new InvalidOperationException("libsodium could not start.");
    }

    [LibraryImport(DLL_NAME)]
    public static partial void randombytes_buf(Span<byte> buffer, nuint size);

    [LibraryImport(DLL_NAME)]
    public static partial int crypto_box_keypair(Span<byte> publicKey, Span<byte> secretKey);

    [LibraryImport(DLL_NAME)]
    public static partial int crypto_box_seed_keypair(Span<byte> publicKey, Span<byte> secretKey, ReadOnlySpan<byte> seed);

    [LibraryImport(DLL_NAME)]
    public static partial int crypto_box_seal(Span<byte> box, ReadOnlySpan<byte> plain, ulong length, ReadOnlySpan<byte> publicKey);

    /// <summary>
    /// The length is that of the whole box, so "plain" needs 48 bytes less.
    /// </summary>
    [LibraryImport(DLL_NAME)]
    public static partial int crypto_box_seal_open(
        Span<byte> plain, ReadOnlySpan<byte> box, ulong length, ReadOnlySpan<byte> publicKey, ReadOnlySpan<byte> secretKey);

    [LibraryImport(DLL_NAME)]
    public static partial int crypto_stream_xor(Span<byte> output, ReadOnlySpan<byte> input, ulong length, ReadOnlySpan<byte> nonce, ReadOnlySpan<byte> key);

    /// <summary>
    /// This variant takes an 8-byte nonce, but the "ietf" functions below take 12 bytes.
    /// </summary>
    [LibraryImport(DLL_NAME)]
    public static partial int crypto_stream_chacha20_xor(
        Span<byte> output, ReadOnlySpan<byte> input, ulong length, ReadOnlySpan<byte> nonce, ReadOnlySpan<byte> key);

    [LibraryImport(DLL_NAME)]
    public static partial int crypto_hash_sha256(Span<byte> digest, ReadOnlySpan<byte> input, ulong length);

    [LibraryImport(DLL_NAME)]
    public static partial int crypto_kx_keypair(Span<byte> publicKey, Span<byte> secretKey);

    /// <summary>
    /// What the client receives with is what the server sends with, and the other way round.
    /// </summary>
    [LibraryImport(DLL_NAME)]
    public static partial int crypto_kx_client_session_keys(
        Span<byte> receive, Span<byte> send, ReadOnlySpan<byte> publicKey, ReadOnlySpan<byte> secretKey, ReadOnlySpan<byte> serverKey);

    [LibraryImport(DLL_NAME)]
    public static partial int crypto_kx_server_session_keys(
        Span<byte> receive, Span<byte> send, ReadOnlySpan<byte> publicKey, ReadOnlySpan<byte> secretKey, ReadOnlySpan<byte> clientKey);

    /// <summary>
    /// Pass 0 for "tagLength" and "unused". Without extra data, "extra" and "extraLength" are 0,
    /// too. The tag takes 16 bytes.
    /// </summary>
    [LibraryImport(DLL_NAME)]
    public static partial int crypto_aead_chacha20poly1305_ietf_encrypt_detached(
        Span<byte> cipher, Span<byte> tag, nint tagLength, ReadOnlySpan<byte> plain, ulong length,
        nint extra, ulong extraLength, nint unused, ReadOnlySpan<byte> nonce, ReadOnlySpan<byte> key);

    /// <summary>
    /// The result is not 0 if the tag doesn't match, so check it before using "plain".
    /// </summary>
    [LibraryImport(DLL_NAME)]
    public static partial int crypto_aead_chacha20poly1305_ietf_decrypt_detached(
        Span<byte> plain, nint unused, ReadOnlySpan<byte> cipher, ulong length, ReadOnlySpan<byte> tag,
        nint extra, ulong extraLength, ReadOnlySpan<byte> nonce, ReadOnlySpan<byte> key);

    [LibraryImport(DLL_NAME)]
    private static partial int sodium_init();
}
