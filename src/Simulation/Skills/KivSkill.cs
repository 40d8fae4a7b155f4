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
