using System.Text;
using Kiv.Engine.Content;
using Kiv.Engine.Content.Packs;
using Xunit;

namespace Kiv.Engine.Tests.Content;

public sealed class PackTests : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("kiv-packs").FullName;
    private readonly Resources _resources;

    public PackTests()
    {
        Write("own/configs/patchsecret.json", File.ReadAllText(Resources.OfProgram().FindFile("configs/patchsecret", ".json")!));
        Write("own/news/today.txt", "old");
        Write("new/news/today.txt", "new words");
        Write("new/ui/page.ui", "text source=news/today");
        _resources = new Resources(Path.Combine(_folder, "own"));
    }

    private string Bundles => Path.Combine(_folder, "out", RuntimeManifest.Folder);

    private string? Today => _resources.Load<TextResource>("News/Today")?.Text;

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Open_bundles_come_before_the_games_own_files(bool isEncrypted)
    {
        Pack(isEncrypted);
        Assert.Equal(isEncrypted, !File.ReadAllBytes(Path.Combine(Bundles, "news")).AsSpan().StartsWith("PK"u8));
        Assert.Equal("old", Today);
        using (new ResourceSession(_resources, Bundles))
            Assert.Equal("new words", Today);
        Assert.Equal("old", Today);
    }

    [Fact]
    public void One_damaged_bundle_opens_none_and_no_file_stays_open()
    {
        Pack(isEncrypted: true);
        var (list, ui) = (Path.Combine(Bundles, RuntimeManifest.FILENAME), Path.Combine(Bundles, "ui"));
        File.WriteAllText(list, File.ReadAllText(list).Replace("\"l\": 1", $"\"l\": {(int)LoadMethodType.kDecryptFromStream}"));
        File.WriteAllText(ui, "junk");
        Assert.Throws<InvalidAssetBundleAssemblyException>(() => new ResourceSession(_resources, Bundles));
        Assert.Equal("old", Today);
        File.Open(ui, FileMode.Open, FileAccess.ReadWrite, FileShare.None).Dispose();
    }

    [Fact]
    public void The_cipher_reads_and_writes_the_same_at_any_place()
    {
        var plain = Encoding.ASCII.GetBytes(string.Concat(Enumerable.Range(0, 4000)));
        using var secret = new MemoryStream();
        new Salsa20XORStream(new MemoryStream(plain), PatchSecret.Of(_resources)).CopyTo(secret);
        using var reader = new Salsa20XORStream(secret, PatchSecret.Of(_resources));
        // This change crosses the end of a block.
        "<-changed->"u8.CopyTo(plain.AsSpan(4091));
        reader.Position = 4091;
        reader.Write(plain, 4091, 11);
        foreach (var (from, count) in new[] { (9000, 100), (4090, 5000), (63, 2), (0, plain.Length) })
        {
            var part = new byte[count];
            reader.Position = from;
            reader.ReadExactly(part);
            Assert.Equal(plain[from..(from + count)], part);
        }
    }

    [Theory]
    [InlineData("bundles/ui", true)]
    [InlineData("../preferences.json", false)]
    [InlineData("/etc/hosts", false)]
    [InlineData(@"bundles\..\..\x", false)]
    [InlineData("C:/x", false)]
    public void No_name_of_a_patch_list_leads_out_of_its_folder(string name, bool isSound) =>
        Assert.Equal(isSound, new PatchFile(name, 1, new string('a', 64)).IsSound());

    private void Pack(bool isEncrypted) =>
        PackWriter.Write(Path.Combine(_folder, "new"), Path.Combine(_folder, "out"), isEncrypted ? PatchSecret.Of(_resources) : null);

    private void Write(string name, string text)
    {
        var file = Path.Combine(_folder, name);
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        File.WriteAllText(file, text);
    }
}
