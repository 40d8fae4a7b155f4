using Kiv.Tables.Monster;

namespace Kiv.Simulation.MonsterMode;

// How the player moves the hero, and uses the skill and items. A hero who stands still shoots by themselves.
public sealed partial class MMPlayer
{
    private const int WaveSkillID = 3;

    private readonly MMRoutine _attackRoutine;

    internal event Action? OnAttack;

    internal event Action<MMUnit>? OnAttackHit;

    /// <summary>The direction of the input, with length 1; zero without input.</summary>
    public Vector2 InputMoveVector { get; private set; }

    public bool IsMoving => InputMoveVector != Vector2.Zero;

    /// <summary>The monster at which the hero shoots. It has a mark.</summary>
    public MMMonster? AttackTarget { get; private set; }

    public bool CanControlByJoypad => !HasAbnormality(EAbnormalityType.kUncontrollable) && !IsWaitingLevelup && !GameLevel.IsZoomWithBoss;

    /// <summary>When the hero last moved, or else when they entered the stage.</summary>
    internal float LastMovedTime { get; private set; }

    private bool KeepsTarget => !IsMoving && AttackTarget is { CanBeTargeted: true };

    /// <summary>Puts an item into the first empty slot. If there is none, the item is lost.</summary>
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
            Walk(input.Move.Unit());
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
        if (AttackTarget is { HP: > 0 } && CanControlByJoypad)
            Face(DirectionTo(AttackTarget));
        UpdateAbnormality();
    }

    private protected override float GetAnimationSpeed(EMMAnimation animation) =>
        animation switch { EMMAnimation.kWalk => MoveSpeed / 3, EMMAnimation.kAttack => AttackSpeed * 2.25f, _ => 1 };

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

    /// <summary>Uses the item. If all monsters are trapped or popped, it would do nothing, so the hero keeps it for the next room.</summary>
    /// <returns>What is left in the slot afterwards.</returns>
    private EGameItemType Fire(EGameItemType item)
    {
        if (GameLevel.IsCalm)
            return item;
        if (item == EGameItemType.kHaeil)
            MMPlayerSkill.CreateFromTable(WaveSkillID)?.Use(this);
        else if (item == EGameItemType.kTurret)
            GameLevel.Add(new MMTurret(GameLevel));
        return EGameItemType.kNone;
    }

    /// <summary>
    /// The hero shoots at one target until it is beaten or the hero moves. They don't change it for a nearer one,
    /// or when it goes behind a block.
    /// </summary>
    private IEnumerable<float> AttackRoutine()
    {
        var nextAttackTime = 0f;
        while (Weapon != null)
        {
            AttackTarget = IsMoving ? null : GameLevel.FindTarget(Position);
            nextAttackTime = Math.Max(nextAttackTime, AttackTarget == null ? 0 : GameLevel.Time + _data.FirstAttackDelay);
            while (KeepsTarget && !IsDue())
                yield return MMRoutine.NextStep;
            while (KeepsTarget)
            {
                if (!Weapon.IsAttacking && CanAttack)
                {
                    OnAttack?.Invoke();
                    Weapon.StartAttack(AttackTarget, onHit: OnAttackHit);
                    // An attack can start up to one step late. The next one makes up for this, because otherwise small
                    // increases in speed would have no effect.
                    nextAttackTime = Math.Max(nextAttackTime, GameLevel.Time - MMRun.StepTime) + 1 / AttackSpeed;
                }
                // This attack ends early only if the hero moves. It goes on even if an earlier shot has just beaten the target.
                do
                    yield return MMRoutine.NextStep;
                while (Weapon.IsAttacking && !IsMoving);
                // If a shot that is still flying beats the target, the hero looks for another one only when the next attack is due.
                for (var waits = KeepsTarget; waits && !IsMoving && !IsDue();)
                    yield return MMRoutine.NextStep;
            }
            Weapon.CancelAttack();
            AttackTarget = null;
            yield return MMRoutine.NextStep;
        }

        bool IsDue() => GameLevel.Time >= nextAttackTime - 0.001f;
    }
}
