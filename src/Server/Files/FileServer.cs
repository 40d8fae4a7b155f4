using System.Globalization;
using System.Net;
using System.Text;

namespace Kiv.Server;

/// <summary>
/// As much HTTP as the <see cref="FileStore"/> needs: one GET or PUT for each connection, in the server's own loop. The class library's
/// listener would need a thread, a fixed host name, and administrator rights on Windows.
/// </summary>
internal sealed class FileServer(KivServer server, INetwork network) : IDisposable
{
    private const int MostConnections = 200, AcceptedPerStep = 16;
    private const int LongestHead = 8 << 10;
    private const int MostBytesHeld = 128 << 20;

    /// <summary>A connection is closed if it transfers less than <see cref="LeastProgress"/> bytes in this time.</summary>
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(30);

    private const int LeastProgress = 32 << 10;

    /// <summary>The longest time that files may take in one step, so that players in a match don't notice.</summary>
    private static readonly TimeSpan LongestTurn = TimeSpan.FromMilliseconds(3);

    private readonly IStreamListener _listener =
        network.Listen(new IPEndPoint(server.Options.Address.Address, server.Options.Address.Port == 0 ? 0 : server.Options.Address.Port + 1));

    private readonly List<Exchange> _exchanges = [];

    public int Port => _listener.Port;

    public (HttpStatusCode Status, byte[] Body) Respond(string method, string path, byte[] body) => server.Run<(HttpStatusCode, byte[])>(call =>
    {
        var id = FileStore.IdOf(path);
        if (method == "GET")
            return id != null && FileStore.Read(call, id) is { } bytes ? (HttpStatusCode.OK, bytes) : (HttpStatusCode.NotFound, []);
        var status = method == "PUT" ? FileStore.CheckUpload(call, id, body.Length) : HttpStatusCode.MethodNotAllowed;
        if (status == HttpStatusCode.OK)
            FileStore.Write(call, id!, body);
        return (status, []);
    });

    public void Update()
    {
        for (var count = 0; count < AcceptedPerStep && _listener.Accept() is { } link; count++)
        {
            if (server.Switches.BannedAddresses.Contains(Origin.AddressOf(link.Remote.Address)))
                link.Dispose();
            else
                _exchanges.Add(new Exchange(link, server.Uptime + Patience));
        }
        // Closes a connection of the address that has the most of them, if possible one that hasn't sent a valid path.
        while (_exchanges.Count > MostConnections)
            End(Crowds().MaxBy(crowd => crowd.Count())!.MinBy(exchange => exchange.IsTransferring)!);
        while (_exchanges.Sum(exchange => exchange.BytesHeld) > MostBytesHeld)
            End(Crowds().MaxBy(crowd => crowd.Sum(exchange => exchange.BytesHeld))!.MaxBy(exchange => exchange.BytesHeld)!);
        Transfer();

        IEnumerable<IGrouping<IPAddress, Exchange>> Crowds() => _exchanges.GroupBy(exchange => exchange.Origin);
    }

    public void Dispose()
    {
        _listener.Dispose();
        _exchanges.ForEach(exchange => exchange.Link.Dispose());
    }

    /// <summary>Serves the connections in turn. Those that were not reached in this step are the first in the next.</summary>
    private void Transfer()
    {
        var end = server.Uptime + LongestTurn;
        for (var left = _exchanges.Count; left > 0 && _exchanges.Count > 0 && server.Uptime <= end; left--)
        {
            var exchange = _exchanges[0];
            _exchanges.RemoveAt(0);
            if (Continue(exchange))
                _exchanges.Add(exchange);
            else
                exchange.Link.Dispose();
        }
    }

    private void End(Exchange exchange)
    {
        exchange.Link.Dispose();
        _exchanges.Remove(exchange);
    }

    /// <summary>Returns false when the exchange is over. The client closes the connection once it has read the answer.</summary>
    private bool Continue(Exchange exchange)
    {
        try
        {
            for (var reads = 0; reads < 64 && exchange.Receive(); reads++)
            {
                if (!exchange.IsAnswered)
                    Read(exchange);
                // Reads the rest of a refused upload and drops it. Otherwise the client would see a broken connection instead of the
                // answer.
                if (exchange.IsAnswered)
                    exchange.Incoming.Remove(exchange.Incoming.Length);
            }
            exchange.Send();
            if (exchange.BytesMoved >= LeastProgress)
                (exchange.BytesMoved, exchange.Deadline) = (0, server.Uptime + Patience);
            return server.Uptime < exchange.Deadline;
        }
        catch (Exception error)
        {
            if (error is not IOException)
                Debug.LogException(error);
            return false;
        }
    }

    private void Read(Exchange exchange)
    {
        if (exchange.Head == null && (exchange.Head = ReadHead(exchange.Incoming)) is { Length: > 0 } upload)
        {
            var status = server.Run(call => FileStore.CheckUpload(call, FileStore.IdOf(upload.Path), upload.Length));
            if (status != HttpStatusCode.OK)
                exchange.Answer((status, []));
            // A new upload to the same path ends the earlier one. The client may have lost its connection and started again.
            else if (_exchanges.Find(other => !other.IsAnswered && other.Head?.Path == upload.Path) is { } earlier)
                End(earlier);
        }
        if (!exchange.IsAnswered && exchange.Head is { } head && exchange.Incoming.Length >= head.Length)
            exchange.Answer(Respond(head.Method, head.Path, exchange.Incoming.Bytes[..(int)head.Length].ToArray()));
    }

    private static Head? ReadHead(ByteQueue incoming)
    {
        var end = incoming.Bytes.IndexOf("\r\n\r\n"u8);
        if (end < 0)
            return incoming.Length <= LongestHead ? null : throw new IOException("The head is too long.");
        var lines = Encoding.ASCII.GetString(incoming.Bytes[..end]).Split("\r\n");
        incoming.Remove(end + 4);
        var length = Field("Content-Length:") ?? "0";
        return lines[0].Split(' ') is [var method, var path, _] && Field("Transfer-Encoding:") == null
            && long.TryParse(length, NumberStyles.None, CultureInfo.InvariantCulture, out var bytes)
            ? new Head(method, path, bytes)
            : throw new IOException("This is no request with a known length.");

        string? Field(string name) => Array.Find(lines, line => line.StartsWith(name, StringComparison.OrdinalIgnoreCase))?[name.Length..].Trim();
    }

    private sealed record Head(string Method, string Path, long Length);

    private sealed class Exchange(IStreamLink link, TimeSpan deadline)
    {
        public IStreamLink Link => link;
        private ReadOnlyMemory<byte> _head;
        private ReadOnlyMemory<byte> _body;

        public IPAddress Origin { get; } = Wire.Origin.AddressOf(link.Remote.Address);
        public TimeSpan Deadline { get; set; } = deadline;

        /// <summary>The number of bytes since the deadline was set.</summary>
        public int BytesMoved { get; set; }

        public int BytesHeld => Incoming.Length + _head.Length + _body.Length;
        public ByteQueue Incoming { get; } = new();
        public Head? Head { get; set; }
        public bool IsAnswered { get; private set; }

        /// <summary>The server is receiving an allowed upload or sending an answer.</summary>
        public bool IsTransferring => IsAnswered ? _body.Length > 0 : Head != null;

        public bool Receive()
        {
            var before = Incoming.Length;
            var hasReceived = Incoming.ReceiveFrom(link);
            BytesMoved += Incoming.Length - before;
            return hasReceived;
        }

        public void Send()
        {
            Send(ref _head);
            if (_head.IsEmpty)
                Send(ref _body);
        }

        public void Answer((HttpStatusCode Status, byte[] Body) answer)
        {
            IsAnswered = true;
            _head = Encoding.ASCII.GetBytes($"HTTP/1.1 {(int)answer.Status} {answer.Status}\r\nContent-Length: {answer.Body.Length}\r\n"
                + "Content-Type: application/octet-stream\r\nX-Content-Type-Options: nosniff\r\nConnection: close\r\n\r\n");
            _body = answer.Body;
        }

        private void Send(ref ReadOnlyMemory<byte> part)
        {
            var sent = part.IsEmpty ? 0 : link.Send(part.Span);
            part = part[sent..];
            BytesMoved += sent;
        }
    }
}
