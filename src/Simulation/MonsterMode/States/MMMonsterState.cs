using Kiv.Tables.Monster;

namespace Kiv.Simulation.MonsterMode;

/// <summary>
/// One behaviour of a monster. Its row names the states that can follow. A monster keeps its states, so a state still has its
/// old values when it begins again.
/// </summary>
public abstract class MMMonsterState(MMMonster self, MMMonsterStatesTable.MMMonsterStatesData row)
{
    private protected const float NextStep = MMRoutine.NextStep;

    private readonly EMMAnimation[] _animations = [.. row.Animations.Select(ParseAnimationEnum)];

    public int StateID => Row.ID;

    internal float KnockBackMultiplier => Row.KnockbackMultiplier * 0.001f;

    private protected MMMonster Self { get; } = self;

    private protected MMMonsterStatesTable.MMMonsterStatesData Row { get; } = row;

    private protected MMGameLevel GameLevel => Self.GameLevel;

    private protected MMPlayer Player => GameLevel.Player;

    private protected SimRandom Random => GameLevel.Random;

    public static EMMAnimation ParseAnimationEnum(string stateName) => Enum.GetNames<EMMAnimation>().Contains(stateName)
        ? Enum.Parse<EMMAnimation>(stateName)
        : throw new ArgumentException($"[{stateName}] is not defined enum in {typeof(EMMAnimation)}", nameof(stateName));

    internal static MMMonsterState? CreateFromTable(MMMonster owner, int stateID) => MMMonsterStatesTable.GetTableRow(stateID) is not { } row ? null
        : (EMMStateType)row.StateType switch
        {
            EMMStateType.kApproach => new MMMStateApproach(owner, row),
            EMMStateType.kAttack => new MMMStateAttack(owner, row),
            EMMStateType.kRoam => new MMMStateRoam(owner, row),
            EMMStateType.kDash => new MMMStateDash(owner, row, isRoaming: false),
            EMMStateType.kJump => new MMMStateJump(owner, row),
            EMMStateType.kSwitch => new MMMStateSwitch(owner, row),
            EMMStateType.kTransform => new MMMStateTransform(owner, row),
            EMMStateType.kSummon => new MMMStateSummon(owner, row),
            EMMStateType.kKillSelf => new MMMStateKillSelf(owner, row),
            EMMStateType.kAlterScale => new MMMStateAlterScale(owner, row),
            EMMStateType.kAim => new MMMStateAim(owner, row),
            EMMStateType.kStraight => new MMMStateStraight(owner, row),
            EMMStateType.kTeleport => new MMMStateTeleport(owner, row),
            EMMStateType.kRoamingDash => new MMMStateDash(owner, row, isRoaming: true),
            _ => null,
        };

    internal virtual void EnterState() => Self.SetDefaultAnimation(Animation(0));

    /// <summary>What the monster does in this state, as a routine. It stops when the monster changes its state.</summary>
    internal abstract IEnumerable<float> Act();

    /// <summary>Called when the monster leaves the state. Everything that <see cref="Act"/> may have changed must be undone here.</summary>
    internal virtual void ExitState() => Self.LockHitAnimation = false;

    internal virtual void OnCollision(Vector2 normal)
    {
    }

    private protected EMMAnimation Animation(int index) => _animations.ElementAtOrDefault(index);

    private protected MMMonsterState? NextState(int index = 0) => index < Row.NextStates.Length ? Self.FindStateWithID(Row.NextStates[index]) : null;

    /// <summary>Tries to change to the next state, once per cooldown and by chance.</summary>
    private protected bool TryLeave(ref float lastTry, float cooltime, int perMille, int nextIndex = 0)
    {
        if (GameLevel.Time - lastTry < cooltime || NextState(nextIndex) is not { } next)
            return false;
        lastTry = GameLevel.Time;
        if (Random.Next(1000) >= perMille)
            return false;
        Self.SetState(next);
        return true;
    }
}
