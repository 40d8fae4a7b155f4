namespace Kiv.Simulation.Bots;

/// <summary>How the player uses what skills leave on the board: remote bubbles, walls, whirlpools and decoys.</summary>
public sealed partial class AIView
{
    /// <summary>If the target is fewer steps away than this, walking is quicker than a warp.</summary>
    private const int WarpSteps = 5;

    /// <summary>
    /// The player only builds a wall if the water comes within this many seconds. If there is more time, they may still escape on foot.
    /// </summary>
    private const float WallSeconds = 1.6f;

    private bool WouldHitRival(Bubble remote)
    {
        Board.Preview(remote);
        return !IsInPreview(Player) && !Sight.Friends.Exists(IsInPreview) && Sight.Rivals.Exists(IsInPreview);
    }

    private bool IsInPreview(Player player) => !player.IsInBalloonState && Board.IsInPreview(Board.IndexOf(player.TargetCoord));

    /// <summary>
    /// Finds a direction in which a wall would cover a bubble, and so remove it. Only a bubble that is about to hit
    /// the player or a team-mate counts.
    /// </summary>
    private bool FindBubbleToWallIn(int length, ref EDirectionType direction)
    {
        foreach (var way in DirectionExtension.FourDirections)
        {
            for (var step = 1; step <= length; step++)
            {
                if (Core.TileAt(Player.TargetCoord.Offset(way, step))?.Find<Bubble>() is not { } bubble)
                    continue;
                Board.Preview(bubble);
                if (!IsCaughtBy(Player) && !Sight.Friends.Exists(IsCaughtBy))
                    continue;
                direction = way;
                return true;
            }
        }
        return false;

        bool IsCaughtBy(Player player) => IsInPreview(player) && Board.GetWarningRemainTime(player.TargetCoord) is >= 0 and < WallSeconds;
    }

    /// <summary>Finds a trapped player who is too far away to be reached on foot. The whirlpool goes there.</summary>
    private bool FindFarTouch()
    {
        if ((Sight.FindRival(IsFar) ?? Sight.FindFriend(IsFar)) is not { } trapped)
            return false;
        _castCell = trapped.TargetCoord;
        return true;

        bool IsFar(Player other) => other.CanBeTouched && !IsWithinWalk(other.TargetCoord);
    }

    private bool IsWithinWalk(StCellCoord cell) => Reach.IsFound(Board.IndexOf(cell)) && Reach.StepsTo(Board.IndexOf(cell)) < WarpSteps;

    private bool TryWarpToTouch(SkillTable.SkillData skill)
    {
        if (skill.GetSkillMoveToTargetType() != ESkillMoveToTargetType.kTeleport
            || Player.CanUseSkill(skill.ID, isFromPassiveSystem: false, out var target) != PlayerResultType.kSuccess
            || target is not { } pool || IsWithinWalk(pool) || !(Sight.Rivals.Exists(IsAtPool) || Sight.Friends.Exists(IsAtPool)))
            return false;
        Walker.Stop();
        return Player.TryCastSkill(skill.ID) == PlayerResultType.kSuccess;

        bool IsAtPool(Player other) => other.CanBeTouched && StCellCoord.CalcBetweenCellCount(other.TargetCoord, pool) <= 2;
    }

    /// <summary>Kicks a bubble beside the player, if there is one that can roll away.</summary>
    internal bool TryKick()
    {
        if (!Player.CanKickInGame(Player))
            return false;
        var way = EDirectionType.kNone;
        foreach (var direction in DirectionExtension.FourDirections)
        {
            var next = Player.TargetCoord.Offset(direction);
            if (Core.InBounds(next) && Board.Cells[Board.IndexOf(next)].HasBubble && IsFree(next.Offset(direction)))
                way = direction;
        }
        return TryPush(way, 0.5f);
    }

    internal bool TryPush(EDirectionType direction, float seconds)
    {
        if (direction != EDirectionType.kNone)
            Walker.Push(direction, seconds);
        return direction != EDirectionType.kNone;
    }

    internal static bool IsInLine(StCellCoord from, StCellCoord to, EDirectionType direction)
    {
        var way = to - from;
        return direction.IsHorizontal()
            ? way.Y == 0 && Math.Sign(way.X) == direction.ToCellCoord().X
            : way.X == 0 && Math.Sign(way.Y) == direction.ToCellCoord().Y;
    }

    /// <summary>
    /// Finds a direction in which to kick a bubble near by: towards a rival, or away from the player, but never at the player.
    /// </summary>
    private bool FindRoll(int range, ref EDirectionType direction)
    {
        var isThreatened = Board.IsThreatened(Here);
        foreach (var bubble in Core.GetAllBubbles())
        {
            var from = bubble.Coordinate;
            if (StCellCoord.CalcDistanceCoord(from, Player.TargetCoord) > range)
                continue;
            foreach (var way in DirectionExtension.FourDirections)
            {
                if (!IsFree(from.Offset(way)) || IsInLine(from, Player.TargetCoord, way)
                    || !Sight.Rivals.Exists(rival => IsInLine(from, rival.TargetCoord, way))
                    && !(isThreatened && IsInLine(Player.TargetCoord, from, way)))
                    continue;
                direction = way;
                return true;
            }
        }
        return false;
    }
}
