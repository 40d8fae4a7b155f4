namespace Kiv.Simulation.Bots;

/// <summary>How well the player plays and what they like to do, as the tables say.</summary>
public sealed partial class AIView
{
    /// <summary>The type of all players in tag: while they are free they run away, and hunters attack.</summary>
    private const int TagType = 6;

    /// <summary>The type of all players in survival: after the first fights they keep away from each other, and later they attack more and more.</summary>
    private const int SurvivalType = 7;

    /// <summary>Matches shorter than this many seconds have no phases.</summary>
    private const float MIN_DURATION = 10;

    private const int Phases = 10;

    private int _progress;
    private int _priorityIndex;

    /// <summary>What the player has in mind. An AI type lists its weights in this order.</summary>
    public enum EPattern
    {
        kNone = -1,

        /// <summary>Collects items.</summary>
        kFarming = 0,

        /// <summary>Breaks boxes, or walks about.</summary>
        kWander = 1,

        /// <summary>Keeps away from rivals.</summary>
        kAvoid = 2,

        kAttack = 3,

        /// <summary>Stands still for a moment.</summary>
        kStop = 4,

        /// <summary>Takes the risk of walking where water will come.</summary>
        kDive = 5,

        /// <summary>Goes after a chosen player, or to a chosen cell.</summary>
        kAiming = 6,

        kSaveAlly = 7,
        kMax = 8,
    }

    /// <summary>The actions that an AI type can list. The numbers in its list are one higher.</summary>
    internal enum EActState
    {
        kSuperSkill = 0,
        kBasicSkill0 = 1,
        kBasicSkill1 = 2,
        kAvoidSkill = 3,
        kKickBubble = 4,
        kTouchAlly = 6,
        kTouchEnemy = 7,
        kGetItem = 8,
        kPushObject = 9,
        kPutBubbleContinuously = 10,
        kMisjudgment = 11,
        kDontCheckDangerArea = 12,
        kGetFlag = 14,
        kProtectAlly = 15,
        kReturnToBase = 16,
        kStealFlag = 17,
        kGetClover = 20,
        kAttackHighScore = 21,
    }

    public EPattern Pattern { get; internal set; } = EPattern.kNone;

    internal StAILevelInfo LevelInfo { get; private set; } = new(new());

    internal StAITypeInfo TypeInfo { get; set; } = new([], [], []);

    private StAITimeInfo TimeInfo { get; set; } = new([]);

    private int AILevel { get; set; }

    /// <summary>If there is no such row, the player keeps the present level.</summary>
    public void SetAiLevel(int level)
    {
        if (AILevelTable.GetTableRow(level) is { } row)
            LevelInfo = new(row);
        AILevel = level;
    }

    public void SetAiType(int type)
    {
        if (AITypeTable.GetTableRow(type) is { } row)
        {
            TypeInfo = new([row.W1, row.W2, row.W3, row.W4, row.W5, row.W6, row.W7, row.W8, row.W9, row.W10],
                [row.L1, row.L2, row.L3, row.L4, row.L5, row.L6, row.L7, row.L8, row.L9, row.L10], row.Priority);
        }
    }

    public void SetAiTime(int time)
    {
        if (AITimeTable.GetTableRow(time) is { } row)
            TimeInfo = new([row.T1, row.T2, row.T3, row.T4, row.T5, row.T6, row.T7, row.T8, row.T9, row.T10]);
        SetAiLevelByTime();
    }

    /// <summary>Whether it is this action's turn, and the player's level lets them think of it.</summary>
    internal bool CanAct(EActState state, EAILevelInfoActionType type) => GetCurrentState() == state && CanActType(type);

    internal bool CanActType(EAILevelInfoActionType type) => Chance(LevelInfo[type]);

    /// <summary>Goes on to the next priority. Returns false after the last one.</summary>
    internal bool IncreasePriorityIndex()
    {
        _priorityIndex = (_priorityIndex + 1) % Math.Max(1, TypeInfo.Priority.Length);
        return _priorityIndex > 0;
    }

    internal EActState? GetCurrentState() => TypeInfo.Priority.Length > 0 ? (EActState)(TypeInfo.Priority[_priorityIndex] - 1) : null;

    /// <summary>Chooses what the player does next, by the weights that the AI type has for this phase of the match. Phases never go back.</summary>
    internal EPattern GetCurrentPattern()
    {
        if (Player.IsInBalloonState)
            return EPattern.kAvoid;
        if (ForceMoveToAimingTarget)
            return EPattern.kAiming;
        if (Player.Riding is not EmptyVehicle && Player.SpeedLevel < Player.MinSpeedLevel)
            return EPattern.kDive;
        if (TypeInfo.W.Length == 0)
            return EPattern.kWander;
        HasPhases(out var phase);
        if (Core.TryGetScoreInfo(out var score) && score is { GoalScore: > 0, TeamScoreMap.Count: > 0 })
            phase = Math.Max(phase, Math.Min(Phases - 1, (int)(score.TeamScoreMap.Values.Max() * Phases / score.GoalScore)));
        _progress = Math.Max(_progress, phase);
        var weights = (WinningRatio(score) >= 0.5f ? TypeInfo.W : TypeInfo.L)[_progress];
        var choice = WeightedDraw.IndexOf(weights, Draw(Math.Max(1, weights.Sum())));
        return choice < 0 ? EPattern.kWander : (EPattern)choice;
    }

    private void SetAiLevelByTime()
    {
        if (TimeInfo.AILevels.Length > 0 && HasPhases(out var phase) && TimeInfo.AILevels[phase] is var level && level != AILevel)
            SetAiLevel(level);
    }

    private bool HasPhases(out int phase)
    {
        var duration = Core.PlayDuration;
        var hasPhases = float.IsFinite(duration) && duration > MIN_DURATION;
        phase = hasPhases ? Math.Clamp((int)(Core.PlayTime / duration * Phases), 0, Phases - 1) : Phases / 2;
        return hasPhases;
    }

    /// <summary>The share of the points that the player's team has. It counts only in some modes; in tag, it counts who hunts.</summary>
    private float WinningRatio(ScoreInfoEventData? score)
    {
        if (Core.Type == EGameModeType.kZombie)
            return Player.HasZombiePolymorphBuff ? 0 : 1;
        if (score == null || GameModesTable.GetTableRow((int)Core.CurrentGameMode) is not { AIMindsScore: true })
            return 0.5f;
        var (own, best) = (score.GetTeamScore((uint)Player.OriginTeamId), 0u);
        foreach (var (team, points) in score.TeamScoreMap)
            best = team == (uint)Player.OriginTeamId ? best : Math.Max(best, points);
        return own + best == 0 ? 0.5f : (float)own / (own + best);
    }
}
