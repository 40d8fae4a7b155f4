using static Kiv.Simulation.Bots.AIView;
using static Kiv.Simulation.Bots.AIView.EAILevelInfoActionType;

namespace Kiv.Simulation.Bots;

/// <summary>Fetches the nearest pearl that lies free. If there is none near by, the player breaks the boxes on the way to the next one.</summary>
internal sealed class GetCloverNode : BTBaseNode
{
    private const int Range = 7;

    protected override bool Process(AIView ai)
    {
        if (!ai.CanAct(EActState.kGetClover, kGetClover) || !ai.Player.CanTakeItem)
            return false;
        var from = ai.Player.TargetCoord;
        if (ai.Board.FindPearl(from, cell => StCellCoord.CalcDistanceCoord(cell, from) <= Range && ai.CouldBeDestination(cell)) is { } free)
            ai.ForceMove(EForceMoveHint.kGetItem, free.Coordinate);
        else if (ai.Board.FindPearl(from) is { } pearl)
            ai.AimAt(pearl.Coordinate);
        else
            return false;
        return true;
    }
}

/// <summary>Goes for the rival with the most points.</summary>
internal sealed class AttackHighScoreNode : BTBaseNode
{
    protected override bool Process(AIView ai)
    {
        if (!ai.CanAct(EActState.kAttackHighScore, kAttackHighScore))
            return false;
        var best = ai.Core.Players.Where(player => ai.Sight.IsRival(player) && player.State is not Player.PlayerDeadState && ai.Sight.Knows(player))
            .MaxBy(rival => ai.Core.GetUserScore(rival.UID));
        if (best == null || ai.Core.GetUserScore(best.UID) == 0)
            return false;
        if (best.CanBeTouched && ai.Sight.Rivals.Contains(best) && ai.CouldBeDestination(best.TargetCoord))
        {
            ai.ForceMove(EForceMoveHint.kTouch, best.TargetCoord, best);
            return true;
        }
        ai.AimAt(best);
        return false;
    }
}

/// <summary>Fetches the flag or the ball that lies on the board.</summary>
internal sealed class GetFlagNode : BTBaseNode
{
    protected override bool Process(AIView ai)
    {
        if (!ai.CanAct(EActState.kGetFlag, kGetFlag) || ai.Player.HasFlag || !ai.Player.CanTakeItem || ai.Board.FindFlag() is not { } flag)
            return false;
        if (ai.Reach.IsFound(ai.Board.IndexOf(flag.Coordinate)))
            ai.ForceMove(EForceMoveHint.kGetFlag, flag.Coordinate);
        else
            ai.AimAt(flag.Coordinate);
        return true;
    }
}

/// <summary>Goes with a team-mate who carries the flag, while none lies on the board.</summary>
internal sealed class ProtectAllyNode : BTBaseNode
{
    protected override bool Process(AIView ai)
    {
        if (!ai.CanAct(EActState.kProtectAlly, kProtectAlly) || ai.Player.HasFlag || ai.Board.FindFlag() != null
            || ai.Sight.FindFriend(static friend => friend.HasFlag) is not { } carrier)
            return false;
        ai.AimAt(carrier);
        return true;
    }
}

/// <summary>Goes for a rival who carries the flag, to whom an arrow points from afar, while none lies on the board.</summary>
internal sealed class StealFlagNode : BTBaseNode
{
    protected override bool Process(AIView ai)
    {
        if (!ai.CanAct(EActState.kStealFlag, kStealFlag) || ai.Board.FindFlag() != null
            || ai.Core.Players.Find(player => player.HasFlag && ai.Sight.IsRival(player)) is not { } carrier)
            return false;
        ai.AimAt(carrier);
        return true;
    }
}

/// <summary>Goes to a zone, preferably to one that rivals hold or are about to take. There, the player keeps moving from cell to cell.</summary>
internal sealed class TakeZoneTargetNode : BTBaseNode
{
    protected override bool Process(AIView ai)
    {
        if (ai.Board.Zones.Count == 0 || ai.Player.IsInBalloonState || !ai.CanActType(kGetFlag))
            return false;
        var zone = ai.Board.Zones.MinBy(zone => StCellCoord.CalcBetweenCellCount(zone.Middle, ai.Player.TargetCoord)
            + 8 * ai.Sight.Friends.Count(friend => zone.Contains(friend.TargetCoord))
            + (zone.Holder == ai.Player.Team && (zone.Challenger < 0 || zone.Challenger == ai.Player.Team) ? 15 : 0) + 4 * ai.Draw())!;
        return ai.GoToBest((ai, cell, _) => zone.Contains(ai.Board.CellAt(cell)) && cell != ai.Here && !ai.Avoids(cell) ? 1 + ai.Draw() : 0)
            || ai.GoTowards(zone.Middle);
    }
}

/// <summary>Goes for the king, to whom an arrow points from afar.</summary>
internal sealed class HuntKingNode : BTBaseNode
{
    protected override bool Process(AIView ai)
    {
        if (!ai.CanAct(EActState.kAttackHighScore, kAttackHighScore)
            || ai.Core.GetPlayerByUID(ai.Core.CurrentRezozeroPlayerUID) is not { } king || king == ai.Player)
            return false;
        ai.AimAt(king);
        return true;
    }
}

/// <summary>Goes to the next worm, to pick it up, or to place a bubble in its way.</summary>
internal sealed class CatchWormTargetNode : BTBaseNode
{
    private const int PickUpRange = 7;

    protected override bool Process(AIView ai) => !ai.Player.IsInBalloonState && ai.CanActType(kGetClover)
        && ai.Core.Monsters.Where(static worm => worm.State != Monster.EMonsterState.kDeath)
            .MinBy(worm => Vector2.Distance(worm.Position, ai.Player.Position) - (worm.CanBeTouched ? PickUpRange : 0)) is { } worm
        && ai.GoTowards(new(worm.Position));
}
