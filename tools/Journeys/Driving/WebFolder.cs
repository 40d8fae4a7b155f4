using System.Net;

namespace Kiv.Journeys.Driving;

/// <summary>
/// A web site that serves the files of a folder. Create it before the launch. Requests for other addresses still reach the server.
/// </summary>
public sealed class WebFolder : DelegatingHandler
{
    private const string Site = "files.example.com";

    public WebFolder(Driver game) : base(game.Http)
    {
        Folder = Directory.CreateDirectory(Path.Combine(game.UserFolder, "web")).FullName;
        game.Http = this;
    }

    public string Folder { get; }

    /// <summary>Changes the files that are sent. A journey can damage or shorten them here.</summary>
    public Func<byte[], byte[]> Meddle { get; set; } = static body => body;

    public long BytesSent { get; private set; }

    public static string UrlOf(string name) => $"https://{Site}/{name}";

    public string PathOf(string name) => Path.Combine(Folder, name);

    protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
    {
        if (request.RequestUri!.Host != Site)
            return base.SendAsync(request, cancellationToken);
        var file = PathOf(request.RequestUri.AbsolutePath[1..]);
        if (!File.Exists(file))
            return Task.FromResult(new HttpResponseMessage(HttpStatusCode.NotFound));
        var from = (int)(request.Headers.Range?.Ranges.First().From ?? 0);
        var body = Meddle(File.ReadAllBytes(file)[from..]);
        BytesSent += body.Length;
        return Task.FromResult(new HttpResponseMessage(from > 0 ? HttpStatusCode.PartialContent : HttpStatusCode.OK) { Content = new ByteArrayContent(body) });
    }
}
