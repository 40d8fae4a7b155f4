namespace Kiv.Simulation.Bots;

/// <summary>
/// How computer players thin out the crowd in survival: as evenly as the time passes. So new players see more than the first minute, and the last
/// few fight on the ground that the tide leaves.
/// </summary>
public sealed partial class AIView
{
    /// <summary>In the first seconds, computer players pop nobody.</summary>
    private const float CalmSeconds = 20;

    /// <summary>For so many seconds, nobody pops people who are new to survival.</summary>
    private const float SecondsOfGrace = 45;

    /// <summary>After this share of the time, nobody waits any more, and the last players fight for the win.</summary>
    private const float FinalShare = 0.75f;

    /// <summary>Whether the player has no team-mates, not even some who are out.</summary>
    private bool PlaysAlone => !Core.Players.Exists(other => other != Player && other.Team == Player.Team);

    /// <summary>Leaves trapped rivals alone while it isn't time for the next pop, and beginners at first.</summary>
    private void SpareInSurvival()
    {
        var share = Core.PlayTime / Core.PlayDuration;
        // Without people, the match should soon end.
        if (share > FinalShare || !Core.Players.Exists(static player => !player.IsAI && player.State is not Player.PlayerDeadState))
            return;
        var left = Core.Players.Count(static player => player.State is not Player.PlayerDeadState);
        if (Core.PlayTime < CalmSeconds || left <= Core.Players.Count * (1 - share))
            _sight.Spare(static rival => rival.IsInBalloonState);
        else if (BeginnerUID != null && Core.PlayTime < SecondsOfGrace)
            _sight.Spare(static rival => rival.IsInBalloonState && !rival.IsAI);
    }
}
