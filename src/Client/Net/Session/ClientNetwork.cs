using Kiv.Wire;

namespace Kiv.Client.Net;

/// <summary>
/// The client's way to all servers. Set at the start of the program, before the first session. The journeys set a network that exists only
/// in memory.
/// </summary>
public sealed class ClientNetwork : Singleton<ClientNetwork>
{
    public INetwork Sockets { get; set; } = new SocketNetwork();

    /// <summary>
    /// The handler for all HTTP requests. It is shared, so create each <see cref="HttpClient"/> with <c>disposeHandler: false</c>.
    /// </summary>
    public HttpMessageHandler Http
    {
        get => field ??= new SocketsHttpHandler { ConnectCallback = Platform.Web.ConnectAsync };
        set;
    }

    /// <summary>64 hexadecimal digits. A key in the host entry takes precedence.</summary>
    public string? ServerPublicKey { get; set; }
}
