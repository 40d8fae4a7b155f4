namespace Kiv.Simulation.Buffs;

/// <summary>Forces the player to run straight ahead until something blocks the way.</summary>
public sealed class ForceMovementBuffTask : BuffTask
{
    private const int CrashParticle = 29;
    private const float DazedSeconds = 1;

    private StFacingAngle _angle;

    public override EBuffType Type => EBuffType.kForceMovement;

    public static bool IsAmong(IEnumerable<int> buffIds) => buffIds.Any(static id => SkillBuffTable.GetTableRow(id)?.BuffType == (int)EBuffType.kForceMovement);

    public override void OnBeginAbnormality(Player player, float duration, uint timestamp)
    {
        var keepsAngle = Param(0) > 0;
        _angle = keepsAngle ? player.FacingAngle : StFacingAngle.FromDirectionType(player.Facing);
        if (!keepsAngle)
            player.SetFacingAngle(_angle, stopped: true);
    }

    public override EAbnormalityResult Update(float timeDelta, Player player)
    {
        player.SetFacingAngle(_angle, stopped: false);
        // For a player whom the server moves, the server reports the end of the run. On this machine they are drawn a little ahead of their
        // true place, so the check would come too early.
        if (player.Role!.IsServerDriven || !IsBlocked(player))
            return EAbnormalityResult.kNone;
        Halt(player);
        return EAbnormalityResult.kForceEndAllContainer;
    }

    public override void OnEndAbnormality(Player player, bool remainSameType)
    {
        base.OnEndAbnormality(player, remainSameType);
        // A player who holds a direction walks on in the next tick. On a server, the player's client reports whether they do.
        if (!remainSameType && !player.Role!.IsServerDriven && player.Role is not SinglePlayerRole { FollowsReports: true })
            player.SetFacingAngle(player.FacingAngle, stopped: true);
    }

    /// <summary>
    /// Called when the server has ended the run. The player has met an obstacle, or has ended a run that they may end themselves.
    /// </summary>
    public void EndByServer(Player player)
    {
        if (SkillTable.GetTableRow(InvokedSkillId) is not { CanForceStartNextSkillManually: true } || IsBlocked(player))
            Halt(player);
    }

    protected override bool ActOn(in StBuffCast cast, Player target) => true;

    private static bool IsBlocked(Player player)
    {
        var next = CellCoordUtil.CalculateNextCellCoord(player.Position, player.Toward, player.AdvanceColliderSize);
        return player.CoreLogic!.TileAt(next) is not { } tile
            || !(tile.CanMoveThrough(inTheAir: false, out var obstacle) || (player.HasGiantization && obstacle is Bubble));
    }

    private void Halt(Player player)
    {
        var core = player.CoreLogic!;
        if (player.HasGiantization)
            Crash(core, player);
        else if (Row is { AnimState: not 0 })
            Stumble(core, player, (EPlayerAnimState)Row.AnimState);
        player.SetFacingAngle(_angle, stopped: true);
    }

    private static void Crash(GameCore core, Player player)
    {
        core.Events.SendEvent(new PlayGameSoundEventData("crash_charge", player.Position));
        var cell = player.TargetCoord.Offset(player.Facing);
        if (core.InBounds(cell))
            core.PushViewTask(new ActivateParticleTask(cell, CrashParticle, core.CurrentTimestamp));
    }

    private static void Stumble(GameCore core, Player player, EPlayerAnimState run)
    {
        core.AppendDisableBuffs(player, 0, DazedSeconds, core.CurrentTimestamp);
        core.PushViewTask(new PlayerViewChangeRushEndIfPlayingAnim(player.UID, run, EPlayerAnimState.kRushEnd));
    }
}

/// <summary>Casts a skill whenever the player enters a cell where somebody else stands.</summary>
public sealed class CastSkillOnTouchBuffTask : BuffTask
{
    private StCellCoord _lastCoord = StCellCoord.InvalidCoord;

    public override EBuffType Type => EBuffType.kCastSkillOnTouch;

    public override EAbnormalityResult Update(float timeDelta, Player player)
    {
        if (!player.CoreLogic!.CanProcessSkill || player.TargetCoord == _lastCoord)
            return EAbnormalityResult.kNone;
        _lastCoord = player.TargetCoord;
        // If the player has several of these buffs, only one casts. Otherwise a skill that gives this buff would
        // cast itself more and more often.
        if (player.FindAbnormality(Type) == this && player.IsAnybodyElseHere())
            player.TryCastSkill(new StSkillCastParam(Param(0)));
        return EAbnormalityResult.kNone;
    }

    protected override bool ActOn(in StBuffCast cast, Player target) => true;
}

/// <summary>Touches a trapped player from a distance, which frees a team-mate and pops a rival.</summary>
public sealed class TouchBuffTask : BuffTask
{
    public override EBuffType Type => EBuffType.kTouch;

    public override bool IsCanActiveToTarget(Player target, ESkillEnemyType enemyType) => target.IsInBalloonState;

    protected override bool ActOn(in StBuffCast cast, Player target)
    {
        if (cast.Caster == null || !cast.World.CanProcessSkill || !target.CanBeTouched)
            return false;
        cast.World.Events.SendEvent(new ReqTouchPlayerEventData(cast.Caster, target, IsByBody: false, cast.World.CurrentTimestamp));
        return true;
    }
}

public sealed class EscapeBubbleBuffTask : BuffTask
{
    public override EBuffType Type => EBuffType.kEscapeBubble;

    public override bool IsCanActiveToTarget(Player target, ESkillEnemyType enemyType) => target.IsInBalloonState;

    protected override bool ActOn(in StBuffCast cast, Player target)
    {
        cast.World.Events.SendEvent(new PlayerEscapeEventData(target));
        return true;
    }
}

/// <summary>Sets the speed level at which the player moves while trapped. It is the first parameter.</summary>
public sealed class ChangeSpeedInBalloonBuffTask : BuffTask
{
    public override EBuffType Type => EBuffType.kChangeSpeedInBalloon;

    public override bool IsCanActiveToTarget(Player target, ESkillEnemyType enemyType) => target.IsInBalloonState;

    protected override bool ActOn(in StBuffCast cast, Player target) => true;
}

/// <summary>Shortens the time that a player is still trapped. The parameter is a share in thousandths.</summary>
public sealed class ReduceBubbledTimeBuffTask : BuffTask
{
    public override EBuffType Type => EBuffType.kReduceBubbledTime;

    public override bool IsCanActiveToTarget(Player target, ESkillEnemyType enemyType) => target.IsInBalloonState;

    protected override bool ActOn(in StBuffCast cast, Player target)
    {
        var left = target.CapturedTimeInfo.GetTimeLeftInMs(cast.World.CurrentTimestamp);
        if (left > 0)
            target.ReduceCapturedTime((uint)(left * Param(0) / 1000));
        return true;
    }
}

public sealed class AirborneBuffTask : BuffTask
{
    public override EBuffType Type => EBuffType.kAirborne;

    public override void OnBeginAbnormality(Player player, float duration, uint timestamp) =>
        player.CoreLogic!.Events.SendEvent(new PlayerAirborneEventData(player, duration));

    protected override bool ActOn(in StBuffCast cast, Player target) => true;
}

/// <summary>Kicks bubbles in the direction in which the caster looks.</summary>
public sealed class KickBubbleBuffTask : BuffTask
{
    public override EBuffType Type => EBuffType.kKickBubble;

    public override bool ActiveToTileObject(in StBuffCast cast, TileObjectBase tileObject)
    {
        if (cast.Caster == null || !cast.World.CanProcessSkill || tileObject is not Bubble bubble)
            return false;
        cast.World.KickBubbleFromBuff(cast.Caster, bubble, cast.Caster.Facing);
        return true;
    }

    protected override bool ActOn(in StBuffCast cast, Player target) => false;
}

/// <summary>
/// Cancels the skills that the player is charging. Some types also cancel the skills that would follow the player's buffs.
/// </summary>
public sealed class CancelSkillBuffTask(EBuffType type) : BuffTask
{
    public override EBuffType Type => type;

    protected override bool ActOn(in StBuffCast cast, Player target)
    {
        if (type == EBuffType.kCancelAllChargeSkill)
        {
            target.TryCancelSkillCharges();
        }
        else
        {
            target.CancelAllNextSkillInAbnormalityContainer(isBySilence: true);
            target.TryCancelSkillsBySilence();
        }
        target.FinishDrawSkillDirections();
        return true;
    }
}
