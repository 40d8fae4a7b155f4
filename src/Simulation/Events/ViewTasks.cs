namespace Kiv.Simulation.Events;

/// <summary>Asks the match view to show something. The view has a handler for each type, and never answers.</summary>
public abstract record ViewTask;

/// <summary>Asks the view of one player to show something.</summary>
public abstract record PlayerViewTask(uint UID) : ViewTask;

public sealed record ActivateParticleTask(StCellCoord Coord, int ParticleId, uint EventTimestamp) : ViewTask;

public sealed record ActivateParticleToPlayerTask(uint UID, int ParticleId, uint EventTimestamp) : PlayerViewTask(UID);

/// <summary>Ends an effect that is shown on the player.</summary>
public sealed record DeactivateParticleToPlayerTask(uint UID, int ParticleId) : PlayerViewTask(UID);

public sealed record StopViewParticleTask(uint UID, int ParticleId) : PlayerViewTask(UID);

public sealed record RemoveAllViewParticlesTask(uint UID) : PlayerViewTask(UID);

/// <summary>Removes the marks on the cells that a bubble threatens.</summary>
public sealed record RemoveTileWarningTask(Bubble Bubble) : ViewTask;

/// <param name="Sender">The buff that asks for the camouflage. Several can do so at once.</param>
public sealed record PlayerViewCamouflageTask(
    object Sender,
    uint UID,
    int CamouflageIndex,
    PlayerViewCamouflageTask.ECamouflageStepType Step,
    float FinalizingDuration) : PlayerViewTask(UID)
{
    public enum ECamouflageStepType
    {
        kStart = 0,
        kFinalizeStart = 1,
        kFinalized = 2,
    }
}

/// <param name="StateToCheck">The animation changes only while the view still shows this state.</param>
public sealed record PlayerViewChangeDefaultAnimTask(uint UID, EPlayerAnimState ToState, EPlayerAnimState StateToCheck)
    : PlayerViewTask(UID);

/// <summary>How an animated value speeds up and slows down.</summary>
public enum EViewEase
{
    kLinear = 0,
    kBackInOut = 1,
}

public sealed record PlayerViewChangeScaleTask(uint UID, float Scale, float Duration, EViewEase Ease)
    : PlayerViewTask(UID);

public sealed record PlayerViewChangeVisibleTask(uint UID, bool IsVisible) : PlayerViewTask(UID);

public sealed record PlayerViewKickAnimTask(uint UID) : PlayerViewTask(UID);

public sealed record PlayerViewThrowAnimTask(uint UID) : PlayerViewTask(UID);

public sealed record PlayerViewPolymorphTask(
    uint UID, int PolymorphType, bool HasNextPolymorph, uint InvokeTimestamp) : PlayerViewTask(UID);

public sealed record PlayerViewPolymorphEndTask(uint UID, int AdditionalParticleId)
    : PlayerViewTask(UID);

public sealed record PlayerViewSetBuffEffectVisibilityTask(uint UID, bool IsVisible) : PlayerViewTask(UID);

public sealed record PlayerViewSetHeadUpDisplayVisibilityTask(uint UID, bool IsVisible) : PlayerViewTask(UID);

/// <param name="DoubleTimeFrom">From when on the colour pulses twice as fast, as match time in milliseconds; null for never.</param>
public sealed record PlayerViewSetEmphasizeColorTask(
    uint UID, int ColorIndex, float TimeScale, float Power, uint? DoubleTimeFrom) : PlayerViewTask(UID);

public sealed record PlayerViewUnsetEmphasizeColorTask(uint UID) : PlayerViewTask(UID);

public sealed record PlayerViewSkillChargingTask(uint UID, int SkillId, uint Timestamp, Vector2 Position)
    : PlayerViewTask(UID);

public sealed record PlayerViewSkillCastTask(
    uint UID,
    bool IsMe,
    int SkillId,
    EDirectionType CasterDirection,
    StCellCoord TargetCoord,
    IReadOnlyList<StCellCoord> AreaCoordList,
    uint Timestamp,
    float AnimationDuration) : PlayerViewTask(UID);

public sealed record PlayerViewSkillCancelTask(uint UID, int SkillId, bool IsPreparing) : PlayerViewTask(UID);

public sealed record PlayerViewSmokeShowTask(uint UID, uint InvokeTimestamp) : PlayerViewTask(UID);

public sealed record PlayerViewSmokeHideTask(uint UID) : PlayerViewTask(UID);

public sealed record PlayerViewZombieFogShowTask(uint UID, Vector2 FromScale, Vector2 ToScale) : PlayerViewTask(UID);

public sealed record PlayerViewZombieFogHideTask(uint UID) : PlayerViewTask(UID);

/// <summary>The rectangle of cells that a skill would reach while its button is held.</summary>
public readonly record struct StSkillDirectionData(
    int LeftX, int BottomY, int RightX, int TopY, EDirectionType DirectionType);

public sealed record ShowSkillDirectionsViewTask(uint UID, StSkillDirectionData SkillDirectionData)
    : PlayerViewTask(UID);

public sealed record HideSkillDirectionsViewTask : ViewTask;

/// <summary>Keeps the character where it is drawn for a moment, before it follows the player's new position.</summary>
public sealed record PlayerViewWaitUpdatePosition(uint UID, float WaitUpdatePositionSec, uint EventTimestamp)
    : PlayerViewTask(UID);

/// <summary>Moves the character quickly to the player's new position.</summary>
public sealed record PlayerViewRoutineVisualMove(
    uint UID, float DurationSec, bool ForceHardSnapAtInterrupted, uint EventTimestamp) : PlayerViewTask(UID);

/// <summary>Moves the character smoothly to the centre of the player's cell.</summary>
public sealed record PlayerViewRoutineVisualCenterMove(uint UID, float DurationSec, uint EventTimestamp)
    : PlayerViewTask(UID);

/// <summary>Plays another animation, but only if the given one is still running.</summary>
public sealed record PlayerViewChangeRushEndIfPlayingAnim(
    uint UID, EPlayerAnimState PlayingAnim, EPlayerAnimState ToAnim) : PlayerViewTask(UID);
