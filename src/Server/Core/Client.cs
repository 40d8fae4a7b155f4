using Kiv.Tables.Match;

namespace Kiv.Server;

/// <summary>One program that is connected, or was within the last five minutes.</summary>
public sealed class Client
{
    /// <summary>In seconds; clients ping every four.</summary>
    private const double LongestSilence = 10;

    internal Client(ServerSession session) => Session = session;

    /// <summary>Null before the login.</summary>
    public string? OpenId { get; internal set; }

    public bool IsLoggedIn => OpenId != null;

    /// <summary>Handlers push through their <see cref="Call"/>. A match, which no transaction holds, sends here, from the server's loop.</summary>
    public ServerSession Session { get; }

    /// <summary>Nothing has come for a while: the line is cut, or the program is gone. The player may still come back; see <see cref="LineChanged"/>.</summary>
    public bool IsLost => Session.Silence > LongestSilence;

    internal bool WasLost { get; set; }

    internal string DeviceId { get; set; } = "";
    internal string DeviceName { get; set; } = "";

    /// <summary>Where the player's device is.</summary>
    internal AIFakeUserUnion.ERegion Region { get; set; } = AIFakeUserUnion.ERegion.kAsia;
}
