namespace Kiv.Simulation.Referee;

/// <summary>Keeps the players' statistics and computes the standings.</summary>
public sealed class Scoreboard(SingleGameCore core, ModeRules rules)
{
    private readonly OrderedDictionary<uint, Line> _lines = [];
    private readonly OrderedDictionary<int, int> _teamScores = [];
    private bool _isChanged;
    private ScoreChangeReason _reason;

    /// <summary>Where sides change in the match: the side of a player as it stands now, the best being 0.</summary>
    public Func<Player, int>? JudgeSide { get; set; }

    public int HighestScore => _teamScores.Values.Max();

    /// <summary>Some side has reached the goal.</summary>
    public bool IsGoalReached { get; private set; }

    /// <summary>Of several sides at most one has players left.</summary>
    public bool IsOneSideLeft
    {
        get
        {
            int? left = null;
            for (var i = 0; i < _lines.Count; i++)
            {
                var line = _lines.GetAt(i).Value;
                if (line.OutAt != null || line.Player.OriginTeamId == left)
                    continue;
                if (left != null)
                    return false;
                left = line.Player.OriginTeamId;
            }
            return _teamScores.Count > 1;
        }
    }

    /// <summary>There is a way to win before the time is up.</summary>
    public bool CanEndEarly => rules.GoalScore > 0 || CountsLives;

    private bool CountsLives => core.CurrentGameMode.TeamCount() == 2 && (!rules.Revives || core.GameModeConfig.ScoringLifeCount > 0);

    public void Add(Player player)
    {
        _lines.Add(player.UID, new(player));
        _teamScores.TryAdd(player.OriginTeamId, 0);
        _isChanged = true;
    }

    /// <param name="reason">Shown with the points; most modes have only one way to score and name none.</param>
    public void AddScore(Player player, int points, ScoreChangeReason reason = ScoreChangeReason.SCR_UNKNOWN)
    {
        // A record names one reason for all its changes.
        if (reason != _reason)
            Publish();
        _reason = reason;
        _lines[player.UID].Score += points;
        AddTeamScore(player.OriginTeamId, points);
    }

    /// <summary>Points that a side gets together.</summary>
    public void AddTeamScore(int team, int points)
    {
        _teamScores[team] += points;
        IsGoalReached |= rules.GoalScore > 0 && _teamScores[team] >= rules.GoalScore;
        _isChanged = true;
    }

    /// <summary>Points that count for a side and for each of its players.</summary>
    public void AddSharedScore(int team, int points)
    {
        foreach (var line in _lines.Values.Where(line => line.Player.OriginTeamId == team && !line.HasLeft))
            line.Score += points;
        AddTeamScore(team, points);
    }

    public int GetScore(Player player) => _lines[player.UID].Score;

    /// <summary>Pops in a row since the player was last popped.</summary>
    public int GetStreak(Player player) => _lines[player.UID].Streak;

    public void CountPop(Player dead, Player? killer, bool isPermanent)
    {
        var line = _lines[dead.UID];
        line.Deaths++;
        line.Streak = 0;
        if (isPermanent)
            line.OutAt = core.CurrentTimestamp;
        if (killer != null)
            _lines[killer.UID].Streak++;
    }

    public void CountRevival(Player player) => _lines[player.UID].Revives++;

    public bool IsOut(Player player) => _lines[player.UID].OutAt != null;

    public void LetBackIn(Player player) => _lines[player.UID].OutAt = null;

    public void CountLeaver(Player player)
    {
        var line = _lines[player.UID];
        line.OutAt ??= core.CurrentTimestamp;
        line.HasLeft = true;
    }

    /// <summary>Sends the current scores to the match.</summary>
    public void Publish()
    {
        if (!_isChanged)
            return;
        _isChanged = false;
        core.Events.SendEvent(Describe());
    }

    public ScoreInfoEventData Describe()
    {
        var info = new ScoreInfoEventData
        {
            GoalScore = rules.GoalScore > 0 ? rules.GoalScore : ScoreInfoEventData.NoGoal,
            Timestamp = core.CurrentTimestamp,
            ScoreChangeReason = _reason,
        };
        foreach (var (team, score) in _teamScores)
            info.TeamScoreMap[(uint)team] = (uint)score;
        foreach (var (uid, line) in _lines)
            info.UserScoreMap[uid] = (uint)line.Score;
        return info;
    }

    /// <summary>
    /// The players, the best side first. Sides with players left come before the others, then the last to go; then
    /// the lives left count, then the score, and of equal scores the side that was popped less.
    /// </summary>
    /// <param name="leaver">The player whose side is ranked as if it went out now.</param>
    public IReadOnlyList<MatchRank> Rank(Player? leaver = null)
    {
        var leaving = JudgeSide == null ? leaver?.OriginTeamId : null;
        var sides = _lines.Values.GroupBy(line => SideOf(line.Player))
            .Select(side => new Side(
                side.Key,
                side.Max(line => line.OutAt ?? (side.Key == leaving ? core.CurrentTimestamp : uint.MaxValue)),
                side.Sum(LivesOf),
                JudgeSide == null ? _teamScores[side.Key] : -side.Key,
                side.Sum(line => line.Deaths)))
            .OrderByDescending(side => side).ToList();
        var ranks = new List<MatchRank>();
        foreach (var side in sides)
        {
            var place = 1 + sides.Count(other => other.CompareTo(side) > 0);
            var outcome = place > 1 ? MatchOutcome.Lose
                : sides.Count(other => other.CompareTo(side) == 0) > 1 ? MatchOutcome.Draw : MatchOutcome.Win;
            ranks.AddRange(_lines.Values.Where(line => SideOf(line.Player) == side.Team)
                .OrderByDescending(line => line.Score).ThenBy(line => line.Deaths)
                .Select(line => line.ToRank(place, outcome, side.Score, core.GetPlayerMatchResult(line.Player.UID))));
        }
        return ranks;
    }

    /// <summary>The number that decides between teams: the lives left where two of them count lives, else the points.</summary>
    public int GetDecidingScore(int team) =>
        CountsLives ? _lines.Values.Where(line => line.Player.OriginTeamId == team).Sum(LivesOf) : _teamScores.GetValueOrDefault(team);

    private int LivesOf(Line line) => line.OutAt != null ? 0 : line.Player.Life ?? (rules.Revives ? 0 : 1);

    private int SideOf(Player player) => JudgeSide?.Invoke(player) ?? player.OriginTeamId;

    private readonly record struct Side(int Team, uint OutAt, int Alive, int Score, int Deaths) : IComparable<Side>
    {
        public int CompareTo(Side other) => (OutAt, Alive, Score, -Deaths).CompareTo((other.OutAt, other.Alive, other.Score, -other.Deaths));
    }

    private sealed class Line(Player player)
    {
        public Player Player { get; } = player;

        public int Score { get; set; }

        public int Streak { get; set; }

        public int Deaths { get; set; }

        public int Revives { get; set; }

        /// <summary>When the player left the match for good.</summary>
        public uint? OutAt { get; set; }

        public bool HasLeft { get; set; }

        public MatchRank ToRank(int place, MatchOutcome outcome, int teamScore, SingleGameCore.PlayerMatchResult tally) => new(
            place, Player, outcome, Score, teamScore, (int)tally.Kills, (int)tally.Saves, (int)tally.Captures, Deaths, Revives, HasLeft);
    }
}

public enum MatchOutcome
{
    Win = 0,
    Lose = 1,
    Draw = 2,
}

/// <summary>How a player stands, or has finished.</summary>
/// <param name="Place">The place of its side, counted from 1; equal sides share it.</param>
/// <param name="Kills">Opponents popped.</param>
/// <param name="Saves">Team-mates freed.</param>
/// <param name="Captures">Opponents trapped.</param>
public sealed record MatchRank(
    int Place, Player Player, MatchOutcome Outcome, int Score, int TeamScore, int Kills, int Saves, int Captures, int Deaths, int Revives,
        bool HasLeft = false);
