using static Kiv.Protocol.PlayerStatus;

namespace Kiv.Protocol;

/// <summary>Says what others can do with a player, depending on where the player is at the moment.</summary>
public static class PlayerStatusExtension
{
    // From PS_NORMAL_MATCHING on, each kind of match has three values: searching, in the room, and playing.
    private const int PhaseCount = 3;

    public static bool IsOnline(this PlayerStatus status) => status is not (PS_DISCONNECTED or PS_UNREGISTERED);

    public static bool CanInvite(this PlayerStatus status) => status == PS_CONNECTED;

    /// <summary>Whether the player can get invitations. They appear in the plaza as well as in the lobby.</summary>
    public static bool GetsInvitations(this PlayerStatus status) => status.CanInvite() || status == PS_IN_PLAZA;

    public static bool IsPlayingGame(this PlayerStatus status) =>
        status is PS_CUSTOM_OBSERVING_PLAY or PS_MINI_GAME_PLAY || status.CanBeWatched();

    /// <summary>Whether the player has a place in a running match, so that others can watch it.</summary>
    public static bool CanBeWatched(this PlayerStatus status) => IsInPhaseOf(status, PS_NORMAL_MATCH_PLAY);

    public static bool IsInMatchingRoom(this PlayerStatus status) => status == PS_CUSTOM_OBSERVING_ROOM || IsInPhaseOf(status, PS_NORMAL_MATCH_ROOM);

    public static bool CanSendPrivateChat(this PlayerStatus status) =>
        status is not (PS_ON_TRIAL or PS_ON_TUTORIAL or PS_ON_WATCH_GAME) && status.IsOnline() && !status.IsPlayingGame();

    private static bool IsInPhaseOf(PlayerStatus status, PlayerStatus first) =>
        status >= first && status <= PS_21_EXPERIMENTAL_MATCH_PLAY && (status - first) % PhaseCount == 0;
}
