namespace Kiv.Simulation.Bots;

/// <summary>
/// How computer players thin out the crowd where nobody comes back: as evenly as the time passes. So new players see more than the first minute, and the last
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

    /// <summary>The same for two teams in which nobody comes back.</summary>
    private const float TeamShare = 0.5f;

    /// <summary>Computer players leave at least this share of the dry ground free from water.</summary>
    private const float SafeShare = 0.4f;

    /// <summary>Whether the player has no team-mates, not even some who are out.</summary>
    private bool PlaysAlone => !Core.Players.Exists(other => other != Player && other.Team == Player.Team);

    private bool HasPeopleLeft => Core.Players.Exists(static player => !player.IsAI && player.State is not Player.PlayerDeadState);

    /// <summary>Leaves trapped rivals alone while it isn't time for the next pop, and beginners at first.</summary>
    private void SpareInSurvival()
    {
        var share = Core.PlayTime / Core.PlayDuration;
        // Without people, the match should soon end.
        if (share > FinalShare || !HasPeopleLeft)
            return;
        var left = Core.Players.Count(static player => player.State is not Player.PlayerDeadState);
        if (Core.PlayTime < CalmSeconds || left <= Core.Players.Count * (1 - share))
            _sight.Spare(static rival => rival.IsInBalloonState);
        else if (BeginnerUID != null && Core.PlayTime < SecondsOfGrace)
            _sight.Spare(static rival => rival.IsInBalloonState && !rival.IsAI);
    }

    /// <summary>
    /// Where two teams fight and nobody comes back, a team falls one by one. Otherwise, one good moment of a rival could end the match before it has
    /// begun. So in the first half, computer players leave trapped rivals alone while their team has fewer players left than the remaining time asks for.
    /// </summary>
    private void LetTeamsLast()
    {
        var share = Core.PlayTime / Core.PlayDuration;
        if (!Player.IsAI || share > TeamShare || Core.CurrentGameMode.TeamCount() != 2 || Core.CurrentGameMode.CanReviveAfterDeath())
            return;
        _sight.Spare(rival => rival.IsInBalloonState && (Core.PlayTime < CalmSeconds || CountLeft(rival.Team) <= CountAll(rival.Team) * (1 - share)));

        int CountAll(int team) => Core.Players.Count(player => player.Team == team);

        int CountLeft(int team) => Core.Players.Count(player => player.Team == team && player.State is not Player.PlayerDeadState);
    }

    /// <summary>
    /// Whether the bubble that was just previewed on this cell would leave too little of the ground between the tide free from water. Then people would
    /// see no way out, and luck would decide who wins. A bubble from which a rival can't get away is worth it. The last two players hold nothing
    /// back, so that a pop decides between them more often than the clock.
    /// </summary>
    private bool WouldFloodDryGround(int bubble)
    {
        if (Core.Type != EGameModeType.kSurvival || !Player.IsAI || !_board.HasFieldMoved || !HasPeopleLeft
            || Core.Players.Count(static player => player.State is not Player.PlayerDeadState) <= 2)
            return false;
        var (dry, safe) = (0, 0);
        for (var cell = 0; cell < _board.Cells.Length; cell++)
        {
            if (_board.Cells[cell] is { Ground: ECellGridSet.kNone, HasBubble: false } || _board.IsInsideMagneticField(_board.CellAt(cell)))
                continue;
            dry++;
            safe += _board.IsThreatened(cell) || _board.IsInPreview(cell) ? 0 : 1;
        }
        return safe < SafeShare * dry && !_sight.Rivals.Exists(rival => rival.State is Player.PlayerNeutralState
            && _sight.DistanceTo(rival) <= 2 + Player.Power && CountWaysOut(rival, bubble) == 0);
    }
}
