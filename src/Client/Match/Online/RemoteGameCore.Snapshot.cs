/*
 * Builds a running match from a map and the server's snapshot. Create loads the map, Configure
 * derives the settings, and SetUp initialises the core, creates the players and then patches the
 * board. The order matters: players must exist before bubbles, skill objects and buffs look up
 * their owners, and the dead are marked only after everything else has been applied. The Apply
 * overloads each transfer one kind of snapshot entry, with times taken relative to the snapshot or
 * the current match time. Trapped players are handled by a separate method, which restores their
 * buffs once the trap has taken effect.
 */
using System.Numerics;
using System.Text.Json;
using Kiv.Simulation.Board;
using Kiv.Simulation.Bubbles;
using Kiv.Simulation.Buffs;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Simulation.Referee;
using Kiv.Simulation.World;
using Kiv.Tables.Economy.Growth;
using Kiv.Tables.Match;
using Kiv.Tables.Skills;

namespace Kiv.Client.Match;

/// <summary>
/// Sent during SetUp when the board has been patched but dead players haven't been marked yet, so
/// receivers should read deaths from the message.
/// </summary>
public sealed record InitDataPublishedEventData(SCMatchInitData InitDataToken) : IKivEventData;

// Creates a match from a map and a snapshot of the server, ready to start.
public sealed partial class RemoteGameCore
{
    /// <summary>
    /// Creates the core. Afterwards, call <see cref="SubscribeSessionMessagesFrom"/> and <see cref="SetUp"/>, set the time of the first
    /// ping, and start the match.
    /// </summary>
    public static RemoteGameCore Create(string mapJson, InGameConfigTable constants, int mapId)
    {
        var core = new RemoteGameCore(new() { Log = static (message, error) => Debug.LogError($"{message}: {error}") });
        // The document is disposed on return, and its elements can't be read after that. LoadMap
        // therefore has to copy whatever it wants to keep.
        using var map = JsonDocument.Parse(mapJson);
        core.LoadMap(map.RootElement, constants, mapId);
        return core;
    }

    /// <param name="skillSpeeds">The ids of the skill speeds that were chosen in a custom room.</param>
    public static StInitializerConfigure Configure(GameMode mode, SCMatchInitData initData, (int SuperSkill, int BasicSkill)? skillSpeeds = null)
    {
        // The scoring depends on the number of users in the snapshot as well as on the mode.
        var configure = StInitializerConfigure.Default with
        {
            GameDuration = initData.match_snapshot.game_duration.MsToSec(),
            GameType = mode.ToGameType(),
            CurrentGameMode = mode,
            ScoringMatchType = ModeRules.Get(mode, initData.match_snapshot.users.Count).MatchType,
        };
        return skillSpeeds is { } speeds ? configure.Apply(speeds.SuperSkill, speeds.BasicSkill) : configure;
    }

    /// <summary>
    /// Initialises the core, adds the players and sets the board to the state in the snapshot. At first, all players are controlled by
    /// other clients.
    /// </summary>
    /// <param name="characterOf">Returns the character of the player in a slot.</param>
    /// <param name="mySlot">The slot of the user's player, or -1 for a spectator.</param>
    /// <param name="asStartWithNeutralState">True to skip the half second in which the players appear. It is always skipped in a match that
    /// is already running.</param>
    public void SetUp(StInitializerConfigure configure, SCMatchInitData initData, Func<int, int> characterOf, int mySlot, bool asStartWithNeutralState = false)
    {
        Initialize(configure);
        // A mode without a table row has no intro, so play starts at 0.
        PlayStart = (GameModesTable.GetTableRow((int)CurrentGameMode)?.IntroDurationInMs ?? 0).MsToSec();
        var users = initData.match_snapshot.users;
        foreach (var user in users)
            CreatePlayer(user, characterOf(user.slot_index), user.slot_index == mySlot, asStartWithNeutralState || initData.started);
        // Falls back to 0 if the snapshot has no users.
        SetFirstPlayerUID(Players.FirstOrDefault()?.UID ?? 0);
        AliveUserCount = (uint)users.Count(user => !user.is_dead);
        Events.SendEvent(new AliveUserCountEventData(AliveUserCount));
        PatchFromInitDataToken(initData.match_snapshot);
        Events.SendEvent(new InitDataPublishedEventData(initData));
        // Death is permanent only if the server sent a life count below 1. With 2 lives left, or
        // with no count at all, the player may still return.
        foreach (var user in users.Where(user => user.is_dead))
            RoleOf((uint)user.slot_index)!.SetPlayerInitiallyDead(user.ShouldSerializelife_count() && user.life_count < 1);
    }

    private void CreatePlayer(PbMatchUser user, int character, bool isMe, bool isNeutral)
    {
        // Optional fields become null when the server didn't send them, which keeps "not sent"
        // apart from 0. The pet's remaining uses are the maximum minus the used ones, so 3 and 1
        // leave 2. Repeated skill pieces are reduced to the first, because ToDictionary throws on
        // a duplicate key.
        var player = CreatePlayerAt<RemotePlayerRole>(new()
        {
            UID = (uint)user.slot_index, Team = (int)user.team_id, StartingCoordinate = new(new Vector2(user.x, user.y)), AsMe = isMe,
            CharacterType = character, CharacterGrade = user.char_grade, AsStartWithNeutralState = isNeutral,
            MaxHP = user.max_hp, InitialHP = user.current_hp, EscapedHP = 0, HasFlag = user.has_flag,
            Life = user.ShouldSerializelife_count() ? user.life_count : null,
            Bounty = user.ShouldSerializebounty() ? user.bounty : null,
            PetID = user.pet_id != 0 ? (int)user.pet_id : null,
            PetSkillCountMax = user.pet_skill_use_count.Sum(skill => skill.max_use_count),
            PetSkillCountLeft = user.pet_skill_use_count.Sum(skill => skill.max_use_count - skill.current_use_count),
            EquipedCoreDataList = [.. GetCores(user)],
            SkillLevelMap = user.skill_piece_info.DistinctBy(piece => piece.skill_id).ToDictionary(piece => piece.skill_id, piece => piece.skill_grade),
        });
        // Missing skills are replaced by empty messages, so that the ids, cooldowns and counts
        // below can be read without null checks.
        var (super, own) = (user.super_skill ?? new(), user.character_skill ?? new());
        // While the player rides, the cooldown and use count of the super skill button come from
        // the vehicle's skill, although the super skill itself keeps its own id.
        var ridden = user.vehicle_skill ?? super;
        var first = user.active_skills.ElementAtOrDefault(0) ?? new();
        var second = user.active_skills.ElementAtOrDefault(1) ?? new();
        SetupPlayerSkills(player, new(super.skill_id, first.skill_id, second.skill_id, own.skill_id)
        {
            CooltimeSpecified = true,
            SuperSkillLeadtimeInSec = ridden.cooldown_ms.MsToSec(), SuperSkillUseCount = ridden.skill_use_count,
            BasicSkill1LeadtimeInSec = first.cooldown_ms.MsToSec(), BasicSkillId01UseCount = first.skill_use_count,
            BasicSkill2LeadtimeInSec = second.cooldown_ms.MsToSec(), BasicSkillId02UseCount = second.skill_use_count,
            CharacterSkillLeadtimeInSec = own.cooldown_ms.MsToSec(), CharacterSkillUseCount = own.skill_use_count,
        });
        // Done after the normal setup, because the vehicle's skill replaces the super skill that
        // was just put on the button. Its cooldown is then applied under its own id.
        if (user.vehicle_skill != null && TakesSuperSkillButton(player, ridden.skill_id))
        {
            player.AddPlayerSkillStatusInfo(ridden.skill_id, isChangeSuperSkill: true);
            player.ApplySkillCooltimeExpires(ridden.skill_id, ridden.cooldown_ms.MsToSec());
        }
    }

    /// <summary>
    /// Returns the cores that a user has equipped. If the server sends several effects for one type of core, the first one counts.
    /// If it sends only an effect, the core and its level are found by that.
    /// </summary>
    private static IEnumerable<StEquipedCoreData> GetCores(PbMatchUser user)
    {
        // Runs parallel to core_face: types[i] belongs to core_face[i]. An unknown core gets type
        // 0.
        var types = user.core_face.ConvertAll(static face => CoreTable.GetTableRow(face.core_id)?.AbilityType ?? 0);
        foreach (var (index, face) in user.core_face.Index())
        {
            // An effect is a factor, so 1 means no change if the server sent none for this type.
            var effect = user.core_info.Find(info => info.core_type == types[index])?.core_effect ?? 1;
            yield return new(face.core_id, face.core_lev, (ECoreAbilityType)types[index], effect);
        }
        // Only types that no equipped core has covered are left here, so no type is returned from
        // both loops.
        foreach (var info in user.core_info.DistinctBy(static info => info.core_type).Where(info => !types.Contains(info.core_type)))
        {
            var (type, effect) = (info.core_type, info.core_effect);
            var row = CoreTable.Get()?.Rows.FirstOrDefault(row => row.AbilityType == type);
            // Turns the factor into a whole percentage: both 1.1 and 0.9 give 10. Rounding to
            // three decimals comes first, because 1.1 - 1 is slightly more than 0.1 in floating
            // point and would otherwise be raised to 11.
            var percent = (int)Math.Ceiling(Math.Round(Math.Abs(effect - 1) * 100, 3));
            // The level is the position of the percentage in the row's values, counted from 1. In
            // [5, 10, 15], 10 gives level 2. A percentage that isn't found gives -1 and thus level
            // 1.
            yield return new(row?.ID ?? 0, Math.Max(0, Array.IndexOf(row?.AbilityValue ?? [], percent)) + 1, (ECoreAbilityType)type, effect);
        }
    }

    private void PatchFromInitDataToken(PbMatchInfo snapshot)
    {
        // Destroyed objects go first, so that their cells are free before items, moved objects and
        // bubbles are placed. Ids that the map doesn't have are skipped.
        foreach (var uid in snapshot.destroyed_map_objects)
        {
            if (TryGetTileObject(uid, out var gone))
                RemoveObjectFromTile(TileAt(gone.Coordinate), gone, isRemoveInMatch: true);
        }
        PublishNow(snapshot.items, EItemDropReason.kUnboxed);
        snapshot.map_objects.ForEach(Apply);
        snapshot.skill_objects.ForEach(Apply);
        snapshot.bubbles.ForEach(Apply);
        // Users come last, after the board is complete, and their buffs are timed from the moment
        // of the snapshot.
        foreach (var user in snapshot.users)
            Apply(user, snapshot.ts);
        if (snapshot.magneticfield_info != null)
            OnMatchMagneticFieldShrink(snapshot.magneticfield_info);
    }

    private void Apply(PbMatchMapObject moved)
    {
        // Nothing is removed unless both the object and its new tile exist, so an object can't get
        // lost halfway through the move.
        if (GetTileObject<TileObject>((uint)moved.object_id) is not { } thing || TileAt(new(moved.x, moved.y)) is not { } tile)
            return;
        // The object is only being moved, so unlike a destroyed one it isn't reported as removed
        // in the match.
        RemoveObjectFromTile(TileAt(thing.Coordinate), thing, isRemoveInMatch: false);
        // The view draws cracks on a box that was hit.
        if (moved.hp < thing.HP)
            InvokeTileObjectChange(thing, ETileObjectChange.kBurst, CurrentTimestamp);
        // Set after the comparison above, which needs the old value.
        thing.HP = moved.hp;
        AddObjectIntoTile(tile, thing);
    }

    private void Apply(PbSkillObject thing)
    {
        // If the owner is missing or unknown, the user's own player or the first one stands in,
        // because a skill object needs an owner. Without any players the object is skipped.
        var owner = (thing.ShouldSerializeowner_id() ? GetPlayerByUID(thing.owner_id) : null) ?? GetMyPlayerOrFirstPlayer();
        if (SkillTable.GetTableRow(thing.skill_id) is not { } skill || owner == null)
            return;
        // The object starts at the current time, without any flown time and without buff
        // activators.
        PerformProjectileOrInstalledObject(new()
        {
            UID = thing.object_id, Owner = owner, FromCoord = thing.position.ToClient(), ToDir = thing.direction.ToClient(), BuffActivatorList = [],
            SkillData = skill, MaxIndex = 1, InvokeTimestamp = CurrentTimestamp,
        });
    }

    private void Apply(PbMatchInfo.Bubble lying)
    {
        // Add returns false for an id that was used before, so a bubble is placed only once. The
        // tile is checked first, so a bubble without a tile doesn't use up its id.
        if (TileAt(lying.position.ToClient()) is not { } tile || !_usedBubbleUIDs.Add(lying.bubble_id))
            return;
        var fuse = GetBubbleExplodeTime().SecToMs();
        // Without an end time from the server, the bubble gets a full fuse from now on.
        var expires = lying.ShouldSerializeexpires() ? lying.expires : CurrentTimestamp + fuse;
        var team = GetPlayerByUID((uint)lying.owner_id)?.Team ?? INVALID_TEAM_ID;
        // The creation time is the end minus the fuse: 10000 - 3000 gives 7000. If the bubble ends
        // at 2000, Math.Max makes the result 0 instead of letting it fall below.
        var bubble = Bubble.Create(this, new()
        {
            Coordinate = tile.Coordinate, BubbleItemId = (int)lying.bubble, Power = (int)lying.power, RemoteUID = lying.bubble_id,
            CreatedTimestamp = Math.Max(expires, fuse) - fuse, ExpireGameTime = expires.MsToSec(), OwnerUID = (uint)lying.owner_id, Team = team,
        });
        PerformPlaceBubble(tile, bubble, CurrentTimestamp);
    }

    private void Apply(PbMatchUser user, uint timestamp)
    {
        // Relies on SetUp, which has created a player for each user of the snapshot before this
        // runs.
        var player = GetPlayerByUID((uint)user.slot_index)!;
        TryUpdateShadowBubbleID(player.UID, user.bubble_shadow_id);
        (player.KillCount, player.LastReservedRevivalTs) = (user.kill_count, user.respawn_ts);
        // Must match the server's number, or IsInSequence would reject the player's UDP moves.
        if (user.ShouldSerializemseq())
            player.MoveSequence = user.mseq;
        if (user.ShouldSerializevehicle_item_id())
        {
            player.SetVehicle(Vehicle.Create(ItemObject.GetVehicleID(user.vehicle_item_id), user.vehicle_item_id, invokedSkillId: 0));
            player.ApplyVehicle();
        }
        // Runs after the vehicle has been applied, so the levels from the snapshot have the last
        // word.
        Apply(player, user, user.buffs, timestamp);
        // The server sends how many bubbles are left, while the player counts those in use: 5
        // allowed and 3 left gives 2.
        player.UsedBubbleCount = user.max_bubbles - user.current_bubbles;
        player.CanThrow = user.has_glove;
        player.CanKick = user.has_boots;
        if (user.ShouldSerializespawn_bonus_ts())
            player.ApplySpawnBuffs(user.spawn_bonus_ts);
        if (user.ShouldSerializesave_bonus_ts())
            player.ApplySaveBonus(user.save_bonus_ts);
    }

    /// <summary>
    /// The buffs are a separate parameter because the code for trapped players passes only those
    /// that have to be restored.
    /// </summary>
    private void Apply(Player player, PbMatchUser user, IEnumerable<PbMatchUser.MatchBuff> buffs, uint timestamp)
    {
        foreach (var buff in buffs)
            Apply(player, buff, timestamp);
        // These values are set after the buffs, because a buff that permanently raises a level is already included in them.
        player.BubbleLevel = user.max_bubbles;
        player.Power = user.power;
        player.SpeedLevel = user.speed;
    }

    /// <summary>Adds a buff to a player. An end time of 0 means that the buff doesn't end.</summary>
    private void Apply(Player player, PbMatchUser.MatchBuff buff, uint timestamp)
    {
        if (BuffTaskFactory.Create(buff.buff_id) is not { } task)
            return;
        // The remaining time is measured from the snapshot: an end at 12000 in a snapshot of 9000
        // leaves 3 s. A buff that is already over gets 0, not a negative time, because -1 stands
        // for a buff without an end. The cast to long prevents an unsigned wrap.
        var left = buff.buff_expires_ms == 0 ? -1 : Math.Max(0, (long)buff.buff_expires_ms - timestamp).MsToSec();
        var skill = buff.ShouldSerializeskill_id() ? buff.skill_id : NoSkill;
        var row = SkillTable.GetTableRow(skill);
        // A skill can have two lists of buffs, each with its own goodness. A buff that isn't in
        // the second list uses the first value, and one without a known skill uses 0.
        var goodness = (EBuffGoodness)((row?.BuffID02.Contains(buff.buff_id) == true ? row.BuffGoodness02 : row?.BuffGoodness01) ?? 0);
        var container = new AbnormalityContainer(this, skill, 0, goodness, default, NoSkill, left, timestamp)
        {
            StartTimestamp = buff.ShouldSerializebuff_started_ms() ? buff.buff_started_ms : timestamp,
        };
        // The buff is activated on the player before its container is added to the player's list.
        task.ActiveToTarget(new(this, player, skill, default, null), player);
        container.AddAbnormality(player, task, timestamp);
        player.AddAbnormalityContainer(container);
    }

    /// <summary>
    /// Puts players who were trapped at the time of the snapshot back into their balloons. Needs
    /// players that have been created already; does nothing if the snapshot is null.
    /// </summary>
    private void TrapAsInSnapshot(PbMatchInfo? snapshot)
    {
        foreach (var user in snapshot?.users.Where(user => user.ShouldSerializebubble_expires_ms()) ?? [])
        {
            if (RoleOf((uint)user.slot_index) is not { } role)
                continue;
            // Here bubble_expires_ms is a remaining time, so it is added to the time of the
            // snapshot: 60000 + 4000 ends the trap at 64000.
            role.ProcessToInBalloon(new(user.x, user.y), snapshot!.ts, snapshot.ts + (ulong)user.bubble_expires_ms);
            role.Self.OnPlayerStateChanged += GiveBack;

            // The trap ends most buffs, but the player got those of the snapshot after it.
            void GiveBack(Player.PlayerState state)
            {
                // Unsubscribes on the first change of state, whichever it is, so the buffs are
                // given back at most once.
                role.Self.OnPlayerStateChanged -= GiveBack;
                // Buffs that survived the trap are left out, as they would otherwise be applied
                // twice. The same call also sets the bubble, power and speed levels again.
                if (state is Player.PlayerInBalloonState)
                    Apply(role.Self, user, user.buffs.Where(buff => !role.Self.AbnormalityContainers.Exists(
                        container => container.Abnormalities.Any(one => one.BuffID == buff.buff_id))), snapshot.ts);
            }
        }
    }
}
