using System.Net;
using Kiv.Client.Net;
using Kiv.Client.Platform;
using Kiv.Protocol;
using Kiv.Wire;
using Xunit;

namespace Kiv.Client.Tests.Models;

/// <summary>The client's facade in an open session. The server sends only the messages that the test chooses.</summary>
public abstract class ScriptedServerTest : ModelTest, IUserNotifier
{
    private ServerSession? _session;

    protected ScriptedServerTest()
    {
        var (network, keys) = (new MemoryNetwork(Game.Time), KeyPair.Create());
        var server = new SessionServer(network, new IPEndPoint(IPAddress.Loopback, 7000), keys, Game.Time);
        server.Received += (session, envelope, _) =>
        {
            _session = session;
            var message = envelope.ReadMessage()!;
            // Before a purchase, the client asks whether the prices have changed.
            if (message is CSCheckFile)
                session.Send(SessionEnvelope.Of(new SCCheckFile()));
            else
                Sent.Add(message);
        };
        Game.Stepping += () =>
        {
            server.Update();
            server.Flush();
        };
        ClientNetwork.Instance.Sockets = network;
        Facade.Notifier = this;
        Facade.Initialize(KivGameServerManager.DefaultConfigure);
        Facade.SetHost(new HostSetting { Address = "127.0.0.1", Port = 7000, PublicKey = Convert.ToHexString(keys.PublicKey) });
        Facade.Start();
        Connect();
    }

    protected static KivGameServerManager Facade => KivGameServerManager.Instance;

    /// <summary>The messages that have reached the server.</summary>
    protected List<object> Sent { get; } = [];

    /// <summary>The texts that the player was shown, as lines or in boxes.</summary>
    protected List<string> Shown { get; } = [];

    public void ShowLine(string text, float seconds = 1, bool isModal = false) => Shown.Add(text);

    public void ShowBox(string text, Action? onClosed = null) => Shown.Add(text);

    protected void Connect()
    {
        Game.Until(() => !Facade.Connect() && Facade.CanSendMessage);
        Facade.SendCSPlayerStatusPing();
        Settle();
        Sent.Clear();
        User.ServerData.LoginID.Value = "me";
    }

    protected void Settle() => Game.Run(4, 0.001);

    /// <summary>
    /// Sends what the client has queued, and then the server's messages. Each message takes effect before the next one is sent.
    /// </summary>
    protected void Say(params object[] messages)
    {
        Settle();
        foreach (var message in messages)
        {
            _session!.Send(SessionEnvelope.Of(message));
            Settle();
        }
    }

    protected T LastSent<T>()
    {
        Settle();
        return Assert.IsType<T>(Sent[^1]);
    }
}
