using System.Buffers;
using System.Buffers.Binary;
using static Kiv.Common.NativeLibsodium;

namespace Kiv.Wire;

/// <summary>
/// Encrypts and decrypts one connection and its datagrams with ChaCha20-Poly1305. The nonce and the tag are in the header. The server's
/// salt makes sure that the keys are always new, so nobody can repeat a recorded connection.
/// </summary>
public sealed class Cipher
{
    /// <summary>The beginning of the line ENC. 104 is the number of ChaCha20.</summary>
    public const string Prefix = "104-";

    public const int SaltLength = 8;

    private const int CounterLength = 8;
    private const int TagLength = 16;

    private readonly byte[] _receiveKey;
    private readonly byte[] _sendKey;
    private readonly byte[] _salt;
    private ulong _sent;
    private ulong _lastOfStream;
    private ulong _newestDatagram;
    private ulong _recentDatagrams;

    private Cipher(byte[] receiveKey, byte[] sendKey, byte[] salt)
    {
        _receiveKey = EncryptionUtility.Sha256Sum([.. receiveKey, .. salt]);
        _sendKey = EncryptionUtility.Sha256Sum([.. sendKey, .. salt]);
        _salt = salt;
    }

    /// <summary>The number by which the server finds the keys for a datagram. Every datagram contains it.</summary>
    public ulong Id => BinaryPrimitives.ReadUInt64BigEndian(_salt);

    public static Cipher ForClient(KeyPair own, byte[] serverKey, byte[] salt)
    {
        byte[] receive = new byte[KeyPair.Length], send = new byte[KeyPair.Length];
        return crypto_kx_client_session_keys(receive, send, own.PublicKey, own.SecretKey, serverKey) == 0
            ? new Cipher(receive, send, salt)
            : throw new WireException("The server's key is not usable.");
    }

    public static Cipher ForServer(KeyPair own, byte[] clientKey, byte[] salt)
    {
        byte[] receive = new byte[KeyPair.Length], send = new byte[KeyPair.Length];
        return crypto_kx_server_session_keys(receive, send, own.PublicKey, own.SecretKey, clientKey) == 0
            ? new Cipher(receive, send, salt)
            : throw new WireException("The client's key is not usable.");
    }

    public static ulong IdOf(Frame datagram) => BinaryPrimitives.ReadUInt64BigEndian(ReadHeader(datagram, SaltLength + CounterLength + TagLength));

    /// <summary>Reads the bytes in the line ENC, which are written in hexadecimal.</summary>
    public static byte[] ReadHeader(Frame frame, int length) =>
        ReadHex(frame.Encryption is { } text && text.StartsWith(Prefix, StringComparison.Ordinal) ? text[Prefix.Length..] : null, length);

    public static byte[] ReadHex(string? hex, int length)
    {
        var bytes = new byte[length];
        return hex?.Length == 2 * length && Convert.FromHexString(hex, bytes, out _, out _) == OperationStatus.Done
            ? bytes
            : throw new WireException("The message is not encrypted as agreed.");
    }

    public Frame Seal(SessionEnvelope envelope, bool isDatagram)
    {
        var body = envelope.ToBytes();
        byte[] header = [.. isDatagram ? _salt : [], .. new byte[CounterLength + TagLength]];
        BinaryPrimitives.WriteUInt64BigEndian(header.AsSpan(^(CounterLength + TagLength)), ++_sent);
        crypto_aead_chacha20poly1305_ietf_encrypt_detached(
            body, header.AsSpan(^TagLength), 0, body, (ulong)body.Length, 0, 0, 0, Nonce(_sent, isDatagram), _sendKey);
        return new Frame(Prefix + Convert.ToHexStringLower(header), body);
    }

    public SessionEnvelope Open(Frame frame, bool isDatagram)
    {
        var header = ReadHeader(frame, (isDatagram ? SaltLength : 0) + CounterLength + TagLength);
        var counter = BinaryPrimitives.ReadUInt64BigEndian(header.AsSpan(^(CounterLength + TagLength)));
        var body = frame.Body;
        var status = crypto_aead_chacha20poly1305_ietf_decrypt_detached(
            body, 0, body, (ulong)body.Length, header.AsSpan(^TagLength), 0, 0, Nonce(counter, isDatagram), _receiveKey);
        if (status != 0)
            throw new WireException("The message can't be decrypted.");
        if (!(isDatagram ? TakeDatagram(counter) : TakeOfStream(counter)))
            throw new WireException("The message was received before.");
        return SessionEnvelope.Read(body);
    }

    private bool TakeOfStream(ulong counter)
    {
        if (counter <= _lastOfStream)
            return false;
        _lastOfStream = counter;
        return true;
    }

    /// <summary>
    /// Makes sure that each datagram is accepted only once. Datagrams can arrive in another order, so this remembers the last 64 numbers.
    /// </summary>
    private bool TakeDatagram(ulong counter)
    {
        if (counter > _newestDatagram)
        {
            var ahead = counter - _newestDatagram;
            _recentDatagrams = ahead < 64 ? _recentDatagrams << (int)ahead : 0;
            _newestDatagram = counter;
        }
        var age = _newestDatagram - counter;
        if (age >= 64 || (_recentDatagrams & 1UL << (int)age) != 0)
            return false;
        _recentDatagrams |= 1UL << (int)age;
        return true;
    }

    private static byte[] Nonce(ulong counter, bool isDatagram)
    {
        var nonce = new byte[12];
        nonce[0] = isDatagram ? (byte)1 : (byte)0;
        BinaryPrimitives.WriteUInt64BigEndian(nonce.AsSpan(4), counter);
        return nonce;
    }
}
