namespace Kiv.Server;

// Dispatches requests to their handlers, and tracks who is logged in.
public sealed partial class KivServer
{
    /// <summary>
    /// The most entries that a list in a request may have. The game's own longest list names all friends of a player, of whom there are 200 at
    /// most.
    /// </summary>
    private const int LongestList = 1000;

    private readonly Dictionary<ServerSession, Client> _clients = [];

    /// <summary>By open id. The newest login is the last.</summary>
    private readonly OrderedDictionary<string, Client> _online = [];

    private bool _isInTransaction;

    /// <summary>All clients that are logged in, the newest login last.</summary>
    public IReadOnlyCollection<Client> Online => _online.Values;

    public Client? FindClient(string openId) => _online.GetValueOrDefault(openId);

    internal void SetLogin(Client client, string? openId)
    {
        if (client.OpenId != null && FindClient(client.OpenId) == client)
            _online.Remove(client.OpenId);
        client.OpenId = client.Session.Player = openId;
        if (openId != null)
            _online[openId] = client;
    }

    private void OnReceived(ServerSession session, SessionEnvelope envelope, TransportProtocol protocol)
    {
        if (envelope.Type is not { } type || (protocol == TransportProtocol.kUdp && !Handlers.TakesDatagrams(type)))
            return;
        if (!_clients.TryGetValue(session, out var client))
            _clients[session] = client = new Client(session);
        var call = new Call(this, _database, client);
        object? request = null;
        try
        {
            request = Decode(envelope) ?? throw new Refusal(EC_INVALID_PACKET);
            var handler = Handlers.Find(request.GetType()) ?? throw new Refusal(client.IsLoggedIn ? EC_SERVER_ERROR : EC_USER_NO_EXIST);
            // The reply is encoded before the commit, so that nothing can fail after the commit.
            Reply(Transact(call, _ => Wrap(handler.Serve(call, request))));
        }
        catch (Exception error)
        {
            if (error is not Refusal)
                Debug.LogException(error);
            Reply(Wrap(Fallback.Reply(type, request, (error as Refusal)?.Code ?? (Database.IsFull(error) ? EC_DBERROR : EC_SERVER_ERROR))));
            return;
        }
        call.RunAfterCommit();

        static SessionEnvelope? Wrap(object? reply) => reply == null ? null : SessionEnvelope.Of(reply);

        void Reply(SessionEnvelope? reply)
        {
            if (reply != null)
                session.Send(reply, protocol);
        }
    }

    private static object? Decode(SessionEnvelope envelope)
    {
        try
        {
            var request = envelope.ReadMessage();
            if (request != null)
                MessageFormat.DropUnknown(request, LongestList);
            return request;
        }
        catch (Exception)
        {
            // Whatever the decoder throws, the sender is to blame for a malformed request.
            return null;
        }
    }

    private T Transact<T>(Call call, Func<Call, T> work)
    {
        if (_isInTransaction)
            throw new InvalidOperationException("A call is running already: work inside it, or in its AfterCommit.");
        _isInTransaction = true;
        try
        {
            NoteDate(call);
            var result = work(call);
            call.RunLast();
            call.Data.Commit();
            Committed?.Invoke(call.Data);
            return result;
        }
        finally
        {
            _isInTransaction = false;
        }
    }

    private void OnMoved(ServerSession session) => RunGuarded(call =>
    {
        if (call.Find(_clients.GetValueOrDefault(session)?.OpenId) is { } account)
            call.Raise(new Moved(account, session.Flavor));
    });

    private void OnClosed(ServerSession session)
    {
        if (!_clients.Remove(session, out var client) || !client.IsLoggedIn)
            return;
        RunGuarded(call => call.Dismiss(client));
        SetLogin(client, null);
    }
}
