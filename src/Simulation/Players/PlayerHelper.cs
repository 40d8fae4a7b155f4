namespace Kiv.Simulation.Players;

/// <summary>What happens when a user or a computer player presses a button.</summary>
public static class PlayerHelper
{
    /// <summary>The bubble button. If the player stands on a bubble they throw it, and otherwise they place one.</summary>
    public static bool OnPlaceBubble(Player player) => TryThrowBubble(player) || TryPutBubble(player);

    public static bool TryThrowBubble(Player player)
    {
        if (player.CoreLogic == null || player.State is not Player.PlayerNeutralState || !Player.CanThrowInGame(player))
            return false;
        // The buff that stops players from placing bubbles also stops them from throwing any. The press still counts as handled.
        return player.HasDisableBubble
            || player.CoreLogic.ThrowBubble(player) is not (PlayerResultType.kCannotThrow or PlayerResultType.kBubbleNotFound);
    }

    public static bool TryPutBubble(Player player) =>
        !player.DisablePutBubbleProgrammatically && player.CoreLogic?.PlaceBubble(player) == PlayerResultType.kSuccess;
}
