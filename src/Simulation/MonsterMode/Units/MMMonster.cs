using Kiv.Tables.Monster;

namespace Kiv.Simulation.MonsterMode;

/// <summary>A monster: its row, scaled by the stage's difficulty, and the states that it acts by.</summary>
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

    /// <summary>Shows the target marker.</summary>
    public bool IsTargeted => GameLevel.Player.AttackTarget == this && CanBeTargeted;

    /// <summary>Hidden, with its gauge.</summary>
    public bool IsInTeleport { get; internal set; }

    public bool IsInJump { get; internal set; }

    /// <summary>0 at take-off and on the ground, towards 1 at the landing.</summary>
    public float JumpProgress { get; internal set; }

    public float VisualScale { get; internal set; } = 1;

    /// <summary>Left on the floor at its death.</summary>
    public List<MMDrop> DropItems { get; } = [];

    /// <summary>The direction in which the map makes it face.</summary>
    internal Vector2 Angle { get; }

    internal bool LockHitAnimation { get; set; }

    /// <summary>Walkers push each other apart.</summary>
    internal bool IsSolid => Passage == EMMPassage.None && CanBeHit;

    public float FilterMoveSpeed(float speed) => MoveSpeedFilters.Boost(speed);

    internal MMMonsterState? FindStateWithID(int id) => _states.Find(state => state.StateID == id);

    /// <summary>States that name the same weapon share it: one aims, the next fires.</summary>
    internal MMWeaponComponent GetWeapon(int id) => _weapons.TryGetValue(id, out var weapon) ? weapon
        : _weapons[id] = MMWeaponComponent.CreateFromTable(id, this) ?? throw new InvalidDataException($"weapon {id} of monster {Row.ID} has no row");

    /// <summary>Takes effect at once, also from within a state.</summary>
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
        // The bigger one is pushed less.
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
        // Currents carry a monster only while it is pushed.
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

    /// <summary>Damages only when the contact begins. Landing on the hero counts as a new contact.</summary>
    private void TouchPlayer()
    {
        var player = GameLevel.Player;
        var wasTouching = _isTouchingPlayer;
        // A bubble rises over the place where the monster stands; a hero who touches any of it pops it.
        var height = IsInBalloon ? Row.BalloonScale / 2000f : 0;
        var isNear = player.IsAlive && player.Position.DistanceToLine(Position, Vector2.UnitY, height) <= HitBoxRadius + player.HitBoxRadius;
        _isTouchingPlayer = isNear && CanBeHit;
        if (isNear && IsInBalloon && !IsKnockingBack)
            OnPopBalloon();
        else if (_isTouchingPlayer && !wasTouching)
            player.OnTryHit(new(EAttackMethod.kBodyCollision, this, GetAttackDamageFor(player)));
    }
}
