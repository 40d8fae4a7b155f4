namespace Kiv.Protocol;

/// <summary>
/// How fast a player may speak: so many lines at once, and after them one a second. The server drops what comes faster, so a client keeps to it, too.
/// Times are seconds of any clock.
/// </summary>
public sealed class ChatPace
{
    private const int Burst = 5;

    /// <summary>When the lines so far would have been said at one a second.</summary>
    public double SpokenUntil { get; set; }

    /// <param name="spare">Lines that a client leaves, since they may reach the server in less time than lay between them.</param>
    public bool HasTurn(double now, int spare = 0) => SpokenUntil - now <= Burst - 1 - spare;

    public void TakeTurn(double now) => SpokenUntil = Math.Max(SpokenUntil, now) + 1;
}
