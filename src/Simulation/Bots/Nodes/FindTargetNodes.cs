using static Kiv.Simulation.Bots.AIView;

namespace Kiv.Simulation.Bots;

/// <summary>
/// Keeps the target while the player can still go there. If not, the player chooses what to do next, and a child finds the cell for it. Out of water that is
/// about to come, they go at once.
/// </summary>
internal sealed class FindTargetNodeSelector(params BTNode[] childrens) : Selector(childrens)
{
    public override bool Process(StBtParam param)
    {
        var ai = param.AIData;
        if (ai.IsForcedToDiveIntoDanger && !ai.IsSetTargetCoord)
        {
            ai.Walker.Stop();
            return false;
        }
        if (ai.IsForcedToDiveIntoDanger || (ai.IsSetTargetCoord && !ai.IsNeedRefreshFoundPath))
            return true;
        var isTargetGood = ai.IsSetTargetCoord && ai.Reach.IsFound(ai.Board.IndexOf(ai.TargetCoord)) && !ai.Avoids(ai.Board.IndexOf(ai.TargetCoord));
        if (isTargetGood)
            return true;
        ai.ResetTargetCoord();
        ai.FindTakenCells();
        ai.Pattern = ai.GetCurrentPattern();
        return base.Process(param);
    }
}

/// <summary>Brings a flag or the ball home. If water will come to the base, the player waits on the next dry cell.</summary>
internal sealed class ReturnToBaseTargetNode : BTBaseNode
{
    /// <summary>The next base to which the player can bring what they carry; null if they carry nothing.</summary>
    public static CaptureTheFlag.BaseInfo? FindBase(AIView ai) => !ai.Player.HasFlag ? null : ai.Core.FlagBases
        .Where(flagBase => flagBase.IsAlly(ai.Player.Team))
        .MinBy(flagBase => StCellCoord.CalcBetweenCellCount(flagBase.Coordinate, ai.Player.TargetCoord));

    protected override bool Process(AIView ai)
    {
        if (FindBase(ai) is not { } home)
            return false;
        ai.AimAt(home.Coordinate);
        return ai.GoTowards(home.Coordinate) || ai.GoToBest(static (ai, cell, _) =>
            ai.Avoids(cell) ? 0 : 1f / (1 + StCellCoord.CalcBetweenCellCount(ai.Board.CellAt(cell), ai.AimingTarget!.Value)));
    }
}

/// <summary>Goes for the player or the cell that the player has chosen.</summary>
internal sealed class FindAimingTargetNode : BTBaseNode
{
    protected override bool Process(AIView ai)
    {
        if (ai.Pattern != EPattern.kAiming)
            return false;
        if (ai.AimingTargetPlayer is not { } other ? ai.AimingTarget is { } cell && ai.Player.TargetCoord != cell && ai.GoTowards(cell)
            : other.State is Player.PlayerNeutralState && ai.Sight.Knows(other)
                && (ai.Sight.Rivals.Contains(other) && ai.GoForRival(other) || ai.GoTowards(other.TargetCoord)))
            return true;
        ai.ResetTaretCoordAndForceMove();
        return false;
    }
}

/// <summary>Collects the next item near by.</summary>
internal sealed class FarmingTargetNode : BTBaseNode
{
    private const int Range = 3;

    protected override bool Process(AIView ai) => ai.Pattern == EPattern.kFarming && ai.Player is { CanTakeItem: true, HasGiantization: false }
        && ai.GoToBest(static (ai, cell, steps) =>
            ai.Board.Cells[cell].Item != null && ai.IsWithin(cell, Range) && ai.CouldBeDestination(ai.Board.CellAt(cell)) ? 1f / (steps + 1) : 0);
}

/// <summary>Goes for the next rival: to touch them if they are trapped, or else to trap them.</summary>
internal sealed class AttackTargetNode : BTBaseNode
{
    protected override bool Process(AIView ai)
    {
        if (ai.Pattern != EPattern.kAttack)
            return false;
        if (ai.Sight.FindRival(rival => rival.IsInBalloonState && ai.CouldBeDestination(rival.TargetCoord)) is { } trapped)
        {
            ai.SetTargetCoord(trapped.TargetCoord);
            return true;
        }
        return ai.Sight.FindRival(rival => rival.State is Player.PlayerNeutralState && ai.Reach.IsFound(ai.Board.IndexOf(rival.TargetCoord))) is { } free
            ? ai.GoForRival(free) : ai.Sight.FindNearestKnownRival() is { } far && ai.GoTowards(far.TargetCoord);
    }
}

/// <summary>Keeps away from rivals.</summary>
internal sealed class AvoidTargetNode : BTBaseNode
{
    private const int Range = 3;

    protected override bool Process(AIView ai) => ai.Pattern == EPattern.kAvoid && ai.Sight.Rivals.Count > 0 && ai.GoToBest(static (ai, cell, _) =>
        !ai.IsWithin(cell, Range) || cell == ai.Here || (ai.Avoids(cell) && !ai.Player.IsInBalloonState) ? 0
            : ai.Sight.Rivals.Min(rival => Vector2.Distance(ai.Board.CellAt(cell).Center, rival.Position)));
}

/// <summary>Stands still for a moment.</summary>
internal sealed class FindStopTargetNode : BTBaseNode
{
    public const float Seconds = 0.2f;

    protected override bool Process(AIView ai)
    {
        if (ai.Pattern != EPattern.kStop || ai.Board.IsThreatened(ai.Here))
            return false;
        ai.StopFor(Seconds);
        return true;
    }
}

/// <summary>Takes the risk of standing where water is about to come, for example to get rid of a slow vehicle.</summary>
internal sealed class FindDiveTargetNode : BTBaseNode
{
    protected override bool Process(AIView ai)
    {
        if (ai.Pattern != EPattern.kDive
            || !ai.GoToBest(static (ai, cell, _) => !ai.IsWithin(cell, 1) || !ai.Board.IsThreatened(cell) ? 0 : cell == ai.Here ? 2 : 1 + ai.Draw()))
            return false;
        ai.DivesUntil = ai.Core.CurrentTime + ai.LevelInfo.DiveIntoDangerSec;
        return true;
    }
}

/// <summary>Goes to the next team-mate who is trapped.</summary>
internal sealed class SaveAllyTargetNode : BTBaseNode
{
    protected override bool Process(AIView ai)
    {
        if (ai.Pattern != EPattern.kSaveAlly
            || ai.Sight.FindFriend(friend => friend.IsInBalloonState && ai.CouldBeDestination(friend.TargetCoord)) is not { } friend)
            return false;
        ai.SetTargetCoord(friend.TargetCoord);
        return true;
    }
}

/// <summary>Goes where a bubble breaks boxes, or else takes a walk. A player who can't do either waits for a moment.</summary>
internal sealed class FindWanderTargetNode : BTBaseNode
{
    private const float PauseSeconds = 0.4f;

    /// <summary>On a shorter walk, the player would only go to and fro.</summary>
    private const int ShortestWalk = 3;

    protected override bool Process(AIView ai)
    {
        ai.Pattern = EPattern.kWander;
        // A player without a bubble sometimes waits beside a box for the next one.
        var goesToBoxes = ai.IsAllowedToPutBubble && !ai.Player.HasDisableBubble && (ai.Player.BubbleLeft > 0 || ai.Chance(500));
        if ((goesToBoxes && ai.GoToBest(CalculateCandidatePoint)) || ai.GoToBest(static (ai, cell, steps) =>
            steps < ShortestWalk || steps > ai.LevelInfo.SearchDepth || ai.IsTaken(cell) || ai.Avoids(cell) ? 0 : steps + 6 * ai.Draw()))
        {
            if (ai.TargetCoord == ai.Player.TargetCoord && ai.Player.BubbleLeft == 0)
                ai.StopFor(PauseSeconds);
        }
        else if (!ai.Avoids(ai.Here) || !ai.LeaveDanger())
            ai.StopFor(PauseSeconds);
        return true;
    }

    private static float CalculateCandidatePoint(AIView ai, int cell, int steps) =>
        steps > ai.LevelInfo.SearchDepth || !ai.CouldPlaceAt(cell) || ai.Avoids(cell) ? 0
            : ai.CountBoxes(cell) * (0.5f + ai.Draw()) / (steps + (cell == ai.Here ? 1 : 3));
}
