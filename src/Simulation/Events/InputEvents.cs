namespace Kiv.Simulation.Events;

/// <summary>The buttons of a match. They also say which skill of a player is meant.</summary>
public enum EInputType
{
    kNone = 0,
    kMoveController = 1,
    kBubbleButton = 2,
    kSuperSkillButton = 3,
    kNormalSkill01Button = 4,
    kNormalSkill02Button = 5,
    kPassiveSkill = 6,
}

/// <summary>The player goes on moving until the button is released.</summary>
/// <param name="Angle">In degrees, clockwise from up.</param>
public sealed record UserMoveInputEventData(uint TargetUID, bool IsDownInput, float Angle) : IKivEventData;

public sealed record UserBubbleButtonDownEventData(uint TargetUID) : IKivEventData
{
    public EInputType InputType => EInputType.kBubbleButton;
}

public sealed record UserSkillButtonDownEventData(
    uint TargetUID, EInputType InputType, int SkillId, float DrawSkillRangeAfterTime) : IKivEventData;

public sealed record UserSkillButtonUpEventData(
    uint TargetUID, EInputType InputType, int SkillId, StCellCoord? SelectedCellCoord) : IKivEventData;

/// <param name="TargetUID">The player whose buttons are locked; null for all players.</param>
public sealed record LockAllInputEventData(uint? TargetUID = null) : IKivEventData;

/// <param name="TargetUID">The player whose buttons are unlocked; null for all players.</param>
public sealed record UnlockAllInputEventData(uint? TargetUID = null) : IKivEventData;

public sealed record LockInputTypeEventData(uint TargetUID, EInputType InputType) : IKivEventData;

public sealed record UnlockInputTypeEventData(uint TargetUID, EInputType InputType) : IKivEventData;
