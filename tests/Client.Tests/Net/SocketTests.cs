/*
 * Takes the client through a whole session against a server on its own thread, over real sockets:
 * the version session yields the address of the game server, then follow signup, redirect, a
 * broken connection, logout and a new login. The steps form one chain and build on the state left
 * by those before. Await and Until step the game while the server works in real time.
 */
using Kiv.Client.Models;
using Kiv.Client.Net;
using Kiv.Protocol;
using Kiv.Server;
using Kiv.Wire;
using R3;
using Xunit;
using static Kiv.Client.Net.ESessionEventType;

namespace Kiv.Client.Tests.Net;

public sealed class SocketTests : NetTest
{
    [Fact]
    public void The_client_signs_up_is_redirected_resumes_and_logs_out_over_real_sockets()
    {
        using var server = new ServerThread(new ServerOptions(Path.Combine(Game.UserFolder, "threaded")));
        var version = KivVersionServerManager.Instance;
        Start(version, KivVersionServerManager.DefaultConfigure, server.Address);
        Await<SCCheckContentVersion>(done => version.SendCSSCCheckContentVersion(done, null));
        Assert.Equal(ErrorCode.EC_OK, Await<SCVersion>(done => version.SendCSSCVersion(done, null)).result);
        version.SendCSSCTryLoginWithTicket(null, null, null);
        var address = Await<SCRedirect>(done => version.SubscribeServerMessageWithAutoReconnect(MessageType.sc_redirect, done, null)).address;

        // Host and port come from the redirect, while the public key stays that of the server
        // above.
        Start(Facade, KivGameServerManager.DefaultConfigure, server.Address with { Host = address.host, Port = (ushort)address.port });
        Until(() => !Facade.Connect() && Facade.CanSendMessage);
        Assert.Equal(ErrorCode.EC_USER_NO_EXIST, Await<SCLogin>(done => Facade.SendCSSCLogin(Token, true, done)).result);
        Await<SCSignup>(done => Facade.SendCSSCSignup(Token, "Ann", Gender.GENDER_NONE, done));
        var batch = Facade.PostLoginRequestsAsyncResult();
        Until(() => !batch.IsPending);
        Assert.Equal((true, KivServer.ContentVersion), (batch.Result, DataManager.Version.ServerData.ContentVersion));

        server.Post(call => call.Redirect(call.FindByNickname("Ann")!, "pvp"));
        Await<Unit>(done => Facade.WaitForBecamePVPFlavorServer().Subscribe(done));
        Facade.IsWallclockSyncEnabled = true;
        Until(() => Facade.UDPWallclock.IsValid);

        Facade.StopTransport();
        // Sent while the transport is stopped, so the flags arrive only if Connect resumes the old
        // session.
        server.Post(call => call.FindByNickname("Ann")!.Push(new SCTutorialLog { tutorial_flags = { 5 } }));
        Until(() => !Facade.Connect() && DataManager.User.ServerData.TutorialFlags.Value is [5]);
        Assert.Equal((true, "Ann"), (Facade.IsLoggedIn, DataManager.User.ServerData.Nickname.Value));

        Facade.SendCSLogout(new CSLogout());
        Until(() => !Facade.IsSessionAvailable);
        Assert.Equal([kConnected, kOpened, kRedirectNoticed, kRedirectStarted, kRedirectSucceeded, kStopped, kConnected, kClosedByServer], Events);
        Until(() => !Facade.Connect() && Facade.CanSendMessage);
        // Connecting alone logs nobody in: the model stays empty until the login below.
        Assert.Equal("", DataManager.User.ServerData.Nickname.Value);
        Assert.Equal("Ann", Await<SCLogin>(done => Facade.SendCSSCLogin(Token, true, done)).user.nick_name);
    }

    /// <summary>
    /// Skips the signup of the base class and replaces the stepped network, which InitializeAsync
    /// has just set.
    /// </summary>
    protected override void Begin() => ClientNetwork.Instance.Sockets = new SocketNetwork();

    /// <summary>
    /// Returns the first result and then disposes the request or subscription; further results are
    /// ignored.
    /// </summary>
    private T Await<T>(Func<Action<T>, IDisposable> start)
    {
        var results = new List<T>();
        using var waiting = start(results.Add);
        Until(() => results.Count > 0);
        return results[0];
    }

    // Waits for the condition. The client's clock runs slower than the real one, so that a busy machine causes no time-outs.
    private void Until(Func<bool> condition)
    {
        // 20,000 frames of 0.0005 are 10 seconds for the client but at least 20 real ones, as a
        // frame sleeps for 1 ms.
        for (var frame = 0; !condition(); frame++)
        {
            Assert.True(frame < 20_000, $"Waited in vain after {string.Join(", ", Events)}.");
            Thread.Sleep(1);
            Game.Step(0.0005);
        }
    }
}
