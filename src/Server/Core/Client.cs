using Kiv.Tables.Match;

namespace Kiv.Server;

/// <summary>A program that is connected, or was connected within the last five minutes.</summary>
public sealed class Client
{
    /// <summary>In seconds. Clients send a ping every four seconds.</summary>
    private const double LongestSilence = 10;

    internal Client(ServerSession session) => Session = session;

    /// <summary>Null before the login.</summary>
    public string? OpenId { get; internal set; }

    public bool IsLoggedIn => OpenId != null;

    /// <summary>
    /// For matches, which send through it from the server's loop. Handlers send through their <see cref="Call"/> instead.
    /// </summary>
    public ServerSession Session { get; }

    /// <summary>
    /// True if the client has sent nothing for ten seconds, because the connection is cut or the program has ended. The player can still
    /// come back; see <see cref="LineChanged"/>.
    /// </summary>
    public bool IsLost => Session.Silence > LongestSilence;

    internal bool WasLost { get; set; }

    /// <summary>The ticket with which the login queue has let this connection in. A connection gets no second one.</summary>
    internal object? Admission { get; set; }

    internal string DeviceId { get; set; } = "";
    internal string DeviceName { get; set; } = "";

    /// <summary>The region of the world in which the player's device is.</summary>
    internal AIFakeUserUnion.ERegion Region { get; set; } = AIFakeUserUnion.ERegion.kAsia;
}
