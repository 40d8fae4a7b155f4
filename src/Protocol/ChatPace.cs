namespace Kiv.Protocol;

/// <summary>
/// Limits how fast a player can chat: a few lines at once, and then one line a second. The server drops any further lines, so the client
/// keeps to the limit as well. Times are in seconds and can come from any clock.
/// </summary>
public sealed class ChatPace
{
    private const int Burst = 5;

    /// <summary>The time at which the player would finish all lines so far at one line a second.</summary>
    public double SpokenUntil { get; set; }

    /// <param name="spare">How many lines the client stays below the limit. Its lines can reach the server closer
    /// together than they were sent.</param>
    public bool HasTurn(double now, int spare = 0) => SpokenUntil - now <= Burst - 1 - spare;

    public void TakeTurn(double now) => SpokenUntil = Math.Max(SpokenUntil, now) + 1;
}
