using static Kiv.Simulation.Bots.AIView.EAILevelInfoActionType;

namespace Kiv.Simulation.Bots;

/// <summary>Walks towards the target.</summary>
internal sealed class NormalMoveToNode : BTBaseNode
{
    protected override bool Process(AIView ai)
    {
        if (!ai.IsSetTargetCoord || ai.IsForcedToStopCharacter)
        {
            ai.Walker.Stay();
            return false;
        }
        if (ai.IsNeedRefreshFoundPath || ai.Walker.HasSlidOff)
        {
            ai.IsNeedRefreshFoundPath = false;
            var cell = ai.Board.IndexOf(ai.TargetCoord);
            if (!ai.Reach.IsFound(cell))
            {
                ai.ResetTaretCoordAndForceMove();
                return false;
            }
            ai.Walker.WalkTo(cell);
        }
        switch (ai.Walker.Walk())
        {
            case BotWalker.EStep.Blocked:
                ai.IsNeedRefreshFoundPath = true;
                break;
            case BotWalker.EStep.Arrived when ai.IsForcedToMove:
                ai.ResetTaretCoordAndForceMove();
                break;
        }
        return true;
    }
}

/// <summary>Whether this is the moment for a bubble: at the target, near a rival, and while the player places several in a row.</summary>
internal sealed class CheckArriveToTargetAndCanPutBubbleNode : BTBaseNode
{
    private int _lastCell = -1;

    protected override bool Process(AIView ai)
    {
        if (ai.HasArrived)
        {
            ai.Walker.Coast();
            ai.ResetTaretCoordAndForceMove();
            return !ai.IsForcedToDiveIntoDanger;
        }
        if (ai.Here == _lastCell)
            return false;
        _lastCell = ai.Here;
        return ai.ContinuousPutBubbleCount > 0 || ai.Sight.IsRivalWithin(ai.Player.Power + 1);
    }
}

/// <summary>Places a bubble if the player can get away from it. Then they go where it won't reach them.</summary>
internal sealed class PutBubbleNode : BTBaseNode
{
    /// <summary>After so many moments of hesitation, a weak player gives up the bubble and goes elsewhere.</summary>
    private const int MostPauses = 10;

    private int _pauses;

    protected override bool Process(AIView ai)
    {
        var (hasArrived, safe) = (!ai.IsSetTargetCoord, ai.Here);
        if (!ai.IsAllowedToPutBubble || !ai.Player.CanPutBubble || (!ai.IsShutIn && !WantsBubble(ai, hasArrived, out safe)) || !ai.PutBubble(ai.Player))
            return false;
        _pauses = 0;
        ai.HasPlacedBubble = true;
        ai.LastBubbleTime = ai.Core.CurrentTime;
        ai.ContinuousPutBubbleCount = Math.Min(ai.ContinuousPutBubbleCount - 1, ai.Player.BubbleLeft);
        ai.SetTargetCoord(ai.Board.CellAt(safe));
        return true;
    }

    private bool WantsBubble(AIView ai, bool hasArrived, out int safe)
    {
        safe = ai.Here;
        // In the closing field, only a bubble that opens a way is worth the time.
        if (hasArrived && ai.IsInField(ai.Here) && ai.CountBoxes(ai.Here) == 0)
            return false;
        var urge = hasArrived || ai.ContinuousPutBubbleCount > 0 ? 1000 : GetUrgeOnWay(ai);
        if (urge == 0)
            return false;
        if (!ai.Chance(urge * ai.LevelInfo[kPutBubble] / 1000))
        {
            // A weak player takes a moment.
            if (hasArrived && _pauses++ < MostPauses)
                ai.StopFor(FindStopTargetNode.Seconds);
            else if (hasArrived)
                GiveUp();
            return false;
        }
        if (ai.CouldPlaceAt(ai.Here) && !IsAllyInWay(ai) && ai.IsOkayToPutBubble(ai.Here, out safe))
            return true;
        if (hasArrived)
            GiveUp();
        return false;

        void GiveUp()
        {
            _pauses = 0;
            ai.Refuse(ai.Here);
        }
    }

    /// <summary>Whether another computer player of the team is so near that the bubble would be in their way. Near a rival, it is worth it.</summary>
    private static bool IsAllyInWay(AIView ai) => ai.LevelInfo.CheckAllyBeforeBubble * 0.001f is var range
        && !ai.Sight.IsRivalWithin(range) && ai.Sight.Friends.Exists(mate => mate.IsAI && ai.Sight.DistanceTo(mate) <= range);

    /// <summary>How likely the player is to stop on the way for a bubble, in thousandths. The fewer ways out it leaves a rival, the better.</summary>
    private static int GetUrgeOnWay(AIView ai) =>
        ai.Player.HasFlag || ai.Sight.FindRival(static rival => rival.State is Player.PlayerNeutralState) is not { } rival
            ? 0 : ai.CountWaysOut(rival, ai.Here) switch { 0 => 1000, < 3 => 700, < AIView.EnoughWaysOut => 450, _ => 120 };
}
