using System.Net;
using System.Text;

namespace Kiv.Client.Platform;

/// <summary>The program's way to the web. Addresses come from servers and files, so only http and https are followed.</summary>
public sealed class Web : Singleton<Web>, IDisposable
{
    private const int LongestAnswer = 1 << 20;

    private static readonly TimeSpan _patience = TimeSpan.FromSeconds(60);
    private HttpClient? _client;

    public HttpClient Client => _client ??= new HttpClient(ClientNetwork.Instance.Http, disposeHandler: false);

    public static Uri? ParseAddress(string? url) =>
        Uri.TryCreate(url, UriKind.Absolute, out var address) && address.Scheme is "http" or "https" ? address : null;

    /// <summary>Opens a page in the system's browser.</summary>
    public static bool OpenPage(string? url) => ParseAddress(url) is { } page && Host.Current.Platform.OpenUrl(page.AbsoluteUri);

    /// <summary>The body of a successful answer. Requests complete on any thread: routines look at the task once a frame.</summary>
    public async Task<byte[]> GetAsync(string url, int mostBytes, CancellationToken cancel = default) =>
        (await SendAsync(HttpMethod.Get, url, null, mostBytes, cancel).ConfigureAwait(false)).Body;

    /// <summary>True for the answer 200 only.</summary>
    public async Task<bool> PutAsync(string url, byte[] bytes) =>
        (await SendAsync(HttpMethod.Put, url, new ByteArrayContent(bytes), LongestAnswer, default).ConfigureAwait(false)).Status == HttpStatusCode.OK;

    public async Task<string> PostJsonAsync(string url, string json) => Encoding.UTF8.GetString(
        (await SendAsync(HttpMethod.Post, url, new StringContent(json, Encoding.UTF8, "application/json"), LongestAnswer, default).ConfigureAwait(false)).Body);

    public void Dispose() => _client?.Dispose();

    private async Task<(HttpStatusCode Status, byte[] Body)> SendAsync(
        HttpMethod method, string url, HttpContent? content, int mostBytes, CancellationToken cancel)
    {
        using var request = new HttpRequestMessage(method, ParseAddress(url) ?? throw new HttpRequestException($"'{url}' is no web address."));
        request.Content = content;
        using var limit = CancellationTokenSource.CreateLinkedTokenSource(cancel);
        limit.CancelAfter(_patience);
        using var answer = await Client.SendAsync(request, HttpCompletionOption.ResponseHeadersRead, limit.Token).ConfigureAwait(false);
        await answer.EnsureSuccessStatusCode().Content.LoadIntoBufferAsync(mostBytes, limit.Token).ConfigureAwait(false);
        return (answer.StatusCode, await answer.Content.ReadAsByteArrayAsync(limit.Token).ConfigureAwait(false));
    }
}
