/*
 * Carries the stages of a skill between the systems of a match: the request, its outcome, the
 * effect, and the buffs, passive checks and cooldowns around it. The records hold data only; as
 * the flag systems show, events go out with Core.Events.SendEvent and are taken in with Listen. A
 * request to prepare or cast holds the KivSkill itself, while its outcome names the skill by
 * caster UID and ID and says in IsSuccess whether it worked.
 */
namespace Kiv.Simulation.Events;

public sealed record PrepareSkillEventData(KivSkill Skill, uint Timestamp) : IKivEventData;

public sealed record CastSkillEventData(
    KivSkill Skill,
    StCellCoord TargetCoord,
    EDirectionType DirectionType,
    int SkillLevel,
    bool UseReserve,
    uint Timestamp) : IKivEventData;

public sealed record CancelSkillEventData(uint CasterUID, int SkillId) : IKivEventData;

public sealed record PreparedSkillEventData(uint CasterUID, int SkillId, uint Timestamp, bool IsSuccess)
    : IKivEventData;

/// <summary>
/// One event can report several casts, and each entry has its own IsSuccess, so a listener must
/// check entry by entry. Record equality compares the list by reference: two events with equal
/// entries still differ unless they share the list.
/// </summary>
public sealed record CastedSkillEventData(IReadOnlyList<CastedSkillEventData.StData> CastedDataList) : IKivEventData
{
    /// <param name="CooltimeMs">The length of the cooldown that the cast starts.</param>
    /// <param name="Timestamp">When the skill takes effect, as match time in milliseconds.</param>
    public readonly record struct StData(
        uint CasterUID,
        int SkillId,
        int SkillLevel,
        StCellCoord TargetCoord,
        EDirectionType DirectionType,
        uint Timestamp,
        uint CooltimeMs,
        bool IsSuccess);
}

public sealed record CanceledSkillEventData(uint CasterUID, IReadOnlyList<int> CanceledSkillIdList) : IKivEventData;

public sealed record UseSkillEventData(uint CasterUID, int CastedSkillId) : IKivEventData;

public sealed record CancelSkillEffectEventData(
    Player TargetPlayer, int CancelSkillId, StSkillCastParam SkillCastParam, uint Timestamp) : IKivEventData;

/// <summary>
/// Items send this too, with SkillLevel 0, the taker's TargetCoord and ScopeAreaData.EmptyAreaData,
/// so a handler must cope with an empty area.
/// </summary>
public sealed record EffectOfSkillEventData(
    uint CasterUID, int SkillId, int SkillLevel, StCellCoord TargetCoord, ScopeAreaData AreaData) : IKivEventData;

/// <summary>The effect of a skill, as the server reports it to a match that doesn't judge by itself.</summary>
/// <param name="BuffMap">Who gets which buffs: by group, then by the UID of the player.</param>
public sealed record EffectOfSkillFromServerEventData(
    uint CasterUID, int SkillId, int SkillLevel, EDirectionType DirectionType, StCellCoord TargetCoord,
    IReadOnlyDictionary<EBuffGroupType, Dictionary<uint, int[]>> BuffMap, uint EventTimestamp) : ITimeBaseEvent;

public enum ESkillStateType
{
    kNone = 0,
    kCharging = 1,
    kCast = 2,
    kSuccessRemote = 3,
}

/// <summary>
/// Holds only the state that is entered. A listener that needs the earlier state has to remember
/// it.
/// </summary>
public sealed record SkillStateChangeEventData(
    Player TargetPlayer, int SkillId, ESkillStateType ToStateType, uint EventTimestamp) : ITimeBaseEvent;

/// <summary>Puts another skill on a button, or takes it off again.</summary>
/// <param name="NewSkillId">With <paramref name="IsReset"/>, the skill to take off.</param>
public sealed record ChangePlayerSkillEventData(
    Player TargetPlayer, int NewSkillId, EInputType SkillButtonType, bool IsReset = false) : IKivEventData;

/// <summary>
/// Has no IsReset, so the record alone doesn't tell whether a skill was put on the button or taken
/// off.
/// </summary>
public sealed record PlayerSkillChangedEventData(Player TargetPlayer, int NewSkillId, EInputType SkillButtonType)
    : IKivEventData;

public sealed record ShowChargingSkillAreaEventData(uint PlayerUID, IReadOnlyList<StCellCoord> AreaCoordList, uint EventTimestamp)
    : ITimeBaseEvent;

public sealed record AdditionalPassiveSkillCheckerEventData(
    Player TargetPlayer, int PassiveSkillId, EPassiveSkillConditionType PassiveSkillConditionType, int ConditionParam)
    : IKivEventData;

public sealed record RemovePassiveSkillCheckerEventData(Player TargetPlayer, int PassiveSkillId) : IKivEventData;

public sealed record ResetAllPassiveSkillCheckerEventData(IGameWorld GameWorld) : IKivEventData;

/// <summary>
/// CasterPlayer may be null, so check it before use.
/// </summary>
public sealed record ActivatedBuffTaskEventData(
    Player? CasterPlayer, Player TargetPlayer, int InvokedSkillId, BuffTask ActivatedBuffTask) : IKivEventData;

public sealed record AbnormalityCompositionAddedEventData(
    Player TargetPlayer, AbnormalityContainer AbnormalityContainer) : IKivEventData;

public sealed record AbnormalityCompositionRemovedEventData(
    Player TargetPlayer, AbnormalityContainer AbnormalityContainer) : IKivEventData;

/// <summary>
/// Counts in seconds, as CoolTimeReductionEventData does, whereas CooltimeMs of a cast is in
/// milliseconds: 1.5 here is 1500 there.
/// </summary>
public sealed record CoolTimeIncreaseEventData(Player TargetPlayer, ESkillClassType SkillClassType, float AddedInSec)
    : IKivEventData;

public sealed record CoolTimeReductionEventData(
    Player TargetPlayer, ESkillClassType SkillClassType, float ReducedInSec, bool IsLargeEffect) : IKivEventData;
