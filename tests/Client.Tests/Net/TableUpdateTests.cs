/*
 * Tests how the client takes over newer tables from the server and keeps them in a cache for later
 * starts. Begin sets the device id and the cache folder before the client connects, and notes the
 * number of built-in rows. Update asks the loader for one table and returns whether it changed;
 * RowsAtNextStart loads a fresh ShopTable, which shows what the cache would give after a restart.
 */
using Kiv.Client.Net;
using Kiv.Client.Util;
using Kiv.Common;
using Kiv.Protocol;
using Kiv.Server;
using Kiv.Tables;
using Kiv.Tables.Economy.Shops;
using Kiv.Tables.Match;
using R3;
using Xunit;

namespace Kiv.Client.Tests.Net;

public sealed class TableUpdateTests : NetTest
{
    private int _builtInRows;

    private static DataTableLoader Loader => DataTableLoader.Instance;

    [Fact]
    public void A_newer_table_is_fetched_once_and_kept_for_this_device_only()
    {
        Assert.False(Update(ShopTable.Get()) || Update(InGameConfigTable.Get()));
        World.Server.Service<ServedTables>().Replace<ShopTable>("""[{"ID": 424242}]""");
        Assert.Equal((true, false), (Update(ShopTable.Get()), Update(ShopTable.Get())));
        Assert.Equal(424242, Assert.Single(ShopTable.Get()!.Rows).ID);
        Assert.DoesNotContain("424242", File.ReadAllText(ShopTable.Get()!.GetLocalCacheFilePath()!));

        Assert.Equal(1, RowsAtNextStart());
        World.Restart();
        // The replaced table does not outlive the server, but the device keeps its cached row
        // until another DeviceId makes that cache unusable.
        Assert.Equal(_builtInRows, World.Server.Service<ServedTables>().Get<ShopTable>().Rows.Count);
        SodiumStreamEncryption.DeviceId = "fedcba9876543210";
        Assert.Equal(_builtInRows, RowsAtNextStart());
    }

    [Fact]
    public void Tables_that_are_compared_together_each_take_their_own_reply()
    {
        World.Server.Service<ServedTables>().Replace<ShopTable>("""[{"ID": 424242}]""");
        var isDone = false;
        // The config table is unchanged and the shop table is not, so swapped replies would leave
        // the shop without its new row.
        Facade.SendReliableMessageComplex([TableUpdate.Check(InGameConfigTable.Get()!), TableUpdate.Check(ShopTable.Get()!)], () => isDone = true);
        Game.Until(() => isDone);
        Assert.Equal(424242, Assert.Single(ShopTable.Get()!.Rows).ID);
    }

    [Fact]
    public void What_servers_have_sent_can_be_deleted()
    {
        ShopTable.Get()!.SaveLocalFileAndReloadData("""[{"ID": 1}]""");
        Assert.Equal(1, RowsAtNextStart());
        Loader.DeleteAllTableCacheFile();
        Assert.Equal(_builtInRows, RowsAtNextStart());
    }

    [Theory]
    [InlineData("cut short")]
    [InlineData("no gzip")]
    [InlineData("no table")]
    public void A_bad_text_replaces_neither_rows_nor_cache(string fault)
    {
        ShopTable.Get()!.SaveLocalFileAndReloadData("""[{"ID": 1}, {"ID": 2}]""");
        var packed = GZip.Compress(fault == "no table" ? """[{"ID": 3}, 7]"""u8 : """[{"ID": 3}]"""u8);
        Game.ExpectError(fault == "no table" ? "Shop" : nameof(InvalidDataException));
        // With the network down, the only reply is the one that Update dispatches.
        World.Network.IsDown = true;
        // Dropping six bytes cuts into the 8 that end a gzip stream; dropping three at the front
        // removes its signature. The third text is packed well, but its 7 is no row.
        var bytes = fault == "cut short" ? packed[..^6] : fault == "no gzip" ? packed[3..] : packed;

        Assert.False(Update(ShopTable.Get(), new SCCheckFile { result = ErrorCode.EC_FILE_UPDATED, compressed_file_data = bytes }));
        Assert.Equal((2, 2), (ShopTable.Get()!.Rows.Count, RowsAtNextStart()));
    }

    [Fact]
    public void Secured_preferences_come_back_only_as_their_own_type()
    {
        JOVSecuredPrefs.SetInt("level", 7);
        JOVSecuredPrefs.SetString("name", "");

        Assert.Matches("^_INT_32_[0-9a-f]{104}$", Game.Host.Preferences.GetString("_elevel"));
        // The stored type must match: the int 7 read as a float or a string gives the defaults 0
        // and null.
        Assert.Equal((7, 0, null), (JOVSecuredPrefs.GetInt("level"), JOVSecuredPrefs.GetFloat("level"), JOVSecuredPrefs.GetString("level")));
        Assert.Equal(("", 5), (JOVSecuredPrefs.GetString("name"), JOVSecuredPrefs.GetInt("missing", 5)));
    }

    protected override void Begin()
    {
        SodiumStreamEncryption.DeviceId = "0123456789abcdef";
        Loader.UseCache(Game.UserFolder);
        // Read before a test can save anything, so this is the count without a cached table.
        _builtInRows = ShopTable.Get()!.Rows.Count;
        base.Begin();
    }

    private static int RowsAtNextStart()
    {
        var table = new ShopTable();
        table.LoadData();
        return table.Rows.Count;
    }

    private bool Update<T>(T? table, SCCheckFile? reply = null) where T : Table<T>
    {
        bool? isUpdated = null;
        Loader.TryUpdateFile(table).Subscribe(result => isUpdated = result);
        Game.Run();
        // The loader must already be waiting when the reply is dispatched, hence the run before.
        if (reply != null)
            Facade.Dispatch(reply);
        Game.Until(() => isUpdated != null);
        return isUpdated!.Value;
    }
}
