namespace Kiv.Simulation.Players;

/// <summary>What the player can do at the moment, and what can happen to them.</summary>
public sealed partial class Player
{
    private readonly Dictionary<EDisablePlayerBehaviorType, uint> _disabledBehaviors = [];

    public bool IsInBalloonState => State is PlayerInBalloonState;

    public bool IsMoveStalled => Role?.IsMoveStalled == true;

    public bool CanMove => !DisableMoveProgrammatically && !HasDisableMove && !CannotMoveForSkill() && !IsMoveStalled;

    public bool CanBeMoved => Toward != EDirectionType.kNone && CanMove;

    public bool CanHandleControl => CanMove && !IsForceMovement && State is { CanProcessMove: true };

    public bool InTheAir => Riding.IsFlyingVehicle || IsTransformBomb;

    public bool CanInteraction => !HasDisableBehaviorType(EDisablePlayerBehaviorType.kDisableInteration);

    /// <summary>Whether a bubble that lands on the player's cell traps them.</summary>
    public bool CanBeTrapped => !InTheAir && !HasThroughBubble && !IsInBalloonState && CanInteraction;

    public bool CanTakeItem =>
        State is PlayerNeutralState && Riding.CanTakeItem && CanInteraction && !HasDisableGetItemBuff && !IsTransformBomb;

    /// <summary>Whether the player can touch trapped players, to free team-mates and pop rivals.</summary>
    public bool CanTouch => State is PlayerNeutralState && CanInteraction && !HasDisableTouchBuff;

    public bool CanBeTouched => IsInBalloonState && !HasDisableBehaviorType(EDisablePlayerBehaviorType.kDisableBeTouched);

    public bool CanTouchZombieMode => HasZombiePolymorphBuff && State is not PlayerDeadState;

    public bool CanBeTouchedZombieMode => CoreLogic is { ScoringMatchType: ScoringMatchType.SMT_ZOMBIE }
        && !HasDisableBehaviorType(EDisablePlayerBehaviorType.kDisableBeTouched) && !HasZombiePolymorphBuff;

    public bool IsCanUseWarp => !IsForceMovement && CanInteraction;

    public bool CanPutBubble => BubbleLeft > 0 && State is PlayerNeutralState && !HasDisableBubble;

    /// <summary>Whether water traps the player at the moment.</summary>
    public bool CanHitBurst => Role?.CanHitBurst() == true;

    public static bool CanKickInGame(Player? player) =>
        player is { CanKick: true, Riding: EmptyVehicle, IsTransformBomb: false };

    /// <summary>Whether the player can throw a bubble. For that they have to stand still.</summary>
    public static bool CanThrowInGame(Player? player) =>
        player is { CanThrow: true, Riding: EmptyVehicle } && (player.CanThrowWithoutCheckToward || player.Toward == EDirectionType.kNone);

    public void SetDisablePlayerBehavior(EDisablePlayerBehaviorType type, uint expireTimestamp) =>
        _disabledBehaviors[type] = Math.Max(expireTimestamp, _disabledBehaviors.GetValueOrDefault(type));

    public bool HasDisableBehaviorType(EDisablePlayerBehaviorType type) =>
        CoreLogic != null && _disabledBehaviors.TryGetValue(type, out var expires) && CoreLogic.CurrentTimestamp < expires;
}

public enum EDisablePlayerBehaviorType
{
    kNone = 0,
    kDisableInteration = 1,
    kDisableBeTouched = 2,
}
