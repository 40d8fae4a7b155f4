namespace Kiv.Wire;

public enum TransportProtocol
{
    /// <summary>The usual protocol, which is TCP.</summary>
    kDefault,
    kTcp,
    kUdp,
}

public enum SessionEventType
{
    kOpened,
    kConnected,
    kStopped,
    kClosed,
    kRedirectStarted,
    kRedirectSucceeded,
    kRedirectFailed,
}

/// <summary>How a client connects. All times are in seconds.</summary>
public sealed record TransportOption
{
    /// <summary>How long an attempt to connect can take, until the server has opened or continued the session.</summary>
    public double ConnectionTimeout { get; init; } = 10;

    /// <summary>The time between two pings; 0 for no pings.</summary>
    public double PingInterval { get; init; }

    public double PingTimeout { get; init; }
}

/// <summary>What a session needs from outside.</summary>
/// <param name="ServerKey">The server's public key, as 64 hexadecimal digits.</param>
public sealed record SessionOption(INetwork Network, TimeProvider Time, string? ServerKey)
{
    /// <summary>For how many seconds a confirmation waits for another message with which it can be sent.</summary>
    public double DelayedAckInterval { get; init; }

    /// <summary>For how many seconds the client tries to move to another server, also while the network is down.</summary>
    public double RedirectTimeout { get; init; } = 60;
}
