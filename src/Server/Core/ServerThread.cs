using System.Net;
using System.Net.Sockets;

namespace Kiv.Server;

/// <summary>A server on real sockets, which runs in its own thread.</summary>
public sealed class ServerThread : IDisposable
{
    private readonly SocketNetwork _network = new();
    private readonly KivServer _server;
    private readonly Thread _thread;
    private readonly Socket _bell;
    private volatile bool _isStopping;

    /// <summary>Returns when the server accepts connections.</summary>
    /// <exception cref="ServerStartException">The database is damaged, too new or in use, or the port is in use.</exception>
    public ServerThread(ServerOptions options)
    {
        // PERF: the first use of each message and document takes milliseconds, so other threads do it before anybody logs in.
        MessageFormat.Prepare([MessageType.cs_check_content_version, MessageType.cs_try_login_with_ticket, .. MessageTable.LoginRequests]);
        Task.Run(Documents.Rehearse);
        _server = new KivServer(options, _network);
        Address = _server.Address;
        var own = new IPEndPoint(IPAddress.Parse(Address.Host), Address.Port);
        _bell = new Socket(own.AddressFamily, SocketType.Dgram, ProtocolType.Udp);
        _bell.Connect(own);
        _server.Posted += Wake;
        _thread = new Thread(Loop) { Name = "Server", IsBackground = true };
        _thread.Start();
    }

    public ServerAddress Address { get; }

    /// <inheritdoc cref="KivServer.Post"/>
    public Task Post(Action<Call> work) => _server.Post(work);

    public void Dispose()
    {
        if (_isStopping)
            return;
        _isStopping = true;
        Wake();
        _thread.Join();
        _bell.Dispose();
    }

    /// <summary>Wakes the loop, which waits for its sockets, by sending it a datagram.</summary>
    private void Wake() => _bell.Send("\n"u8, SocketFlags.None, out _);

    private void Loop()
    {
        while (!_isStopping)
        {
            ActionExtension.SafeInvoke(_server.Step);
            _network.Wait(_server.IdleTime);
        }
        _server.Dispose();
    }
}
