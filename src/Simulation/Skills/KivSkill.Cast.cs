/*
 * Carries out the visible and physical side of a cast once the judge has allowed it.
 * BeginSkillCast turns the owner, computes the cells in reach, shows and warns of them, and moves
 * the owner if the skill does so. The buffs are not applied here: the area goes out in an
 * EffectOfSkillEventData, which ActivateEffectOfSkillSystem queues and handles in its Update.
 * UpdateSkillCastState has to run first, as it sets the state that follows the cast.
 */
namespace Kiv.Simulation.Skills;

public sealed partial class KivSkill
{
    private const float TeleportSeconds = 0.1f;
    private const float SpringSeconds = 0.5f;

    /// <summary>Carries out a skill that the judge has allowed.</summary>
    /// <param name="readyAt">When the player can use the skill again, as match time in milliseconds.</param>
    public void BeginSkillCast(StCellCoord target, int level, uint readyAt, uint timestamp)
    {
        if (Core.CanProcessSkill)
            Owner.ProcessUsedSkill(Param.InitialSkillId, readyAt);
        if (Owner.IsMe && Row.IsChargingSkill())
            Core.Events.SendEvent(new ClearAllCameraTypeEventData(Row.ID));
        Level = level;
        TargetCoord = target;

        // No coordinates are given, so only a direction that the row yields without them is forced
        // on the owner. With kNone the owner keeps their facing, unless the animation needs a
        // turn.
        var direction = Row.GetSkillDirectionType(Owner.Facing, StCellCoord.InvalidCoord, StCellCoord.InvalidCoord);
        if (direction != EDirectionType.kNone)
            Owner.SetFacingAngleForce(StFacingAngle.FromDirectionType(direction));
        else
            TurnForAnimation();

        // The owner must have turned by now, because the scope is calculated from their facing.
        var area = CalculateScope(target, Owner.Facing, level);
        var cells = SkillScopes.GetOpenCells(Core, target, area);
        Core.PushViewTask(new PlayerViewSkillCastTask(
            Owner.UID, Owner.IsMe, Row.ID, Owner.Facing, target, cells, timestamp, Row.DelayTimeAfterCharging.MsToSec()));
        if (Owner.IsMe && SkillCameraShakeTable.GetTableRow(Row.GetSkillCameraShakeId()) != null)
            Core.Events.SendEvent(new CameraShakeEventData(ECameraShakeEventType.kSkillCast, Row.GetSkillCameraShakeId(), timestamp));
        Core.Events.SendEvent(new SkillStateChangeEventData(Owner, Row.ID, ESkillStateType.kCast, timestamp));
        if (Row.WarningType != (int)EWarningType.kNobody)
            Warn(cells, timestamp);

        MoveToTarget(target, timestamp);
        Core.Events.SendEventAndBroadCast(new EffectOfSkillEventData(Owner.UID, Row.ID, level, target, area));
        if (Owner.IsMe && Row.GetSkillActiveType() == ESkillActiveType.kActive && Row.TryGetCameraZoomDirectData(forCast: true, out var zoom))
            Core.Events.SendEvent(new ChangeCameraTypeEventData(Row.ID, zoom));
    }

    /// <summary>
    /// Decides for the player on this machine. Without one, only kEverybody can show a warning
    /// through the first three cases. With kCasterAndRivals, the caster's teammates see nothing.
    /// </summary>
    private bool IsWarningShown() => (EWarningType)Row.WarningType switch
    {
        EWarningType.kTeam => Core.MyPlayer?.Team == Owner.Team,
        EWarningType.kCasterAndRivals => Core.MyPlayer is { } me && (me == Owner || me.Team != Owner.Team),
        EWarningType.kEverybody => true,
        EWarningType.kCaster => Owner.IsMe,
        _ => false,
    };

    private void Warn(List<StCellCoord> cells, uint timestamp)
    {
        // Create this even if no warning is shown, because it uses up a UID. The match has to go the same way
        // whether somebody watches or not.
        var source = new ExplosionFromSkill(Core, TargetCoord, Owner, isPiercing: false, power: 0);
        if (!IsWarningShown())
            return;
        List<StBurst> bursts = [];
        foreach (var cell in cells)
        {
            // Every cell has to lie on the board, since its tile is used without a null check.
            // Blocked cells get no warning.
            if (Core.TileAt(cell)!.TestBurst(EDirectionType.kNone, null).Result != Tile.TileBurstTestType.kBlocked)
                bursts.Add(StBurst.CreateCenter(cell, source, timestamp, piercing: false));
        }
        Core.Events.SendEvent(new BurstWarningEventData(new BurstPublication(Owner, null, bursts), timestamp));
    }

    /// <summary>
    /// Leaves the owner in place unless the row names one of the three kinds of move.
    /// </summary>
    private void MoveToTarget(StCellCoord target, uint timestamp)
    {
        // Read before the move, so that a walking owner keeps walking after a teleport or a
        // spring. A drop always ends standing.
        var isStanding = Owner.Toward == EDirectionType.kNone;
        float away;
        switch (Row.GetSkillMoveToTargetType())
        {
            case ESkillMoveToTargetType.kTeleport:
                away = TeleportSeconds;
                Owner.MoveHint = new(Player.MoveHintType.kSkill, false, default);
                break;
            case ESkillMoveToTargetType.kDrop:
                // The absence lasts twice the delay: 500 ms gives 1 second. Without a delay it is
                // 0, and touching is not disabled below.
                away = 2 * Row.DelayTimeAfterCharging.MsToSec();
                isStanding = true;
                Owner.MoveHint = new(Player.MoveHintType.kSkill, false, default);
                Core.PushViewTask(new PlayerViewWaitUpdatePosition(Owner.UID, away, timestamp));
                break;
            case ESkillMoveToTargetType.kSpring:
                away = SpringSeconds;
                Core.AppendDisableBuffs(Owner, Row.ID, SpringSeconds, timestamp);
                Core.PushViewTask(new PlayerViewRoutineVisualMove(Owner.UID, SpringSeconds, false, timestamp));
                break;
            default:
                return;
        }
        Core.PerformSetPlayerPosition(Owner, target.Center, Owner.FacingAngle, isStanding, ignorePass: true);
        if (away > 0)
            Owner.SetDisablePlayerBehavior(EDisablePlayerBehaviorType.kDisableInteration, Core.CurrentTimestamp + away.SecToMs());
    }
}
