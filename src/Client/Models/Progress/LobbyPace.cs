namespace Kiv.Client.Models;

/// <summary>
/// Leaves new players time to play. After a guide or window that has opened by itself, the next one waits until they have played some
/// matches. Up to level 5, the page of a new level is also enough for one visit to the lobby.
/// </summary>
public static class LobbyPace
{
    private const int MatchesBetween = 3, LastCalmLevel = 7, LastLevelWithOneWindow = 5;

    /// <summary>True if a guide or window has opened by itself since the last match.</summary>
    public static bool HasInterrupted => MatchesLeft == MatchesBetween;

    /// <summary>True if the page of a new level was the one window that a new player gets between two matches.</summary>
    public static bool HasCelebrated => User.CustomData.HasNewLevel && User.ServerData.Level <= LastLevelWithOneWindow;

    /// <summary>Whether a guide may start by itself now.</summary>
    public static bool MayGuide => MatchesLeft == 0 && !HasCelebrated;

    /// <summary>Whether a window may open by itself now.</summary>
    public static bool MayAnnounce => MayGuide || User.ServerData.Level > LastCalmLevel;

    private static UserData.Manager User => DataManager.User;
    private static DataField<int> MatchesLeft => User.CustomData.MatchesToNextNews;

    public static void OnInterrupted() => MatchesLeft.Value = MatchesBetween;

    /// <param name="hasNewLevel">True if the match has raised the player's level. The result then celebrates it on a page of its own.</param>
    public static void OnMatchPlayed(bool hasNewLevel)
    {
        MatchesLeft.Value = Math.Max(0, MatchesLeft - 1);
        User.CustomData.HasNewLevel.Value = hasNewLevel;
    }
}
