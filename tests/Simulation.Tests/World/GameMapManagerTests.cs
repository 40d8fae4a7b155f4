/*
 * Checks which copy of a map GameMapManager takes when a packaged and a cached one share a name,
 * and which names it refuses. The constructor makes a temporary folder with one packaged map and
 * uses it both as the source of packaged texts and as the place for the cache. Dispose deletes it
 * after each test. The hash passed to TryGetMapFileAuto decides between the copies, and Flip is
 * used for both directions of the cache's encoding.
 */
using System.Security.Cryptography;
using System.Text;
using Kiv.Common;
using Kiv.Simulation.World;
using Xunit;

namespace Kiv.Simulation.Tests.World;

public sealed class GameMapManagerTests : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("kiv-maps-").FullName;
    private readonly List<string> _log = [];
    private readonly GameMapManager _maps;

    public GameMapManagerTests()
    {
        string packaged = Path.Combine(_folder, "ingame/map/forest/map");
        Directory.CreateDirectory(packaged);
        File.WriteAllText(Path.Combine(packaged, "forest_a.json"), "packaged");
        _maps = new GameMapManager(new FolderTextSource(_folder), _folder, Flip, Flip, (message, _) => _log.Add(message));
    }

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    [Fact]
    public void The_copy_that_has_the_servers_hash_is_taken()
    {
        // A name with spaces and letters beyond ASCII has to work as a cache name too.
        _maps.CacheMapfile("forest_große Lichtung 2", "other");
        Assert.True(_maps.TryGetMapFileAuto("forest_große Lichtung 2", Hash("other"), out _));
        _maps.CacheMapfile("forest_a", "downloaded");

        Assert.True(_maps.TryGetMapFileAuto("forest_a", Hash("downloaded"), out string? body));
        Assert.Equal("downloaded", body);
        Assert.True(_maps.TryGetMapFileAuto("forest_a", Hash("packaged"), out body));
        Assert.Equal("packaged", body);
        // Neither copy has this hash, so the lookup fails instead of giving an outdated map.
        Assert.False(_maps.TryGetMapFileAuto("forest_a", Hash("newer"), out _));
    }

    [Fact]
    public void A_cached_map_that_cannot_be_opened_is_passed_over()
    {
        _maps.CacheMapfile("forest_a", "downloaded");
        // Flip throws on an empty file. The manager must log that once and go on to the packaged
        // copy.
        File.WriteAllBytes(Path.Combine(_maps.MapCacheFolderPath, "forest_a"), []);

        Assert.True(_maps.TryGetMapFileAuto("forest_a", Hash("packaged"), out _));
        Assert.Single(_log);
    }

    [Theory]
    [InlineData("../forest_a")]
    [InlineData("a/b")]
    [InlineData("a\\b")]
    [InlineData("C:b")]
    [InlineData("..")]
    [InlineData("")]
    public void Names_that_leave_the_cache_are_refused(string name)
    {
        // Both ways in must refuse the name, since writing and reading each build a path from it.
        Assert.Throws<ArgumentException>(() => _maps.CacheMapfile(name, "x"));
        Assert.Throws<ArgumentException>(() => _maps.TryGetMapFileAuto(name, Hash("x"), out _));
    }

    /// <summary>
    /// The hash covers the plain text in UTF-8, not the flipped bytes that lie in the cache.
    /// </summary>
    private static byte[] Hash(string text) => SHA256.HashData(Encoding.UTF8.GetBytes(text));

    /// <summary>
    /// Inverting all bits twice gives the first value back (0x61 becomes 0x9E, then 0x61), so one
    /// method can both encode and decode.
    /// </summary>
    private static byte[] Flip(byte[] bytes) =>
        bytes.Length == 0 ? throw new InvalidDataException() : [.. bytes.Select(one => (byte)~one)];
}
