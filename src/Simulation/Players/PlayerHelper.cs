namespace Kiv.Simulation.Players;

/// <summary>What the buttons of pads, keyboard and bots do.</summary>
public static class PlayerHelper
{
    /// <summary>The bubble button: throws the bubble the player stands on, or else places one.</summary>
    public static bool OnPlaceBubble(Player player) => TryThrowBubble(player) || TryPutBubble(player);

    public static bool TryThrowBubble(Player player)
    {
        if (player.CoreLogic == null || player.State is not Player.PlayerNeutralState || !Player.CanThrowInGame(player))
            return false;
        // When bubbles are disabled the player can't throw either, but the press still counts as handled.
        return player.HasDisableBubble
            || player.CoreLogic.ThrowBubble(player) is not (PlayerResultType.kCannotThrow or PlayerResultType.kBubbleNotFound);
    }

    public static bool TryPutBubble(Player player) =>
        player.CoreLogic != null && player.State is Player.PlayerNeutralState && !player.DisablePutBubbleProgrammatically
        && !player.HasDisableBubble && player.CoreLogic.PlaceBubble(player) == PlayerResultType.kSuccess;
}
