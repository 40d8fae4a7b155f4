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
    private const int MostConnections = 200, AcceptedPerStep = 16, MostPartsAtOnce = 16;
    private const int LongestHead = 8 << 10;
    private const int MostBytesHeld = 128 << 20;

    /// <summary>A connection is closed if it transfers less than <see cref="LeastProgress"/> bytes in this time.</summary>
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(30);

    private const int LeastProgress = 32 << 10;

    /// <summary>The longest time that files may take in one step, so that players in a match don't notice.</summary>
    private static readonly TimeSpan LongestTurn = TimeSpan.FromMilliseconds(3);

    /// <summary>How often the line is divided among the downloads.</summary>
    private static readonly TimeSpan LineTurn = TimeSpan.FromMilliseconds(20);

    private readonly IStreamListener _listener =
        network.Listen(new IPEndPoint(server.Options.Address.Address, server.Options.Address.Port == 0 ? 0 : server.Options.Address.Port + 1));

    private readonly List<Exchange> _exchanges = [];

    /// <summary>The part of a file that is being received or sent.</summary>
    private readonly byte[] _part = new byte[64 << 10];

    private bool _isLate;
    private TimeSpan _lineSharedAt;

    public int Port => _listener.Port;

    /// <summary>Whether there is something left to do. The next step should then follow at once.</summary>
    public bool IsBehind => _isLate || _exchanges.Exists(static exchange => exchange.IsBehind);

    /// <summary>How long the next step may wait, so that downloads go on evenly.</summary>
    public TimeSpan? LongestWait => _exchanges.Exists(static exchange => exchange.IsPaced) ? LineTurn : null;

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
        ShareLine();
        Transfer();
    }

    public void Dispose()
    {
        _listener.Dispose();
        _exchanges.ForEach(static exchange => exchange.Dispose());
    }

    /// <summary>
    /// Divides <see cref="ServerOptions.DownloadSpeed"/> among the addresses, and then among the downloads of each, so that the host's line
    /// has room for the matches.
    /// </summary>
    private void ShareLine()
    {
        var passed = server.Uptime - _lineSharedAt;
        if (passed < LineTurn)
            return;
        _lineSharedAt = server.Uptime;
        var downloads = _exchanges.FindAll(static exchange => exchange.IsPaced);
        var unused = downloads.Sum(static download => download.Allowance);
        var bytes = Math.Min(unused + server.Options.DownloadSpeed * passed.TotalSeconds, server.Options.DownloadSpeed * 3 * LineTurn.TotalSeconds);
        var addresses = downloads.GroupBy(static download => download.Origin.Share).ToList();
        foreach (var address in addresses)
            foreach (var download in address)
                download.Allowance = (int)(bytes / addresses.Count / address.Count());
    }

    /// <summary>Serves the connections in turn. Those that were not reached in this step are the first in the next.</summary>
    private void Transfer()
    {
        var (end, left) = (server.Uptime + LongestTurn, _exchanges.Count);
        for (; left > 0 && _exchanges.Count > 0 && server.Uptime <= end; left--)
        {
            var exchange = _exchanges[0];
            _exchanges.RemoveAt(0);
            if (Continue(exchange))
                _exchanges.Add(exchange);
            else
                exchange.Dispose();
        }
        _isLate = left > 0 && _exchanges.Count > 0;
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
            var parts = 0;
            while (parts < MostPartsAtOnce && (Receive(exchange) || exchange.Send(_part)))
                parts++;
            exchange.IsBehind = parts == MostPartsAtOnce;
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

    /// <summary>Reads a part of what has arrived. Returns false if there is nothing.</summary>
    private bool Receive(Exchange exchange)
    {
        var part = _part.AsSpan(0, exchange.Link.Receive(_part));
        exchange.BytesMoved += part.Length;
        // The rest of a refused upload is read and dropped. Otherwise the client would see a broken connection instead of the answer.
        if (part.IsEmpty || exchange.IsAnswered || exchange.Upload is { IsComplete: true })
            return !part.IsEmpty;
        if (exchange.Upload != null)
        {
            exchange.Upload.Add(part);
            return true;
        }
        exchange.Start.Add(part);
        if (ReadHead(exchange.Start) is { } head)
            Begin(exchange, head);
        return true;
    }

    private void Begin(Exchange exchange, Head head)
    {
        var id = FileStore.IdOf(head.Path) ?? "";
        if (head.Method == "GET")
        {
            var file = server.Run(call => FileStore.Open(call, id));
            exchange.Answer(file == null ? HttpStatusCode.NotFound : HttpStatusCode.OK, file);
            return;
        }
        var status = head.Method == "PUT" ? server.Run(call => FileStore.CheckUpload(call, id, head.Length)) : HttpStatusCode.MethodNotAllowed;
        if (status != HttpStatusCode.OK)
        {
            exchange.Answer(status);
            return;
        }
        // A new upload to the same path ends the earlier one. The client may have lost its connection and started again.
        if (_exchanges.Find(other => !other.IsAnswered && other.Upload?.Id == id) is { } earlier)
            End(earlier);
        exchange.Upload = new Upload(server, id, (int)head.Length, answer => exchange.Answer(answer));
        exchange.Upload.Add(exchange.Start.Bytes);
        exchange.Start.Remove(exchange.Start.Length);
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
        private ReadOnlyMemory<byte> _head;
        private Stream? _body;

        public IStreamLink Link => link;
        public Origin Origin { get; } = new(link.Remote.Address);
        public TimeSpan Deadline { get; set; } = deadline;

        /// <summary>The number of bytes since the deadline was set.</summary>
        public int BytesMoved { get; set; }

        /// <summary>What has arrived before the end of the request's head.</summary>
        public ByteQueue Start { get; } = new();

        /// <summary>Null unless the client may upload a file.</summary>
        public Upload? Upload { get; set; }

        public int BytesHeld => Start.Length + (Upload?.BytesHeld ?? 0);
        public bool IsAnswered { get; private set; }
        public bool IsTransferring => IsAnswered ? _body != null : Upload != null;

        /// <summary>Whether this is a download over the host's line, and not to the same machine.</summary>
        public bool IsPaced => _body != null && _body.Position < _body.Length && !IPAddress.IsLoopback(link.Remote.Address);

        /// <summary>How many more bytes of a paced download may be sent now.</summary>
        public int Allowance { get; set; }

        /// <summary>There is something to send, or the connection had more to read when it was the turn of others.</summary>
        public bool IsBehind { get; set; }

        public void Answer(HttpStatusCode status, Stream? body = null)
        {
            (IsAnswered, IsBehind, _body) = (true, true, body);
            _head = Encoding.ASCII.GetBytes($"HTTP/1.1 {(int)status} {status}\r\nContent-Length: {body?.Length ?? 0}\r\n"
                + "Content-Type: application/octet-stream\r\nX-Content-Type-Options: nosniff\r\nConnection: close\r\n\r\n");
        }

        /// <summary>Sends a part of the answer. Returns false if the connection takes no more, or if everything is sent.</summary>
        public bool Send(byte[] buffer)
        {
            if (!_head.IsEmpty)
            {
                _head = _head[link.Send(_head.Span)..];
                return _head.IsEmpty;
            }
            var length = _body?.Read(buffer.AsSpan(0, IsPaced ? Math.Min(buffer.Length, Allowance) : buffer.Length)) ?? 0;
            var sent = length == 0 ? 0 : link.Send(buffer.AsSpan(0, length));
            BytesMoved += sent;
            Allowance -= sent;
            if (sent < length)
                _body!.Position -= length - sent;
            return length > 0 && sent == length;
        }

        public void Dispose()
        {
            link.Dispose();
            Upload?.Dispose();
            _body?.Dispose();
        }
    }
}
