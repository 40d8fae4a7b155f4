using static Kiv.Simulation.Bots.AIView;
using static Kiv.Simulation.Bots.AIView.EAILevelInfoActionType;

namespace Kiv.Simulation.Bots;

// No mode uses these steps at the moment. They fit into any tree.

/// <summary>Runs against a bubble or a block until the push is over.</summary>
internal sealed class ForcePushingObjectNode : BTBaseNode
{
    protected override bool Process(AIView ai)
    {
        if (!ai.Walker.IsPushingObject)
            return false;
        if (!ai.Walker.KeepsPushing())
            ai.StopForceMove();
        return true;
    }
}

/// <summary>Fetches an item that lies near by.</summary>
internal sealed class GetItemNode : BTBaseNode
{
    protected override bool Process(AIView ai)
    {
        if (ai.GetCurrentState() != EActState.kGetItem || !ai.Player.CanTakeItem)
            return false;
        foreach (var cell in ai.CellsNearby)
        {
            if (ai.Board.Cells[ai.Board.IndexOf(cell)].Item == null || !ai.CouldBeDestination(cell))
                continue;
            ai.ForceMove(EForceMoveHint.kGetItem, cell);
            return true;
        }
        return false;
    }
}

/// <summary>Goes to the next bubble ahead and kicks it, if it has room to roll.</summary>
internal sealed class KickBubbleNode : BTBaseNode
{
    private const int Range = 7, Room = 4;

    protected override bool Process(AIView ai)
    {
        if (ai.GetCurrentState() != EActState.kKickBubble || !Player.CanKickInGame(ai.Player))
            return false;
        var (start, direction, steps) = (ai.Player.TargetCoord, ai.Player.Facing, 1);
        while (steps < Range && ai.IsFree(start.Offset(direction, steps)))
            steps++;
        if (ai.Core.TileAt(start.Offset(direction, steps))?.Find<Bubble>() == null
            || !Enumerable.Range(steps + 1, Room).All(step => ai.IsFree(start.Offset(direction, step))))
            return false;
        ai.ForceMove(EForceMoveHint.kKick, start.Offset(direction, steps - 1), direction: direction);
        return true;
    }
}

/// <summary>Goes to a block near by that can move, and pushes it.</summary>
internal sealed class PushObjectNode : BTBaseNode
{
    protected override bool Process(AIView ai)
    {
        if (ai.GetCurrentState() != EActState.kPushObject)
            return false;
        foreach (var cell in ai.CellsNearby)
        {
            foreach (var direction in DirectionExtension.FourDirections)
            {
                var side = cell.Offset(direction.Opposite());
                if (!TryPushObjectNode.CanPush(ai, cell, direction) || !ai.Core.InBounds(side) || !ai.CouldBeDestination(side))
                    continue;
                ai.ForceMove(EForceMoveHint.kPushObject, side, direction: direction);
                return true;
            }
        }
        return false;
    }
}

/// <summary>Decides to bring a flag or the ball home.</summary>
internal sealed class ReturnToBaseNode : BTBaseNode
{
    protected override bool Process(AIView ai)
    {
        if (!ai.CanAct(EActState.kReturnToBase, kReturnToBase) || ReturnToBaseTargetNode.FindBase(ai) is not { } home)
            return false;
        ai.AimAt(home.Coordinate);
        return true;
    }
}

/// <summary>Frees the next friend who is trapped.</summary>
internal sealed class TouchAllyNode : BTBaseNode
{
    protected override bool Process(AIView ai) => ai.GetCurrentState() == EActState.kTouchAlly
        && TouchOtherPlayerNode.GoTo(ai, ai.Sight.FindFriend(friend => friend.CanBeTouched && ai.CouldBeDestination(friend.TargetCoord)));
}

/// <summary>Pops the next rival who is trapped.</summary>
internal sealed class TouchEnemyNode : BTBaseNode
{
    protected override bool Process(AIView ai) => ai.GetCurrentState() == EActState.kTouchEnemy
        && TouchOtherPlayerNode.GoTo(ai, ai.Sight.FindRival(rival => rival.CanBeTouched && ai.CouldBeDestination(rival.TargetCoord)));
}

/// <summary>Whether the player forgets to look out for water this time.</summary>
internal sealed class DontCheckDangerAreaNode : BTBaseNode
{
    protected override bool Process(AIView ai) => ai.CanAct(EActState.kDontCheckDangerArea, kDontCheckDangerArea);
}

/// <summary>Whether the player makes a mistake this time.</summary>
internal sealed class MisjudgmentNode : BTBaseNode
{
    protected override bool Process(AIView ai) => ai.CanAct(EActState.kMisjudgment, kMisjudgment);
}

/// <summary>Stops a player who has to stand still, or who is about to begin a forced move.</summary>
internal sealed class ForceMoveStopNode : BTBaseNode
{
    protected override bool Process(AIView ai)
    {
        if (!ai.Player.IsMoveStalled && !ai.IsForcedToMove && !ai.Walker.IsResting)
            return false;
        ai.Walker.Stop();
        return true;
    }
}

/// <summary>Tries its steps only if there is a player to act for.</summary>
internal sealed class StateSelectNode(params BTNode[] childrens) : Selector(childrens)
{
    public override bool Process(StBtParam param) => param.AIData != null && base.Process(param);
}

/// <summary>Keeps the target while the player can reach it, whatever water comes. If not, a child finds the cell for what they do next.</summary>
internal sealed class NormalFindTargetNodeSelector(params BTNode[] childrens) : Selector(childrens)
{
    public override bool Process(StBtParam param)
    {
        var ai = param.AIData;
        if (ai.IsSetTargetCoord && (ai.IsForcedToDiveIntoDanger || ai.IsReachable(ai.TargetCoord)))
            return true;
        ai.ResetTargetCoord();
        ai.Pattern = ai.GetCurrentPattern();
        return base.Process(param);
    }
}
