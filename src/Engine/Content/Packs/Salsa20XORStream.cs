using System.Text.Json;
using Kiv.Common;

namespace Kiv.Engine.Content.Packs;

/// <summary>
/// The key and nonce for bundles, as hexadecimal digits. Every copy of the game contains them. So they only prevent a casual look at the
/// content, and protect no secret.
/// </summary>
public sealed record PatchSecret(string AssetBundleKey, string AssetBundleNonce)
{
    public static PatchSecret Of(Resources resources) =>
        JsonSerializer.Deserialize<PatchSecret>(resources.Load<TextResource>("Configs/PatchSecret")?.Text ?? "null")
            ?? throw new FileNotFoundException("There is no Configs/PatchSecret.");
}

/// <summary>Encrypts or decrypts a bundle while it is read or written. Each block of the file is combined with the same key stream.</summary>
public sealed class Salsa20XORStream : Stream
{
    public const int DEFAULT_BUFFER_WINDOW = 4096;

    private readonly Stream _upstream;
    private readonly byte[] _keyStream = new byte[DEFAULT_BUFFER_WINDOW];

    /// <param name="upstream">Disposed together with this stream.</param>
    public Salsa20XORStream(Stream upstream, PatchSecret secret)
    {
        _upstream = upstream;
        var key = Convert.FromHexString(secret.AssetBundleKey);
        var nonce = Convert.FromHexString(secret.AssetBundleNonce);
        if (key.Length != SodiumStreamEncryption.XSALSA20_KEY_BYTES || nonce.Length != SodiumStreamEncryption.XSALSA20_NONCE_BYTES
            || NativeLibsodium.crypto_stream_xor(_keyStream, new byte[_keyStream.Length], (ulong)_keyStream.Length, nonce, key) != 0)
            throw new InvalidProgramException("Decrypt failure!");
    }

    public override bool CanRead => _upstream.CanRead;
    public override bool CanSeek => _upstream.CanSeek;
    public override bool CanWrite => _upstream.CanWrite;
    public override long Length => _upstream.Length;
    public override long Position { get => _upstream.Position; set => _upstream.Position = value; }

    public override int Read(byte[] buffer, int offset, int count)
    {
        var start = Position;
        var read = _upstream.Read(buffer, offset, count);
        Combine(buffer.AsSpan(offset, read), start);
        return read;
    }

    public override long Seek(long offset, SeekOrigin origin) => _upstream.Seek(offset, origin);

    public override void Flush() => _upstream.Flush();

    public override void SetLength(long value) => _upstream.SetLength(value);

    public override void Write(byte[] buffer, int offset, int count)
    {
        if (!CanWrite)
            throw new NotSupportedException("Can't write");
        var bytes = buffer.AsSpan(offset, count).ToArray();
        Combine(bytes, Position);
        _upstream.Write(bytes);
    }

    protected override void Dispose(bool disposing)
    {
        if (disposing)
            _upstream.Dispose();
        base.Dispose(disposing);
    }

    /// <param name="start">The position of the first byte in the file.</param>
    private void Combine(Span<byte> bytes, long start)
    {
        for (var i = 0; i < bytes.Length; i++)
            bytes[i] ^= _keyStream[(start + i) % DEFAULT_BUFFER_WINDOW];
    }
}
