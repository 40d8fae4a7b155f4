/*
 * Scripted server answers show how a match's map, and its configuration if a hash is given, are
 * fetched and checked. Patch starts the routine and keeps its failure in _error; the test then
 * feeds it answers with Say, the map first and the configuration second. The asserts look at the
 * requests, the routine's end and the map that ReadMap returns.
 */
using System.Text;
using Kiv.Client.Match;
using Kiv.Client.Models;
using Kiv.Client.Platform;
using Kiv.Client.Tests.Models;
using Kiv.Client.Util;
using Kiv.Common;
using Kiv.Engine.Scene;
using Kiv.Protocol;
using Xunit;

namespace Kiv.Client.Tests.Stages;

public class MatchFilesTests : ScriptedServerTest
{
    private static readonly byte[] Map = """{ "theme": "forest" }"""u8.ToArray();

    private Exception? _error;

    [Theory]
    [InlineData("forest_logs")]
    [InlineData("forest_newer_than_the_game")]
    public void A_map_that_is_not_here_is_fetched_once(string name)
    {
        var files = Patch(name, out var routine);
        LastSent<CSMatchGetMap>();
        Say(new SCMatchGetMap { compressed_map_file = GZip.Compress(Map) });
        Assert.Null(_error);
        Assert.Equal(Map, Encoding.UTF8.GetBytes(files.ReadMap()));

        // This new MatchFiles finds the map that the first one fetched, so Sent still holds a
        // single request.
        Patch(name, out routine);
        Settle();
        Assert.True(routine.IsDone);
        Assert.Single(Sent);
    }

    [Fact]
    public void Another_map_than_the_announced_one_is_not_kept()
    {
        var files = Patch("forest_logs", out _);
        // The hash of {} differs from the announced hash of Map, so the routine fails and ReadMap
        // throws too.
        Say(new SCMatchGetMap { compressed_map_file = GZip.Compress("{}"u8) });
        Assert.IsType<FormatException>(_error);
        Assert.Throws<FormatException>(files.ReadMap);
    }

    [Fact]
    public void A_refused_configuration_leaves_the_own_one()
    {
        // Passing a hash makes the routine ask for the configuration once the map has arrived.
        Patch("forest_logs", out var routine, configHash: [1]);
        Say(new SCMatchGetMap { compressed_map_file = GZip.Compress(Map) });
        LastSent<CSMatchGetGameConfig>();
        Say(new SCMatchGetGameConfig { result = ErrorCode.EC_GAME_MATCH_NOT_FOUND });
        Assert.True(routine.IsDone);
        Assert.Null(_error);
    }

    private MatchFiles Patch(string name, out Routine routine, byte[]? configHash = null)
    {
        SodiumStreamEncryption.DeviceId = DeviceID.Get();
        var files = new MatchFiles(Game.Host, new MatchDataContainer { MapName = name, MapHash = EncryptionUtility.Sha256Sum(Map) });
        routine = Game.Host.StartRoutine(files.PatchTablesFromGameServer(configHash).Catch(error => _error = error));
        return files;
    }
}
