/*
 * Turns what the simulation reports about skills, projectiles and buffs into client messages,
 * appended to the _messages list that the whole class shares. An activated skill opens an effect
 * message through OpenEffect, and OnBuffs adds the affected players to it while it still waits in
 * the list. Two collections carry knowledge to a later event: _catchers until the caught player's
 * next effect, _pulling until the projectile's next change of state. TellButtons isn't driven by
 * events: TellChanges calls it for each player when the tick's messages are taken.
 */
using Kiv.Simulation.Buffs;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Simulation.Projectiles;
using Kiv.Simulation.Skills;
using Kiv.Simulation.World;
using Kiv.Tables.Match;
using Kiv.Tables.Skills;

namespace Kiv.Server;

// The messages about skills, their projectiles and objects, and buffs.
internal sealed partial class VerdictWriter
{
    /// <summary>
    /// The super skill has to stay first, because DescribeBasicSkills drops the first entry.
    /// Told.Skills is built from this array and read with the same index.
    /// </summary>
    private static readonly EInputType[] Buttons = [EInputType.kSuperSkillButton, EInputType.kNormalSkill01Button, EInputType.kNormalSkill02Button];

    private readonly List<ProjectileData> _pulling = [];

    /// <summary>
    /// In tag, caught players cast the skill that transforms them. Maps the UID of a player who is about to cast it to the UID of their
    /// catcher.
    /// </summary>
    private readonly Dictionary<uint, uint> _catchers = [];

    /// <summary>
    /// The message about the skill that acted last in this tick. Its buffs are added to the same message, so that clients draw its cells
    /// only once.
    /// </summary>
    private SCMatchSkillEffectedUsers? _effect;

    public static MatchSkill DescribeSkill(Player player, EInputType button) => DescribeSkill(player, player.GetSkillIdFromInputType(button));

    /// <summary>Describes the skill for clients, with the id 0 if the player doesn't have it.</summary>
    public static MatchSkill DescribeSkill(Player player, int skillId) => player.PlayerSkillStatusInfos.TryGetValue(skillId, out var skill)
        ? new() { skill_id = skillId, cooldown_ms = skill.CanUseAfter.SecToMs(), skill_use_count = skill.UseCount }
        : new();

    public static IEnumerable<MatchSkill> DescribeBasicSkills(Player player) => Buttons.Skip(1).Select(button => DescribeSkill(player, button));

    /// <summary>Describes a projectile in flight, for a client that joined after its launch.</summary>
    public static SCMatchCreateSkillObject DescribeFlight(ProjectileData projectile, uint now) => new()
    {
        id = projectile.Owner.UID, skill_id = projectile.InvokedSkillId, ts = now - projectile.LiftTime.SecToMs(), objects = { DescribeObject(projectile) },
    };

    /// <summary>
    /// Uses the start cell even for a projectile that has flown for a while. DescribeFlight
    /// therefore sets the time back by LiftTime, so that place and time both belong to the launch.
    /// </summary>
    private static PbSkillObject DescribeObject(ProjectileData projectile) =>
        new() { object_id = projectile.UID, position = projectile.StartCoord.ToServer(), direction = projectile.ToDir.ToServer() };

    private static (int SkillId, float ReadyAt) SkillOn(Player player, EInputType button) =>
        player.PlayerSkillStatusInfos.TryGetValue(player.GetSkillIdFromInputType(button), out var skill) ? (skill.SkillId, skill.CanUseAfter) : default;

    private void ListenToSkills()
    {
        On<PreparedSkillEventData>(prepared =>
            _messages.Add(new SCMatchPrepareSkill { id = prepared.CasterUID, skill_id = prepared.SkillId, ts = prepared.Timestamp }));
        On<CastedSkillEventData>(casts => _messages.AddRange(casts.CastedDataList.Select(cast => new SCMatchUseSkill
        {
            id = cast.CasterUID, skill_id = cast.SkillId, level = cast.SkillLevel, target_pos = cast.TargetCoord.ToServer(), ts = cast.Timestamp,
            direction = cast.DirectionType.ToServer(), skill_direction = cast.DirectionType.ToServer(), cooldown_ms = cast.CooltimeMs,
        })));
        // These tasks are the only source that reports every skill which ends early, whatever the cause.
        _core.OnPushViewTask += task =>
        {
            if (task is PlayerViewSkillCancelTask cancel)
                _messages.Add(new SCMatchCancelSkill { id = cancel.UID, ts = Now, skill_ids = { cancel.SkillId } });
        };
        On<SkillActivatedEventData>(skill =>
        {
            var effect = OpenEffect(skill.Caster, skill.SkillId, skill.SkillLevel, skill.TargetCoord);
            effect.direction = skill.Direction.ToServer();
            // A skill that moves its caster changes the player's place, so it starts a new number
            // for the moves. The transformation of a caught player, which OpenEffect marks with
            // origin_user_id, gets none here.
            if (SkillTable.GetTableRow(skill.SkillId).GetSkillMoveToTargetType() != ESkillMoveToTargetType.kNone && !effect.ShouldSerializeorigin_user_id())
                effect.mseq = BeginSequence(skill.Caster);
        });
        On<PlayerTurnedIntoPolymorphEventData>(turned =>
        {
            // Remembers a catcher only if there is one, it isn't the player itself, and the player
            // doesn't have the buff yet. A second catch before the transformation replaces the
            // first.
            if (turned is { Contributor: { } hunter, TargetPlayer.HasPolymorphBuff: false } && hunter != turned.TargetPlayer)
                _catchers[turned.TargetPlayer.UID] = hunter.UID;
        });
        On<BuffsAppliedEventData>(OnBuffs);
        On<AbnormalityCompositionRemovedEventData>(OnBuffsEnded);
        On<PlayerHitWaterAndNotBubbledEventData>(hit =>
        {
            if (hit.TargetPlayer.CanReleasePolymorphFromBurst)
                _messages.Add(new SCMatchUserReleaseSkillBomb { ts = Now, id = hit.TargetPlayer.UID });
        });
        On<ProjectileStateChangeEventData>(OnProjectile);
        On<GrabbedEventData>(OnGrab);
    }

    private SCMatchSkillEffectedUsers OpenEffect(Player caster, int skillId, int level, StCellCoord target)
    {
        _messages.Add(_effect = new() { id = caster.UID, skill_id = skillId, ts = Now, level = level, x = target.X, y = target.Y });
        // Remove reads and deletes the entry in one step, so only the first effect after the catch
        // names the catcher.
        if (_catchers.Remove(caster.UID, out var hunter))
            _effect.origin_user_id = hunter;
        return _effect;
    }

    private void OnBuffs(BuffsAppliedEventData buffs)
    {
        if (buffs.BuffIds.Count == 0)
            return;
        // If the caster is missing or disposed, the affected player stands in, so that the message
        // still has an id.
        var caster = buffs.Caster is { IsDisposed: false } present ? present : buffs.TargetPlayer;
        // Joins the open message only if caster and skill match and it still waits in the list.
        // Take swaps the lists, so an effect from an earlier tick isn't found there; adding to it
        // would change a message already handed out.
        var effect = _effect != null && _effect.id == caster.UID && _effect.skill_id == buffs.SkillId && _messages.Contains(_effect)
            ? _effect
            : OpenEffect(caster, buffs.SkillId, buffs.SkillLevel, buffs.TargetCoord);
        // Sends the direction as well, since the client may have turned the player in the meantime.
        if (ForceMovementBuffTask.IsAmong(buffs.BuffIds))
            effect.direction = buffs.TargetPlayer.Facing.ToServer();
        var group = buffs.Group == EBuffGroupType.kGroup1 ? 1 : 2;
        effect.users.Add(Fill(new SCMatchSkillEffectedUsers.EffectedUser { id = buffs.TargetPlayer.UID }, user => user.buffs,
            buffs.BuffIds.Select(id => new SCMatchSkillEffectedUsers.BuffInfo { buff_id = id, buff_group = group })));
        if (!buffs.WasTrapped && buffs.TargetPlayer.IsInBalloonState)
            TellTrapAfter(effect, buffs.TargetPlayer);
    }

    /// <summary>
    /// Moves the message about a trap behind the one about buffs that the player got before it in the same tick. Otherwise clients would refuse
    /// these buffs, because most can't reach a trapped player.
    /// </summary>
    private void TellTrapAfter(SCMatchSkillEffectedUsers effect, Player player)
    {
        var index = _messages.FindIndex(message => message is SCMatchInBubble trap && trap.object_id == player.UID);
        if (index < 0 || index > _messages.IndexOf(effect))
            return;
        var trap = (SCMatchInBubble)_messages[index];
        _messages.RemoveAt(index);
        // The message now comes after others that may have started higher numbers for the same
        // player. With the trap at 7 and a skill's move at 8, it gets 9, so it isn't behind the
        // messages it has jumped over.
        trap.mseq = BeginSequence(player);
        // The removal has shifted the effect, so its index is looked up again. With the trap at
        // index 2 and the effect at 5, the effect moves to 4 and the trap goes in at 5.
        _messages.Insert(_messages.IndexOf(effect) + 1, trap);
    }

    /// <summary>Clients count how long a buff lasts, but must be notified if it ends early.</summary>
    private void OnBuffsEnded(AbnormalityCompositionRemovedEventData ended)
    {
        var (player, buffs) = (ended.TargetPlayer, ended.AbnormalityContainer);
        // Sends nothing while the player still holds this container, or if no skill is behind the
        // buffs. The check for a positive id also keeps the cast to uint exact.
        if (buffs is { IsForceInvokeNextSkill: true, FromSkillId: > 0 } && !player.AbnormalityContainers.Contains(buffs))
            _messages.Add(new SCMatchCancelSkillEffect { user_id = player.UID, skill_id = (uint)buffs.FromSkillId });
    }

    private void OnProjectile(ProjectileStateChangeEventData change)
    {
        var projectile = change.InvokeProjectileData;
        _pulling.Remove(projectile);
        if (change.ToState != ProjectileStateChangeEventData.ProjectileState.kCreated)
            return;
        if (projectile.ObjectID == ActivateEffectOfSkillSystem.PullingObject)
            _pulling.Add(projectile);
        TellSkillObject(projectile.Owner, projectile.InvokedSkillId, DescribeObject(projectile));
    }

    private void TellSkillObject(Player owner, int skillId, PbSkillObject thing)
    {
        thing.skill_id = skillId;
        // Objects share a message only if it is the last in the list and has the same owner and
        // skill. Three projectiles launched in a row give one message with three objects, while
        // another message between them starts a new one, which keeps the order of events.
        if (_messages is [.., SCMatchCreateSkillObject last] && last.id == owner.UID && last.skill_id == skillId)
            last.objects.Add(thing);
        else
            _messages.Add(new SCMatchCreateSkillObject { id = owner.UID, skill_id = skillId, ts = Now, objects = { thing } });
    }

    private void OnGrab(GrabbedEventData grab)
    {
        // The target is pulled to the cell where the caster stood at launch, so that cell
        // identifies the projectile. If several match, the first in the list is used; if none
        // does, nothing is sent.
        if (_pulling.Find(projectile => projectile.StartCasterCoord == grab.ToCoord) is not { } hook)
            return;
        _messages.Add(new SCMatchGrabEffect
        {
            id = hook.Owner.UID, target_id = grab.Target.UID, skill_id = hook.InvokedSkillId, object_id = hook.UID, ts = grab.EventTimestamp,
            old_x = hook.CurrentPos.X, old_y = hook.CurrentPos.Y, x = grab.ToCoord.Center.X, y = grab.ToCoord.Center.Y,
        });
    }

    private void TellButtons(Player player, Told told)
    {
        var (isSwapped, isRetimed) = (false, false);
        for (var i = 0; i < Buttons.Length; i++)
        {
            var skill = SkillOn(player, Buttons[i]);
            isSwapped |= skill.SkillId != told.Skills[i].SkillId;
            // The pair differs if either part does, so a swap also counts as retimed. If skill 12
            // goes from ready at 30 to ready at 45, only the cooldowns are sent; if skill 15 takes
            // its place, both messages are.
            isRetimed |= skill != told.Skills[i];
            told.Skills[i] = skill;
        }
        if (!isRetimed)
            return;
        var super = DescribeSkill(player, EInputType.kSuperSkillButton);
        if (isSwapped)
            _messages.Add(Fill(new SCMatchChangeSkill { user_id = player.UID, super_skill = super }, news => news.active_skills, DescribeBasicSkills(player)));
        var slots = new QuickSlotInfo { id = player.UID, super_skill = new() { skill_id = super.skill_id, cooltime_expire = super.cooldown_ms } };
        slots.active_items.AddRange(
            DescribeBasicSkills(player).Select(skill => new ActiveItem { item_id = (uint)skill.skill_id, cooltime_expire = skill.cooldown_ms }));
        _messages.Add(new SCMatchNotify { ts = Now, type = MatchNotifyType.MNT_SKILL_COOLTIME, quick_slot_info = { slots } });
    }
}
