/*
 * Hands out textures for web addresses and fills them in later. GetTexture looks in memory, then
 * among the stored files, and otherwise returns a placeholder and starts a Download routine that
 * rewrites the same texture. The downloader owns its textures: Clear, a changed version and
 * Dispose release them, even if a caller still holds one. Files on disk are found through a table
 * that is read on creation and written by SaveCacheTable, which Dispose also calls.
 */
using System.Collections;
using System.Text.Json;
using Kiv.Engine.Drawing;

namespace Kiv.Client.WebImages;

/// <summary>
/// Provides textures of pictures from the internet. A texture can be used at once: it shows a placeholder until the download has finished,
/// and keeps the placeholder if the download fails.
/// </summary>
public sealed class WebImageDownloader : IDisposable
{
    private const string CacheTableFileName = "CacheTable";
    private const string LoadingPicture = "UI/Commons/Unclassified/image/slice/common_loading_ani";

    private static readonly TimeSpan CachingDuration = TimeSpan.FromHours(24);

    private readonly string? _folder;
    /// <summary>
    /// Keyed by the address after WebPictures.Secure, as is _files.
    /// </summary>
    private readonly Dictionary<string, WebImage> _images = [];
    private readonly CancellationTokenSource _end = new();
    private Dictionary<string, MetaData> _files = [];

    private WebImageDownloader(string? folder)
    {
        _folder = folder;
        // On the first start there is no table yet; the read then fails inside TryOnDisk and
        // _files stays empty.
        if (folder != null)
            WebPictures.TryOnDisk(() => _files = ReadTable(folder));
    }

    /// <param name="cacheDir">The name of a folder that stores the pictures until the next start of the game. Null stores nothing.</param>
    /// <returns>Null if the text isn't a valid folder name.</returns>
    public static WebImageDownloader? Create(string? cacheDir = null) =>
        string.IsNullOrEmpty(cacheDir) ? new WebImageDownloader(null)
        : IsPlainName(cacheDir) ? new WebImageDownloader(Path.Combine(Host.Current.CacheFolder, cacheDir))
        : null;

    /// <param name="cacheVersion">A version that differs from the last one makes the client download the picture again. Stored pictures
    /// have version 0.</param>
    public Texture GetTexture(string uri, int width, int height, long cacheVersion = 0)
    {
        var url = WebPictures.Secure(uri);
        var image = _images.GetValueOrDefault(url) ?? ReadCached(url, width, height);
        // An unknown picture has a null version, which differs from any number, so it takes this
        // branch too. A failed download keeps its entry and version, so asking again doesn't retry
        // until Clear is called.
        if (image?.CacheVersion != cacheVersion)
        {
            Clear(url);
            var placeholder = new Texture(DrawPlaceholder(width, height)) { IsAlone = true, IsAlsoSmall = true };
            _images[url] = image = new WebImage(placeholder, cacheVersion) { IsTemporary = true };
            Host.Current.StartRoutine(Download(url, image));
        }
        else if (image.IsTemporary && (image.Texture.Width, image.Texture.Height) != (width, height))
        {
            // Download takes the final size from the texture, so resizing the placeholder also
            // sets the size of the picture to come. Once the picture has arrived, a request for
            // another size gets the existing texture unchanged.
            image.Texture.Rewrite(DrawPlaceholder(width, height));
        }
        if (_files.TryGetValue(url, out var file))
            _files[url] = file with { LastAccess = ServerTime.UtcNow };
        return image.Texture;
    }

    /// <summary>
    /// Only forgets the stored file; the next SaveCacheTable deletes it from the disk.
    /// </summary>
    public void Clear(string uri)
    {
        var url = WebPictures.Secure(uri);
        _files.Remove(url);
        if (_images.Remove(url, out var image))
            image.Texture.Release();
    }

    /// <summary>Saves the list of stored pictures, and deletes the files that haven't been used for a day.</summary>
    public void SaveCacheTable()
    {
        if (_folder == null)
            return;
        var expiry = ServerTime.UtcNow - CachingDuration;
        // Pictures in memory stay whatever their age. Of the others, one last used 23 hours ago
        // stays and one from 25 hours ago goes.
        _files = _files.Where(entry => _images.ContainsKey(entry.Key) || entry.Value.LastAccess >= expiry).ToDictionary();
        // The table must be written before files are deleted. If that fails, the files stay,
        // because the older table on disk may still name them.
        if (!WebPictures.WriteFile(Path.Combine(_folder, CacheTableFileName), JsonSerializer.SerializeToUtf8Bytes(_files)))
            return;
        foreach (var file in Directory.GetFiles(_folder))
            if (Path.GetFileName(file) is var name and not CacheTableFileName && !_files.Values.Any(kept => kept.FileName == name))
                WebPictures.TryOnDisk(() => File.Delete(file));
    }

    public void Dispose()
    {
        if (_end.IsCancellationRequested)
            return;
        // Cancelling makes running fetches return null, so their routines end. The table must be
        // saved before _images is cleared, as SaveCacheTable keeps the entries of pictures in
        // memory.
        _end.Cancel();
        SaveCacheTable();
        foreach (var image in _images.Values)
            image.Texture.Release();
        _images.Clear();
    }

    /// <summary>
    /// Accepts a single name without separators, so that a combined path stays inside its folder:
    /// "a/b" and ".." are refused. The backslash is added because not every platform lists it as
    /// invalid.
    /// </summary>
    private static bool IsPlainName(string? name) =>
        name is { Length: > 0 } and not ("." or "..") && name.IndexOfAny([.. Path.GetInvalidFileNameChars(), '\\']) < 0;

    /// <summary>
    /// Drops entries with an unusable name or a file that no longer exists, so their pictures are
    /// downloaded again.
    /// </summary>
    private static Dictionary<string, MetaData> ReadTable(string folder) =>
        (JsonSerializer.Deserialize<Dictionary<string, MetaData>>(File.ReadAllBytes(Path.Combine(folder, CacheTableFileName))) ?? [])
            .Where(entry => IsPlainName(entry.Value?.FileName) && File.Exists(Path.Combine(folder, entry.Value!.FileName))).ToDictionary();

    /// <summary>Draws a white picture with the loading symbol in its middle, if the symbol fits.</summary>
    private static Picture DrawPlaceholder(int width, int height)
    {
        var pixels = new byte[width * height * 4];
        Array.Fill(pixels, byte.MaxValue);
        if (JOVResources.Load<Texture>(LoadingPicture)?.Read() is { } sign && sign.Width <= width && sign.Height <= height)
            for (var y = 0; y < sign.Height; y++)
                for (var x = 0; x < sign.Width * 4; x++)
                {
                    // Both offsets count bytes, four per pixel. A symbol 20 wide in a picture 100
                    // wide starts at pixel 40.
                    var from = y * sign.Width * 4 + x;
                    var to = (((height - sign.Height) / 2 + y) * width + (width - sign.Width) / 2) * 4 + x;
                    // Lays the symbol over white; from | 3 is the alpha byte of the same pixel. A
                    // value of 100 with alpha 128 gives 100 + 255 - 128 = 227, and the alpha byte
                    // itself becomes 255.
                    pixels[to] = (byte)Math.Min(byte.MaxValue, sign.Pixels[from] + byte.MaxValue - sign.Pixels[from | 3]);
                }
        return new Picture(width, height, pixels);
    }

    /// <summary>
    /// _files only has entries if there is a folder, so _folder isn't null where it is used. An
    /// unreadable file gives null, and GetTexture then downloads the picture.
    /// </summary>
    private WebImage? ReadCached(string url, int width, int height) =>
        _files.TryGetValue(url, out var file) && WebPictures.ReadFile(Path.Combine(_folder!, file.FileName)) is { } picture
            ? _images[url] = new WebImage(new Texture(picture.Resized(width, height)) { IsAlone = true, IsAlsoSmall = true }, 0)
            : null;

    private IEnumerator Download(string url, WebImage image)
    {
        var fetching = WebPictures.FetchAsync(url, _end.Token);
        do
            yield return null;
        while (!fetching.IsCompleted);
        // While the fetch ran, Clear or a newer version may have replaced the image and released
        // its texture, so only the image still registered may be rewritten.
        if (fetching.Result is not { } found || _images.GetValueOrDefault(url) != image)
            yield break;
        image.Texture.Rewrite(found.Picture.Resized(image.Texture.Width, image.Texture.Height));
        image.IsTemporary = false;
        // Each download gets a new file name, and the file keeps the downloaded bytes, not the
        // resized picture, so that ReadCached can resize it to whatever size is asked for later.
        var name = Guid.NewGuid().ToString();
        if (_folder != null && WebPictures.WriteFile(Path.Combine(_folder, name), found.File))
            _files[url] = new MetaData(name, ServerTime.UtcNow);
    }

    private sealed record MetaData(string FileName, DateTime LastAccess);

    /// <summary>
    /// A class and not a record, so that the comparison in Download tells two images apart by
    /// identity.
    /// </summary>
    private sealed class WebImage(Texture texture, long cacheVersion)
    {
        public Texture Texture => texture;
        public long CacheVersion => cacheVersion;
        public bool IsTemporary { get; set; }
    }
}
