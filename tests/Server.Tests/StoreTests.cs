using System.Net;
using System.Net.Sockets;
using Microsoft.Data.Sqlite;

namespace Kiv.Server.Tests;

public sealed class StoreTests : ServerTest
{
    private string DatabaseFile => Path.Combine(Folder, "server.db");

    [Theory]
    [InlineData("refuse", EC_FRIEND_LIST_FULL)]
    [InlineData("throw", EC_SERVER_ERROR)]
    [InlineData("succeed", EC_OK)]
    public void A_request_happens_whole_or_not_at_all(string ending, ErrorCode result)
    {
        var (ann, bob) = (World.AddPlayer("Ann"), World.AddPlayer("Bob"));
        Assert.Equal(result, ann.Ask<SCRedeemCoupon>(new CSRedeemCoupon { coupon = ending }).result);
        World.Run(2);

        var done = result == EC_OK ? 1 : 0;
        Assert.Equal(ending == "throw", Errors.TryDequeue(out _));
        Assert.Equal(done, World.Server.Run(call => call.Data.Get<Party>().Size));
        Assert.Equal(done, bob.Inbox.OfType<SCMailNotification>().Count());
        World.Restart();
        Assert.Equal(0, World.Server.Run(call => call.Data.Get<Party>().Size));
        Assert.Equal((500 - 100 * done, 500 + done), (With(ann, one => one.Inventory.Virir), With(bob, one => one.Inventory.Virir)));
        var again = World.Connect();
        again.Login(bob.OpenId);
        var mails = again.Succeed<SCMailList>(new CSMailList { mailbox_type = MailboxType.MBT_GIFT }).mails;
        Assert.Equal(Enumerable.Repeat((100L, "Ann", 100), done), mails.Select(mail => (mail.mail_id, mail.from_nickname, mail.item_list[0].count_delta)));
    }

    [Theory]
    [InlineData("garbage", "can't be read")]
    [InlineData("holes", "can't be read")]
    [InlineData("newer", "newer Kiv")]
    [InlineData("foreign", "another program")]
    public void A_file_that_is_not_sound_is_named_and_left_alone(string damage, string complaint)
    {
        World.Stop();
        var bytes = File.ReadAllBytes(DatabaseFile);
        if (damage is "garbage" or "holes")
            File.WriteAllBytes(DatabaseFile, damage == "garbage" ? [.. bytes.Reverse()] : [.. bytes[..8192], .. new byte[bytes.Length - 8192]]);
        else
            Execute($"PRAGMA user_version = {(damage == "newer" ? 99 : 0)}");
        var before = File.ReadAllBytes(DatabaseFile);

        var message = Assert.Throws<ServerStartException>(World.Start).Message;
        Assert.Contains(complaint, message);
        Assert.Contains(DatabaseFile, message);
        Assert.Equal(before, File.ReadAllBytes(DatabaseFile));
    }

    [Fact]
    public void A_second_server_on_the_same_data_or_port_says_so_and_holds_nothing()
    {
        var other = Path.Combine(Folder, "other");
        using (var first = new ServerThread(new ServerOptions(Folder)))
        {
            Assert.Contains("running already", Assert.Throws<ServerStartException>(() => new ServerThread(new ServerOptions(Folder))).Message);
            var samePort = new ServerOptions(other) { Address = new IPEndPoint(IPAddress.Loopback, first.Address.Port) };
            var error = Assert.Throws<ServerStartException>(() => new ServerThread(samePort));
            Assert.Contains($"{first.Address.Port}", error.Message);
            Assert.IsType<SocketException>(error.InnerException);
        }
        new ServerThread(new ServerOptions(Folder)).Dispose();
        new ServerThread(new ServerOptions(other)).Dispose();
    }

    [Handler]
    private static SCRedeemCoupon GiveToBob(Call call, CSRedeemCoupon request)
    {
        var bob = call.FindByNickname("Bob")!;
        call.Me.Inventory.Charge(EMoneyType.kVirir, 100);
        bob.PostMail(MailboxType.MBT_GIFT, new PbMail(), [new(Coins, 100)], call.Me);
        call.Data.Get<Party>().Size++;
        call.Later(TimeSpan.FromSeconds(1), later => later.FindByNickname("Bob")!.Inventory.Grant(Coins, 1));
        Refusal.If(request.coupon == "refuse", EC_FRIEND_LIST_FULL);
        return request.coupon == "throw" ? throw new InvalidOperationException("A fault of the test's own.") : new();
    }

    private void Execute(string sql)
    {
        using var connection = new SqliteConnection($"Data Source={DatabaseFile};Pooling=false");
        connection.Open();
        using var command = new SqliteCommand(sql, connection);
        command.ExecuteNonQuery();
    }

    [Stored("test-party", IsTransient = true)]
    private sealed class Party
    {
        public int Size { get; set; }
    }
}
