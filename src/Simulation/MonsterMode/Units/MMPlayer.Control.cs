using Kiv.Tables.Monster;

namespace Kiv.Simulation.MonsterMode;

// Player input for walking, the skill and items. A hero who stands still shoots automatically.
public sealed partial class MMPlayer
{
    private const int WaveSkillID = 3;

    /// <summary>Within this many cells of the open gate's middle, the hero is steered along the wall into it.</summary>
    private const float GateReach = 1.5f;

    private readonly MMRoutine _attackRoutine;

    internal event Action? OnAttack;

    internal event Action<MMUnit>? OnAttackHit;

    /// <summary>Of length 1, or zero.</summary>
    public Vector2 InputMoveVector { get; private set; }

    public bool IsMoving => InputMoveVector != Vector2.Zero;

    /// <summary>The monster that shows the target marker.</summary>
    public MMMonster? AttackTarget { get; private set; }

    public bool CanControlByJoypad => !HasAbnormality(EAbnormalityType.kUncontrollable) && !IsWaitingLevelup && !GameLevel.IsZoomWithBoss;

    /// <summary>When the hero last moved, or else came into the stage.</summary>
    internal float LastMovedTime { get; private set; }

    private bool KeepsTarget => !IsMoving && AttackTarget is { CanBeTargeted: true };

    /// <summary>Into the first empty slot; without one it is lost.</summary>
    public void TakeItem(EGameItemType item)
    {
        if (GameItem1 == EGameItemType.kNone)
            GameItem1 = item;
        else if (GameItem2 == EGameItemType.kNone)
            GameItem2 = item;
    }

    internal void ReleaseAttackTarget() => AttackTarget = null;

    internal void Control(MMInput input)
    {
        if (!IsAlive)
            return;
        if (CanControlByJoypad)
            Walk(SteerRoundCorner(SteerIntoGate(input.Move.Unit())));
        else if (CanAttack)
            Halt();
        if (input.Skill && Skill is { IsReady: true } && !IsWaitingLevelup)
            Skill.Use(this);
        if (input.Item1)
            GameItem1 = Fire(GameItem1);
        if (input.Item2)
            GameItem2 = Fire(GameItem2);
    }

    internal void MovePosition(Vector2 target) => Position = GameLevel.Board.Slide(Position, target - Position, BodyRadius, Passage, out _);

    internal override void Update()
    {
        if (!IsAlive)
            return;
        Skill?.Update(GameLevel);
        _attackRoutine.Advance();
        if (AttackTarget != null && CanControlByJoypad)
            Face(DirectionTo(AttackTarget));
        UpdateAbnormality();
    }

    private protected override float GetAnimationSpeed(EMMAnimation animation) =>
        animation switch { EMMAnimation.kWalk => MoveSpeed / 3, EMMAnimation.kAttack => AttackSpeed * 2.25f, _ => 1 };

    /// <summary>The gate is hardly wider than the hero, who is therefore let in from beside it, too.</summary>
    private Vector2 SteerIntoGate(Vector2 direction)
    {
        var board = GameLevel.Board;
        var aside = board.Corridor.Center.Y - Position.Y;
        var isAtGate = board.HasOpenedStair && Position.X > board.Width - BodyRadius - 0.05f && MathF.Abs(aside) < GateReach;
        // The keys give an angle, so straight ahead has a Y of almost zero, with either sign.
        var walksAway = direction.Y * MathF.Sign(aside) < -0.1f && MathF.Abs(aside) > 0.5f;
        return isAtGate && direction.X > 0.5f && !walksAway ? new Vector2(0.3f, aside).Unit() : direction;
    }

    /// <summary>A hero who runs straight against something that covers only one side is led past it.</summary>
    private Vector2 SteerRoundCorner(Vector2 direction)
    {
        var ahead = new Vector2(MathF.Round(direction.X), MathF.Round(direction.Y));
        var across = new Vector2(ahead.Y, ahead.X);
        var offset = Vector2.Dot(Position - new StMMCellCord(Position).Center, across);
        // Up to this offset the hero fits into one row of cells; the rest is for rounding.
        if (Vector2.Distance(direction, ahead) > 0.1f || MathF.Abs(offset) < 0.51f - BodyRadius)
            return direction;
        var aside = across * MathF.Sign(offset);
        var next = Position + ahead * (BodyRadius + 0.1f);
        var isBesideFree = IsFree(next + aside) && IsFree(Position + aside);
        return IsFree(next) == isBesideFree ? direction : (ahead * 0.3f + (isBesideFree ? aside : -aside)).Unit();

        bool IsFree(Vector2 place) => !GameLevel.Board.IsSolid(new(place), Passage);
    }

    private void Walk(Vector2 direction)
    {
        if (direction == Vector2.Zero)
            Halt();
        else
        {
            (InputMoveVector, LastMovedTime) = (direction, GameLevel.Time);
            Face(direction);
            if (DefaultAnimation != EMMAnimation.kWalk)
                SetDefaultAnimation(EMMAnimation.kWalk);
        }
        MovePosition(GameLevel.Board.CalcMovePos(Position, direction * MoveSpeed, MMRun.StepTime));
    }

    private void Halt()
    {
        InputMoveVector = Vector2.Zero;
        if (DefaultAnimation == EMMAnimation.kWalk)
            SetDefaultAnimation(EMMAnimation.kStand);
    }

    /// <returns>What is left in the slot.</returns>
    private EGameItemType Fire(EGameItemType item)
    {
        if (item == EGameItemType.kHaeil)
            MMPlayerSkill.CreateFromTable(WaveSkillID)?.Use(this);
        else if (item == EGameItemType.kTurret)
            GameLevel.Add(new MMTurret(GameLevel));
        return EGameItemType.kNone;
    }

    /// <summary>The hero stays with a target until it falls or the hero moves, even when another comes nearer or it goes behind a block.</summary>
    private IEnumerable<float> AttackRoutine()
    {
        var nextAttackTime = 0f;
        while (Weapon != null)
        {
            AttackTarget = IsMoving ? null : GameLevel.FindTarget(Position);
            nextAttackTime = Math.Max(nextAttackTime, AttackTarget == null ? 0 : GameLevel.Time + _data.FirstAttackDelay);
            while (KeepsTarget)
            {
                if (GameLevel.Time >= nextAttackTime - 0.001f && !Weapon.IsAttacking && CanAttack)
                {
                    OnAttack?.Invoke();
                    Weapon.StartAttack(AttackTarget, onHit: OnAttackHit);
                    // Carry the overshoot into the next attack, or small speed boosts would be lost to the step length.
                    nextAttackTime = Math.Max(nextAttackTime, GameLevel.Time - MMRun.StepTime) + 1 / AttackSpeed;
                }
                yield return MMRoutine.NextStep;
                // A target that falls to an earlier shot doesn't cut this attack short; only moving does.
                while (Weapon.IsAttacking && !IsMoving)
                    yield return MMRoutine.NextStep;
            }
            Weapon.CancelAttack();
            AttackTarget = null;
            yield return MMRoutine.NextStep;
        }
    }
}
