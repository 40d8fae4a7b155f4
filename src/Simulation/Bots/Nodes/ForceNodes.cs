using static Kiv.Simulation.Bots.AIView;
using static Kiv.Simulation.Bots.AIView.EAILevelInfoActionType;

namespace Kiv.Simulation.Bots;

/// <summary>While the player casts a skill, pushes something or has to stand still, nothing else happens.</summary>
internal sealed class ForceControlNode : BTBaseNode
{
    private const float StampRange = 2;

    protected override bool Process(AIView ai)
    {
        if (ai.Player.IsForceMovement)
        {
            // A run can end with a stamp.
            if (ai.Sight.IsRivalWithin(StampRange))
                ai.Player.TryForceInvokeNextSkill(ai.Player.SuperSkillId);
            return true;
        }
        return ai.Player.IsMoveStalled || ai.KeepsCasting() || ai.Walker.KeepsPushing() || ai.KeepsResting();
    }
}

/// <summary>Flees from a rival who has turned into a bomb.</summary>
internal sealed class AvoidSkillNode : BTBaseNode
{
    private const float Range = 5, Seconds = 1.5f;

    protected override bool Process(AIView ai)
    {
        if (!ai.CanAct(EActState.kAvoidSkill, kAvoidSkill) || ai.Sight.FindRival(static rival => rival.IsTransformBomb) is not { } bomb
            || ai.Sight.DistanceTo(bomb) > Range)
            return false;
        ai.ForceMove(EForceMoveHint.kAvoidPlayer, ai.Player.TargetCoord, bomb, Seconds);
        return true;
    }
}

/// <summary>Carries out forced moves. A player who has turned into a bomb, or who carries a rain cloud, always runs at a rival.</summary>
internal sealed class ForceMoveNodeSelector(params BTNode[] childrens) : Selector(childrens)
{
    public override bool Process(StBtParam param)
    {
        if (!param.AIData.IsForcedToMove && !ForceFindTargetNode.IsChasing(param.AIData))
            return false;
        param.AIData.ContinuousPutBubbleCount = 0;
        return base.Process(param);
    }
}

/// <summary>Finds the cell for a forced move.</summary>
internal sealed class ForceFindTargetNode : BTBaseNode
{
    private const int Range = 2;
    private const float PushSeconds = 1;

    public static bool IsChasing(AIView ai) => ai.Player.IsTransformBomb || ai.Player.HasRainCloudBuff;

    protected override bool Process(AIView ai)
    {
        if (IsChasing(ai))
        {
            if (ai.Sight.FindRival(rival => !rival.IsInBalloonState && ai.Reach.IsFound(ai.Board.IndexOf(rival.TargetCoord))) is { } rival)
                ai.ForceMove(EForceMoveHint.kTouch, rival.TargetCoord, rival);
            else
                ai.StopForceMove();
        }
        else if (ai.ForceMoveHint == EForceMoveHint.kAvoidPlayer ? ai.Core.CurrentTime > ai.ForceMoveUntil
            : ai.ForceMoveTargetPlayer is { } other && ai.Sight.Knows(other) ? !TouchOtherPlayerNode.CanTouch(ai, other)
            : ai.Player.TargetCoord == ai.ForceMoveTarget)
        {
            ai.StopForceMove();
            if (ai.ForceMoveTargetDir != EDirectionType.kNone)
                ai.Walker.Push(ai.ForceMoveTargetDir, PushSeconds);
        }
        if (!ai.IsForcedToMove)
            ai.ResetTargetCoord();
        else if (ai.ForceMoveHint != EForceMoveHint.kAvoidPlayer)
            ai.SetTargetCoord(ai.FollowForceMoveTarget());
        else if (!ai.IsSetTargetCoord || ai.IsNeedRefreshFoundPath)
            ai.GoToBest(static (ai, cell, _) => !ai.IsWithin(cell, Range) || ai.Avoids(cell) ? 0
                : Vector2.Distance(ai.Board.CellAt(cell).Center, ai.ForceMoveTargetPlayer!.Position));
        return false;
    }
}

/// <summary>Gives up a forced move whose end can't be reached any more.</summary>
internal sealed class CheckForceMoveTo : BTBaseNode
{
    protected override bool Process(AIView ai)
    {
        if (ai.IsForcedToMove && ai.IsNeedRefreshFoundPath && !ai.Reach.IsFound(ai.Board.IndexOf(ai.TargetCoord)))
            ai.ResetTaretCoordAndForceMove();
        return !ai.IsForcedToMove && ai.IsSetTargetCoord;
    }
}
