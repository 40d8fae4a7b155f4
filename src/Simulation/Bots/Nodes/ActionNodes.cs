/*
 * Lets a computer player touch, throw, kick and push things, use skills and begin rows of bubbles.
 * TouchOtherPlayerNode stands directly under the root of the tree, the other nodes under
 * SpecialActionNodeSelector. Both parents stop at the first child that returns true, so false
 * leaves the tick to the next node. What must outlast a tick lies in AIView, such as a forced move
 * or the length of a row.
 */
using static Kiv.Simulation.Bots.AIView;
using static Kiv.Simulation.Bots.AIView.EAILevelInfoActionType;

namespace Kiv.Simulation.Bots;

/// <summary>Goes to the next trapped player, to free a friend or to pop a rival. Without one, the player falls for a rival's decoy.</summary>
internal sealed class TouchOtherPlayerNode : BTBaseNode
{
    private float _nextCheck;

    /// <summary>
    /// CanBeTouched holds for friends and rivals, the zombie mode only for rivals.
    /// ForceFindTargetNode asks again while the player follows someone, and ends the forced move
    /// once this is false.
    /// </summary>
    public static bool CanTouch(AIView ai, Player other) =>
        other.CanBeTouched || (ai.Player.CanTouchZombieMode && other.CanBeTouchedZombieMode && ai.Sight.IsRival(other));

    public static bool GoTo(AIView ai, Player? trapped)
    {
        if (trapped != null)
            ai.ForceMove(EForceMoveHint.kTouch, trapped.TargetCoord, trapped);
        return trapped != null;
    }

    protected override bool Process(AIView ai)
    {
        if (ai.Core.CurrentTime < _nextCheck)
            return false;
        // Set before the checks below, so a check that fails also uses up the interval.
        _nextCheck = ai.Core.CurrentTime + ai.LevelInfo.NearTouchCheckInterval.MsToSec();
        if (ai.IsForcedToMove || !ai.Player.CanTouch)
            return false;
        Player? nearest = null;
        foreach (var other in ai.Core.Players)
        {
            // A rival must be in Sight.Rivals, while a friend needs no such check. At equal
            // distance, the one found first stays.
            if (other != ai.Player && other.CanBeTouched && (!ai.Sight.IsRival(other) || ai.Sight.Rivals.Contains(other))
                && (nearest == null || ai.Sight.DistanceTo(other) < ai.Sight.DistanceTo(nearest)) && ai.CouldBeDestination(other.TargetCoord))
                nearest = other;
        }
        return GoTo(ai, nearest) || GoToDecoy(ai);
    }

    private static bool GoToDecoy(AIView ai)
    {
        foreach (var decoy in ai.Board.Decoys)
        {
            if (!ai.Sight.IsRival(decoy.Owner) || !ai.Sight.CanSee(decoy.Coordinate) || !ai.CouldBeDestination(decoy.Coordinate))
                continue;
            // No player is given to follow, so ForceFindTargetNode ends this move once the player
            // stands on the decoy's cell.
            ai.ForceMove(EForceMoveHint.kTouch, decoy.Coordinate);
            return true;
        }
        return false;
    }
}

/// <summary>Throws the bubble that the player has just placed at a rival who is far away. A player who is shut in needs it to break out.</summary>
internal sealed class ThrowBubbleNode : BTBaseNode
{
    private const float Range = 6;

    protected override bool Process(AIView ai)
    {
        var hasPlaced = ai.HasPlacedBubble;
        // Cleared before the checks, so a placed bubble gives only one chance to throw, even if
        // that fails.
        ai.HasPlacedBubble = false;
        // A Reach.Count of 1 means that the search found only the start cell, so the player is
        // shut in.
        if (!hasPlaced || !Player.CanThrowInGame(ai.Player) || !ai.CanActType(kThrowBubble)
            || ai.Sight.FindRival(rival => ai.Sight.DistanceTo(rival) > Range) is not { } rival || ai.Reach.Count == 1)
            return false;
        var way = rival.TargetCoord.Center - ai.Player.TargetCoord.Center;
        // The longer axis decides: a way of (-7, 2) gives left. A tie goes to up or down, and down
        // is towards lower Y.
        ai.Player.SetFacingAngleForce(Math.Abs(way.X) > Math.Abs(way.Y)
            ? way.X < 0 ? StFacingAngle.Left : StFacingAngle.Right
            : way.Y < 0 ? StFacingAngle.Down : StFacingAngle.Up);
        if (!PlayerHelper.TryThrowBubble(ai.Player))
            return false;
        ai.Walker.Rest(0.5f);
        return true;
    }
}

internal sealed class UseBasicSkillNode : BTBaseNode
{
    protected override bool Process(AIView ai) =>
        (ai.CanAct(EActState.kBasicSkill0, kUseNormalSkill1) && Use(ai, EInputType.kNormalSkill01Button))
        || (ai.CanAct(EActState.kBasicSkill1, kUseNormalSkill2) && Use(ai, EInputType.kNormalSkill02Button));

    private static bool Use(AIView ai, EInputType slot) => ai.CheckUseSkill(ai.Player.GetSkillIdFromInputType(slot));
}

internal sealed class UseSuperSkillNode : BTBaseNode
{
    protected override bool Process(AIView ai) => ai.CanAct(EActState.kSuperSkill, kUseSuperSkill) && ai.CheckUseSkill(ai.Player.SuperSkillId);
}

/// <summary>Begins a row of bubbles. Always returns false, so that the player also tries the next action.</summary>
internal sealed class PutBubbleContinuouslyNode : BTBaseNode
{
    private const int Longest = 4;

    protected override bool Process(AIView ai)
    {
        // A row that is still running isn't started anew. With 6 bubbles left, the row gets 4;
        // with 2 left, it gets 2.
        if (ai.ContinuousPutBubbleCount <= 0 && !ai.Player.HasFlag && ai.CanAct(EActState.kPutBubbleContinuously, kPutBubbleContinuously))
            ai.ContinuousPutBubbleCount = Math.Min(ai.Player.BubbleLeft, Longest);
        return false;
    }
}

/// <summary>Kicks a bubble beside the player.</summary>
internal sealed class TryKickBubbleNode : BTBaseNode
{
    /// <summary>If water comes sooner, the player doesn't begin to kick or push anything.</summary>
    public const int DryMs = 1500;

    protected override bool Process(AIView ai) => ai.CanAct(EActState.kKickBubble, kKickBubble) && ai.GetFuse(ai.Here) > DryMs && ai.TryKick();
}

internal sealed class TryPushObjectNode : BTBaseNode
{
    /// <summary>
    /// The thing lies on the given cell and must have room one cell further in the same direction.
    /// If either tile is null, the answer is false.
    /// </summary>
    public static bool CanPush(AIView ai, StCellCoord cell, EDirectionType direction) =>
        ai.Core.TileAt(cell) is { } tile && ai.Core.TileAt(cell.Offset(direction)) is { } behind
            && tile.ObjectCaches.Exists(static thing => thing is TileObject { CanMove: true }) && behind.CanPushInto(direction);

    protected override bool Process(AIView ai)
    {
        if (!ai.CanAct(EActState.kPushObject, kPushBlock) || ai.GetFuse(ai.Here) <= TryKickBubbleNode.DryMs)
            return false;
        var way = EDirectionType.kNone;
        foreach (var direction in DirectionExtension.FourDirections)
        {
            // The loop doesn't stop at a match, so the last direction that fits wins.
            if (CanPush(ai, ai.Player.TargetCoord.Offset(direction), direction))
                way = direction;
        }
        return ai.TryPush(way, 1);
    }
}
