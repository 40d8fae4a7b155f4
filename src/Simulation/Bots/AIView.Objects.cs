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

    /// <summary>
    /// Sets off a remote bubble at once, without the usual delay before a skill, so that a rival who walks past is caught.
    /// </summary>
    private bool TrySetOffRemote()
    {
        foreach (var skillId in Player.PlayerSkillStatusInfos.Keys)
        {
            if (SkillTable.GetTableRow(skillId) is not { RemoteActive: true } skill
                || Core.FindRemoteBubble(Player, skill.ObjectID).FirstOrDefault() is not { } bubble)
                continue;
            _board.Preview(bubble);
            if (!IsInPreview(Player) && !_sight.Friends.Exists(IsInPreview) && _sight.Rivals.Exists(IsInPreview) && Chance(_level.UseSuperSkill))
                return Player.TryCastSkill(skillId) == PlayerResultType.kSuccess;
        }
        return false;
    }

    private bool IsInPreview(Player player) => !player.IsInBalloonState && _board.IsInPreview(_board.IndexOf(player.TargetCoord));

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
                _board.Preview(bubble);
                if (!IsCaughtBy(Player) && !_sight.Friends.Exists(IsCaughtBy))
                    continue;
                direction = way;
                return true;
            }
        }
        return false;

        bool IsCaughtBy(Player player) => IsInPreview(player) && _board.GetWarningRemainTime(player.TargetCoord) is >= 0 and < WallSeconds;
    }

    /// <summary>Finds a trapped player who is too far away to be reached on foot. The whirlpool goes there.</summary>
    private bool FindFarTouch()
    {
        if ((_sight.FindRival(IsFar) ?? _sight.FindFriend(IsFar)) is not { } trapped)
            return false;
        _castCell = trapped.TargetCoord;
        return true;

        bool IsFar(Player other) => CanTouch(other) && !IsWithinWalk(other.TargetCoord);
    }

    private bool IsWithinWalk(StCellCoord cell) => _board.Search.IsFound(_board.IndexOf(cell)) && _board.Search.StepsTo(_board.IndexOf(cell)) < WarpSteps;

    private bool TryWarpToTouch()
    {
        if (SkillTable.GetTableRow(Player.SuperSkillId) is not { } skill || skill.GetSkillMoveToTargetType() != ESkillMoveToTargetType.kTeleport
            || Player.CanUseSkill(skill.ID, isFromPassiveSystem: false, out var target) != PlayerResultType.kSuccess
            || target is not { } pool || IsWithinWalk(pool) || !(_sight.Rivals.Exists(IsAtPool) || _sight.Friends.Exists(IsAtPool)))
            return false;
        _walker.Stop();
        return Player.TryCastSkill(skill.ID) == PlayerResultType.kSuccess;

        bool IsAtPool(Player other) => CanTouch(other) && StCellCoord.CalcBetweenCellCount(other.TargetCoord, pool) <= 2;
    }

    /// <summary>Uses a skill that frees or pops a trapped player from a distance, which is quicker than walking there.</summary>
    private bool TryTouchFromAfar()
    {
        if (!_sight.Rivals.Exists(CanTouch) && !_sight.Friends.Exists(CanTouch))
            return false;
        return TryTouchWith(Player.SuperSkillId) || TryTouchWith(Player.GetSkillIdFromInputType(EInputType.kNormalSkill01Button))
            || TryTouchWith(Player.GetSkillIdFromInputType(EInputType.kNormalSkill02Button));

        bool TryTouchWith(int skillId) => Player.TryGetSkillAvailability(skillId, out var wait, out _) && wait <= 0
            && SkillTable.GetTableRow(skillId) is { } skill && GetPurpose(skill) is EBuffType.kTouch or EBuffType.kEscapeBubble
            && Chance(_level.UseSuperSkill) && TryUseSkill(skillId);
    }

    /// <summary>Walks to a rival's decoy. Computer players take decoys for trapped rivals, as people do.</summary>
    private bool FallForDecoy()
    {
        foreach (var cell in _board.Search.Found)
        {
            if (_board.Search.StepsTo(cell) > _level.SearchDepth)
                break;
            if (_board.Cells[cell] is not { HasDecoy: true } state || state.TrapTeam == Player.Team || !Chance(_level.TouchEnemy / 2))
                continue;
            _goal = EGoal.Walk;
            WalkTo(cell);
            return true;
        }
        return false;
    }
}
