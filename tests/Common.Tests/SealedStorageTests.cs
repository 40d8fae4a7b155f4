using static Kiv.Common.SodiumStreamEncryption;

namespace Kiv.Common.Tests;

public class SealedStorageTests
{
    [Fact]
    public void A_box_opens_only_unchanged_and_on_its_device()
    {
        DeviceId = "01234567";
        var box = EncryptBox(new byte[10]);
        Assert.Equal(58, box.Length);
        Assert.Equal(new byte[10], DecryptBox(box));
        Assert.Equal("decryption failure", Assert.Throws<InvalidOperationException>(() => DecryptBox([.. box[..^1], (byte)~box[^1]])).Message);
        Assert.Equal("not enough cipher length", Assert.Throws<ArgumentException>(() => DecryptBox(box[..48])).Message);
        Assert.Equal("plain"u8.ToArray(), DecryptChaCha20(Hexify(EncryptChaCha20("plain"))));

        // If this value changes, the program can't open any player's stored files any more.
        Assert.Equal("cec13b9807e9a372", Hexify(GetDeviceNonceChaCha20()));

        DeviceId = "76543210";
        Assert.Throws<InvalidOperationException>(() => DecryptBox(box));
    }

    [Fact]
    public void Hexadecimal_texts()
    {
        Assert.Equal([0x0A, 0xFF, 0x10], Unhexify("0A-ff:10 2"));
        Assert.Equal(new string('0', 28) + "0aff", EncryptionUtility.StringifyHash([0x0A, 0xFF]));
        Assert.StartsWith("ba7816bf", EncryptionUtility.StringifyHash(EncryptionUtility.Sha256Sum([.. "abc"u8])));
    }

    [Fact]
    public void Unpacking_has_a_limit() => Assert.Throws<InvalidDataException>(() => GZip.ExtractBytes(GZip.Compress(new byte[GZip.MaxLength + 1])));
}
