/*
 * Checks the upload of a profile picture and the guard that keeps a distant server away from the
 * player's own machine. The upload is a conversation: the scripted server names an address, the
 * client puts the picture there, reports this to the server and gets a confirmation. Store takes
 * the place of the HTTP handler, keeps the picture that arrives and answers with a chosen status.
 * The guard is tested with real sockets instead, against a listener on the loopback.
 */
using Kiv.Client.Net;
using Kiv.Client.Platform;
using Kiv.Client.Tests.Models;
using Kiv.Client.WebImages;
using Kiv.Engine.Drawing;
using Kiv.Protocol;
using System.Net;
using System.Net.Sockets;
using Xunit;

namespace Kiv.Client.Tests.Platform;

public sealed class UploadTests : ScriptedServerTest
{
    private const string Url = "http://127.0.0.1:7001/files/1";

    [Theory]
    [InlineData(HttpStatusCode.OK)]
    [InlineData(HttpStatusCode.Conflict)]
    public void The_server_hears_of_an_upload_only_when_it_has_arrived(HttpStatusCode status)
    {
        var (store, replies) = (new Store(status), new List<SCFileUploadComplete?>());
        ClientNetwork.Instance.Http = store;
        // A picture of 4 by 2 pixels with 4 bytes each needs the 32 bytes. CropImage makes a
        // square of 16 from it, and that size is what must arrive at the store.
        JOVImageUploader.UploadToProfileImage(JOVImageUploader.CropImage(new Texture(new Picture(4, 2, new byte[32])), 16), replies.Add);
        Say(new SCFileUploadUrl { upload_url = { Url } });
        Assert.Equal((16, 16), (store.Picture!.Width, store.Picture.Height));
        if (status == HttpStatusCode.OK)
        {
            Assert.Equal([Url], LastSent<CSFileUploadComplete>().upload_url);
            Say(new SCFileUploadComplete());
        }
        // The callback comes exactly once in either case: with the server's message after a
        // success, and with null after a conflict, when the server says nothing more.
        Assert.Equal(status == HttpStatusCode.OK, Assert.Single(replies) != null);
    }

    [Fact]
    public async Task A_server_elsewhere_gets_nothing_from_or_to_the_players_own_machine()
    {
        // Port 0 lets the system pick a free port. The listener queues connections without
        // accepting them, so Pending at the end shows whether anybody connected.
        var router = new TcpListener(IPAddress.Loopback, 0);
        router.Start();
        ClientNetwork.Instance.Http = new SocketsHttpHandler { ConnectCallback = Web.ConnectAsync };
        // This address is reserved for documentation and isn't the loopback, so the server counts
        // as elsewhere.
        Facade.SetHost(new HostSetting { Address = "192.0.2.1", Port = 7000 });
        // Three ways to the same machine: an IPv4 address, a name that must be resolved, and the
        // IPv4 address wrapped in IPv6.
        foreach (var host in new[] { "127.0.0.1", "localhost", "[::ffff:127.0.0.1]" })
        {
            var url = $"http://{host}:{((IPEndPoint)router.LocalEndpoint).Port}/admin?reset=1";
            await Assert.ThrowsAsync<HttpRequestException>(() => Web.Instance.GetPictureAsync(url, 1000, TestContext.Current.CancellationToken));
            await Assert.ThrowsAsync<HttpRequestException>(() => Web.Instance.GetFromServerAsync(url, 1000, TestContext.Current.CancellationToken));
            await Assert.ThrowsAsync<HttpRequestException>(() => Web.Instance.PutToServerAsync(url, [1]));
        }
        Assert.False(router.Pending());
    }

    private sealed class Store(HttpStatusCode status) : HttpMessageHandler
    {
        public Picture? Picture { get; private set; }

        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
        {
            Picture = Picture.Decode(await request.Content!.ReadAsByteArrayAsync(cancellationToken));
            return new HttpResponseMessage(status);
        }
    }
}
