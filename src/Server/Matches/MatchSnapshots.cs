/*
 * Turns the state of a running match into what a joining client needs to draw it. Describe fills
 * one PbMatchInfo with the board, the scores and the players, and Recap yields ordinary match
 * messages for the rest, such as flags, monsters and projectiles. Both combine the records of a
 * fresh TakeSnapshot with values read directly from the core. Create the object before the board
 * changes, because it remembers the tiles as they are at that moment. Recap is lazy and reads the
 * match while it is enumerated, so enumerate it before the match moves on.
 */
using Kiv.Simulation.Board;
using Kiv.Simulation.Events;
using Kiv.Simulation.Monsters;
using Kiv.Simulation.Players;
using Kiv.Simulation.Projectiles;
using Kiv.Simulation.Referee;
using Kiv.Simulation.World;
using Kiv.Tables.Characters;
using Kiv.Tables.Match;

namespace Kiv.Server;

/// <summary>Describes the current state of a match for a client that joins it.</summary>
internal sealed class MatchSnapshots(LocalMatch match, MatchOrder order, VerdictWriter verdicts)
{
    /// <summary>
    /// The place and HP of each tile object at construction. Describe compares against these, so
    /// that it sends only objects that have changed.
    /// </summary>
    private readonly Dictionary<uint, (StCellCoord, int)> _asLoaded =
        match.Core.GetTileObjects<TileObject>().ToDictionary(thing => thing.UID, thing => (thing.Coordinate, thing.HP));

    private GameCore Core => match.Core;

    public PbMatchInfo Describe(uint timestamp)
    {
        var snapshot = match.TakeSnapshot();
        // First throws if the snapshot has no score record, so each snapshot must contain one.
        var scores = VerdictWriter.Describe(snapshot.Records.OfType<ScoreInfoEventData>().First());
        var info = new PbMatchInfo { ts = timestamp, game_duration = Core.GameDuration.SecToMs(), score_goal = scores.score_goal };
        if (Core.GameModeConfig.ScoringLifeCount > 0)
            info.scoring_life_count = (uint)Core.GameModeConfig.ScoringLifeCount;
        info.team_score.AddRange(scores.team_score);
        // These players are dead but about to come back. The description of a player needs this to
        // tell them from those who are out for good.
        var returning = snapshot.Records.OfType<RespawnReadyEventData>().Select(ready => ready.TargetPlayer).ToList();
        info.users.AddRange(Core.Players.Select(player => Describe(player, returning.Contains(player))));
        info.destroyed_map_objects.AddRange(snapshot.DestroyedObjects);
        // A block loaded with 2 HP that now has 1 is sent, and so is one that was pushed to
        // another cell. An object that appeared later isn't in the dictionary, so it is compared
        // with the default cell and 0 HP, and normally differs.
        info.map_objects.AddRange(Core.GetTileObjects<TileObject>().Where(thing => _asLoaded.GetValueOrDefault(thing.UID) != (thing.Coordinate, thing.HP))
            .Select(thing => new PbMatchMapObject { object_id = (int)thing.UID, x = thing.Coordinate.X, y = thing.Coordinate.Y, hp = thing.HP }));
        info.items.AddRange(Core.GetTileObjects<ItemObject>().Select(item => VerdictWriter.DescribeItem(item.UID, item.ItemID, item.Coordinate)));
        // A negative item id is sent as 0, because the cast to uint would make it a huge number.
        info.bubbles.AddRange(Core.GetAllBubbles().Select(bubble => new PbMatchInfo.Bubble
        {
            owner_id = (int)bubble.OwnerUID, bubble_id = bubble.UID, position = bubble.Coordinate.ToServer(), bubble = (uint)Math.Max(0, bubble.BubbleItemId),
            power = (uint)bubble.Power, is_remote = bubble.IsRemote, expires = bubble.ExpireGameTime.SecToMs(),
        }));
        info.skill_objects.AddRange(Core.GetTileObjects<SkillTileObject>().Select(thing => new PbSkillObject
        {
            object_id = thing.UID, position = thing.Coordinate.ToServer(), skill_id = thing.InvokedSkillId, owner_id = thing.Owner.UID,
        }));
        // Stays null as long as no shrink is on record.
        info.magneticfield_info = snapshot.Records.Select(verdicts.Describe).OfType<SCMagneticFieldShrink>().FirstOrDefault();
        return info;
    }

    /// <summary>
    /// The parts of the state that have no field in the snapshot. They are sent as the messages that first announced them.
    /// </summary>
    public IEnumerable<object> Recap()
    {
        // Shrinks of the magnetic field are left out because Describe has a field for them. Flags
        // and monsters are wrapped in new events, so that the same writer can turn them into
        // messages.
        var snapshot = match.TakeSnapshot();
        IEnumerable<IKivEventData> records =
        [
            .. snapshot.Records.Where(record => record is not RecvMagneticFieldShrinkEventData),
            .. Core.FlagBases.Where(home => home.FlagCount > 0).Select(home => new FlagBaseStateChangedEventData(home.Coordinate, home.FlagCount, 0, null)),
            .. Core.Players.Where(static player => player.HasFlag).Select(static player => new PlayerFlagStateChangedEventData(player, true)),
            .. Core.Monsters.Where(monster => monster.State != Monster.EMonsterState.kDeath).Select(monster => new SpawnMonsterEventData(monster)),
        ];
        // OfType drops the nulls of records for which the writer has no message.
        foreach (var message in records.Select(verdicts.Describe).OfType<object>().Concat(verdicts.FlyingBubbles))
            yield return message;
        // Projectiles that aren't marked as notified yet are skipped, so the recap repeats only
        // what has been announced.
        foreach (var projectile in Core.ProjectileList.Where(static projectile => projectile.Notified))
            yield return VerdictWriter.DescribeFlight(projectile, Core.CurrentTimestamp);
        // This must follow the loop over the records, which spawns these monsters on the client. A
        // monster can't be shown as trapped before it exists there.
        foreach (var trapped in Core.Monsters.Where(monster => monster.State == Monster.EMonsterState.kLock))
            yield return new SCMatchExplodeBubble { ts = Core.CurrentTimestamp, bubbled_monsters = { trapped.UID } };
        if (snapshot.WaitingItems.Count > 0)
            yield return VerdictWriter.DescribeSpawn(snapshot.WaitingItems, Core.CurrentTimestamp);
        if (Core.EnabledFeverMode)
            yield return new SCMatchNotify { ts = Core.CurrentTimestamp, type = MatchNotifyType.MNT_FEVERMODE };
    }

    private PbMatchUser Describe(Player player, bool isReturning)
    {
        // A player's UID is the slot number. First throws if no seat has that slot.
        var brought = order.Seats.First(seat => seat.Slot == player.UID).Player;
        var user = new PbMatchUser
        {
            slot_index = (int)player.UID, team_id = (uint)player.OriginTeamId, char_grade = brought.CharacterGrade, kill_count = player.KillCount,
            x = player.Position.X, y = player.Position.Y, direction = player.Toward.ToServer(), angle = player.FacingAngle.Value,
            speed = player.SpeedStatLevel, current_speed = player.SpeedLevel, power = player.PowerStatLevel, current_power = player.Power,
            max_bubbles = player.BubbleStatLevel, current_bubbles = player.BubbleStatLevel - player.UsedBubbleCount,
            has_glove = player.CanThrow, has_boots = player.CanKick, has_flag = player.HasFlag, is_dead = player.State is Player.PlayerDeadState,
            max_hp = player.MaxHP, current_hp = player.HP, pet_id = player.PetID ?? 0, bubble_shadow_id = Core.TryUpdateShadowBubbleID(player.UID, 0),
            mseq = player.MoveSequence.GetValueOrDefault(),
        };
        // Someone who is dead and not returning has 0 lives, whatever the player object says. A
        // dead player who is about to return keeps the real count, and a null leaves the field
        // unset.
        if ((user.is_dead && !isReturning ? 0 : player.Life) is { } lives)
            user.life_count = lives;
        if (player.Bounty is { } bounty)
            user.bounty = bounty;
        if (isReturning)
            user.respawn_ts = player.LastReservedRevivalTs;
        if (player.SpeedFixedToMaxExpireTimestamp > 0)
            user.spawn_bonus_ts = player.SpeedFixedToMaxExpireTimestamp;
        if (player.IsSaveBonusActive)
            user.save_bonus_ts = player.SaveBonusExpireTimestamp;
        // This is the time left, not a timestamp, and it doesn't go below 0 if the balloon should
        // have burst already.
        if (player.IsInBalloonState)
            user.bubble_expires_ms = (int)Math.Max(0, player.CapturedTimeInfo.GetTimeLeftInMs(Core.CurrentTimestamp));
        if (player.Riding is not EmptyVehicle)
            user.vehicle_item_id = player.Riding.ItemObjectID;
        // Expired containers may still be in the list, so the time is checked here. Permanent ones
        // pass whatever their expiry says, and buffs without a positive id aren't sent.
        user.buffs.AddRange(
            from container in player.AbnormalityContainers
            where container.IsForeverAbnormality || container.ExpireTimestamp > Core.CurrentTimestamp
            from buff in container.Abnormalities
            where buff.BuffID > 0
            select new PbMatchUser.MatchBuff
            {
                buff_id = buff.BuffID, skill_id = container.FromSkillId,
                buff_started_ms = container.StartTimestamp, buff_expires_ms = container.ExpireTimestamp,
            });
        AddLoadout(user, player, brought);
        return user;
    }

    private static void AddLoadout(PbMatchUser user, Player player, MatchPlayer brought)
    {
        user.super_skill = VerdictWriter.DescribeSkill(player, EInputType.kSuperSkillButton);
        user.active_skills.AddRange(VerdictWriter.DescribeBasicSkills(player));
        // A character without a table row falls back to skill id 0.
        user.character_skill = VerdictWriter.DescribeSkill(player, CharacterTable.GetTableRow(player.CharacterType)?.CharacterSkillId ?? 0);
        user.skill_piece_info.AddRange(brought.SkillLevels?.Select(level => new SkillPieceInfo { skill_id = level.Key, skill_grade = level.Value }) ?? []);
        foreach (var core in player.EquipedCoreDatas)
        {
            user.core_face.Add(new() { core_id = core.CoreId, core_lev = core.CoreLevel });
            // If several cores have the same type, the last one's value is sent for all of them:
            // two cores of one type with 5 and 7 both show 7. FindLast can't fail here, since the
            // core itself matches.
            user.core_info.Add(new() { core_type = (int)core.CoreAbilityType, core_effect = player.EquipedCoreDatas
                .FindLast(other => other.CoreAbilityType == core.CoreAbilityType).AbilityValue });
        }
        foreach (var skill in player.PetSkills?.All ?? [])
        {
            user.pet_skill_use_count.Add(
                new() { skill_id = skill.SkillId, max_use_count = skill.Count, current_use_count = player.PetSkills!.GetUseCount(skill.SkillId) });
        }
    }
}
