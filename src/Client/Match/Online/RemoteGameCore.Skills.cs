/*
 * Applies the server's decisions about skills: casts, cooldowns, effects, projectiles, changed
 * skills and grabs. The server decides the outcome, so the handlers look up the player and, where
 * needed, the skill, skip what they can't find, and then change the player or send an event.
 * Cooldowns reach the player as points in match time, converted from milliseconds to seconds where
 * a method needs that. Handlers that move or affect players also update the move sequence or the
 * move time, which the receiving code uses to ignore outdated positions. The snapshot code shares
 * the rule for which skill takes the super skill button.
 */
using System.Numerics;
using Kiv.Simulation.Bubbles;
using Kiv.Simulation.Buffs;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Simulation.Skills;
using Kiv.Simulation.World;
using Kiv.Tables.Match;
using Kiv.Tables.Skills;

namespace Kiv.Client.Match;

// Handles the server's messages about skills.
public sealed partial class RemoteGameCore
{
    /// <summary>
    /// Last resort for the speed of a grab, used when neither the projectile nor the skill's table
    /// row gives one.
    /// </summary>
    private const float DefaultPullSpeed = 10;
    private const int NoSkill = -1;

    /// <summary>
    /// In seconds. A projectile that has flown longer than this, for example because the user joined late, appears at its current position.
    /// All others appear at their start.
    /// </summary>
    private const float LateFlight = 0.25f;

    /// <summary>
    /// The times are the moments at which the cooldowns end, not their lengths. An unknown player
    /// is simply skipped, so callers can pass the result of a lookup directly.
    /// </summary>
    internal static void UpdatePlayerSkillColltimeInfo(Player? player, List<ActiveItem> activeItems, SuperSkillInfo? superSkill)
    {
        foreach (var item in activeItems)
            player?.ApplySkillCooltimeExpires((int)item.item_id, item.cooltime_expire.MsToSec());
        if (superSkill?.ShouldSerializecooltime_expire() == true)
            player?.ApplySkillCooltimeExpires(superSkill.skill_id, superSkill.cooltime_expire.MsToSec());
    }

    private void HandleMatchNotify(SCMatchNotify notice)
    {
        foreach (var slots in notice.quick_slot_info)
            UpdatePlayerSkillColltimeInfo(GetPlayerByUID(slots.id), slots.active_items, slots.super_skill);
        if (notice.type == MatchNotifyType.MNT_FEVERMODE)
            SetFeverModeOn();
    }

    private void OnMatchUseSkill(SCMatchUseSkill cast)
    {
        var isSuccess = cast.result == ErrorCode.EC_OK;
        // The event is sent for refused casts too, with isSuccess set to false, so receivers have
        // to check that flag. A missing level counts as 1 and a missing direction as kNone.
        Events.SendEvent(new CastedSkillEventData([new(
            cast.id, cast.skill_id, cast.ShouldSerializelevel() ? cast.level : 1, cast.target_pos?.ToClient() ?? default,
            cast.ShouldSerializedirection() ? cast.skill_direction.ToClient() : EDirectionType.kNone, cast.ts, cast.cooldown_ms, isSuccess)]));
        if (!isSuccess || !cast.ShouldSerializecooldown_ms())
            return;
        // Here the message contains a length, so the end is calculated from the time of the cast:
        // 60000 + 8000 gives 68000 ms. The time the message spent on its way therefore doesn't
        // prolong the cooldown.
        GetPlayerByUID(cast.id)?.ProcessUsedSkill(cast.skill_id, cast.ts + cast.cooldown_ms);
        Events.SendEvent(new UseSkillEventData(cast.id, cast.skill_id));
    }

    /// <summary>
    /// Ends the buffs of a skill earlier than planned. If another skill follows, the server sends a separate message for it.
    /// </summary>
    private void OnMatchCancelSkillEffect(SCMatchCancelSkillEffect ended)
    {
        if (!ended.ShouldSerializeskill_id() || !ended.ShouldSerializeuser_id() || GetPlayerByUID(ended.user_id) is not { } player)
            return;
        // A forced movement is ended separately and before the general removal, and only if this
        // skill started it. A movement from another skill goes on.
        if (player.FindAbnormality(EBuffType.kForceMovement) is ForceMovementBuffTask run && run.InvokedSkillId == ended.skill_id)
            run.EndByServer(player);
        player.RemoveAllAbnormalityFromSkill((int)ended.skill_id);
    }

    private void OnMatchSkillEffectedUsers(SCMatchSkillEffectedUsers effect)
    {
        if (GetPlayerByUID(effect.ShouldSerializeorigin_user_id() ? effect.origin_user_id : effect.id) is not { } caster
            || SkillTable.GetTableRow(effect.skill_id) == null)
            return;
        // From now on, IsInSequence rejects UDP moves with another sequence number, so a late
        // packet can't put the caster back to a position from before the effect.
        if (effect.ShouldSerializemseq())
            caster.MoveSequence = effect.mseq;
        // Regroups the buffs from a list per user into buff group, then user, then buff ids. If
        // user 3 gets buff 10 in group 1 and buff 11 in group 2, the result is kGroup1: 3 to [10]
        // and kGroup2: 3 to [11]. Any group number other than 1 ends up in kGroup2.
        var buffs = effect.users.SelectMany(user => user.buffs, (user, buff) => (user.id, buff))
            .GroupBy(one => one.buff.buff_group == 1 ? EBuffGroupType.kGroup1 : EBuffGroupType.kGroup2)
            .ToDictionary(group => group.Key,
                group => group.GroupBy(one => one.id, one => one.buff.buff_id).ToDictionary(ids => ids.Key, ids => ids.ToArray()));
        foreach (var user in effect.users)
            UpdatePlayerSkillColltimeInfo(GetPlayerByUID(user.id), user.active_items, user.super_skill);
        // Both coordinates must be present; otherwise the target is the default cell.
        var target = effect.ShouldSerializex() && effect.ShouldSerializey() ? new StCellCoord(effect.x, effect.y) : default;
        Events.SendEvent(new EffectOfSkillFromServerEventData(
            caster.UID, effect.skill_id, effect.ShouldSerializelevel() ? effect.level : 1, effect.direction.ToClient(), target, buffs, effect.ts));
    }

    private void OnMatchCreateSkillObject(SCMatchCreateSkillObject made)
    {
        if (GetPlayerByUID(made.id) is not { } caster || SkillTable.GetTableRow(made.skill_id) is not { } skill
            || SkillObjectTable.GetTableRow(skill.ObjectID) == null)
            return;
        // Calculated as long, because the server's time can be ahead of the local one. With 5000
        // here and 5100 in the message, the age is -0.1 s instead of a huge unsigned number, and
        // the projectile appears at its start.
        var age = ((long)CurrentTimestamp - made.ts).MsToSec();
        // Sorts the objects of each direction by how far along that direction they lie, so the
        // rearmost comes first. For a direction vector of (1, 0) that means by rising x. Objects
        // without a direction use the caster's, and those without a position are left out.
        var inOrder = made.objects.Where(thing => thing.position != null)
            .GroupBy(thing => thing.ShouldSerializedirection() ? thing.direction.ToClient() : caster.Facing)
            .SelectMany(line => line.OrderBy(thing => Vector2.Dot(thing.position.ToClient().Center, line.Key.ToVector2())).Select(thing => (thing, line.Key)));
        // The index runs on across all directions; it doesn't restart for each line.
        foreach (var (index, (thing, direction)) in inOrder.Index())
        {
            var area = new ScopeAreaData(this);
            area.Add(thing.position.ToClient());
            var effect = new EffectOfSkillEventData(caster.UID, skill.ID, 1, thing.position.ToClient(), area);
            PerformProjectileOrInstalledObject(new()
            {
                UID = thing.object_id, Owner = caster, FromCoord = effect.TargetCoord, ToDir = direction, SkillData = skill,
                BuffActivatorList = [BuffActivator.Create(this, caster, skill, effect, EBuffGroupType.kGroup1)],
                CurrentIndex = index, MaxIndex = made.objects.Count, InvokeTimestamp = made.ts,
                FlownSec = age > LateFlight ? age : 0,
            });
        }
    }

    private void HandleMatchChangeSkill(SCMatchChangeSkill change)
    {
        if (change.result != ErrorCode.EC_OK || GetPlayerByUID(change.user_id) is not { } player)
            return;
        // The super skill is set first, so that a skill from a trap or a vehicle can then replace
        // it on the same button.
        Change(EInputType.kSuperSkillButton, change.super_skill);
        if (change.override_skill is { } lent && TakesSuperSkillButton(player, lent.skill_id))
            Change(EInputType.kSuperSkillButton, lent);
        // A missing entry gives null, and Change then leaves the button as it is.
        Change(EInputType.kNormalSkill01Button, change.active_skills.ElementAtOrDefault(0));
        Change(EInputType.kNormalSkill02Button, change.active_skills.ElementAtOrDefault(1));

        // A negative id from the button counts as 0, so a skill with id 0 in the message doesn't
        // trigger a change on a button without a skill.
        void Change(EInputType button, MatchSkill? skill)
        {
            var type = button == EInputType.kSuperSkillButton ? ESkillClassType.kSuperSkill : ESkillClassType.kNormalSkill;
            if (skill == null)
                return;
            // The skill of a vehicle has already left the button here, but it still counts as the player's super skill.
            if (skill.skill_id != Math.Max(0, player.GetSkillIdFromInputType(button))
                || (type == ESkillClassType.kSuperSkill && skill.skill_id != player.SuperSkillId))
                ChangePlayerSkill(player, button, type, skill.skill_id, skill.cooldown_ms, skill.skill_use_count);
        }
    }

    /// <summary>
    /// Whether a skill from a trap or a vehicle replaces the super skill on the button. Some of these skills don't, because they trigger by
    /// themselves.
    /// </summary>
    private bool TakesSuperSkillButton(Player player, int skillId)
    {
        var row = SkillTable.GetTableRow(skillId);
        if (row.GetSkillClassType() != ESkillClassType.kVehicleSkill)
            return row.GetSkillClassType() == ESkillClassType.kInstalledObjectSkill;
        if (IngameItemTable.Get()?.Rows.FirstOrDefault(item => item.PassiveSkillID == skillId) is not { } ride)
            return false;
        if (ride.ConditionType < 0)
            return row.GetSkillActiveType() == ESkillActiveType.kActive;
        // This method is more than a query: a vehicle skill with a condition is registered here
        // with its checker and added to the player, but stays off the button. Each call repeats
        // that, so call it once per skill received.
        Events.SendEvent(new AdditionalPassiveSkillCheckerEventData(player, skillId, (EPassiveSkillConditionType)ride.ConditionType, ride.ConditionParam));
        player.AddPlayerSkillStatusInfo(skillId, isChangeSuperSkill: false);
        return false;
    }

    private void HandleMatchGrabEffect(SCMatchGrabEffect grab)
    {
        var (from, to) = (new Vector2(grab.old_x, grab.old_y), new Vector2(grab.x, grab.y));
        // Equal positions mean that nothing was pulled, so the projectile stays and nobody is
        // disabled.
        if (from == to || GetPlayerByUID(grab.id) is not { } grabber)
            return;
        // Removed before the pull starts, but kept in a variable, because its speed determines the
        // duration. It is null if no such projectile exists here.
        var hook = RemoveProjectile(grab.object_id);
        var duration = CalcDurationMs(new(from), new(to), hook?.Speed ?? SkillTable.GetTableRow(grab.skill_id)?.ObjectSpeed ?? DefaultPullSpeed);
        // The grabber can't act for exactly as long as the pull lasts.
        AppendDisableBuffsAndInteraction(grabber, NoSkill, duration.MsToSec(), grab.ts);
        // The target id can belong to a bubble or to a player, and bubbles are tried first. For a
        // player, RoleOf also stores the time of the grab, so that older moves don't undo the
        // pull.
        if (GetTileObject<Bubble>(grab.target_id) is { } bubble)
        {
            ProcessGrab(bubble, new(to), duration, grab.ts);
            hook?.CheckedTileObjectList.Add(bubble);
        }
        else if (RoleOf(grab.target_id, grab.ts) is { } pulled)
        {
            ProcessGrab(pulled.Self, to, new(to), duration, grab.ts, forceHardSnap: true);
            hook?.CheckedPlayerList.Add(pulled.Self);
        }
    }
}
