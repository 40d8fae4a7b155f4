namespace Kiv.Server;

/// <summary>One program that is connected, or was within the last five minutes.</summary>
public sealed class Client
{
    internal Client(ServerSession session) => Session = session;

    /// <summary>Null before the login.</summary>
    public string? OpenId { get; internal set; }

    public bool IsLoggedIn => OpenId != null;

    /// <summary>Handlers push through their <see cref="Call"/>. A match, which no transaction holds, sends here, from the server's loop.</summary>
    public ServerSession Session { get; }

    internal string DeviceId { get; set; } = "";
    internal string DeviceName { get; set; } = "";
}
