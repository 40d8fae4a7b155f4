using Kiv.Client.Platform;
using Kiv.Engine.Drawing;

namespace Kiv.Client.WebImages;

/// <summary>A picture from the web, with the bytes it came as.</summary>
internal sealed record WebPicture(Picture Picture, byte[] File);

internal static class WebPictures
{
    private const int LargestFile = 16 << 20;

    /// <summary>Pictures travel by https, but for those of this machine and of the game's own server, which speak plain http.</summary>
    /// <remarks>An address that begins with a port lies on the game's server.</remarks>
    public static string Secure(string url) =>
        url.StartsWith(':') && url.Split('/', 2) is [var port, var path] && ushort.TryParse(port[1..], out var number)
            && KivGameServerManager.Instance.Host is { } server ? new UriBuilder("http", server.Address, number, path).ToString()
        : Web.ParseAddress(url) is { Scheme: "http", IsLoopback: false } address && !Web.IsOnServer(address)
            ? "https" + url.Trim()["http".Length..]
            : url;

    /// <summary>Fetches and decodes beside the main thread. Null when there is no answer, or it is no picture.</summary>
    public static async Task<WebPicture?> FetchAsync(string url, CancellationToken cancel)
    {
        try
        {
            var file = await Web.Instance.GetPictureAsync(url, LargestFile, cancel).ConfigureAwait(false);
            return Picture.DecodeForeign(file) is { } picture ? new WebPicture(picture, file) : null;
        }
        catch (Exception error) when (error is HttpRequestException or IOException or OperationCanceledException)
        {
            return null;
        }
    }

    /// <summary>A cache that can't be read or written only costs another download.</summary>
    public static bool TryOnDisk(Action work)
    {
        try
        {
            work();
            return true;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException or System.Text.Json.JsonException)
        {
            return false;
        }
    }

    public static Picture? ReadFile(string file)
    {
        byte[] bytes = [];
        return TryOnDisk(() => bytes = File.ReadAllBytes(file)) ? Picture.DecodeForeign(bytes) : null;
    }

    public static bool WriteFile(string file, byte[] bytes) => TryOnDisk(() =>
    {
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        File.WriteAllBytes(file, bytes);
    });
}
