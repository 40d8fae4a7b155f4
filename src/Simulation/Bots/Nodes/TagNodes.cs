using static Kiv.Simulation.Bots.AIView;
using static Kiv.Simulation.Bots.AIView.EAILevelInfoActionType;

namespace Kiv.Simulation.Bots;

/// <summary>
/// A hunter runs after the next free player. While fewer are left than the remaining time asks for, hunters notice them only from near, because each catch
/// speeds up the hunt, and nobody would see the exits open. In the last quarter, all hunt as well as they can.
/// </summary>
internal sealed class ZombieTouchHumanPlayerNode : BTBaseNode
{
    private const float CaughtShare = 0.7f, FinalShare = 0.75f, CalmRange = 2;

    protected override bool Process(AIView ai)
    {
        if (!ai.CanAct(EActState.kTouchEnemy, kTouchEnemy) || !ai.Player.HasZombiePolymorphBuff
            || ai.Sight.FindRival(runner => runner.CanBeTouchedZombieMode && ai.CouldBeDestination(runner.TargetCoord)) is not { } next
            || (IsEarly(ai.Core) && ai.Sight.DistanceTo(next) > CalmRange))
            return false;
        ai.ForceMove(EForceMoveHint.kTouch, next.TargetCoord, next);
        return true;
    }

    private static bool IsEarly(GameCore core) => core.PlayTime / core.PlayDuration is var share && share < FinalShare
        && core.Players.Count(static player => player is { HasZombiePolymorphBuff: false, State: not Player.PlayerDeadState })
            <= core.Players.Count * (1 - CaughtShare * share);
}

/// <summary>Goes to an open exit or to a vaccine, if no hunter would get there first.</summary>
internal sealed class GoToExitNode : BTBaseNode
{
    protected override bool Process(AIView ai) => !ai.Player.HasZombiePolymorphBuff && !ai.Player.IsInBalloonState
        && (ai.Board.OpenExits.Count > 0 || ai.Sight.Friends.Count < ai.Core.GameModeConfig.VaccineNavigationUserCount)
        && HumanAvoidZombiePlayerNode.SearchForHunter(ai) && ai.GoToBest(static (ai, cell, steps) =>
            (ai.Board.OpenExits.Contains(ai.Board.CellAt(cell)) || ai.Board.Cells[cell].Item?.ItemID == ItemObject.VaccineItemID)
                && HumanAvoidZombiePlayerNode.LeadAt(ai, cell) > 0 ? 1f / (steps + 1) : 0);
}

/// <summary>Runs from the next hunter to a cell that the player reaches well before them, but never into a dead end.</summary>
internal sealed class HumanAvoidZombiePlayerNode : BTBaseNode
{
    private const int FarAway = 20;

    /// <summary>Finds out how soon the next hunter can be at each cell.</summary>
    public static bool SearchForHunter(AIView ai)
    {
        if (ai.Sight.FindRival() is { } hunter)
            ai.Board.RivalSearch.Run(hunter, hunter.TargetCoord, FarAway, 0);
        return true;
    }

    /// <summary>Returns how many steps earlier than the hunter the player would reach the cell.</summary>
    public static int LeadAt(AIView ai, int cell) =>
        (ai.Sight.Rivals.Count > 0 && ai.Board.RivalSearch.IsFound(cell) ? ai.Board.RivalSearch.StepsTo(cell) : FarAway) - ai.Reach.StepsTo(cell);

    protected override bool Process(AIView ai) => ai.Pattern == EPattern.kAvoid && !ai.Player.HasZombiePolymorphBuff && ai.Sight.Rivals.Count > 0
        && SearchForHunter(ai) && ai.GoToBest(static (ai, cell, steps) => ai.Avoids(cell) || LeadAt(ai, cell) <= 0 ? 0
            : Math.Min(LeadAt(ai, cell), 6) + 0.3f * Math.Min(steps, 12) + ai.RateShelter(cell)
                - 4 * ai.Sight.Rivals.Count(hunter => StCellCoord.CalcDistanceCoord(ai.Board.CellAt(cell), hunter.TargetCoord) <= 4));
}
