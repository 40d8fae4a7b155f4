using System.Net;
using System.Net.Sockets;

namespace Kiv.Wire;

/// <summary>The real network, with TCP and UDP. An instance and everything that it has opened must be used by a single thread.</summary>
public sealed class SocketNetwork : INetwork
{
    /// <summary>The number of the Windows option SIO_UDP_CONNRESET.</summary>
    private const int IgnoreUnreachable = -1744830452;

    private readonly HashSet<Socket> _open = [];
    private readonly HashSet<Socket> _congested = [];
    private readonly HashSet<Socket> _resting = [];

    // PERF: the sockets for which Wait found nothing to read. They are skipped in the next step, which saves a system call for each.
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
        // If a datagram couldn't be delivered, Windows would let the next read fail, and the datagrams that have arrived would
        // stay unread. This switches it off.
        if (OperatingSystem.IsWindows())
            socket.IOControl(IgnoreUnreachable, [0], null);
        return new Datagrams(this, socket);
    }

    /// <summary>Waits until something has arrived, until a full socket has room again, or until the time is over.</summary>
    public void Wait(TimeSpan longest)
    {
        List<Socket> readable = [.. _open.Except(_resting)];
        Socket.Select(readable, _congested.Count > 0 ? _congested.ToList() : null, null, longest);
        _congested.Clear();
        _silent.UnionWith(_open);
        _silent.ExceptWith(readable);
        _silent.ExceptWith(_resting);
        _resting.Clear();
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
        _resting.Remove(socket);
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

        public void Rest() => network._resting.Add(socket);

        /// <summary>
        /// Reads all bytes that are left before it closes the socket. Otherwise Windows would break off the connection, and the other
        /// side would lose the last message.
        /// </summary>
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
                    // The other side has already closed the connection.
                }
            }
            network.Close(socket);
        }

        /// <summary>Returns false until the connection is made.</summary>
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
                // The client has already gone.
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
                // On some systems this error is about an earlier datagram that couldn't be delivered. The socket still works.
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
                // There is no route, or the buffer is full. The datagram is lost.
            }
        }

        public void Dispose() => network.Close(socket);
    }
}
