namespace Kiv.Simulation.Monsters;

/// <summary>
/// A creature on the board. The judge sends it from place to place. Water can trap it, but it frees itself
/// after a while. Players can touch it.
/// </summary>
public sealed class Monster : UIDHolder
{
    public const float TouchColliderRadius = 0.3f;

    /// <summary>Monsters of this kind can always be touched; all others only while they are trapped.</summary>
    private const int OpenKind = 2000;

    private const float EscapeDuration = 0.8f;
    private const float TouchCooldown = 1.5f;

    private readonly GameCore _core;
    private readonly float _spawnDuration;
    private readonly float _trapDuration;
    private EDirectionType _nextDirection;
    private Vector2 _nextPosition;
    private float _inState;
    private float _sinceTouch;
    private bool _hasEscaped;

    public Monster(GameCore core, uint uid, int monsterID, StCellCoord cell)
        : base(core, UIDBase.Monster, uid)
    {
        _core = core;
        MonsterID = monsterID;
        Position = cell.Center;
        _spawnDuration = core.GameModeConfig.WormGenTime.MsToSec();
        _trapDuration = core.GameModeConfig.WormInBubbleTime.MsToSec();
        State = EMonsterState.kSpawn;
    }

    /// <summary>Raised whenever the state changes.</summary>
    public event Action<EMonsterState>? OnMonsterStateChanged;

    public enum EMonsterState
    {
        kNone = 0,
        kStand = 1,
        kWalk = 2,
        kStun = 3,
        /// <summary>The monster is trapped.</summary>
        kLock = 4,
        kEscape = 5,
        kDeath = 6,
        kSpawn = 7,
    }

    public int MonsterID { get; }

    public Vector2 Position { get; private set; }

    public StFacingAngle FacingAngle { get; private set; } = StFacingAngle.Down;

    public EMonsterState State { get; private set; }

    /// <summary>When the monster has to arrive at its next place, as match time in milliseconds; null while it waits.</summary>
    public long? NextMoveTime { get; private set; }

    public bool IsTouched { get; private set; }

    public bool CanBeTouched =>
        !IsTouched && (State == EMonsterState.kLock || (MonsterID == OpenKind && State is EMonsterState.kStand or EMonsterState.kWalk));

    /// <summary>Sends the monster to a place. It has to arrive there at the given match time, in milliseconds.</summary>
    public void ReserveNextMove(EDirectionType direction, Vector2 position, long time)
    {
        _nextDirection = direction;
        _nextPosition = position;
        NextMoveTime = time;
    }

    public void TriggerTouch()
    {
        IsTouched = true;
        _sinceTouch = 0;
    }

    public void SwitchState(EMonsterState state)
    {
        State = state;
        _inState = 0;
        // The monster loses the time in which it is trapped and frees itself, so it may arrive later.
        if (state == EMonsterState.kLock && NextMoveTime != null)
            NextMoveTime += (long)(_trapDuration + EscapeDuration) * 1000;
        OnMonsterStateChanged?.Invoke(state);
    }

    public void Update(float timeDelta)
    {
        if (NextMoveTime < _core.CurrentTimestamp && State != EMonsterState.kDeath)
        {
            FacingAngle = StFacingAngle.FromDirectionType(_nextDirection);
            NextMoveTime = null;
            SwitchState(EMonsterState.kWalk);
        }
        _inState += timeDelta;
        switch (State)
        {
            case EMonsterState.kWalk:
                Walk(timeDelta);
                break;
            case EMonsterState.kLock when _inState >= _trapDuration:
                SwitchState(EMonsterState.kEscape);
                break;
            // The first time, the monster frees itself at once.
            case EMonsterState.kEscape when !_hasEscaped || _inState >= EscapeDuration:
                _hasEscaped = true;
                SwitchState(EMonsterState.kWalk);
                break;
            case EMonsterState.kDeath when _inState >= _spawnDuration:
                _inState = 0;
                _core.RemoveMonster(this);
                break;
            case EMonsterState.kSpawn when _inState >= _spawnDuration:
                SwitchState(EMonsterState.kStand);
                break;
        }
        if (!IsTouched)
            return;
        _sinceTouch += timeDelta;
        IsTouched = _sinceTouch < TouchCooldown;
    }

    /// <summary>Walks so fast that the monster arrives in time. If the way is blocked, it goes back to the middle of its cell.</summary>
    private void Walk(float timeDelta)
    {
        var way = _nextPosition - Position;
        var distance = way.Length();
        if (NextMoveTime is not { } arrival || distance <= 0)
            return;
        if (distance > 0.1f)
            FacingAngle = StFacingAngle.FromVector2(way);
        // In the last tick no time is left. The 1 avoids a division by zero, and the monster arrives.
        var share = timeDelta * 1000 / Math.Max(1, arrival - _core.CurrentTimestamp);
        var next = Position + way * Math.Min(1, share);
        var (here, target) = (new StCellCoord(Position), new StCellCoord(_nextPosition));
        if (!_core.InBounds(new(next)))
            return;
        if (here != target && _core.TileAt(target)?.CanAdvanceInto(FacingAngle.ToDirection(), 0, inTheAir: false, out _) != true)
        {
            _nextPosition = here.Center;
            return;
        }
        Position = next;
    }
}
