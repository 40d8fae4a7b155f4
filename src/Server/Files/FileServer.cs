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

    /// <summary>Whether the last update left something to do. The next one should then follow at once.</summary>
    public bool IsBehind { get; private set; }

    public void Update()
    {
        for (var count = 0; count < AcceptedPerStep && _listener.Accept() is { } link; count++)
        {
            var exchange = new Exchange(link, server.Uptime + Patience);
            if (server.Switches.BannedAddresses.Contains(exchange.Origin.Address))
                link.Dispose();
            else
                _exchanges.Add(exchange);
        }
        // Closes a connection of the address that has the most of them, if possible one that hasn't sent a valid path.
        while (_exchanges.Count > MostConnections)
            End(Origin.CrowdIn(_exchanges, static exchange => exchange.Origin).MinBy(static exchange => exchange.IsTransferring)!);
        while (_exchanges.Sum(static exchange => exchange.BytesHeld) > MostBytesHeld)
        {
            var crowd = Origin.CrowdIn(_exchanges, static exchange => exchange.Origin, static exchange => exchange.BytesHeld);
            End(crowd.MaxBy(static exchange => exchange.BytesHeld)!);
        }
        Transfer();
    }

    public void Dispose()
    {
        _listener.Dispose();
        _exchanges.ForEach(static exchange => exchange.Dispose());
    }

    /// <summary>Serves the connections in turn. Those that were not reached in this step are the first in the next.</summary>
    private void Transfer()
    {
        var end = server.Uptime + LongestTurn;
        var left = _exchanges.Count;
        for (; left > 0 && _exchanges.Count > 0 && server.Uptime <= end; left--)
        {
            var exchange = _exchanges[0];
            _exchanges.RemoveAt(0);
            if (Continue(exchange))
                _exchanges.Add(exchange);
            else
                exchange.Dispose();
        }
        IsBehind = _exchanges.Count > 0 && (left > 0 || _exchanges.Exists(static exchange => exchange.IsBehind));
    }

    private void End(Exchange exchange)
    {
        exchange.Dispose();
        _exchanges.Remove(exchange);
    }

    /// <summary>Returns false when the exchange is over. The client closes the connection once it has read the answer.</summary>
    private bool Continue(Exchange exchange)
    {
        try
        {
            for (var reads = 0; reads < 64 && exchange.Receive(); reads++)
            {
                // Reads the rest of a refused upload and drops it. Otherwise the client would see a broken connection instead of the
                // answer.
                if (exchange.IsAnswered)
                    exchange.Incoming.Remove(exchange.Incoming.Length);
                else if (!exchange.IsStoring)
                    Read(exchange);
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
                exchange.Answer(status);
            // A new upload to the same path ends the earlier one. The client may have lost its connection and started again.
            else if (_exchanges.Find(other => !other.IsAnswered && other.Head?.Path == upload.Path) is { } earlier)
                End(earlier);
        }
        if (exchange.IsAnswered || exchange.Head is not { } head || exchange.Incoming.Length < head.Length)
            return;
        var id = FileStore.IdOf(head.Path) ?? "";
        if (head.Method == "PUT")
            Store(exchange, id, exchange.Incoming.Bytes[..(int)head.Length].ToArray());
        else if (head.Method == "GET")
            exchange.Answer(server.Run(call => FileStore.Open(call, id)));
        else
            exchange.Answer(HttpStatusCode.MethodNotAllowed);
    }

    /// <summary>Writes an upload on another thread, because players in a match would notice the wait for the disk.</summary>
    private void Store(Exchange exchange, string id, byte[] bytes)
    {
        exchange.IsStoring = true;
        var purpose = server.Run(call => FileStore.Find(call, id)?.Purpose);
        Task.Run(() =>
        {
            string? name = null;
            try
            {
                bytes = FileStore.Clean(purpose, bytes);
                name = FileStore.Save(server, id, bytes);
            }
            catch (Exception error)
            {
                Debug.LogException(error);
            }
            return server.Post(call =>
            {
                var status = name == null ? HttpStatusCode.InsufficientStorage : FileStore.Accept(call, id, name, bytes.Length);
                call.AfterCommit(() => exchange.Answer(status));
            });
        });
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

    private sealed class Exchange(IStreamLink link, TimeSpan deadline) : IDisposable
    {
        private const int MostPartsAtOnce = 16;

        private readonly byte[] _buffer = new byte[64 << 10];
        private ReadOnlyMemory<byte> _part;
        private Stream? _body;

        public Origin Origin { get; } = new(link.Remote.Address);
        public TimeSpan Deadline { get; set; } = deadline;

        /// <summary>The number of bytes since the deadline was set.</summary>
        public int BytesMoved { get; set; }

        public int BytesHeld => Incoming.Length;
        public ByteQueue Incoming { get; } = new();
        public Head? Head { get; set; }

        /// <summary>The upload is complete, and is being written to the disk.</summary>
        public bool IsStoring { get; set; }

        public bool IsAnswered { get; private set; }

        /// <summary>The server is receiving an allowed upload or sending a file.</summary>
        public bool IsTransferring => IsAnswered ? _body != null : Head != null;

        /// <summary>The connection would have taken more of the file, but it was the turn of others.</summary>
        public bool IsBehind { get; private set; }

        public bool Receive()
        {
            var before = Incoming.Length;
            var hasReceived = Incoming.ReceiveFrom(link);
            BytesMoved += Incoming.Length - before;
            return hasReceived;
        }

        public void Send()
        {
            var parts = 0;
            for (; parts < MostPartsAtOnce && HasPart(); parts++)
            {
                var sent = link.Send(_part.Span);
                _part = _part[sent..];
                BytesMoved += sent;
                if (!_part.IsEmpty)
                    break;
            }
            IsBehind = parts == MostPartsAtOnce;
        }

        public void Answer(Stream? file) => Answer(file == null ? HttpStatusCode.NotFound : HttpStatusCode.OK, file);

        public void Answer(HttpStatusCode status, Stream? body = null)
        {
            (IsAnswered, _body) = (true, body);
            Incoming.Remove(Incoming.Length);
            _part = Encoding.ASCII.GetBytes($"HTTP/1.1 {(int)status} {status}\r\nContent-Length: {body?.Length ?? 0}\r\n"
                + "Content-Type: application/octet-stream\r\nX-Content-Type-Options: nosniff\r\nConnection: close\r\n\r\n");
        }

        public void Dispose()
        {
            link.Dispose();
            _body?.Dispose();
        }

        /// <summary>Reads the next part of the file if the last one was sent. Returns false at the end.</summary>
        private bool HasPart()
        {
            if (_part.IsEmpty && _body != null)
                _part = _buffer.AsMemory(0, _body.Read(_buffer));
            return !_part.IsEmpty;
        }
    }
}
