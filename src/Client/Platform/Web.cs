using System.Net;
using System.Net.Sockets;
using System.Text;

namespace Kiv.Client.Platform;

/// <summary>The program's access to the web. Addresses come from servers and files, so only http and https are allowed.</summary>
public sealed class Web : Singleton<Web>, IDisposable
{
    private const int LongestAnswer = 1 << 20;

    /// <summary>
    /// Marks requests whose address came from a server and not from the player. The value is the name of the game server.
    /// </summary>
    private static readonly HttpRequestOptionsKey<string> IsNamedByServer = new("server");

    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(60);
    private HttpClient? _client;

    private static string? ServerHost =>
        KivGameServerManager.Instance.Host is { Address.Length: > 0 } server ? new UriBuilder("http", server.Address).Uri.IdnHost : null;

    public HttpClient Client => _client ??= new HttpClient(ClientNetwork.Instance.Http, disposeHandler: false);

    public static Uri? ParseAddress(string? url) =>
        Uri.TryCreate(url, UriKind.Absolute, out var address) && address.Scheme is "http" or "https" ? address : null;

    public static bool IsOnServer(Uri address) => address.IdnHost == ServerHost;

    /// <summary>Opens a page in the system's browser.</summary>
    public static bool OpenPage(string? url) => ParseAddress(url) is { } page && Host.Current.Platform.OpenUrl(page.AbsoluteUri);

    /// <summary>
    /// Connects for <see cref="ClientNetwork.Http"/>. An address from a game server mustn't lead to the player's own computer or network.
    /// </summary>
    public static async ValueTask<Stream> ConnectAsync(SocketsHttpConnectionContext context, CancellationToken cancel)
    {
        var (request, target) = (context.InitialRequestMessage, context.DnsEndPoint);
        var host = target.Host.Trim('[', ']');
        var isFree = !request.Options.TryGetValue(IsNamedByServer, out var server) || host == server
            // The player's own proxy is allowed, although it is often in a private network.
            || HttpClient.DefaultProxy.GetProxy(request.RequestUri!)?.IdnHost == host;
        var addresses = await Dns.GetHostAddressesAsync(host, cancel).ConfigureAwait(false);
        var allowed = Array.FindAll(addresses, address => isFree || !address.IsPrivate());
        if (allowed.Length == 0)
            throw new HttpRequestException($"'{host}' lies in a private network.");
        var socket = new Socket(SocketType.Stream, ProtocolType.Tcp) { NoDelay = true };
        try
        {
            await socket.ConnectAsync(allowed, target.Port, cancel).ConfigureAwait(false);
            return new NetworkStream(socket, ownsSocket: true);
        }
        catch
        {
            socket.Dispose();
            throw;
        }
    }

    /// <summary>
    /// Downloads the address and returns the content. The task may complete on any thread, so routines check it once a frame.
    /// </summary>
    public async Task<byte[]> GetAsync(string url, int mostBytes, CancellationToken cancel = default) =>
        (await SendAsync(HttpMethod.Get, url, null, mostBytes, cancel).ConfigureAwait(false)).Body;

    /// <summary>Downloads a picture whose address came from the game server. It may be anywhere on the public web.</summary>
    public async Task<byte[]> GetPictureAsync(string url, int mostBytes, CancellationToken cancel) =>
        (await SendAsync(HttpMethod.Get, url, null, mostBytes, cancel, ServerHost ?? "").ConfigureAwait(false)).Body;

    /// <summary>Downloads a replay or a voice memo. These are only on the game server.</summary>
    public async Task<byte[]> GetFromServerAsync(string url, int mostBytes, CancellationToken cancel = default) =>
        (await SendAsync(HttpMethod.Get, url, null, mostBytes, cancel, HostOnServer(url)).ConfigureAwait(false)).Body;

    /// <summary>Uploads data of the player, which may only go to the game server. Returns true only for status 200.</summary>
    public async Task<bool> PutToServerAsync(string url, byte[] bytes) => HttpStatusCode.OK ==
        (await SendAsync(HttpMethod.Put, url, new ByteArrayContent(bytes), LongestAnswer, default, HostOnServer(url)).ConfigureAwait(false)).Status;

    public async Task<string> PostJsonAsync(string url, string json) => Encoding.UTF8.GetString(
        (await SendAsync(HttpMethod.Post, url, new StringContent(json, Encoding.UTF8, "application/json"), LongestAnswer, default).ConfigureAwait(false)).Body);

    public void Dispose() => _client?.Dispose();

    private static string HostOnServer(string url) => ParseAddress(url) is { } address && IsOnServer(address)
        ? address.IdnHost
        : throw new HttpRequestException($"'{url}' doesn't lie on the game's server.");

    private async Task<(HttpStatusCode Status, byte[] Body)> SendAsync(
        HttpMethod method, string url, HttpContent? content, int mostBytes, CancellationToken cancel, string? server = null)
    {
        using var request = new HttpRequestMessage(method, ParseAddress(url) ?? throw new HttpRequestException($"'{url}' is no web address."));
        request.Content = content;
        if (server != null)
            request.Options.Set(IsNamedByServer, server);
        using var limit = CancellationTokenSource.CreateLinkedTokenSource(cancel);
        limit.CancelAfter(Patience);
        using var answer = await Client.SendAsync(request, HttpCompletionOption.ResponseHeadersRead, limit.Token).ConfigureAwait(false);
        await answer.EnsureSuccessStatusCode().Content.LoadIntoBufferAsync(mostBytes, limit.Token).ConfigureAwait(false);
        return (answer.StatusCode, await answer.Content.ReadAsByteArrayAsync(limit.Token).ConfigureAwait(false));
    }
}
