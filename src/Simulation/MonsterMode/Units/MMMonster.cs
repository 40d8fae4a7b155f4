using Kiv.Tables.Monster;

namespace Kiv.Simulation.MonsterMode;

/// <summary>
/// A monster. It has the values of its row, made stronger by the difficulty of the stage, and the states in which it can be.
/// </summary>
public partial class MMMonster : MMUnit
{
    private const int AttackPerDifficulty = 25;

    private readonly List<MMMonsterState> _states;
    private readonly Dictionary<int, MMWeaponComponent> _weapons = [];
    private MMRoutine? _behaviour;
    private Vector2 _velocityThisFrame;
    private Vector2 _positionToAddThisFrame;
    private bool _isTouchingPlayer;
    private int _hp;

    internal MMMonster(MMGameLevel level, MMMonsterTable.MMMonsterData row, Vector2 position, int angle) : base(level, position)
    {
        var difficulty = level.Context.CurrentStageInfo.Difficulty;
        Row = row;
        MaxHP = _hp = row.BaseHP * (difficulty * difficulty + 10) / 10;
        BaseAD = row.BaseAD + difficulty * AttackPerDifficulty;
        Passage = MovementType == EMMMonsterMovementType.kFlying ? EMMPassage.All : EMMPassage.None;
        Angle = MMMath.FromAngle(angle);
        _states = [.. row.States.Select(id => MMMonsterState.CreateFromTable(this, id)).OfType<MMMonsterState>()];
        SetState(FindStateWithID(row.StartState));
    }

    public MMMonsterTable.MMMonsterData Row { get; }

    public EMMMonsterMovementType MovementType => (EMMMonsterMovementType)Row.MovementType;

    public EMMMonsterAttackType AttackType => (EMMMonsterAttackType)Row.AttackType;

    public bool IsBoss => Row.MonsterType > (int)EMMMonsterType.kNormal;

    public override int HP => _hp;

    public override int MaxHP { get; }

    public override float HitBoxRadius => Row.HitboxRadius / 1000f;

    public float ColliderRadius => Row.ColliderRadius / 1000f;

    public override bool CanBeHit => !IsInBalloon && !IsInTeleport && !IsInJump && !IsDead && !IsGone;

    public override bool CanAttack => !IsGone && (IsDead ? GameLevel.Player.GetAddOn(EAddOnType.kShotOnDeath) != null : !IsInBalloon);

    public MMMonsterState? State { get; private set; }

    /// <summary>Whether the monster has the mark of the hero's target.</summary>
    public bool IsTargeted => GameLevel.Player.AttackTarget == this && CanBeTargeted;

    /// <summary>Whether the monster is invisible because it is teleporting. Its HP bar is hidden, too.</summary>
    public bool IsInTeleport { get; internal set; }

    public bool IsInJump { get; internal set; }

    /// <summary>How far a jump has got: 0 at the start, near 1 before the landing. On the ground it is 0.</summary>
    public float JumpProgress { get; internal set; }

    public float VisualScale { get; internal set; } = 1;

    /// <summary>What the monster leaves on the floor when it dies.</summary>
    public List<MMDrop> DropItems { get; } = [];

    /// <summary>The direction in which the monster looks at first, as the map says.</summary>
    internal Vector2 Angle { get; }

    internal bool LockHitAnimation { get; set; }

    /// <summary>Whether the monster and others like it push each other apart. Only monsters that walk do so.</summary>
    internal bool IsSolid => Passage == EMMPassage.None && CanBeHit;

    public float FilterMoveSpeed(float speed) => MoveSpeedFilters.Boost(speed);

    internal MMMonsterState? FindStateWithID(int id) => _states.Find(state => state.StateID == id);

    /// <summary>
    /// Returns a weapon of this monster. States with the same weapon id get the same weapon, because one may aim
    /// with it and the next one fire it.
    /// </summary>
    internal MMWeaponComponent GetWeapon(int id) => _weapons.TryGetValue(id, out var weapon) ? weapon
        : _weapons[id] = MMWeaponComponent.CreateFromTable(id, this) ?? throw new InvalidDataException($"weapon {id} of monster {Row.ID} has no row");

    /// <summary>Changes the state at once, even if a state calls this itself.</summary>
    internal void SetState(MMMonsterState? next)
    {
        _behaviour?.Stop();
        State?.ExitState();
        State = next;
        _behaviour = next == null ? null : new(GameLevel, next.Act(), this);
        next?.EnterState();
    }

    internal void AddVelocityThisFrame(Vector2 velocity)
    {
        _velocityThisFrame += velocity;
        Face(velocity);
    }

    internal void AddForcePositionVectorThisFrame(Vector2 distance) => _positionToAddThisFrame += distance;

    internal void PushApart(MMMonster other)
    {
        var (away, room) = (Position - other.Position, ColliderRadius + other.ColliderRadius);
        if (away.LengthSquared() >= room * room || !other.IsSolid)
            return;
        var normal = away.Unit() is var unit && unit != Vector2.Zero ? unit : Vector2.UnitX;
        // The bigger monster is pushed less than the smaller one.
        var push = normal * (room - away.Length()) / room;
        Slide(push * other.ColliderRadius);
        other.Slide(-push * ColliderRadius);
        State?.OnCollision(normal);
        other.State?.OnCollision(-normal);
    }

    internal override void PlayAnimation(EMMAnimation animation)
    {
        if (!IsDead)
            base.PlayAnimation(animation);
    }

    internal override void Update()
    {
        _behaviour?.Advance();
        Move();
        UpdateStunAndAerial();
        UpdateBalloon();
        UpdateAbnormality();
        TouchPlayer();
    }

    private void Move()
    {
        var move = _velocityThisFrame * MMRun.StepTime;
        // A current carries a monster only while something pushes the monster.
        if (_positionToAddThisFrame != Vector2.Zero)
            move += GameLevel.Board.CalcMovePos(Position, _positionToAddThisFrame / MMRun.StepTime, MMRun.StepTime) - Position;
        _velocityThisFrame = _positionToAddThisFrame = Vector2.Zero;
        if (CanBeHit && !IsPlayingStun)
            Slide(move);
    }

    private void Slide(Vector2 move)
    {
        if (IsPlayingStun)
            return;
        Position = GameLevel.Board.Slide(Position, move, ColliderRadius, Passage, out var normal);
        if (normal != Vector2.Zero)
            State?.OnCollision(normal);
    }

    /// <summary>
    /// Hurts the hero when the monster begins to touch them, but not again while they still touch. If the monster lands on the hero after a
    /// jump, this counts as a new touch.
    /// </summary>
    private void TouchPlayer()
    {
        var player = GameLevel.Player;
        var wasTouching = _isTouchingPlayer;
        var isNear = player.IsAlive && DistanceTo(player) <= HitBoxRadius + player.HitBoxRadius;
        _isTouchingPlayer = isNear && CanBeHit;
        if (isNear && IsInBalloon && !IsKnockingBack)
            OnPopBalloon();
        else if (_isTouchingPlayer && !wasTouching)
            player.OnTryHit(new(EAttackMethod.kBodyCollision, this, GetAttackDamageFor(player)));
    }
}
