/*
 * Checks what the game takes from the web: downloaded pictures, profile faces, pages in the web
 * view, timed notices and the least version. The constructor starts a whole game through Driver
 * and makes WebFolder its HTTP handler, so that addresses lead to files in a folder. Publish
 * writes a picture of one colour there, and its red value later tells which picture a texture
 * shows. Downloads finish while frames run, so the tests run the game between a request and its
 * check.
 */
using Kiv.Client.Launch;
using Kiv.Client.Net;
using Kiv.Client.Platform;
using Kiv.Client.Ui;
using Kiv.Client.WebImages;
using Kiv.Common;
using Kiv.Engine.Drawing;
using Kiv.Engine.Scene;
using Kiv.Journeys.Driving;
using R3;
using Xunit;

namespace Kiv.Client.Tests.Platform;

public sealed class WebContentTests : IDisposable
{
    private readonly Driver _game = new() { ShootsNewScreens = false };
    private readonly WebFolder _web;

    public WebContentTests()
    {
        _web = new WebFolder(_game);
        _game.Start(_ => ClientNetwork.Instance.Http = _web);
    }

    public void Dispose() => _game.Dispose();

    [Fact]
    public void A_picture_replaces_its_placeholder_and_is_kept_for_the_next_run_but_junk_is_not()
    {
        var (red, junk) = (Publish("red.png", 200), WebFolder.UrlOf("junk.png"));
        File.WriteAllText(_web.PathOf("junk.png"), "<html>Sorry</html>");
        using (var images = WebImageDownloader.Create("banners")!)
        {
            var (good, bad) = (images.GetTexture(red, 8, 8), images.GetTexture(junk, 8, 8));
            // No frame has run yet, so this is the placeholder, whose red is 255.
            Assert.Equal(255, Red(good));
            _game.Run(0.1f);
            Assert.Equal((200, 255), (Red(good), Red(bad)));
        }
        // With the file gone, 200 can only come from what the first run kept. The junk address now
        // has a real picture, and its 100 shows that the failure wasn't kept.
        File.Delete(_web.PathOf("red.png"));
        Publish("junk.png", 100);

        using var next = WebImageDownloader.Create("banners")!;
        var (kept, mended) = (next.GetTexture(red, 8, 8), next.GetTexture(junk, 8, 8));
        _game.Run(0.1f);
        Assert.Equal((200, 100), (Red(kept), Red(mended)));
        // A name that leads out of the folder gets no downloader at all.
        Assert.Null(WebImageDownloader.Create("../elsewhere"));
    }

    [Fact]
    public void One_picture_serves_http_and_https_also_inside_the_query()
    {
        var secure = Publish("red.png", 200) + "?from=https://example.com";
        using var images = WebImageDownloader.Create()!;
        // Replace changes every https in the address, the one in the query too, and both spellings
        // must give the very same texture object.
        Assert.Same(images.GetTexture(secure, 8, 8), images.GetTexture(secure.Replace("https", "http"), 8, 8));
    }

    [Fact]
    public void Faces_with_like_addresses_stay_apart_and_a_dead_one_holds_up_no_other()
    {
        // The last two names differ only by a dash, so a key that drops punctuation would give
        // both players one face. The first address has no file.
        string[] urls = [WebFolder.UrlOf("gone.png"), Publish("1-2.png", 10), Publish("12.png", 20)];
        var faces = new Texture?[urls.Length];
        // Starts at -1 because one call is expected, which makes it 0. A further call after the
        // Dispose would make it 1.
        var callsAfterEnd = -1;
        foreach (var (index, url) in urls.Index())
            ProfileImageManager.Instance.GetProfileImage(ProfileImageManager.UploadedPictureIndex, null, url, face => faces[index] = face);
        ProfileImageManager.Instance.GetProfileImage(ProfileImageManager.PlatformPictureIndex, urls[1], null, _ => callsAfterEnd++).Dispose();
        _game.Until(() => !ProfileImageManager.Instance.IsProcessing);
        Assert.Equal((10, 20, 0), (Red(faces[1]!), Red(faces[2]!), callsAfterEnd));
    }

    [Fact]
    public void The_web_view_shows_its_own_pages_hands_the_web_to_the_browser_and_refuses_the_rest()
    {
        var holder = new SceneObject("Page");
        var (page, view) = (holder.Add<ProxyData_Page>(), holder.Add<JOVWebView>());
        holder.Add<JOVProxyRoot>().ProxyData = page;
        // The view is tied to its field by name, so the name and the ProxyData of the root are
        // both set before Init.
        view.ProxyFieldName = nameof(page.Address);
        view.Init();
        var errors = 0;
        page.Address.OnErrorReceived = _ => errors++;
        Publish("notice.png", 77);

        page.Address.Value = "file://" + JOVWebView.CreateTempImageWebview(_web.PathOf("notice.png"));
        Assert.Equal(77, Red(view.Texture!));
        // The https address raises no error and goes to the browser when the page is opened. The
        // other three raise one each: a file outside the view's own pages, a relative path and a
        // foreign scheme. The refused file is the same picture that was shown a moment ago from
        // its temporary page.
        foreach (var address in new[] { "https://example.com/news", "file://" + _web.PathOf("notice.png"), "../web/notice.png", "ftp://example.com" })
        {
            page.Address.Value = address;
            if (address.StartsWith("https", StringComparison.Ordinal))
                view.OpenPage();
        }
        Assert.Equal(3, errors);
        Assert.Equal(["https://example.com/news"], ((HeadlessPlatform)_game.Host.Platform).OpenedUrls);
    }

    [Fact]
    public void Notices_come_and_go_by_the_clock_in_their_order()
    {
        _game.LogIn();
        const ENoticeSceneType scene = ENoticeSceneType.kLoggedInSceneWindow;
        var (notices, now, seen) = (NoticeManager.Instance, ServerTime.UtcNow, new List<string>());
        using var watch = notices.ObserveNoticeChanged(scene).Subscribe(_ => seen.Add(string.Concat(notices.GetNoticeData(scene).Select(n => n.MessageId))));
        // Notice a is due from now to second 2, and b from second 1 to 3. The list thus reads "a",
        // then "ba" because the lower MessageOrder goes first, then "b", then nothing. Adding b
        // tells nobody anything until it is due.
        notices.AddOrUpdateNoticeData(scene, new("a") { StartTime = now.AddSeconds(-5), EndTime = now.AddSeconds(2), MessageOrder = 2 });
        notices.AddOrUpdateNoticeData(scene, new("b") { StartTime = now.AddSeconds(1), EndTime = now.AddSeconds(3), MessageOrder = 1 });
        _game.Run(4);
        Assert.Equal(["a", "ba", "b", ""], seen);
    }

    /// <summary>
    /// Parts compare as numbers, so 10 beats 9. A missing part counts as 0, so 1.2 equals 1.2.0 but
    /// is below 1.2.1. Without a least version the client is new enough.
    /// </summary>
    [Theory]
    [InlineData("1.10.0", "1.9.9", true)]
    [InlineData("1.2", "1.2.0", true)]
    [InlineData("1.2", "1.2.1", false)]
    [InlineData("1.0.0", "", true)]
    public void Versions_compare_by_their_numbers(string client, string least, bool isEnough) =>
        Assert.Equal(isEnough, VersionControlInfo.IsOnMinVersion(client, least));

    private static int Red(Texture texture) => texture.Read().Pixels[0];

    /// <summary>
    /// Eight pixels of four bytes fill the 4 by 2 picture. Since all have one colour, drawing it at
    /// another size doesn't change the red value that Red reads from the first byte.
    /// </summary>
    private static Picture Plain(byte red) => new(4, 2, [.. Enumerable.Repeat<byte[]>([red, 0, 0, 255], 8).SelectMany(pixel => pixel)]);

    private string Publish(string name, byte red)
    {
        File.WriteAllBytes(_web.PathOf(name), Plain(red).ToPng());
        return WebFolder.UrlOf(name);
    }

    public sealed class ProxyData_Page : ProxyData
    {
        public readonly WebViewField Address = new();
    }
}
