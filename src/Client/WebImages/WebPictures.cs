using Kiv.Client.Platform;
using Kiv.Engine.Drawing;

namespace Kiv.Client.WebImages;

/// <summary>A picture from the internet, and the file from which it was decoded.</summary>
internal sealed record WebPicture(Picture Picture, byte[] File);

internal static class WebPictures
{
    private const int LargestFile = 16 << 20;

    /// <summary>
    /// Changes the address of a picture to https, and the addresses in its query too. Addresses on this computer and on the game's own server
    /// keep http.
    /// </summary>
    /// <remarks>An address that begins with a port refers to the game's server.</remarks>
    public static string Secure(string url) =>
        url.StartsWith(':') && url.Split('/', 2) is [var port, var path] && ushort.TryParse(port[1..], out var number)
            && KivGameServerManager.Instance.Host is { } server ? new UriBuilder("http", server.Address, number, path).ToString()
        : Web.ParseAddress(url) is { IsLoopback: false } address && !Web.IsOnServer(address)
            ? url.Replace("http://", "https://", StringComparison.OrdinalIgnoreCase)
            : url;

    /// <summary>
    /// Downloads and decodes a picture on another thread. Returns null if there is no answer or the file isn't a picture.
    /// </summary>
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

    /// <summary>Returns false if the files can't be read or written. The client then only has to download the picture again.</summary>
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
