namespace Kiv.Simulation.Bots;

/// <summary>How well the player plays and what they like to do, as the tables say.</summary>
public sealed partial class AIView
{
    /// <summary>Matches shorter than this many seconds have no phases.</summary>
    private const float ShortestMatchWithPhases = 10;

    private const int Phases = 10;

    private AILevelTable.AILevelData _level = new();
    private AITypeTable.AITypeData? _type;
    private AITimeTable.AITimeData? _time;
    private int _levelID;
    private int _phase;

    /// <summary>What the player does next. An AI type lists its weights in this order.</summary>
    private enum EPattern
    {
        /// <summary>Collects items.</summary>
        kFarming = 0,

        /// <summary>Breaks boxes.</summary>
        kWander = 1,

        /// <summary>Keeps away from rivals.</summary>
        kAvoid = 2,

        kAttack = 3,

        /// <summary>Stands still for a moment.</summary>
        kStop = 4,

        /// <summary>Takes the risk of walking where water will come.</summary>
        kDive = 5,

        /// <summary>Goes after a chosen rival.</summary>
        kAiming = 6,

        kSaveAlly = 7,
    }

    /// <summary>If there is no such row, the player keeps the present level.</summary>
    public void SetAiLevel(int level)
    {
        _level = AILevelTable.GetTableRow(level) ?? _level;
        _levelID = level;
    }

    public void SetAiType(int type) => _type = AITypeTable.GetTableRow(type) ?? _type;

    public void SetAiTime(int time)
    {
        _time = AITimeTable.GetTableRow(time) ?? _time;
        UpdateLevel();
    }

    private void UpdateLevel()
    {
        if (_time == null || !HasPhases(out var phase) || _time.GetLevel(phase) is var level && level == _levelID)
            return;
        SetAiLevel(level);
    }

    private bool HasPhases(out int phase)
    {
        var duration = Core.PlayDuration;
        var hasPhases = float.IsFinite(duration) && duration > ShortestMatchWithPhases;
        phase = hasPhases ? Math.Clamp((int)(Core.PlayTime / duration * Phases), 0, Phases - 1) : Phases / 2;
        return hasPhases;
    }

    /// <summary>Picks a pattern at random, by the weights that the AI type has for this phase of the match. Phases never go back.</summary>
    private EPattern ChoosePattern()
    {
        if (_type == null)
            return EPattern.kWander;
        HasPhases(out var phase);
        if (Core.TryGetScoreInfo(out var score) && score is { GoalScore: > 0 } && score.TeamScoreMap.Count > 0)
            phase = Math.Max(phase, Math.Min(Phases - 1, (int)(score.TeamScoreMap.Values.Max() * Phases / score.GoalScore)));
        _phase = Math.Max(_phase, phase);
        var weights = _type.GetWeights(IsAhead(score), _phase);
        var choice = WeightedDraw.IndexOf(weights, _random.Next(weights.Sum()));
        return choice < 0 ? EPattern.kWander : (EPattern)choice;
    }

    /// <summary>Whether the player chooses like somebody who is ahead. Only in a few modes does this depend on the score, and in tag on who hunts.</summary>
    private bool IsAhead(ScoreInfoEventData? score)
    {
        if (Core.Type == EGameModeType.kZombie)
            return !Player.HasZombiePolymorphBuff;
        if (score == null || !(Core.CurrentGameMode is >= GameMode.GM_STANDARD and <= GameMode.GM_STANDARD_LADDER || Core.CurrentGameMode.IsAgainstComputer()))
            return true;
        var own = score.GetTeamScore((uint)Player.OriginTeamId);
        foreach (var (team, points) in score.TeamScoreMap)
        {
            if (team != (uint)Player.OriginTeamId && points > own)
                return false;
        }
        return true;
    }
}
