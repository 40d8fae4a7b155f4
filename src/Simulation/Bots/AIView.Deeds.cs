namespace Kiv.Simulation.Bots;

/// <summary>What the player does besides walking. An AI type lists these actions, and the player tries them in that order.</summary>
public sealed partial class AIView
{
    /// <summary>
    /// How often, in thousandths, even the gentlest player goes for the juggernaut or for a rival who carries a flag, so that the crown changes
    /// hands and nobody just walks home.
    /// </summary>
    private const int HuntChance = 600;

    private const float SecondsBetweenDeeds = 1;
    private const float ThrowRange = 6;
    private const float ArmsLength = 2.3f;

    private float _nextTouchCheck;
    private float _nextDeed;
    private int _bubblesInRow;
    private StCellCoord _lastPlace = StCellCoord.InvalidCoord;
    private bool _hasPlaced;

    /// <summary>
    /// The actions that an AI type can list. The numbers in its list are one higher. Actions without a case in <see cref="Do"/> are
    /// considered in every decision anyway.
    /// </summary>
    private enum EActState
    {
        kSuperSkill = 0,
        kBasicSkill0 = 1,
        kBasicSkill1 = 2,
        kAvoidSkill = 3,
        kKickBubble = 4,
        kGetItem = 8,
        kPushObject = 9,
        kPutBubbleContinuously = 10,
        kGetFlag = 14,
        kProtectAlly = 15,
        kReturnToBase = 16,
        kStealFlag = 17,
        kGetClover = 20,
        kAttackHighScore = 21,
    }

    private bool Act()
    {
        if (TrySetOffRemote() || TryWarpToTouch() || TryTouchFromAfar() || TryTouchSomebody() || PlaceInRow() || TryTrap())
            return true;
        if (_type == null || Core.CurrentTime < _nextDeed)
            return false;
        _nextDeed = Core.CurrentTime + SecondsBetweenDeeds;
        var hasWay = false;
        foreach (var entry in _type.Priority)
        {
            var deed = (EActState)(entry - 1);
            if (hasWay && IsWay(deed) || !Do(deed))
                continue;
            _isWhim = false;
            if (!IsWay(deed))
                return true;
            hasWay = true;
        }
        return hasWay;
    }

    /// <summary>Whether the action only chooses where to go. Then the player can still use a skill or kick a bubble.</summary>
    private static bool IsWay(EActState deed) => deed is EActState.kGetItem or >= EActState.kGetFlag;

    private bool Do(EActState deed) => deed switch
    {
        EActState.kSuperSkill => Chance(_level.UseSuperSkill) && TryUseSkill(Player.SuperSkillId),
        EActState.kBasicSkill0 => Chance(_level.UseNormalSkill1) && TryUseSkill(Player.GetSkillIdFromInputType(EInputType.kNormalSkill01Button)),
        EActState.kBasicSkill1 => Chance(_level.UseNormalSkill2) && TryUseSkill(Player.GetSkillIdFromInputType(EInputType.kNormalSkill02Button)),
        EActState.kAvoidSkill => Chance(_level.DodgeSkill) && GoAway(_sight.FindRival(rival => rival.IsTransformBomb)),
        EActState.kKickBubble => Chance(_level.KickBalloon) && TryKick(),
        EActState.kGetItem => Chance(_level.GetItem) && GoForItem(),
        EActState.kPushObject => Chance(_level.PushBlock) && TryPush(),
        EActState.kPutBubbleContinuously => Chance(_level.ContinuousInstall) && StartRow(),
        EActState.kGetFlag => Chance(_level.GetFlag) && GoForFlag(),
        EActState.kProtectAlly => Chance(_level.ProtectAlly) && GoWithCarrier(),
        EActState.kReturnToBase => Chance(_level.ReturnToBase) && GoHome(),
        EActState.kStealFlag => Chance(Math.Max(_level.StealFlag, HuntChance)) && GoForCarrier(),
        EActState.kGetClover => Core.Monsters.Count > 0 ? GoForWorm() : Chance(_level.GetClover) && GoForPearl(),
        EActState.kAttackHighScore => Chance(Math.Max(_level.AttackHighScore, Core.Type == EGameModeType.kJuggernaut ? HuntChance : 0)) && GoForBestRival(),
        _ => false,
    };

    /// <summary>While the player is on the way to touch a trapped player, they go on until that player is free or popped.</summary>
    private bool KeepsTouching()
    {
        if (_goal != EGoal.Touch)
            return false;
        if (_goalPlayer != null && CanTouch(_goalPlayer) && GoTouch(_goalPlayer))
            return true;
        _goal = EGoal.None;
        _walker.DropPath();
        return false;
    }

    private bool CanTouch(Player other) => !_sight.Spared.Contains(other)
        && (other.CanBeTouched || (Core.Type == EGameModeType.kZombie && Player.CanTouchZombieMode && other.CanBeTouchedZombieMode));

    private bool TryTouchSomebody()
    {
        if (!Player.CanTouch || Core.CurrentTime < _nextTouchCheck)
            return false;
        _nextTouchCheck = Core.CurrentTime + _level.NearTouchCheckInterval.MsToSec();
        // Even the weakest players free people. Where nobody is a rival, all players live from freeing each other.
        if (_sight.FindFriend(friend => (!friend.IsAI || Core.Type == EGameModeType.kZoreVuroCoop) && CanTouch(friend)) is { } person && GoTouch(person))
            return true;
        return _sight.FindRival(CanTouch) is { } rival && Wants(rival, _level.TouchEnemy) && GoTouch(rival)
            || _sight.FindFriend(CanTouch) is { } friend && Wants(friend, _level.TouchAlly) && GoTouch(friend)
            || FallForDecoy();
    }

    /// <summary>Even the weakest players touch a trapped player beside them.</summary>
    private bool Wants(Player other, int chance) => _sight.DistanceTo(other) <= ArmsLength || Chance(chance);

    private bool GoTouch(Player other)
    {
        var cell = _board.IndexOf(other.TargetCoord);
        if (!_board.Search.IsFound(cell) || _board.Search.StepsTo(cell) > 3 * _level.SearchDepth)
            return false;
        _goal = EGoal.Touch;
        _goalPlayer = other;
        WalkTo(cell);
        return true;
    }

    /// <summary>
    /// Starts a row of bubbles on neighbouring cells, to cut off a rival. Always returns false, so that the
    /// player also tries the next action.
    /// </summary>
    private bool StartRow()
    {
        if (_bubblesInRow <= 0 && !Player.HasFlag && _sight.Rivals.Count > 0)
            _bubblesInRow = Math.Min(Player.BubbleLeft, 4);
        return false;
    }

    private bool PlaceInRow()
    {
        if (_bubblesInRow <= 0 || _lastPlace == Player.TargetCoord || WastesBoxes(Here))
            return false;
        if (_sight.FindRival() is not { } rival || _sight.DistanceTo(rival) > 4)
            return false;
        _bubblesInRow--;
        return TryPlace();
    }

    private bool TryKick()
    {
        if (!Player.CanKickInGame(Player))
            return false;
        foreach (var direction in DirectionExtension.FourDirections)
        {
            if (!CanKick(direction) || !_sight.Rivals.Exists(rival => IsInLine(rival, direction)))
                continue;
            _walker.Push(direction, 0.5f);
            return true;
        }
        return false;
    }

    /// <summary>Kicks away a bubble that shuts the player in.</summary>
    private bool KickWayOut()
    {
        if (!Player.CanKickInGame(Player))
            return false;
        foreach (var direction in DirectionExtension.FourDirections)
        {
            if (!CanKick(direction))
                continue;
            _walker.Push(direction, 0.5f);
            return true;
        }
        return false;
    }

    private bool CanKick(EDirectionType direction)
    {
        var next = Player.TargetCoord.Offset(direction);
        return Core.InBounds(next) && _board.Cells[_board.IndexOf(next)].HasBubble && IsFree(next.Offset(direction));
    }

    private bool IsFree(StCellCoord cell) =>
        Core.InBounds(cell) && _board.Cells[_board.IndexOf(cell)] is { Ground: not ECellGridSet.kNone, HasBubble: false };

    private bool IsInLine(Player rival, EDirectionType direction) => IsInLine(Player.TargetCoord, rival.TargetCoord, direction);

    private static bool IsInLine(StCellCoord from, StCellCoord to, EDirectionType direction)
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
        var isThreatened = _board.IsThreatened(Here);
        foreach (var bubble in Core.GetAllBubbles())
        {
            var from = bubble.Coordinate;
            if (StCellCoord.CalcDistanceCoord(from, Player.TargetCoord) > range)
                continue;
            foreach (var way in DirectionExtension.FourDirections)
            {
                if (!IsFree(from.Offset(way)) || IsInLine(from, Player.TargetCoord, way)
                    || !_sight.Rivals.Exists(rival => IsInLine(from, rival.TargetCoord, way))
                    && !(isThreatened && IsInLine(Player.TargetCoord, from, way)))
                    continue;
                direction = way;
                return true;
            }
        }
        return false;
    }

    private bool TryPush()
    {
        if (_board.IsThreatened(Here))
            return false;
        foreach (var direction in DirectionExtension.FourDirections)
        {
            var next = Player.TargetCoord.Offset(direction);
            if (Core.TileAt(next) is not { } tile || Core.TileAt(next.Offset(direction)) is not { } behind
                || !tile.ObjectCaches.Exists(static thing => thing is TileObject { CanMove: true }) || !behind.CanPushInto(direction))
                continue;
            _walker.Push(direction, 1);
            return true;
        }
        return false;
    }

    /// <summary>
    /// Throws the bubble that the player has just placed at a rival who can't be reached in another way. But a player who is shut in needs it to break out.
    /// </summary>
    private bool TryThrow()
    {
        if (!Player.CanThrow || _board.Search.Count == 1 || !Chance(_level.ThrowBalloon)
            || _sight.FindRival(rival => _sight.DistanceTo(rival) > ThrowRange) is not { } rival)
            return false;
        var way = rival.TargetCoord.Center - Player.TargetCoord.Center;
        Player.SetFacingAngleForce(Math.Abs(way.X) > Math.Abs(way.Y)
            ? way.X < 0 ? StFacingAngle.Left : StFacingAngle.Right
            : way.Y < 0 ? StFacingAngle.Down : StFacingAngle.Up);
        if (!PlayerHelper.TryThrowBubble(Player))
            return false;
        _walker.Rest(0.5f);
        return true;
    }
}
