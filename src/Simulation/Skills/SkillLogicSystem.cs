namespace Kiv.Simulation.Skills;

/// <summary>The judge of skills in a match without a server. It allows every request in the tick in which it arrives.</summary>
public sealed class SkillLogicSystem(GameCore core) : GameSystem(core)
{
    private readonly Queue<PrepareSkillEventData> _prepares = new();
    private readonly Queue<CastSkillEventData> _casts = new();
    private readonly Queue<CancelSkillEventData> _cancels = new();
    // If a skill gives the player a vehicle, its cooldown starts only at the end of the ride. This is a list of such rides.
    private readonly Dictionary<(uint Player, int VehicleItem), int> _rides = [];

    public override ESystemOrder Order => ESystemOrder.kSkillInputLogicSystem;

    public override void Initailize()
    {
        Listen<PrepareSkillEventData>(_prepares.Enqueue);
        Listen<CastSkillEventData>(_casts.Enqueue);
        Listen<CancelSkillEventData>(_cancels.Enqueue);
        Listen<RideOffVehicleEventData>(OnRideOff);
    }

    public override void PreUpdate(float timeDelta)
    {
        while (_prepares.TryDequeue(out var prepare))
            Core.Events.SendEvent(new PreparedSkillEventData(prepare.Skill.Owner.UID, prepare.Skill.Param.InitialSkillId, Core.CurrentTimestamp, true));
        if (_casts.Count > 0)
            GrantCasts();
        while (_cancels.TryDequeue(out var cancel))
            Core.Events.SendEvent(new CanceledSkillEventData(cancel.CasterUID, [cancel.SkillId]));
    }

    private void GrantCasts()
    {
        List<CastedSkillEventData.StData> granted = [];
        while (_casts.TryDequeue(out var cast))
        {
            var (player, row) = (cast.Skill.Owner, cast.Skill.Row);
            // The player may have left in this tick, for example by changing their character in a training.
            if (player.CoreLogic == null)
                continue;
            var skillId = player.GetInitialSkillId(row.ID);
            var vehicleItem = GetVehicleItemOfCaster(row);
            if (vehicleItem > 0)
                _rides[(player.UID, vehicleItem)] = skillId;
            var cooltime = vehicleItem > 0 || row.RemoteActive ? 0 : player.GetNextCoolTimeMs(skillId);
            granted.Add(new(
                player.UID, skillId, cast.SkillLevel, cast.TargetCoord, cast.DirectionType, Core.CurrentTimestamp, cooltime, IsSuccess: true));
        }
        if (granted.Count > 0)
            Core.Events.SendEvent(new CastedSkillEventData(granted));
    }

    /// <summary>Returns 0 if the skill doesn't give the caster a vehicle.</summary>
    private static int GetVehicleItemOfCaster(SkillTable.SkillData row)
    {
        var item = ReachesCaster(row.GetSkillEnemyType01()) ? Find(row.BuffID01) : 0;
        return item == 0 && ReachesCaster(row.GetSkillEnemyType02()) ? Find(row.BuffID02) : item;

        static bool ReachesCaster(ESkillEnemyType type) => type.IsSelfTarget() || type is ESkillEnemyType.kAll or ESkillEnemyType.kAllNoInBubble;

        static int Find(int[] buffs)
        {
            foreach (var id in buffs)
            {
                if (SkillBuffTable.GetTableRow(id) is { BuffType: (int)EBuffType.kTakeVehicle, Params: [> 0 and var vehicleItem, ..] })
                    return vehicleItem;
            }
            return 0;
        }
    }

    private void OnRideOff(RideOffVehicleEventData ride)
    {
        if (_rides.Remove((ride.TargetPlayer.UID, ride.FromVehicle.ItemObjectID), out var skillId))
            ride.TargetPlayer.ApplySkillCooltimeExpires(skillId, (Core.CurrentTimestamp + ride.TargetPlayer.GetCoolTimeMs(skillId)) * 0.001f);
    }
}
