using System.Net;

namespace Kiv.Wire;

/// <summary>
/// The server's side of a session. It is the same object even after a lost connection, or after a move to another server.
/// </summary>
public sealed class ServerSession
{
    private readonly SessionServer _server;
    private string? _wantedFlavor;
    private long _heldBackBytes;

    /// <summary>If the client is moving: the flavor of the new server, and the messages that wait until the client is there.</summary>
    private (string Flavor, List<SessionEnvelope> HeldBack)? _move;

    internal ServerSession(SessionServer server, Origin origin) => (_server, Origin) = (server, origin);

    /// <summary>"game" or "pvp". The same program does the work of both, but the client needs to know the name.</summary>
    public string Flavor { get; private set; } = "game";

    /// <summary>The name or the address that the client has used for the server.</summary>
    public string Host { get; internal set; } = "";

    /// <summary>The address of the client; None if it isn't connected.</summary>
    public IPAddress Address => Peer?.Connection.Link.Remote.Address ?? IPAddress.None;

    /// <summary>The address from which the client last connected.</summary>
    public Origin Origin { get; internal set; }

    /// <summary>
    /// The id of the player who has logged in. Sessions without one get little memory, and are the first to end if there are too many.
    /// </summary>
    public string? Player { get; set; }

    public bool IsTrusted => Player != null;

    public bool IsConnected => Peer != null;

    /// <summary>
    /// How many seconds ago something last arrived from the client. Clients send a ping every few seconds. So a high number shows a broken
    /// network long before the connection is given up.
    /// </summary>
    public double Silence => _server.Now - LastHeard;

    /// <summary>
    /// Whether datagrams arrive at both ends. If not, a network between client and server may block them.
    /// </summary>
    public bool ExchangesDatagrams => _server.Now - Peer?.DatagramHeard < SessionServer.DatagramPatience
        && !(_server.Now - Peer?.DatagramMissed < SessionServer.DatagramPatience);

    public bool IsClosed { get; internal set; }
    public bool IsRedirecting => _wantedFlavor != null;

    internal Guid Id { get; set; }
    internal double LastHeard { get; set; }
    internal Peer? Peer { get; set; }
    internal Reliability Reliability { get; set; } = new();
    internal string? RedirectToken { get; private set; }

    /// <summary>About how much memory the messages need that haven't reached the client.</summary>
    internal long UnreadBytes => Reliability.KeptBytes + _heldBackBytes;

    /// <summary>About how much memory the session's messages need, with the copies that are waiting in the connection.</summary>
    internal long HeldBytes => UnreadBytes + (Peer?.Connection.Backlog ?? 0);

    /// <summary>When the session ends if the client doesn't connect again.</summary>
    internal double Deadline { get; set; }

    /// <summary>
    /// Sends a message. A message over TCP is kept until it has reached the client. Datagrams are lost until
    /// the client has sent one itself.
    /// </summary>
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

    /// <summary>
    /// Asks the client to move to another server. When it has done so, <see cref="SessionServer.Moved"/> is raised. If this is called
    /// several times, the last call counts.
    /// </summary>
    public void Redirect(string flavor)
    {
        if (!IsRedirecting && flavor == Flavor)
            return;
        if (!IsRedirecting)
            Send(SessionEnvelope.Of(new SCRedirectNotice()));
        _wantedFlavor = flavor;
    }

    /// <summary>Ends the session. A connected client still gets the messages that were sent before.</summary>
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

/// <summary>A connection to the server, with what the server notes about it.</summary>
internal sealed class Peer(Connection connection, Origin origin)
{
    public Connection Connection => connection;
    public Origin Origin => origin;

    /// <summary>How many seconds of the server's time this connection has used recently.</summary>
    public double Load { get; set; }

    public ServerSession? Session { get; set; }
    public IPEndPoint? DatagramAddress { get; set; }
    public double? DatagramHeard { get; set; }

    /// <summary>When the client last said that no datagrams arrive from the server.</summary>
    public double? DatagramMissed { get; set; }

    /// <summary>When the connection ends if nothing more arrives.</summary>
    public double Deadline { get; set; }

    public bool IsTrusted => Session is { IsTrusted: true };

    public bool Pings { get; set; }

    /// <summary>Whether the session is over. The connection stays until the client has read the last message.</summary>
    public bool IsLeaving { get; set; }

    public bool IsDropped { get; set; }
}
