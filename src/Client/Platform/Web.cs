using Kiv.Client.Net;
using Kiv.Common;
using Kiv.Engine.Scene;

namespace Kiv.Client.Platform;

/// <summary>The program's way to the web. Addresses come from servers and files, so only http and https are followed.</summary>
public sealed class Web : Singleton<Web>, IDisposable
{
    private static readonly TimeSpan _patience = TimeSpan.FromSeconds(30);
    private HttpClient? _client;

    public HttpClient Client => _client ??= new HttpClient(ClientNetwork.Instance.Http, disposeHandler: false);

    public static Uri? ParseAddress(string? url) =>
        Uri.TryCreate(url, UriKind.Absolute, out var address) && address.Scheme is "http" or "https" ? address : null;

    /// <summary>Opens a page in the system's browser.</summary>
    public static bool OpenPage(string? url) => ParseAddress(url) is { } page && Host.Current.Platform.OpenUrl(page.AbsoluteUri);

    /// <summary>The body of a successful answer. It may complete on any thread: routines look at the task once a frame.</summary>
    public async Task<byte[]> GetAsync(string url, int mostBytes, CancellationToken cancel = default)
    {
        var address = ParseAddress(url) ?? throw new HttpRequestException($"'{url}' is no web address.");
        using var limit = CancellationTokenSource.CreateLinkedTokenSource(cancel);
        limit.CancelAfter(_patience);
        using var answer = await Client.GetAsync(address, HttpCompletionOption.ResponseHeadersRead, limit.Token).ConfigureAwait(false);
        await answer.EnsureSuccessStatusCode().Content.LoadIntoBufferAsync(mostBytes, limit.Token).ConfigureAwait(false);
        return await answer.Content.ReadAsByteArrayAsync(limit.Token).ConfigureAwait(false);
    }

    public void Dispose() => _client?.Dispose();
}
