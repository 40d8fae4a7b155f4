/*
 * Connects a game client to a server that is stepped along with it: the server's Step hangs on
 * Game.Stepping, so a test drives both by running the game. InitializeAsync builds the server,
 * hands its network to the client, starts recording session events and calls Begin, which by
 * default leaves Ann signed up and the event list empty. A failed start and DisposeAsync both
 * clean up through End.
 */
using Kiv.Client.Net;
using Kiv.Client.Platform;
using Kiv.Protocol;
using Kiv.Server;
using Kiv.Tables;
using Xunit;

namespace Kiv.Client.Tests.Net;

/// <summary>
/// The client's sessions and models without screens, connected to a stepped server. The test class may contain handlers for this server.
/// </summary>
public abstract class NetTest : IAsyncLifetime
{
    protected static readonly PlatformManager.LoginToken Token = new()
    {
        LoginID = "ann",
        AuthTokens = [new() { token_value = ProtocolClient.SecretOf("ann") }],
    };

    protected static KivGameServerManager Facade => KivGameServerManager.Instance;

    protected ClientHost Game { get; } = new();
    protected SteppedServer World { get; private set; } = null!;
    protected List<ESessionEventType> Events { get; } = [];

    public ValueTask InitializeAsync()
    {
        try
        {
            GameTables.LoadOnce(Game.Host.Resources);
            // GetType is the derived test class, which is how the server gets to know handlers
            // declared there.
            World = new SteppedServer(Path.Combine(Game.UserFolder, "server"), Game.Time, GetType());
            Game.Stepping += World.Step;
            ClientNetwork.Instance.Sockets = World.Network;
            Facade.OnSessionEvent += (type, _) => Events.Add(type);
            Begin();
            return default;
        }
        catch
        {
            // If the host went on running, all later tests would fail.
            End();
            throw;
        }
    }

    public ValueTask DisposeAsync()
    {
        GC.SuppressFinalize(this);
        End();
        return default;
    }

    protected static void Start(KivServerManager server, StConfigureInfo configure, ServerAddress address)
    {
        server.Initialize(configure);
        server.SetHost(new HostSetting { Address = address.Host, Port = address.Port, PublicKey = address.PublicKey });
        server.Start();
    }

    /// <summary>Signs the player up. Tests may begin in another way.</summary>
    protected virtual void Begin()
    {
        Start(Facade, KivGameServerManager.DefaultConfigure, World.Address);
        Connect();
        Facade.SendCSSCSignup(Token, "Ann", Gender.GENDER_FEMALE, null);
        Game.Until(() => Facade.IsLoggedIn);
        // The events of connecting are dropped, so that tests compare only those they cause.
        Events.Clear();
    }

    /// <summary>
    /// The condition itself calls Connect, so waiting drives the connection until Connect returns
    /// false and messages can be sent.
    /// </summary>
    protected void Connect() => Game.Until(() => !Facade.Connect() && Facade.CanSendMessage);

    protected void Push(object message) => World.Server.Run(call => call.FindByNickname("Ann")!.Push(message));

    protected void Redirect(string flavor) => World.Server.Run(call => call.Redirect(call.FindByNickname("Ann")!, flavor));

    private void End()
    {
        // World is still null if loading the tables or building the server failed.
        World?.Dispose();
        Game.Dispose();
    }
}
