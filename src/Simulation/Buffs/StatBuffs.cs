namespace Kiv.Simulation.Buffs;

/// <summary>Reads and changes the player's level of speed, power or bubbles, for the buffs and the items that raise or lower it.</summary>
internal static class BuffStats
{
    public static int GetLevel(EBuffType type, Player player) => type switch
    {
        EBuffType.kSpitoutSpeed or EBuffType.kIncreaseSpeedStat => player.SpeedStatLevel,
        EBuffType.kSpitoutPower or EBuffType.kIncreasePowerStat => player.PowerStatLevel,
        _ => player.BubbleStatLevel,
    };

    public static void AddToLevel(EBuffType type, Player player, int count)
    {
        switch (type)
        {
            case EBuffType.kSpitoutSpeed or EBuffType.kIncreaseSpeedStat:
                player.SpeedLevel = player.SpeedStatLevel + count;
                break;
            case EBuffType.kSpitoutPower or EBuffType.kIncreasePowerStat:
                player.Power = player.PowerStatLevel + count;
                break;
            default:
                player.BubbleLevel = player.BubbleStatLevel + count;
                break;
        }
    }

    /// <summary>Makes items fly from the player to free cells, which can be anywhere on the board.</summary>
    public static void SpitOut(IGameWorld world, Player player, int itemId, int count)
    {
        var items = world.FindRandomEmptyTile(count)
            .Select(tile => new PublishItemEventData.StReservation(
                tile.Coordinate, itemId, UIDHolder.NewLocalUID(world.GetUIDProvider(), UIDBase.Item), world.CurrentTime + ItemObject.FlightSeconds,
                EItemDropReason.kSpitout, player.Position))
            .ToArray();
        if (items.Length > 0)
            world.Events.SendEvent(new PublishItemEventData(items));
    }
}

/// <summary>Raises the player's level of speed, power or bubbles for the rest of the match.</summary>
public sealed class IncreaseStatBuffTask(EBuffType type) : BuffTask
{
    public override EBuffType Type => type;

    protected override bool ActOn(in StBuffCast cast, Player target)
    {
        BuffStats.AddToLevel(type, target, Param(0));
        return true;
    }
}

/// <summary>
/// Raises random levels. The first parameter says how many times, the second how many buffs there are to choose from, and the rest are the
/// ids of these buffs. Levels at their maximum are left out.
/// </summary>
public sealed class IncreaseRandomStatBuffTask : BuffTask
{
    public override EBuffType Type => EBuffType.kIncreaseRandomStat;

    public override bool IsOfUseTo(Player target) => FindOpen(target).Count > 0;

    protected override bool ActOn(in StBuffCast cast, Player target)
    {
        if (cast.Chain == null)
            return false;
        var open = FindOpen(target);
        for (var draws = open.Count > 0 ? Param(0) : 0; draws > 0; draws--)
            cast.Chain.Add(open[cast.World.Environment.Random.Next(open.Count)]);
        return true;
    }

    /// <summary>Returns the buffs whose levels can still rise.</summary>
    private List<int> FindOpen(Player target)
    {
        List<int> open = [];
        for (var i = 0; i < Param(1); i++)
        {
            if (SkillBuffTable.GetTableRow(Param(2 + i)) is { } row && !IsFull(row.GetBuffType(), target))
                open.Add(row.ID);
        }
        return open;
    }

    private static bool IsFull(EBuffType type, Player target) => type switch
    {
        EBuffType.kIncreaseSpeedStat => target.SpeedStatLevel >= target.MaxSpeedLevel,
        EBuffType.kIncreasePowerStat => target.PowerStatLevel >= target.MaxPowerLevel,
        EBuffType.kIncreaseBubleStat => target.BubbleStatLevel >= target.MaxBubbleLevel,
        _ => false,
    };
}

/// <summary>Takes a level from the player, which flies off as an item.</summary>
public sealed class SpitoutBuffTask(EBuffType type) : BuffTask
{
    public override EBuffType Type => type;

    public override bool IsCanActiveToTarget(Player target, ESkillEnemyType enemyType) =>
        base.IsCanActiveToTarget(target, enemyType) && BuffStats.GetLevel(type, target) > type switch
        {
            EBuffType.kSpitoutSpeed => target.MinSpeedLevel,
            EBuffType.kSpitoutPower => target.MinPowerLevel,
            _ => target.MinBubbleLevel,
        };

    protected override bool ActOn(in StBuffCast cast, Player target)
    {
        BuffStats.AddToLevel(type, target, -1);
        if (cast.World.CanProcessSkill)
        {
            BuffStats.SpitOut(cast.World, target, type switch
            {
                EBuffType.kSpitoutSpeed => ItemObject.SpeedItemID,
                EBuffType.kSpitoutPower => ItemObject.PowerItemID,
                _ => ItemObject.BubbleItemID,
            }, count: 1);
        }
        return true;
    }
}

/// <summary>
/// Takes one of the player's levels at random, which flies off as an item. If the player has none to lose, as many items fly
/// off as the first parameter says.
/// </summary>
public sealed class SpitoutRandomBuffTask : BuffTask
{
    private static readonly int[] SpitoutBuffs = [60200, 60300, 60400];
    private static readonly int[] StatItems = [ItemObject.BubbleItemID, ItemObject.PowerItemID, ItemObject.SpeedItemID];

    public override EBuffType Type => EBuffType.kSpitoutRandom;

    protected override bool ActOn(in StBuffCast cast, Player target)
    {
        if (!cast.World.CanProcessSkill || cast.Chain == null)
            return false;
        if (cast.TryChainOneOf(SpitoutBuffs, target))
            return true;
        for (var i = 0; i < Param(0); i++)
            BuffStats.SpitOut(cast.World, target, StatItems[cast.World.Environment.Random.Next(StatItems.Length)], count: 1);
        return true;
    }
}

/// <summary>Shortens or lengthens the cooldowns of one class of skills. The first parameter is the number of milliseconds.</summary>
public sealed class CooltimeBuffTask(EBuffType type) : BuffTask
{
    public override EBuffType Type => type;

    public override bool IsOfUseTo(Player target) => type switch
    {
        EBuffType.kDecreaseSuperSkillCooltime => target.HasCoolingSkill(ESkillClassType.kSuperSkill),
        EBuffType.kDecreaseNormalSkillCooltime => target.HasCoolingSkill(ESkillClassType.kNormalSkill),
        _ => true,
    };

    protected override bool ActOn(in StBuffCast cast, Player target)
    {
        // In an online match the server sends the new cooldowns, so here only the effect is shown.
        var seconds = cast.World.CanProcessSkill ? Param(0).MsToSec() : 0;
        var isLarge = Param(1) == 1;
        switch (type)
        {
            case EBuffType.kDecreaseSuperSkillCooltime when Param(0) > 0:
                target.ApplySuperSkillCooltimeDown(seconds, isLarge);
                break;
            case EBuffType.kDecreaseNormalSkillCooltime when Param(0) > 0:
                target.ApplyNormalSkillCooltimeDown(seconds, isLarge);
                break;
            case EBuffType.kIncreaseSuperSkillCooltime:
                target.ApplySuperSkillCooltimeUp(seconds);
                break;
            case EBuffType.kIncreaseNormalSkillCooltime:
                target.ApplyNormalSkillCooltimeUp(seconds);
                break;
        }
        return true;
    }
}
