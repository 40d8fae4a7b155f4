/*
 * Applies messages about monsters, the magnetic field, bases, zones and warp escapes to the local
 * match. The monster handlers change the match through the core's own methods, while the field,
 * base and zone handlers only translate a message into an event and leave the reaction to its
 * receivers. The snapshot code also calls the shrink handler, so a field that is already shrinking
 * takes the same path as a live one.
 */
using Kiv.Simulation.Events;
using Kiv.Simulation.World;
using Kiv.Tables.Match;

namespace Kiv.Client.Match;

// Handles the server's messages that only some game modes use.
public sealed partial class RemoteGameCore
{
    private void OnMatchSpawnMonster(SCMatchSPawnMonster spawn)
    {
        // Negative uids are dropped before the cast, because a uint can't hold them.
        foreach (var one in spawn.monster_spawn_infos.Where(one => one.uid >= 0))
            SpawnMonster((uint)one.uid, one.monster_type, new(one.pos_x, one.pos_y), (EDirectionType)one.direction, one.move_time);
    }

    private void OnMatchMoveMonster(SCMatchMoveMonster moves)
    {
        foreach (var one in moves.monster_move_infos)
            UpdateMonsterMove((uint)one.uid, (EDirectionType)one.direction, new StCellCoord(one.pos_x, one.pos_y).Center, one.move_time);
    }

    private void OnMatchKillMonster(SCMatchKillMonster kill)
    {
        KillMonster((uint)kill.uid);
        PublishNow(kill.items, EItemDropReason.kMonster);
    }

    private void OnMatchMagneticFieldShrink(SCMagneticFieldShrink field) => Events.SendEvent(new RecvMagneticFieldShrinkEventData(
        field.type, field.curr_bottom_left.ToClient(), field.curr_top_right.ToClient(), field.safe_bottom_left.ToClient(), field.safe_top_right.ToClient(),
        (uint)field.start_timestamp, field.duration.MsToSec()));

    /// <summary>
    /// Entries of unknown players are filtered out first, which is what makes the non-null
    /// assertion on the second lookup hold.
    /// </summary>
    private void OnMatchMagneticFieldStatus(SCMagneticFieldSatus field) => Events.SendEvent(new MagneticFieldStatusEventData(
        [.. field.status.Where(one => IsPlayerExists((uint)one.user_id)).Select(one => KeyValuePair.Create(GetPlayerByUID((uint)one.user_id)!, one.status))]));

    private void OnMatchNotifyBasements(SCMatchNotifyBasements homes)
    {
        var scorer = homes.ShouldSerializestacked_user() ? GetPlayerByUID(homes.stacked_user) : null;
        foreach (var home in homes.basement_infos)
            Events.SendEvent(new FlagBaseStateChangeReqEventData(scorer, new(home.x, home.y), home.stack));
    }

    private void OnMatchNotifyDominionBase(SCMatchNotifyDominionBase zones)
    {
        // Without DominionInfo the comparison with null is false, so no zone passes. With 3 zones,
        // only the indexes 0 to 2 do.
        foreach (var zone in zones.base_infos.Where(zone => zone.base_index >= 0 && zone.base_index < DominionInfo?.Zones.Count))
            Events.SendEvent(new ZoneStateEventData(zone.base_index, zone.seize_team, zone.charging_team, (uint)zone.charging_time));
    }

    private void OnMatchZombieEnterWarp(SCMatchZombieEnterWarp escape)
    {
        if (RoleOf(escape.user_id) is not { } role)
            return;
        // An escaped player leaves play the same way as one who is permanently dead.
        role.SetPlayerInitiallyDead(isPermanentDeath: true);
        Events.SendEvent(new ZombieWarpPlayerEscapedEventData(role.Self));
    }
}
