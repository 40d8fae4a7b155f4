namespace Kiv.Simulation.Skills;

/// <summary>One use of a skill.</summary>
public sealed class KivSkill;

/// <summary>How a skill is cast.</summary>
public sealed record StSkillCastParam(
    int InitialSkillId,
    int Level = 1,
    bool IsSendPacket = true,
    bool UseReserve = false,
    bool IsInvokeFromAbnormality = false,
    StCellCoord TargetCoord = default);

/// <summary>The cells that a skill reaches.</summary>
public sealed class ScopeAreaData
{
    public static readonly ScopeAreaData EmptyAreaData = new();
}

/// <summary>An object that a skill puts on the board.</summary>
/// <param name="CurrentIndex">Which of the area's cells this is, of <paramref name="MaxIndex"/>.</param>
public sealed record StProjectileOrObjectParam(
    uint UID,
    bool IsValidUID,
    Player? Owner,
    StCellCoord FromCoord,
    EDirectionType ToDir,
    IReadOnlyList<BuffActivator> BuffActivatorList,
    SkillTable.SkillData? SkillData,
    int CurrentIndex,
    int MaxIndex,
    uint InvokeTimestamp);
