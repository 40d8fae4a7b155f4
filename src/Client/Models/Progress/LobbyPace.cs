namespace Kiv.Client.Models;

/// <summary>
/// Leaves new players time to play. After a guide or window that has opened by itself, the next one waits until they have played some
/// matches.
/// </summary>
public static class LobbyPace
{
    private const int MatchesBetween = 3, LastCalmLevel = 7;

    /// <summary>True if a guide or window has opened by itself since the last match.</summary>
    public static bool HasInterrupted => MatchesLeft == MatchesBetween;

    /// <summary>Whether a guide may start by itself now.</summary>
    public static bool MayGuide => MatchesLeft == 0;

    /// <summary>Whether a window may open by itself now.</summary>
    public static bool MayAnnounce => MatchesLeft == 0 || DataManager.User.ServerData.Level > LastCalmLevel;

    private static DataField<int> MatchesLeft => DataManager.User.CustomData.MatchesToNextNews;

    public static void OnInterrupted() => MatchesLeft.Value = MatchesBetween;

    public static void OnMatchPlayed() => MatchesLeft.Value = Math.Max(0, MatchesLeft - 1);
}
