using Kiv.Wire;

namespace Kiv.Client.Net;

/// <summary>How this program reaches servers. Set at boot, before the first session starts; journeys put a network in memory here.</summary>
public sealed class ClientNetwork : Singleton<ClientNetwork>
{
    public INetwork Sockets { get; set; } = new SocketNetwork();

    /// <summary>For every HTTP request. Shared: give it to an <see cref="HttpClient"/> with <c>disposeHandler: false</c>.</summary>
    public HttpMessageHandler Http
    {
        get => field ??= new SocketsHttpHandler { ConnectCallback = Platform.Web.ConnectAsync };
        set;
    }

    /// <summary>64 hexadecimal digits. A host entry with a key of its own overrules it.</summary>
    public string? ServerPublicKey { get; set; }
}
