/*
 * Prints the current and highest level of each stat, read afresh from the player whenever the
 * overlay asks for its text.
 */
using Kiv.Simulation.Players;

namespace Kiv.Client.Match;

/// <summary>Shows the levels of one player's bubbles, power and speed.</summary>
public sealed class DebugPlayerStatsView : StatsOverlay
{
    private Player _player = null!;

    public static DebugPlayerStatsView Create(Player player)
    {
        // The player is assigned only after the view has been created, so Describe can't be used
        // during creation.
        var view = Create<DebugPlayerStatsView>("at=top-left+0,0 300x90 text-align=TopLeft color=#000000");
        view._player = player;
        return view;
    }

    protected override string Describe() => $"Bubble: {_player.BubbleStatLevel} / {_player.MaxBubbleLevel}\n"
        + $"Power: {_player.PowerStatLevel} / {_player.MaxPowerLevel}\nSpeed: {_player.SpeedStatLevel} / {_player.MaxSpeedLevel}";
}
