using System.Net;
using System.Net.Sockets;

namespace Kiv.Wire;

/// <summary>
/// A network inside the program, for tests. The test can control its clock. It works with the same bytes as a real network, and can delay
/// them, lose datagrams and break connections. All host names lead to the same machine.
/// </summary>
public sealed class MemoryNetwork(TimeProvider time) : INetwork
{
    /// <summary>How many unread bytes a connection can have before the sender has to wait.</summary>
    private const int Window = 256 << 10;

    private readonly Dictionary<int, Listener> _listeners = [];
    private readonly Dictionary<int, Datagrams> _datagrams = [];
    private readonly HashSet<Link> _links = [];
    private int _lastPort = 50000;

    /// <summary>How long everything takes in one direction.</summary>
    public TimeSpan Latency { get; set; }

    /// <summary>
    /// Returns an additional delay for each thing that is sent. It can change the order of datagrams, but not
    /// that of the bytes in a connection.
    /// </summary>
    public Func<TimeSpan> Jitter { get; set; } = () => TimeSpan.Zero;

    /// <summary>Returns whether to lose a datagram.</summary>
    public Func<bool> DropsDatagram { get; set; } = () => false;

    /// <summary>Whether the network is down, as if somebody had pulled out the cable. Nothing arrives, and nobody gets an error.</summary>
    public bool IsDown { get; set; }

    /// <summary>How many bytes a single read returns at most.</summary>
    public int LongestRead { get; set; } = int.MaxValue;

    /// <summary>The address from which new connections come.</summary>
    public IPAddress Caller { get; set; } = IPAddress.Loopback;

    private long Now => time.GetTimestamp();

    private long ArrivalOver(params ReadOnlySpan<Line?> lines)
    {
        var duration = Latency + Jitter();
        foreach (var line in lines)
            duration += line?.Latency ?? default;
        return Now + (long)(duration.TotalSeconds * time.TimestampFrequency);
    }

    /// <summary>Breaks all connections. Whatever was on its way is lost.</summary>
    public void Cut()
    {
        foreach (var link in _links.ToArray())
            link.Break();
    }

    public IStreamLink Connect(string host, int port) => Connect(port, null);

    public IStreamListener Listen(IPEndPoint address)
    {
        var port = FreePort(address, _listeners.Keys);
        return _listeners[port] = new Listener(this, port);
    }

    public IDatagramSocket OpenDatagrams(IPEndPoint address) => OpenDatagrams(address, null);

    private Link Connect(int port, Line? line)
    {
        var near = new Link(this, line, ++_lastPort, port) { Local = new IPEndPoint(Caller, _lastPort) };
        if (!_listeners.TryGetValue(port, out var listener))
        {
            near.Break();
            return near;
        }
        var far = new Link(this, line, port, _lastPort) { Peer = near, Remote = new IPEndPoint(Caller, _lastPort) };
        near.Peer = far;
        _links.UnionWith([near, far]);
        if (!near.IsDown)
            listener.Waiting.Enqueue(far);
        return near;
    }

    private Datagrams OpenDatagrams(IPEndPoint address, Line? line)
    {
        var port = FreePort(address, _datagrams.Keys);
        return _datagrams[port] = new Datagrams(this, line, new IPEndPoint(address.Address, port));
    }

    private int FreePort(IPEndPoint address, ICollection<int> taken) =>
        taken.Contains(address.Port) ? throw new SocketException((int)SocketError.AddressAlreadyInUse) : address.Port == 0 ? ++_lastPort : address.Port;

    /// <summary>The connection of one machine to the network. If it has a problem, the other machines aren't affected.</summary>
    public sealed class Line(MemoryNetwork network) : INetwork
    {
        /// <inheritdoc cref="MemoryNetwork.Latency"/>
        public TimeSpan Latency { get; set; }

        /// <inheritdoc cref="MemoryNetwork.IsDown"/>
        public bool IsDown { get; set; }

        /// <summary>If true, datagrams can leave this line, but not arrive at it.</summary>
        public bool HearsNoDatagrams { get; set; }

        public IStreamLink Connect(string host, int port) => network.Connect(port, this);

        public IStreamListener Listen(IPEndPoint address) => network.Listen(address);

        public IDatagramSocket OpenDatagrams(IPEndPoint address) => network.OpenDatagrams(address, this);
    }

    private sealed class Link(MemoryNetwork network, Line? line, int localPort, int remotePort) : IStreamLink
    {
        private readonly Queue<(long Arrival, byte[] Bytes)> _coming = new();
        private int _readOfFirst;
        private int _unread;
        private bool _isClosed;

        public Link? Peer { get; set; }
        public bool IsDown => network.IsDown || line is { IsDown: true };
        public IPEndPoint Local { get; init; } = new(IPAddress.Loopback, localPort);
        public IPEndPoint Remote { get; init; } = new(IPAddress.Loopback, remotePort);

        public int Receive(Span<byte> buffer)
        {
            if (!_coming.TryPeek(out var first))
                return _isClosed || (Peer!._isClosed && !IsDown) ? throw new IOException("The connection is closed.") : 0;
            if (IsDown || first.Arrival > network.Now)
                return 0;
            var count = Math.Min(Math.Min(buffer.Length, network.LongestRead), first.Bytes.Length - _readOfFirst);
            first.Bytes.AsSpan(_readOfFirst, count).CopyTo(buffer);
            _unread -= count;
            _readOfFirst = (_readOfFirst + count) % first.Bytes.Length;
            if (_readOfFirst == 0)
                _coming.Dequeue();
            return count;
        }

        public int Send(ReadOnlySpan<byte> bytes)
        {
            if (_isClosed)
                throw new IOException("The connection is closed.");
            if (Peer!._isClosed)
                return bytes.Length;
            var count = Math.Min(bytes.Length, Window - Peer._unread);
            if (count > 0)
                Peer._coming.Enqueue((network.ArrivalOver(line), bytes[..count].ToArray()));
            Peer._unread += count;
            return count;
        }

        public void Break()
        {
            _isClosed = true;
            _coming.Clear();
            network._links.Remove(this);
        }

        public void Dispose() => Break();
    }

    private sealed class Listener(MemoryNetwork network, int port) : IStreamListener
    {
        public Queue<Link> Waiting { get; } = new();
        public int Port => port;

        public IStreamLink? Accept() => Waiting.TryDequeue(out var link) ? link : null;

        public void Dispose()
        {
            network._listeners.Remove(port);
            while (Accept() is { } link)
                link.Dispose();
        }
    }

    private sealed class Datagrams(MemoryNetwork network, Line? line, IPEndPoint address) : IDatagramSocket
    {
        private readonly PriorityQueue<(byte[] Bytes, IPEndPoint From), (long Arrival, long Number)> _coming = new();
        private readonly Line? _line = line;
        private long _count;

        private bool IsDown => network.IsDown || _line is { IsDown: true };

        public bool TryReceive(Span<byte> buffer, out int length, out IPEndPoint from)
        {
            (length, from) = (0, address);
            if (!_coming.TryPeek(out var first, out var due) || due.Arrival > network.Now)
                return false;
            _coming.Dequeue().Bytes.CopyTo(buffer);
            (length, from) = (first.Bytes.Length, first.From);
            return true;
        }

        public void Send(ReadOnlySpan<byte> datagram, IPEndPoint to)
        {
            if (!network.DropsDatagram() && network._datagrams.TryGetValue(to.Port, out var target) && !IsDown && !target.IsDown
                && target._line is not { HearsNoDatagrams: true })
                target._coming.Enqueue((datagram.ToArray(), address), (network.ArrivalOver(_line, target._line), target._count++));
        }

        public void Dispose() => network._datagrams.Remove(address.Port);
    }
}
