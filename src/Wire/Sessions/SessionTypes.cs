namespace Kiv.Wire;

public enum TransportProtocol
{
    /// <summary>TCP.</summary>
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

/// <summary>Times are in seconds.</summary>
public sealed record TransportOption
{
    /// <summary>The longest that an attempt lasts until the server has opened or resumed the session.</summary>
    public double ConnectionTimeout { get; init; } = 10;

    /// <summary>0 for no pings.</summary>
    public double PingInterval { get; init; }

    public double PingTimeout { get; init; }
}

/// <summary>Where a client's sessions live, and whom they trust.</summary>
/// <param name="ServerKey">The server's public key: 64 hexadecimal digits.</param>
public sealed record SessionOption(INetwork Network, TimeProvider Time, string? ServerKey)
{
    /// <summary>Seconds for which an acknowledgement waits for a message to piggyback on.</summary>
    public double DelayedAckInterval { get; init; }

    /// <summary>Seconds for which a redirect is tried, also through a cut line.</summary>
    public double RedirectTimeout { get; init; } = 60;
}
