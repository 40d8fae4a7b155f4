using System.Net;

namespace Kiv.Wire;

/// <summary>The server's end of a session. It stays the same object through lost connections and redirects.</summary>
public sealed class ServerSession
{
    private readonly SessionServer _server;
    private string? _wantedFlavor;
    private long _heldBackBytes;

    /// <summary>The flavor that the client is on its way to, and what waits for it there.</summary>
    private (string Flavor, List<SessionEnvelope> HeldBack)? _move;

    internal ServerSession(SessionServer server, Origin origin) => (_server, Origin) = (server, origin);

    /// <summary>"game" or "pvp". One program serves both; the client only needs to be told.</summary>
    public string Flavor { get; private set; } = "game";

    /// <summary>The name or address by which the client came.</summary>
    public string Host { get; internal set; } = "";

    /// <summary>From where the client is connected, or None while it isn't.</summary>
    public IPAddress Address => Peer?.Connection.Link.Remote.Address ?? IPAddress.None;

    /// <summary>From where the client was connected last.</summary>
    public Origin Origin { get; internal set; }

    /// <summary>An untrusted session gets little memory, and is dropped first when there are too many.</summary>
    public bool IsTrusted { get; set; }

    public bool IsConnected => Peer != null;

    /// <summary>Seconds since its client was last heard. Clients ping every few seconds, so a cut line shows long before it costs the connection.</summary>
    public double Silence => _server.Now - LastHeard;

    public bool IsClosed { get; internal set; }
    public bool IsRedirecting => _wantedFlavor != null;

    internal Guid Id { get; set; }
    internal double LastHeard { get; set; }
    internal Peer? Peer { get; set; }
    internal Reliability Reliability { get; set; } = new();
    internal string? RedirectToken { get; private set; }

    /// <summary>About the memory that messages take which the client doesn't have yet.</summary>
    internal long UnreadBytes => Reliability.KeptBytes + _heldBackBytes;

    /// <summary>With the copies that lie in the connection's buffer.</summary>
    internal long HeldBytes => UnreadBytes + (Peer?.Connection.Backlog ?? 0);

    /// <summary>When it ends, unless a connection takes it up.</summary>
    internal double Deadline { get; set; }

    /// <summary>Over TCP the message is kept until the client has it. A datagram is lost until the client has sent one.</summary>
    public void Send(SessionEnvelope envelope, TransportProtocol protocol = TransportProtocol.kDefault)
    {
        if (IsClosed)
            return;
        if (protocol == TransportProtocol.kUdp)
            _server.SendDatagram(Peer, envelope);
        else if (_move is { } move)
            HoldBack(move.HeldBack, envelope);
        else
            Reliability.Send(envelope, Peer?.Connection);
    }

    /// <summary>Asks the client to move; <see cref="SessionServer.Moved"/> is raised when it has. The last request counts.</summary>
    public void Redirect(string flavor)
    {
        if (!IsRedirecting && flavor == Flavor)
            return;
        if (!IsRedirecting)
            Send(SessionEnvelope.Of(new SCRedirectNotice()));
        _wantedFlavor = flavor;
    }

    /// <summary>What was sent before still reaches a connected client.</summary>
    public void Close() => _server.Close(this);

    internal void BeginMove(int port)
    {
        if (_wantedFlavor == null || _move != null)
            throw new WireException("No redirect waits for an acknowledgement.");
        RedirectToken = Convert.ToHexStringLower(SodiumStreamEncryption.GetRandomBytes(16));
        var redirect = new SessionRedirectMessage { host = Host, token = RedirectToken, flavor = _wantedFlavor };
        foreach (var protocol in new[] { TransportProtocol.kTcp, TransportProtocol.kUdp })
            redirect.ports.Add(new() { port = port, protocol = (int)protocol, encoding = 2 });
        Send(SessionEnvelope.Of(SessionMessages.Redirect, MessageType._sc_redirect, redirect));
        _move = (_wantedFlavor, []);
    }

    internal void FinishMove()
    {
        var (flavor, heldBack) = _move!.Value;
        var wanted = _wantedFlavor!;
        (Flavor, _move, _wantedFlavor, RedirectToken, _heldBackBytes) = (flavor, null, null, null, 0);
        AnswerRedirect(SessionRedirectConnectMessage.Result.OK);
        heldBack.ForEach(envelope => Send(envelope));
        Redirect(wanted);
    }

    internal void AnswerRedirect(SessionRedirectConnectMessage.Result result) =>
        Send(SessionEnvelope.Of(SessionMessages.RedirectConnect, MessageType._cs_redirect_connect, new SessionRedirectConnectMessage { result = result }));

    private void HoldBack(List<SessionEnvelope> heldBack, SessionEnvelope envelope)
    {
        heldBack.Add(envelope);
        _heldBackBytes += Reliability.SizeOf(envelope);
    }
}

/// <summary>One connection to the server, and what is known of it.</summary>
internal sealed class Peer(Connection connection, Origin origin)
{
    public Connection Connection => connection;
    public Origin Origin => origin;

    /// <summary>Seconds of the server's time that it has taken of late.</summary>
    public double Load { get; set; }

    public ServerSession? Session { get; set; }
    public IPEndPoint? DatagramAddress { get; set; }

    /// <summary>When it times out, unless something arrives before.</summary>
    public double Deadline { get; set; }

    public bool IsTrusted => Session is { IsTrusted: true };

    public bool Pings { get; set; }

    /// <summary>Its session is over; it stays only until the client has read the closing message.</summary>
    public bool IsLeaving { get; set; }

    public bool IsDropped { get; set; }
}
