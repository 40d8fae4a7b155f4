namespace Kiv.Simulation.Bots;

/// <summary>What the steps of the tree tell each other: where the player goes, and what for.</summary>
public sealed partial class AIView
{
    private const float FreedRange = 2;

    private float _stopsUntil;

    /// <summary>What a forced move is for.</summary>
    internal enum EForceMoveHint
    {
        kSpring = 0,
        kTouch = 1,
        kKick = 2,
        kAvoidSkill = 3,
        kAvoidPlayer = 4,
        kPushObject = 5,
        kGetItem = 6,
        kGetFlag = 7,
    }

    /// <summary>Whether the player is on the way to <see cref="TargetCoord"/>.</summary>
    public bool IsSetTargetCoord { get; private set; }

    public StCellCoord TargetCoord { get; private set; }

    /// <summary>Whether something has changed since the player chose their path.</summary>
    internal bool IsNeedRefreshFoundPath { get; set; }

    /// <summary>A forced move comes before all other goals.</summary>
    public bool IsForcedToMove { get; private set; }

    internal EForceMoveHint ForceMoveHint { get; private set; }

    internal StCellCoord ForceMoveTarget { get; private set; }

    internal Player? ForceMoveTargetPlayer { get; private set; }

    /// <summary>Where the player pushes or kicks something at the end of the forced move.</summary>
    internal EDirectionType ForceMoveTargetDir { get; private set; }

    internal float ForceMoveUntil { get; private set; }

    /// <summary>While this is true, the player goes for <see cref="AimingTargetPlayer"/>, or for <see cref="AimingTarget"/> if that is null.</summary>
    internal bool ForceMoveToAimingTarget { get; private set; }

    internal StCellCoord? AimingTarget { get; private set; }

    internal Player? AimingTargetPlayer { get; private set; }

    /// <summary>How many bubbles the player still places in a row.</summary>
    internal int ContinuousPutBubbleCount { get; set; }

    /// <summary>Whether the player has just placed a bubble, which they could now throw.</summary>
    internal bool HasPlacedBubble { get; set; }

    internal float LastBubbleTime { get; set; }

    internal float DivesUntil { get; set; }

    internal bool IsForcedToStopCharacter => _stopsUntil > Core.CurrentTime;

    internal bool IsForcedToDiveIntoDanger => DivesUntil > Core.CurrentTime;

    internal bool HasArrived => IsSetTargetCoord && AIHelper.IsInCoord(Player.TargetCoord, Player.Position, TargetCoord);

    internal void SetTargetCoord(StCellCoord cell)
    {
        IsNeedRefreshFoundPath |= !IsSetTargetCoord || cell != TargetCoord;
        (IsSetTargetCoord, TargetCoord) = (true, cell);
    }

    internal void StopFor(float seconds)
    {
        _stopsUntil = Core.CurrentTime + seconds;
        SetTargetCoord(Player.TargetCoord);
    }

    internal void ResetTargetCoord() => IsSetTargetCoord = false;

    internal void ResetTaretCoordAndForceMove() => IsSetTargetCoord = IsForcedToMove = ForceMoveToAimingTarget = false;

    internal void ForceMove(EForceMoveHint hint, StCellCoord cell, Player? player = null, float seconds = 0, EDirectionType direction = EDirectionType.kNone)
    {
        (IsForcedToMove, ForceMoveHint, ForceMoveTarget, ForceMoveTargetPlayer) = (true, hint, cell, player);
        (ForceMoveUntil, ForceMoveTargetDir) = (Core.CurrentTime + seconds, direction);
    }

    /// <summary>Returns where the forced move leads. A rival who has hidden on the way is looked for where the player last saw them.</summary>
    internal StCellCoord FollowForceMoveTarget() =>
        ForceMoveTarget = ForceMoveTargetPlayer is { } other && Sight.Knows(other) ? other.TargetCoord : ForceMoveTarget;

    internal void StopForceMove() => IsForcedToMove = false;

    internal void AimAt(StCellCoord cell) => (ForceMoveToAimingTarget, AimingTarget, AimingTargetPlayer) = (true, cell, null);

    internal void AimAt(Player player) => (ForceMoveToAimingTarget, AimingTarget, AimingTargetPlayer) = (true, null, player);

    /// <summary>The player thinks again when somebody near by is trapped.</summary>
    internal void OnInBubbledEventData(InBubbledEventData trap)
    {
        if (StCellCoord.CalcBetweenCellCount(trap.TargetPlayer.TargetCoord, Player.TargetCoord) <= LevelInfo.SearchDepth)
            ResetTargetCoord();
    }

    /// <summary>The player gives up a rival who has got free.</summary>
    internal void OnOutBubbledEventData(OutBubbledEventData free)
    {
        if (Pattern == EPattern.kAttack && AIHelper.IsInRange(free.TargetPlayer.Position, TargetCoord.Center, FreedRange))
            ResetTargetCoord();
    }

    /// <summary>Called when a bubble, a burst or an item appears or goes. The player may then choose another goal.</summary>
    internal void OnTileObjectChangeEventData(TileObjectBase changed)
    {
        if (changed is Bubble own && own.OwnerUID == Player.UID && !IsForcedToMove)
            ResetTargetCoord();
        if (StCellCoord.CalcBetweenCellCount(changed.Coordinate, Player.TargetCoord) <= LevelInfo.SearchDepth
            && (changed as IExplosive)?.OwnerUID != Player.UID && LevelInfo.ResetDestinationPCT > 0 && Draw(100) <= LevelInfo.ResetDestinationPCT)
            ResetTargetCoord();
    }
}
