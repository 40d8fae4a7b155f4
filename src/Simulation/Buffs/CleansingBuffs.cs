namespace Kiv.Simulation.Buffs;

/// <summary>Gives the player a hit point back.</summary>
public sealed class HealBuffTask : BuffTask
{
    public override EBuffType Type => EBuffType.kHeal;

    protected override bool ActOn(in StBuffCast cast, Player target)
    {
        if (!cast.World.CanProcessSkill)
            return false;
        if (target.Role!.IsJudgedHere)
            target.HP = Math.Min(Math.Max(target.HP + 1, 0), target.MaxHP);
        return true;
    }
}

/// <summary>Ends all bad buffs, and keeps new ones away while it lasts.</summary>
public sealed class PurifyBuffTask : BuffTask
{
    public override EBuffType Type => EBuffType.kPurify;

    protected override bool ActOn(in StBuffCast cast, Player target)
    {
        target.RemoveAllAbnormalitiesWithGoodness(EBuffGoodness.kBad);
        return true;
    }
}

/// <summary>Ends all buffs, except those of some skills that the mode lists.</summary>
public sealed class RemoveAllBuffBuffTask : BuffTask
{
    public override EBuffType Type => EBuffType.kRemoveAllBuff;

    protected override bool ActOn(in StBuffCast cast, Player target)
    {
        var mode = target.CoreLogic!.GameModeConfig;
        target.RemoveAllAbnormalitiesWithGoodness(null, mode.RemoveBuffExcludedSkills);
        target.CancelAllNextSkillInAbnormalityContainer(isBySilence: false, mode.RemoveBuffExcludedNextSkills);
        // A client's buff may have ended already, so the player would wait for a step that the server has cancelled.
        foreach (var skill in target.ActivedSkillList)
            skill.StopWaitingForNextSkill();
        return true;
    }
}

/// <summary>Gives the player one of the buffs in the parameters, at random. An id that is listed twice is twice as likely.</summary>
public sealed class RandomBuffBuffTask : BuffTask
{
    public override EBuffType Type => EBuffType.kRandomBuff;

    protected override bool ActOn(in StBuffCast cast, Player target)
    {
        if (!cast.World.CanProcessSkill || cast.Chain == null)
            return false;
        cast.TryChainOneOf(Row!.Params, target);
        return true;
    }
}

/// <summary>Puts the player on the vehicle of an item.</summary>
public sealed class TakeVehicleBuffTask : BuffTask
{
    public override EBuffType Type => EBuffType.kTakeVehicle;

    protected override bool ActOn(in StBuffCast cast, Player target)
    {
        var item = Param(0);
        IngameItemTable.GetTableRow(item).TryGetItemEffect(out var effect, out var vehicleId);
        if (effect != EIngameItemEffectType.kSomethingRide || Vehicle.Create(vehicleId, item, cast.SkillId) is not FixedSpeedVehicle vehicle)
            return false;
        if (cast.World.CanProcessSkill)
        {
            target.RideOff();
            target.SetVehicle(vehicle);
            target.Role!.ProceedNext<Player.PlayerInVehicleState>();
        }
        if (cast.Caster == target && target.PlayerSkillStatusInfos.TryGetValue(target.GetInitialSkillId(cast.SkillId), out var skill))
            skill.AppendRideVehicleItemId(item);
        return true;
    }
}

internal static class BuffChainExtension
{
    /// <summary>
    /// Picks one of the buffs that the player can get, at random, and adds it to the chain. Returns false if there is none.
    /// </summary>
    public static bool TryChainOneOf(this in StBuffCast cast, IReadOnlyList<int> buffIds, Player target)
    {
        List<int> possible = [];
        foreach (var id in buffIds)
        {
            if (BuffTaskFactory.Create(id)?.IsCanActiveToTarget(target, ESkillEnemyType.kNone) == true)
                possible.Add(id);
        }
        if (possible.Count > 0)
            cast.Chain!.Add(possible[cast.World.Environment.Random.Next(possible.Count)]);
        return possible.Count > 0;
    }
}
