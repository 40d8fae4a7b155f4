namespace Kiv.Simulation.Buffs;

/// <summary>Forces the player to run straight ahead until something blocks it.</summary>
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
        // A player who is driven elsewhere is drawn a little ahead of the true place. The server sends it when an obstacle ends the run.
        if (player.Role!.IsServerDriven || !IsBlocked(player))
            return EAbnormalityResult.kNone;
        Halt(player);
        return EAbnormalityResult.kForceEndAllContainer;
    }

    /// <summary>The server has ended the run: at an obstacle, unless it is one that the runner may cut short.</summary>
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

/// <summary>Casts a skill whenever the player comes onto a cell where somebody stands.</summary>
public sealed class CastSkillOnTouchBuffTask : BuffTask
{
    private StCellCoord _lastCoord = StCellCoord.InvalidCoord;

    public override EBuffType Type => EBuffType.kCastSkillOnTouch;

    public override EAbnormalityResult Update(float timeDelta, Player player)
    {
        if (!player.CoreLogic!.CanProcessSkill || player.TargetCoord == _lastCoord)
            return EAbnormalityResult.kNone;
        _lastCoord = player.TargetCoord;
        // Only the buff in force casts; otherwise a skill that grants this buff would multiply its own casts.
        if (player.FindAbnormality(Type) == this && player.IsAnybodyElseHere())
            player.TryCastSkill(new StSkillCastParam(Param(0)));
        return EAbnormalityResult.kNone;
    }

    protected override bool ActOn(in StBuffCast cast, Player target) => true;
}

/// <summary>Touches a trapped player from afar: a friend is free, a rival popped.</summary>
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

/// <summary>A trapped player moves at the speed level of the first parameter.</summary>
public sealed class ChangeSpeedInBalloonBuffTask : BuffTask
{
    public override EBuffType Type => EBuffType.kChangeSpeedInBalloon;

    public override bool IsCanActiveToTarget(Player target, ESkillEnemyType enemyType) => target.IsInBalloonState;

    protected override bool ActOn(in StBuffCast cast, Player target) => true;
}

/// <summary>Takes a share of the time that a player is still trapped, in thousandths.</summary>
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

/// <summary>Kicks bubbles the way the caster faces.</summary>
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

/// <summary>Cancels the skills that the player is charging and, depending on the type, also the follow-up skills of its buffs.</summary>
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
