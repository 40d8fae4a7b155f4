/*
 * Runs a server on real sockets and checks it through protocol clients. One test keeps a signed-up
 * client connected while other peers send garbage or flood requests, then checks that client still
 * gets answers. The other restarts the server on the same Folder and logs in again.
 */
using System.Net.Sockets;

namespace Kiv.Server.Tests;

public sealed class SocketTests : ServerTest
{
    [Fact]
    public void Strangers_on_real_sockets_lose_only_their_own_connections()
    {
        using var server = new ServerThread(new ServerOptions(Folder));
        using var ann = Connect(server.Address);
        ann.Signup("ann", "Ann");

        var noise = new byte[100_000];
        new Random(1).NextBytes(noise);
        using var datagrams = new UdpClient(server.Address.Host, server.Address.Port);
        datagrams.Send(noise.AsSpan(0, 1000));
        using var babbler = new TcpClient(server.Address.Host, server.Address.Port) { ReceiveTimeout = 20_000 };
        var ending = Record.Exception(() =>
        {
            var stream = babbler.GetStream();
            stream.Write(noise);
            // Reads until the server ends the connection; a silent server trips the 20-second
            // receive timeout instead.
            stream.CopyTo(Stream.Null);
        });
        // A clean close leaves ending null and a reset carries another error code, so both pass;
        // only the timeout fails.
        Assert.False(ending?.InnerException is SocketException { SocketErrorCode: SocketError.TimedOut });

        // This client keeps sending requests and never acknowledges a reply.
        using var deaf = Connect(server.Address);
        deaf.Until(() => deaf.Session.IsConnected);
        for (var i = 0; i < 2000; i++)
            deaf.Send(new CSCheckContentVersion());
        deaf.Until(() => deaf.IsClosed);

        // The echoed 7 shows UDP still answers after the random datagram.
        ann.Send(new CSUDPGetServerWallClock { client_sent_time = 7 }, TransportProtocol.kUdp);
        Assert.Equal(7, ann.Take<SCUDPGetServerWallClock>().client_sent_time);
        ann.Succeed<SCGetCreditPoint>(new CSGetCreditPoint());
    }

    [Fact]
    public void A_server_that_stops_says_so_and_starts_again_with_the_same_key()
    {
        using var first = new ServerThread(new ServerOptions(Folder));
        using var ann = Connect(first.Address);
        ann.Signup("ann", "Ann");
        // The using disposes first again at scope end, so Dispose must tolerate a second call.
        first.Dispose();
        ann.Until(() => ann.IsClosed);

        using var second = new ServerThread(new ServerOptions(Folder));
        // Only the port comes from the second server; the rest of the first address must still
        // work.
        using var again = Connect(first.Address with { Port = second.Address.Port });
        Assert.Equal("Ann", again.Login("ann").nick_name);
    }

    private static ProtocolClient Connect(ServerAddress address) => new(new SocketNetwork(), TimeProvider.System, address, () => Thread.Sleep(1));
}
