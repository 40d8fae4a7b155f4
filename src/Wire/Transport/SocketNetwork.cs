using System.Net;
using System.Net.Sockets;

namespace Kiv.Wire;

/// <summary>The system's TCP and UDP. One thread uses an instance and all that it opened.</summary>
public sealed class SocketNetwork : INetwork
{
    /// <summary>SIO_UDP_CONNRESET</summary>
    private const int IgnoreUnreachable = -1744830452;

    private readonly HashSet<Socket> _open = [];
    private readonly HashSet<Socket> _congested = [];

    // PERF: sockets that Wait found idle aren't polled in the step that follows, which saves a system call for each idle client.
    private readonly HashSet<Socket> _silent = [];

    public IStreamLink Connect(string host, int port)
    {
        var socket = new Socket(SocketType.Stream, ProtocolType.Tcp);
        return new Link(this, socket, ConnectAsync());

        async Task ConnectAsync() => await socket.ConnectAsync(host, port).ConfigureAwait(false);
    }

    public IStreamListener Listen(IPEndPoint address)
    {
        var socket = Bind(address, SocketType.Stream, ProtocolType.Tcp);
        socket.Listen();
        return new Listener(this, socket);
    }

    public IDatagramSocket OpenDatagrams(IPEndPoint address)
    {
        var socket = Bind(address, SocketType.Dgram, ProtocolType.Udp);
        // After a datagram to somebody who is gone, Windows would make the next receive fail, and those that wait would stay unread.
        if (OperatingSystem.IsWindows())
            socket.IOControl(IgnoreUnreachable, [0], null);
        return new Datagrams(this, socket);
    }

    /// <summary>Sleeps until a socket has something to read, a full one has room again, or the time is over.</summary>
    public void Wait(TimeSpan longest)
    {
        List<Socket> readable = [.. _open];
        Socket.Select(readable, _congested.Count > 0 ? _congested.ToList() : null, null, longest);
        _congested.Clear();
        _silent.UnionWith(_open);
        _silent.ExceptWith(readable);
    }

    private Socket Bind(IPEndPoint address, SocketType type, ProtocolType protocol)
    {
        var socket = new Socket(address.AddressFamily, type, protocol) { Blocking = false };
        try
        {
            socket.Bind(address);
        }
        catch (SocketException)
        {
            socket.Dispose();
            throw;
        }
        _open.Add(socket);
        return socket;
    }

    private void Close(Socket socket)
    {
        _open.Remove(socket);
        _congested.Remove(socket);
        _silent.Remove(socket);
        socket.Dispose();
    }

    private bool HasNews(Socket socket) => !_silent.Remove(socket) && socket.Poll(0, SelectMode.SelectRead);

    private sealed class Link(SocketNetwork network, Socket socket, Task connecting) : IStreamLink
    {
        private const int LongestRest = 1 << 20;

        private bool _isReady;

        public IPEndPoint Local { get; private set; } = new(IPAddress.None, 0);
        public IPEndPoint Remote { get; private set; } = new(IPAddress.None, 0);

        public int Receive(Span<byte> buffer)
        {
            if (!IsReady() || network._silent.Remove(socket))
                return 0;
            var count = socket.Receive(buffer, SocketFlags.None, out var error);
            if (error == SocketError.WouldBlock)
                return 0;
            return count > 0 ? count : throw new IOException(error == SocketError.Success ? "The peer closed the connection." : $"{error}");
        }

        public int Send(ReadOnlySpan<byte> bytes)
        {
            if (!IsReady())
                return 0;
            var count = socket.Send(bytes, SocketFlags.None, out var error);
            if (error is not (SocketError.Success or SocketError.WouldBlock))
                throw new IOException($"{error}");
            if (count < bytes.Length)
                network._congested.Add(socket);
            return count;
        }

        /// <summary>Reads what is left first: Windows ends a connection with unread bytes by a reset, which swallows the last message to the peer.</summary>
        public void Dispose()
        {
            if (_isReady)
            {
                Span<byte> rest = stackalloc byte[4096];
                try
                {
                    socket.Shutdown(SocketShutdown.Send);
                    for (var left = LongestRest; left > 0 && socket.Receive(rest, SocketFlags.None, out _) is > 0 and var count;)
                        left -= count;
                }
                catch (SocketException)
                {
                    // The peer was faster.
                }
            }
            network.Close(socket);
        }

        /// <summary>False while the connection is being made.</summary>
        public bool IsReady()
        {
            if (_isReady || !connecting.IsCompleted)
                return _isReady;
            try
            {
                connecting.GetAwaiter().GetResult();
                (socket.Blocking, socket.NoDelay) = (false, true);
                (Local, Remote) = (Plain(socket.LocalEndPoint), Plain(socket.RemoteEndPoint));
            }
            catch (Exception error) when (error is SocketException or ArgumentException)
            {
                throw new IOException(error.Message, error);
            }
            network._open.Add(socket);
            return _isReady = true;
        }

        private static IPEndPoint Plain(EndPoint? end) => end is IPEndPoint { Address.IsIPv4MappedToIPv6: true } mapped
            ? new IPEndPoint(mapped.Address.MapToIPv4(), mapped.Port)
            : (IPEndPoint)end!;
    }

    private sealed class Listener(SocketNetwork network, Socket socket) : IStreamListener
    {
        public int Port { get; } = ((IPEndPoint)socket.LocalEndPoint!).Port;

        public IStreamLink? Accept()
        {
            try
            {
                if (!network.HasNews(socket))
                    return null;
                var link = new Link(network, socket.Accept(), Task.CompletedTask);
                return link.IsReady() ? link : null;
            }
            catch (Exception error) when (error is SocketException or IOException)
            {
                // The caller gave up in the meantime.
                return null;
            }
        }

        public void Dispose() => network.Close(socket);
    }

    private sealed class Datagrams(SocketNetwork network, Socket socket) : IDatagramSocket
    {
        private readonly IPEndPoint _anyone = new(((IPEndPoint)socket.LocalEndPoint!).Address, 0);

        public bool TryReceive(Span<byte> buffer, out int length, out IPEndPoint from)
        {
            (length, from) = (0, _anyone);
            try
            {
                if (!network.HasNews(socket))
                    return false;
                EndPoint sender = _anyone;
                length = socket.ReceiveFrom(buffer, ref sender);
                from = (IPEndPoint)sender;
                return true;
            }
            catch (SocketException)
            {
                // Some systems report here that an earlier datagram was undeliverable. The socket is still usable.
                return false;
            }
        }

        public void Send(ReadOnlySpan<byte> datagram, IPEndPoint to)
        {
            try
            {
                socket.SendTo(datagram, to);
            }
            catch (SocketException)
            {
                // No route, or a full buffer: lost.
            }
        }

        public void Dispose() => network.Close(socket);
    }
}
