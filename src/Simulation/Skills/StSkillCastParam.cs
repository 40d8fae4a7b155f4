namespace Kiv.Simulation.Skills;

/// <summary>How a skill is cast.</summary>
/// <param name="InitialSkillId">The id that the skill has among the player's skills.</param>
/// <param name="IsSendPacket">Whether to ask the judge. If not, the skill only waits for an answer.</param>
/// <param name="IsInvokeFromAbnormality">Whether the skill follows a buff that has ended.</param>
public sealed record StSkillCastParam(
    int InitialSkillId,
    int Level = 1,
    bool IsSendPacket = true,
    bool UseReserve = false,
    bool IsInvokeFromAbnormality = false,
    StCellCoord TargetCoord = default);
