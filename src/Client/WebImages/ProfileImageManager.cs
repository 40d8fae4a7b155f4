using System.Collections;
using System.Security.Cryptography;
using System.Text;
using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;
using Kiv.Tables.Paths;
using R3;

namespace Kiv.Client.WebImages;

/// <summary>
/// Provides the profile pictures of players. Some belong to the game, others are downloaded one after another. Downloaded pictures are
/// stored in a small size until the next session opens.
/// </summary>
public sealed class ProfileImageManager : Singleton<ProfileImageManager>
{
    public const int PlatformPictureIndex = 0, UploadedPictureIndex = 9999999;

    private const int Size = 128, MostInMemory = 200;

    /// <summary>The addresses of the pictures to download, in order, and the callbacks that wait for each.</summary>
    private readonly OrderedDictionary<string, Action<Texture?>?> _queue = [];

    /// <summary>Sorted by their last use. The picture that was used longest ago comes first.</summary>
    private readonly OrderedDictionary<string, Texture> _textures = [];

    private readonly string _folder = Path.Combine(Host.Current.CacheFolder, "ProfileImage");
    private Routine? _downloads;

    public ProfileImageManager()
    {
        Reset();
        KivGameServerManager.Instance.SessionOpened += Reset;
    }

    public bool IsProcessing => _downloads is { IsDone: false };

    public static Sprite? GetProfileSprite(int key) => JOVResources.Load<Sprite>(ResourcePathProfileImagesTable.GetTableRow(key)?.Path);

    /// <summary>
    /// Calls back at once. If the picture must be downloaded first, the callback receives the default picture, and later the real one.
    /// </summary>
    /// <returns>An object that ends the callbacks when it is disposed.</returns>
    public IDisposable GetProfileImage(int profileImageIndex, string? platformUrl, string? selfUploadedUrl, Action<Texture?> onRefresh)
    {
        if (profileImageIndex is not (PlatformPictureIndex or UploadedPictureIndex))
        {
            onRefresh.SafeInvoke(GetProfileSprite(profileImageIndex)?.Texture);
            return Disposable.Empty;
        }
        var url = WebPictures.Secure((profileImageIndex == UploadedPictureIndex ? selfUploadedUrl : platformUrl) ?? "");
        var known = url == "" ? null : Find(url);
        onRefresh.SafeInvoke(known ?? UIResourceWrapper.LoadDefaultProfileImage());
        if (url == "" || known != null)
            return Disposable.Empty;
        var handle = new BooleanDisposable();
        _queue[url] = _queue.GetValueOrDefault(url) + (face => (handle.IsDisposed ? null : onRefresh).SafeInvoke(face));
        if (!IsProcessing)
            _downloads = Host.Current.StartRoutine(DownloadAll());
        return handle;
    }

    public IDisposable GetMyProfileImage(Action<Texture?> onRefresh)
    {
        var me = DataManager.User.ServerData;
        return GetProfileImage(me.ProfileImageIndex, me.ProfileUrl, me.UploadedPictureUrl, onRefresh);
    }

    /// <summary>Deletes all pictures and cancels the downloads. Waiting callbacks don't run.</summary>
    public void Reset()
    {
        _downloads?.Stop();
        _queue.Clear();
        foreach (var texture in _textures.Values)
            texture.Release();
        _textures.Clear();
        WebPictures.TryOnDisk(() => Directory.Delete(_folder, recursive: true));
    }

    private string FileOf(string url) => Path.Combine(_folder, Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(url))));

    private Texture? Find(string url) =>
        _textures.Remove(url, out var texture) ? _textures[url] = texture
        : File.Exists(FileOf(url)) && WebPictures.ReadFile(FileOf(url)) is { } picture ? Keep(url, picture)
        : null;

    private Texture Keep(string url, Picture picture)
    {
        if (_textures.Count >= MostInMemory)
        {
            _textures.GetAt(0).Value.Release();
            _textures.RemoveAt(0);
        }
        return _textures[url] = new Texture(picture) { IsAlone = true };
    }

    private IEnumerator DownloadAll()
    {
        yield return null;
        while (_queue.Count > 0)
        {
            var url = _queue.GetAt(0).Key;
            var fetching = WebPictures.FetchAsync(url, CancellationToken.None);
            while (!fetching.IsCompleted)
                yield return null;
            var face = fetching.Result?.Picture.Resized(Size, Size);
            if (face != null)
                WebPictures.WriteFile(FileOf(url), face.ToPng());
            _queue.Remove(url, out var waiting);
            waiting.SafeInvoke(face == null ? UIResourceWrapper.LoadDefaultProfileImage() : Keep(url, face));
            yield return null;
        }
    }
}
