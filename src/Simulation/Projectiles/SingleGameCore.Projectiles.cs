/*
 * Applies the effects of a projectile's hit and sets off remote bubbles. When a flight meets an
 * object or a player, the matching handler runs the projectile's buff activators on that target. A
 * projectile with the pulling object ID then also drags the target to the caster's cell, using
 * ProcessGrab. CheckRemoteObject is separate from this path and works on bubbles that already lie
 * on the board.
 */
namespace Kiv.Simulation.World;

/// <summary>What happens when a projectile hits, and when a player sets off a remote bubble.</summary>
public sealed partial class SingleGameCore
{
    private const int PullingObject = 9;
    private const int PullSkill = -1;

    public override bool CheckRemoteObject(SkillTable.SkillData skill, Player player)
    {
        if (!skill.RemoteActive || SkillObjectTable.GetTableRow(skill.ObjectID).GetObjectType() != ESkillObjectType.kBubble)
            return false;
        var isAny = false;
        foreach (var bubble in FindRemoteBubble(player, skill.ObjectID))
        {
            bubble.ExplodeNextFrame();
            isAny = true;
        }
        // Sent even if no bubble was found; only the return value tells the difference.
        Events.SendEvent(new SkillStateChangeEventData(player, skill.ID, ESkillStateType.kSuccessRemote, CurrentTimestamp));
        return isAny;
    }

    protected override bool HandleProjectileHitInSceneObject(TileObjectBase tileObject, ProjectileData projectile)
    {
        var isAny = false;
        foreach (var activator in projectile.BuffActivatorList)
        {
            // The activators stay with the projectile for its whole flight, so targets of an
            // earlier hit must go first.
            activator.TargetPlayerList.Clear();
            activator.TileObjectList.Clear();
            activator.TileObjectList.Add(tileObject);
            isAny |= activator.BeginBuffTask(this, projectile.Owner, null, null);
        }
        if (projectile.ObjectID != PullingObject)
            return isAny;
        // A distance of 6 at speed 12 takes 500 ms.
        var duration = CalcDurationMs(tileObject.Coordinate, projectile.StartCasterCoord, projectile.Speed);
        AppendDisableBuffs(projectile.Owner, projectile.InvokedSkillId, duration.MsToSec(), CurrentTimestamp);
        // If the caster stands on a bubble, the one that arrives bounces on.
        if (tileObject is Bubble && tileObject.Coordinate != projectile.StartCasterCoord && GetTileObject<Bubble>(projectile.StartCasterCoord) != null)
        {
            Events.SendEvent(new ThrowBubbleEventData(new(
                tileObject.UID, Thrower: null, ThrowBubbleEventData.EStatus.kBouncing, CurrentTime + duration.MsToSec(), projectile.ToDir.Opposite(),
                CurrentTimestamp, CirculationCount: 0)));
        }
        // Must follow the bounce check, because the move puts the pulled bubble itself on the
        // caster's cell. Objects other than bubbles stay where they are.
        ProcessGrab(tileObject, projectile.StartCasterCoord, duration, CurrentTimestamp);
        return isAny;
    }

    protected override bool HandleProjectileHitPlayer(Player player, ProjectileData projectile)
    {
        var isAny = false;
        foreach (var activator in projectile.BuffActivatorList)
        {
            activator.TargetPlayerList.Clear();
            activator.TileObjectList.Clear();
            activator.AppendTarget(projectile.Owner, player);
            isAny |= activator.BeginBuffTask(this, projectile.Owner, null, null);
        }
        // A trapped player is pulled even if no activator had an effect; a free one only if at
        // least one did.
        if (projectile.ObjectID != PullingObject || (!isAny && !player.IsInBalloonState))
            return isAny;
        var duration = CalcDurationMs(player.TargetCoord, projectile.StartCasterCoord, projectile.Speed);
        AppendDisableBuffsAndInteraction(projectile.Owner, PullSkill, duration.MsToSec(), CurrentTimestamp);
        ProcessGrab(player, projectile.StartCasterCoord.Center, projectile.StartCasterCoord, duration, CurrentTimestamp, forceHardSnap: false);
        return isAny;
    }
}
