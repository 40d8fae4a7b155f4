namespace Kiv.Simulation.Players;

/// <summary>
/// Where the player is, where they look, and how the ground changes their speed. On ice and road players speed up and slow down gradually.
/// </summary>
public sealed partial class Player
{
    /// <summary>How many cells a second a stream carries the player.</summary>
    public const float EXTERNAL_FLOW_SPEED = 0.6f;

    internal const int NoWarpCoord = -1;

    private const uint BumpMs = 500;
    private const uint BumpCheckMs = 200;

    private static readonly StAccelInfo NoAcceleration = new(0, 0, 0, 0, float.MaxValue);
    private static readonly StAccelInfo RoadAcceleration = new(1, 1.25f, 1, 0.3f, 0.2f);
    private static readonly StAccelInfo IceAcceleration = new(0.5f, 0.6f, 0.5f, 0, float.MaxValue);

    private StAccelInfo _accelInfo = NoAcceleration;
    private EMapSurfaceType _lastSurface;
    private bool _lastUniformMove;
    private Vector2 _position;

    public enum MoveHintType
    {
        kNormal = 0,
        kControllerHandlerChanged = 1,
        kSpring = 2,
        kSkill = 3,
        kGrab = 4,
        kGreatDescent = 5,
        kDetach = 6,
        kWarp = 7,
        kRespawn = 8,
        kGrabEffect = 9,
    }

    /// <summary>The centre of the player, in cells. Positions outside the board are ignored.</summary>
    public Vector2 Position
    {
        get => _position;
        set
        {
            if (CoreLogic == null || CoreLogic.InBounds(new StCellCoord(value)))
                _position = value;
        }
    }

    public StCellCoord TargetCoord => new(_position);

    /// <summary>The width of the player for walls and objects, which treat the player as a square.</summary>
    public float AdvanceColliderSize { get; set; }

    /// <summary>The radius of the player for touches by other players.</summary>
    public float TouchColliderRadius { get; set; }

    public EDirectionType Facing { get; private set; }

    public StFacingAngle FacingAngle { get; private set; }

    /// <summary>The direction in which the player walks; none while they stand still.</summary>
    public EDirectionType Toward { get; private set; }

    /// <summary>
    /// Whether the player has turned or has changed their cell. The marks that show where a skill will hit must then be drawn again.
    /// </summary>
    public bool IsChangedFacingOrTargetCoord { get; set; }

    /// <summary>How the player slides on ice or road. The length is the share of the full speed.</summary>
    public Vector2 Acceleration { get; set; }

    public Vector2 ExternalFlow { get; private set; }

    /// <summary>The cell of the last warp, as a hash code. It is <see cref="NoWarpCoord"/> when the player has left that cell.</summary>
    public int PrevWarpCoordHash { get; set; }

    public StCellCoord WarpTarget { get; set; }

    /// <summary>The cell where the warp began, as the server says.</summary>
    public StCellCoord WarpPos { get; set; }

    /// <summary>The position to which the server has corrected the player, until the view reads it.</summary>
    public PosCorrectionTicket? PosCorrectionTicketInfo { get; set; }

    /// <summary>Whether the warp on which the player stands was closed when they tried to use it.</summary>
    internal bool IsWarpRefused { get; set; }

    /// <summary>Whether the player is allowed to use the warp.</summary>
    public bool CanWarp { get; set; }

    /// <summary>When the player asked to use the warp.</summary>
    public uint WarpTs { get; set; }

    /// <summary>Why the next change of position happens, for example by a warp. The view reads it once.</summary>
    public StMoveHintInfo MoveHint { get; set; }

    public uint PushingUID { get; private set; }

    public float PushingStart { get; private set; }

    /// <summary>When the player first walked against something; 0 while the way is free.</summary>
    public uint AnyBlockedTimestamp { get; private set; }

    public bool IsPushing => PushingUID != 0;

    public bool IsTryPushAny => IsPushing && Toward != EDirectionType.kNone;

    private bool IsAcceleratingSurface => _lastSurface is EMapSurfaceType.kIce or EMapSurfaceType.kRoad;

    public static bool IsUniformMove(Player player) =>
        player.Riding.IsFlyingVehicle || player.IsInBalloonState || !player.IsAcceleratingSurface;

    public void SetFacingAngle(StFacingAngle angle, bool stopped)
    {
        var direction = angle.ToDirection();
        if (direction != Facing)
            IsChangedFacingOrTargetCoord = true;
        Facing = direction;
        FacingAngle = angle;
        Toward = stopped ? EDirectionType.kNone : direction;
    }

    public void SetFacingAngleFromInput(StFacingAngle angle)
    {
        if (CanHandleControl)
            SetFacingAngle(angle, stopped: false);
    }

    /// <summary>Turns the player without making them walk.</summary>
    public void SetFacingAngleForce(StFacingAngle angle) => SetFacingAngle(angle, stopped: true);

    public void StopMoving()
    {
        if (Toward != EDirectionType.kNone)
            CoreLogic?.SetPlayerPosition(this, Position);
    }

    public void StopMoving(StFacingAngle angle) =>
        CoreLogic?.PerformSetPlayerPosition(this, Position, angle, stopped: true, ignorePass: false);

    public StMoveHintInfo PopMoveHint()
    {
        var hint = MoveHint;
        MoveHint = default;
        return hint;
    }

    /// <summary>Whether the player moves at all. A stream also moves a player who stands still.</summary>
    public bool CheckUniformMove() => Toward != EDirectionType.kNone || ExternalFlow != Vector2.Zero;

    /// <summary>Changes the speed of a sliding player by one step. Returns false when they come to rest.</summary>
    public bool UpdateAcceleration(float timeDelta)
    {
        var length = Acceleration.Length();
        if (Toward != EDirectionType.kNone)
        {
            var grip = IsBumpActive ? 0.2f : 1;
            Acceleration += FacingAngle.ToVector2() * (grip * _accelInfo.AccPerSec * timeDelta);
            length = Math.Min(Acceleration.Length(), _accelInfo.AccMax);
        }
        else
        {
            length = Math.Max(0, length - _accelInfo.DeaccPerSec * timeDelta);
        }
        Acceleration = WithLength(Acceleration, length);
        return Acceleration != Vector2.Zero;
    }

    /// <summary>Called when a sliding player has hit a wall. They slide on along the wall, but slower.</summary>
    public void ApplyBump(Vector2 normal)
    {
        if (CoreLogic == null || _bumpCheckExpires != 0 || IsUniformMove(this))
            return;
        var length = Acceleration.Length();
        if (length > _accelInfo.MinAccForBump)
            length = Math.Max(0, length - _accelInfo.BumpPanelty);
        Acceleration = WithLength(Acceleration - normal * Vector2.Dot(Acceleration, normal), length);
        Extend(ref _bumpCheckExpires, CoreLogic.CurrentTimestamp + BumpCheckMs);
        Extend(ref _bumpExpires, CoreLogic.CurrentTimestamp + BumpMs);
    }

    /// <summary>Applies the ground and the triggers of a cell that the player has entered. Returns the cell.</summary>
    public StCellCoord PostAdvance(StCellCoord last, bool force)
    {
        var current = TargetCoord;
        if (CoreLogic is not { } core)
            return current;
        if ((force || current != last) && core.TileAt(current) is { } tile)
        {
            ApplySurface(tile.Surface);
            if (core.TileAt(last) is { } lastTile && lastTile.HasTrigger(ETriggerSet.kPlayerExit))
                core.Events.SendEvent(new TileTriggerEventData(lastTile, ETriggerSet.kPlayerExit, this, null));
            if (tile.HasTrigger(ETriggerSet.kPlayerEnter))
                core.Events.SendEvent(new TileTriggerEventData(tile, ETriggerSet.kPlayerEnter, this, null));
            IsChangedFacingOrTargetCoord = true;
            if (core.Events.HasCallback<PlayerCoordChangeEventData>())
                core.Events.SendEvent(new PlayerCoordChangeEventData(UID, last, current));
        }

        var uniform = IsUniformMove(this);
        var changed = uniform != _lastUniformMove;
        if (!changed && !force)
            return current;
        _lastUniformMove = uniform;
        if (uniform || Toward == EDirectionType.kNone)
        {
            if (changed)
                Acceleration = Vector2.Zero;
        }
        else
        {
            Acceleration = FacingAngle.ToVector2();
        }
        return current;
    }

    public void ClearPushing()
    {
        PushingStart = 0;
        AnyBlockedTimestamp = 0;
        PushingUID = 0;
    }

    /// <summary>Counts how long the player has pushed this object. With another object, the time starts again.</summary>
    public void PushAgainst(uint uid, float time)
    {
        if (PushingUID == uid)
            return;
        PushingUID = uid;
        PushingStart = time;
    }

    /// <summary>Stores the time if the player wasn't blocked before. Returns whether it did so.</summary>
    public bool UpdateAnyBlockedTimestamp(uint timestamp)
    {
        if (AnyBlockedTimestamp != 0)
            return false;
        AnyBlockedTimestamp = timestamp;
        return true;
    }

    private void ApplySurface(EMapSurfaceType surface)
    {
        if (surface == _lastSurface)
            return;
        _lastSurface = surface;
        var stream = surface switch
        {
            EMapSurfaceType.kFlowLeft => EDirectionType.kLeft,
            EMapSurfaceType.kFlowRight => EDirectionType.kRight,
            EMapSurfaceType.kFlowUp => EDirectionType.kUp,
            EMapSurfaceType.kFlowDown => EDirectionType.kDown,
            _ => EDirectionType.kNone,
        };
        ExternalFlow = stream.ToVector2() * EXTERNAL_FLOW_SPEED;
        if (stream != EDirectionType.kNone)
        {
            Acceleration = Vector2.Zero;
            return;
        }
        _accelInfo = surface switch
        {
            EMapSurfaceType.kIce => IceAcceleration,
            EMapSurfaceType.kRoad => RoadAcceleration,
            _ => NoAcceleration,
        };
    }

    private static Vector2 WithLength(Vector2 vector, float length)
    {
        var before = vector.Length();
        return FloatUtil.EQ(before, 0) || FloatUtil.EQ(length, 0) ? Vector2.Zero : vector * (length / before);
    }

    public sealed record PosCorrectionTicket(Vector2 Position);

    public readonly record struct StMoveHintInfo(MoveHintType Type, bool IsTargetPositionSpecified, Vector2 TargetPosition);

    /// <summary>How fast players speed up and slow down on a surface, in each second, and how much speed they lose at a wall.</summary>
    private readonly record struct StAccelInfo(float AccPerSec, float DeaccPerSec, float AccMax, float BumpPanelty, float MinAccForBump);
}
