namespace Kiv.Simulation.Bots;

/// <summary>Helping a beginner: the player traps rivals near the beginner, and leaves it to the beginner to pop them and to decide the match.</summary>
public sealed partial class AIView
{
    /// <summary>How far from the beginner the player goes, and looks for rivals.</summary>
    private const float HelpRange = 6;

    private const float AsideRange = 2.5f;

    /// <summary>Null while the beginner can't pop anybody.</summary>
    private Player? Beginner => BeginnerUID is { } uid && Core.GetPlayerByUID(uid) is { State: Player.PlayerNeutralState } beginner ? beginner : null;

    /// <summary>Once the team is ahead, further points are the beginner's. So the match stays close, and the beginner decides it.</summary>
    private bool LeavesPoints() => BeginnerUID != null && Core.TryGetScoreInfo(out var info) && info is { } score
        && score.GetTeamScore((uint)Player.Team) > score.GetFirstOtherTeamScore((uint)Player.Team);

    private bool HelpBeginner()
    {
        if (Beginner is not { } beginner)
            return false;
        Player? nearest = null;
        foreach (var rival in _sight.Rivals)
        {
            if (!rival.IsInBalloonState && Way(rival) < (nearest == null ? HelpRange : Way(nearest)))
                nearest = rival;
        }
        return nearest != null ? GoForRival(nearest) : _sight.DistanceTo(beginner) > HelpRange && GoTowards(beginner.TargetCoord);

        float Way(Player rival) => Vector2.Distance(rival.Position, beginner.Position);
    }

    /// <summary>The nearest trapped rival that the player doesn't pop. Walking into it would do so, too.</summary>
    private Player? FindLeftToBeginner() => Beginner == null ? null : _sight.FindRival(static rival => rival.IsInBalloonState);

    private bool StepAside(Player? trapped) => trapped != null && _sight.DistanceTo(trapped) < AsideRange && GoAway(trapped);

    /// <summary>Whether the previewed bubble reaches the beginner, or a cell beside the beginner.</summary>
    private bool WouldHitBeginner()
    {
        if (Beginner is not { TargetCoord: var cell })
            return false;
        foreach (var direction in DirectionExtension.FourDirections)
        {
            var next = cell.Offset(direction);
            if (Core.InBounds(next) && _board.IsInPreview(_board.IndexOf(next)))
                return true;
        }
        return _board.IsInPreview(_board.IndexOf(cell));
    }
}
