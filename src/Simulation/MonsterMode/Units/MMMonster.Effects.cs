namespace Kiv.Simulation.MonsterMode;

// What the hero's add-ons can do to a monster: freeze it, knock it back, stun it and lift it.
public partial class MMMonster
{
    private MMMonsterState? _frozenState;
    private MMRoutine? _knockBack;
    private float _durationOfStun;
    private float _durationOfAerial;
    private int _currentAerialCount;

    /// <summary>
    /// Whether the monster is frozen. The ice breaks early if the monster gets so weak that it changes to its state for low HP.
    /// </summary>
    public bool IsFrozen => _frozenState != null && State == null;

    public bool IsPlayingStun => _durationOfStun > 0;

    /// <summary>How many cells the monster is lifted above its shadow.</summary>
    public float AerialHeight { get; private set; }

    public bool IsKnockingBack => _knockBack is { IsDone: false };

    internal bool Freeze()
    {
        if (State == null)
            return false;
        _frozenState = State;
        SetState(null);
        SetDefaultAnimation(EMMAnimation.kStand);
        return true;
    }

    internal void Thaw()
    {
        // While it was frozen, the monster may have been beaten, or have changed to its state for low HP.
        if (State == null && !IsInBalloon && !IsDead)
            SetState(_frozenState);
        _frozenState = null;
    }

    internal void KnockBack(Vector2 distance) => AddForcePositionVectorThisFrame(Shorten(distance));

    /// <param name="slowMotionTime">How long the knock-back takes, instead of the time that follows from the speed. The game runs in slow
    /// motion for as many real seconds.</param>
    internal void KnockBackProcedurally(Vector2 distance, float speed, float? slowMotionTime)
    {
        var way = Shorten(distance);
        // The middle of the monster may have reached a wall, so push the rest of it out of the wall.
        var end = GameLevel.Board.Slide(Position + way, Vector2.Zero, ColliderRadius, Passage | EMMPassage.Water, out _);
        _knockBack?.Stop();
        _knockBack = GameLevel.Start(Fly(Position, end, slowMotionTime ?? (speed > 0 ? way.Length() / speed : 0)), this);
        if (slowMotionTime > 0)
            GameLevel.Start(SlowDown(GameLevel, slowMotionTime.Value));
    }

    /// <param name="additionType">How the monster trembles: 1 for sideways, 2 for in size.</param>
    internal void ActiveStunAttackEffect(float duration, bool updateDuration, int additionType, int probability)
    {
        if (IsBoss || !GameLevel.Random.Roll(probability))
            return;
        if (!IsPlayingStun || updateDuration)
            _durationOfStun = duration;
        if (additionType is 1 or 2)
            GameLevel.Report(new MMStunShake(this, additionType == 2, duration));
    }

    /// <summary>Lifts the monster, but only if it is stunned.</summary>
    internal void SetAerialAttackEffect(float duration, float aerialPower, int maxCount)
    {
        if (IsPlayingStun && _currentAerialCount < maxCount)
        {
            _durationOfAerial = duration;
            AerialHeight += aerialPower;
            _currentAerialCount++;
        }
    }

    private static IEnumerable<float> SlowDown(MMGameLevel level, float realSeconds)
    {
        for (var passed = 0f; passed < realSeconds && !level.IsZoomWithBoss; passed += MMRun.StepTime / level.TimeScale)
        {
            level.TimeScale = level.Run.FinalShotTimeScaler(passed / realSeconds);
            yield return MMRoutine.NextStep;
        }
        if (!level.IsZoomWithBoss)
            level.TimeScale = 1;
    }

    private IEnumerable<float> Fly(Vector2 from, Vector2 to, float seconds)
    {
        for (var passed = 0f; passed < seconds; passed += MMRun.StepTime)
        {
            Position = Vector2.Lerp(from, to, JOVEasing.Filter01(EJOVEasingType.kQuadraticOut, passed / seconds));
            yield return MMRoutine.NextStep;
        }
        (Position, _driftGoal) = (to, null);
    }

    /// <summary>Returns the part of the way that ends just before the first block or wall.</summary>
    private Vector2 Shorten(Vector2 way) =>
        GameLevel.Board.Raycast(Position, way.Unit(), way.Length(), wallDepth: 0) is { } hit ? way.Unit() * Math.Max(0, hit.Distance - 0.01f) : way;

    private void UpdateStunAndAerial()
    {
        var passed = IsInBalloon || IsDead ? float.MaxValue : MMRun.StepTime;
        _durationOfStun = Math.Max(0, _durationOfStun - passed);
        _durationOfAerial = Math.Max(0, _durationOfAerial - passed);
        if (_durationOfAerial == 0)
            (AerialHeight, _currentAerialCount) = (0, 0);
    }
}
