/*
 * Turns the address held by a proxy field into a picture to draw or a button for the browser. Init
 * binds the field, each later change of its value runs OnUrlChanged, and the result goes back
 * through the field's OnLoadReceived or OnErrorReceived. CreateTempImageWebview writes a page and
 * its picture side by side into one cache folder, and ReadPage finds that picture again, so both
 * depend on the same folder, name prefix and image tag.
 */
using System.Text.RegularExpressions;
using Kiv.Client.Platform;
using Kiv.Engine.Content;
using Kiv.Engine.Drawing;
using Kiv.Engine.Templates;

namespace Kiv.Client.Ui;

/// <summary>
/// Shows pages that consist of one picture: those created by <see cref="CreateTempImageWebview"/>, and pictures of the game's content. For
/// a page on the internet it shows <see cref="PageButton"/>, which opens the system's browser. It refuses all other addresses.
/// </summary>
[TemplateKind("web")]
public sealed partial class JOVWebView : FittedPicture, IJOVControl
{
    public const string IMAGE_WEB_VIEW_TEMPLATE_PATH = "UI/WebViews/image_view_template";
    private const string FileScheme = "file://", PagePrefix = "image_view";

    [FieldPath(typeof(ProxyData.WebViewField)), Authored]
    public string ProxyFieldName = "";

    /// <summary>Shown for a page on the internet. A click calls <see cref="OpenPage"/>.</summary>
    public SceneObject? PageButton;

    private ProxyData.WebViewField? _field;

    /// <summary>
    /// Group 1 is a bare file name: it can't contain a path separator, so the picture is looked up
    /// beside its page.
    /// </summary>
    [GeneratedRegex("<img src=\"(image_view[\\w.]+)\"")]
    private static partial Regex PictureOfPage { get; }

    /// <summary>Escapes only characters that aren't allowed in an address.</summary>
    public static string? EscapeURL(string? url) => Uri.TryCreate(url, UriKind.Absolute, out var address) ? address.AbsoluteUri : url;

    public static string GetOrCreateTempFolder() => Directory.CreateDirectory(Path.Combine(Host.Current.CacheFolder, "notices")).FullName;

    /// <summary>Creates a page with a copy of the picture, and returns the page's path. Returns null if that fails.</summary>
    public static string? CreateTempImageWebview(string imagePath)
    {
        if (!File.Exists(imagePath))
            throw new FileNotFoundException(imagePath);
        if (JOVResources.Load<TextResource>(IMAGE_WEB_VIEW_TEMPLATE_PATH) is not { } template)
        {
            Debug.LogError($"There is no {IMAGE_WEB_VIEW_TEMPLATE_PATH}.");
            return null;
        }
        try
        {
            var (folder, name) = (GetOrCreateTempFolder(), $"{PagePrefix}_{Guid.NewGuid():N}");
            // A copy ending in .html would collide with the page's own name, so it gets .jpg. For
            // example, "A.PNG" becomes image_view_, 32 hex digits and ".png".
            var copy = name + (Path.GetExtension(imagePath).ToLowerInvariant() is var extension and not ".html" ? extension : ".jpg");
            var page = Path.Combine(folder, name + ".html");
            File.Copy(imagePath, Path.Combine(folder, copy));
            File.WriteAllText(page, template.Text.Replace("{IMAGE_FILE_PATH}", copy));
            return page;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Debug.LogException(error);
            return null;
        }
    }

    public static void CleanupImageFileTempFiles()
    {
        foreach (var file in Directory.GetFiles(GetOrCreateTempFolder(), PagePrefix + "*"))
            Host.Current.Guard(file, File.Delete);
    }

    public void Init() => UpdateBindingProxy();

    public bool UpdateBindingProxy()
    {
        // Unsubscribing before the lookup keeps a repeated call from attaching the handler twice.
        _field?.OnChangedEvent -= OnUrlChanged;
        _field = ProxyFieldName == "" ? null : JOVDefaultControls.GetProxyDataInParent(this)?.Resolve<ProxyData.WebViewField>(ProxyFieldName, this);
        _field?.OnChangedEvent += OnUrlChanged;
        return _field != null;
    }

    public void OpenPage()
    {
        // Without a field the address is null, and the first branch relies on OpenPage returning
        // false for it.
        if (Web.OpenPage(_field?.Value))
            _field!.OnLoadReceived.SafeInvoke(_field.Value!);
        else
            _field?.OnErrorReceived.SafeInvoke($"{_field.Value} can't be opened.");
    }

    protected override void OnDestroy()
    {
        Texture?.Release();
        // The handler goes first, so clearing the value doesn't call back into this object.
        _field?.OnChangedEvent -= OnUrlChanged;
        _field?.Value = null;
    }

    private static Texture? ReadPage(string path)
    {
        var (page, folder) = (Path.GetFullPath(path), GetOrCreateTempFolder());
        // GetFullPath has already resolved any "..", so only a page directly in the folder passes;
        // one in a subfolder gives null.
        if (Path.GetDirectoryName(page) != folder || !File.Exists(page) || PictureOfPage.Match(File.ReadAllText(page)) is not { Success: true } found)
            return null;
        var file = Path.Combine(folder, found.Groups[1].Value);
        return File.Exists(file) && Picture.DecodeForeign(File.ReadAllBytes(file)) is { } picture ? new Texture(picture) { IsAlone = true } : null;
    }

    private void OnUrlChanged(string? url)
    {
        // An empty address leaves the picture and button as they are and raises no event.
        if (string.IsNullOrEmpty(url))
            return;
        // ReadPage marks the textures it creates as IsAlone. They must be released before the
        // reference is overwritten.
        if (Texture is { IsAlone: true })
            Texture.Release();
        Texture = url.StartsWith(FileScheme, StringComparison.Ordinal) ? ReadPage(url[FileScheme.Length..])
            : JOVResources.Load<Texture>(Path.ChangeExtension(url, null));
        // An internet address only shows the button here; its event follows from OpenPage.
        var isPage = Texture == null && Web.ParseAddress(url) != null;
        PageButton?.ActiveSelf = isPage;
        if (Texture != null)
            _field!.OnLoadReceived.SafeInvoke(url);
        else if (!isPage)
            _field!.OnErrorReceived.SafeInvoke($"{url} can't be opened.");
    }
}
