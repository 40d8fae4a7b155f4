namespace Kiv.Simulation.Referee;

/// <summary>Counts the points and pops of a match, and works out the ranks.</summary>
public sealed class Scoreboard(SingleGameCore core, ModeRules rules)
{
    private readonly OrderedDictionary<uint, Line> _lines = [];
    private readonly OrderedDictionary<int, int> _teamScores = [];
    private bool _isChanged;
    private ScoreChangeReason _reason;

    /// <summary>
    /// Returns the team of a player for the ranks, 0 for the best one, even if all its players have left. It is set in modes in which players
    /// change their team during the match.
    /// </summary>
    public Func<Player, int>? JudgeSide { get; set; }

    public int HighestScore => _teamScores.Values.Max();

    /// <summary>Whether a team has reached the goal.</summary>
    public bool IsGoalReached { get; private set; }

    /// <summary>Whether only one of several teams still has players in the match, or none.</summary>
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

    /// <summary>Whether a team can win before the time is over.</summary>
    public bool CanEndEarly => rules.GoalScore > 0 || CountsLives;

    private bool CountsLives => rules.CountsLives(core.GameModeConfig.ScoringLifeCount);

    public void Add(Player player)
    {
        _lines.Add(player.UID, new(player));
        _teamScores.TryAdd(player.OriginTeamId, 0);
        _isChanged = true;
    }

    /// <param name="reason">Shown with the points. Most modes have only one way to score, and give no reason.</param>
    public void AddScore(Player player, int points, ScoreChangeReason reason = ScoreChangeReason.SCR_UNKNOWN)
    {
        // All changes in a record have the same reason, so the earlier ones are sent first.
        if (reason != _reason)
            Publish();
        _reason = reason;
        _lines[player.UID].Score += points;
        AddTeamScore(player.OriginTeamId, points);
    }

    /// <summary>Adds points for winning, at the end of the match. The result shows them beside the others.</summary>
    public void AddWinBonus(Player player, int points, ScoreChangeReason reason)
    {
        AddScore(player, points, reason);
        _lines[player.UID].WinBonus += points;
    }

    /// <summary>Adds points to the score of a team.</summary>
    public void AddTeamScore(int team, int points)
    {
        _teamScores[team] += points;
        IsGoalReached |= rules.GoalScore > 0 && _teamScores[team] >= rules.GoalScore;
        _isChanged = true;
    }

    /// <summary>Adds points to the score of a team, and to those of all its players.</summary>
    public void AddSharedScore(int team, int points)
    {
        foreach (var line in _lines.Values.Where(line => line.Player.OriginTeamId == team && !line.HasLeft))
            line.Score += points;
        AddTeamScore(team, points);
    }

    public int GetScore(Player player) => _lines[player.UID].Score;

    /// <summary>Returns how many rivals the player has popped since they were last popped themselves.</summary>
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

    /// <summary>Sends the scores on the event bus if they have changed.</summary>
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
    /// Returns the ranks of all players, the best team first. Teams with players in the match come before the others. The others follow by
    /// how long they lasted. Then the lives left decide between two teams, then the score, and at last who was popped less often.
    /// </summary>
    /// <param name="leaver">A player whose team is ranked as if it went out now.</param>
    public IReadOnlyList<MatchRank> Rank(Player? leaver = null)
    {
        var leaving = JudgeSide == null ? leaver?.OriginTeamId : null;
        var sides = _lines.Values.GroupBy(line => SideOf(line.Player))
            .Select(side => new Side(
                side.Key,
                JudgeSide != null ? 0 : side.Max(line => line.OutAt ?? (side.Key == leaving ? core.CurrentTimestamp : uint.MaxValue)),
                side.Sum(LivesOf),
                JudgeSide == null ? _teamScores[side.Key] : -side.Key,
                side.Sum(line => line.Deaths)))
            .OrderByDescending(side => side).ToList();
        var ranks = new List<MatchRank>();
        foreach (var side in sides)
        {
            var place = 1 + sides.Count(other => other.CompareTo(side) > 0);
            // Among many, a shared first place is a win for each. Only two sides can draw.
            var outcome = place > 1 ? MatchOutcome.Lose
                : sides.Count == 2 && sides[0].CompareTo(sides[1]) == 0 ? MatchOutcome.Draw : MatchOutcome.Win;
            ranks.AddRange(_lines.Values.Where(line => SideOf(line.Player) == side.Team)
                .OrderByDescending(line => line.Score).ThenBy(line => line.Deaths)
                .Select(line => line.ToRank(place, outcome, side.Score, core.GetPlayerMatchResult(line.Player.UID))));
        }
        return ranks;
    }

    /// <summary>
    /// Returns the number that decides between the teams: the lives left in modes that count them, and otherwise the points.
    /// </summary>
    public int GetDecidingScore(int team) =>
        CountsLives ? _lines.Values.Where(line => line.Player.OriginTeamId == team).Sum(LivesOf) : _teamScores.GetValueOrDefault(team);

    private int LivesOf(Line line) => line.OutAt != null ? 0 : line.Player.Life ?? (CountsLives ? 1 : 0);

    private int SideOf(Player player) => JudgeSide?.Invoke(player) ?? player.OriginTeamId;

    private readonly record struct Side(int Team, uint OutAt, int Alive, int Score, int Deaths) : IComparable<Side>
    {
        public int CompareTo(Side other) => (OutAt, Alive, Score, -Deaths).CompareTo((other.OutAt, other.Alive, other.Score, -other.Deaths));
    }

    private sealed class Line(Player player)
    {
        public Player Player { get; } = player;

        public int Score { get; set; }

        /// <summary>The part of the score that the player got for winning.</summary>
        public int WinBonus { get; set; }

        public int Streak { get; set; }

        public int Deaths { get; set; }

        public int Revives { get; set; }

        /// <summary>When the player was out for good; null while they are in the match.</summary>
        public uint? OutAt { get; set; }

        public bool HasLeft { get; set; }

        public MatchRank ToRank(int place, MatchOutcome outcome, int teamScore, SingleGameCore.PlayerMatchResult tally) => new(
            place, Player, outcome, Score, teamScore, (int)tally.Kills, (int)tally.Saves, (int)tally.Captures, Deaths, Revives, HasLeft, WinBonus);
    }
}

public enum MatchOutcome
{
    Win = 0,
    Lose = 1,
    Draw = 2,
}

/// <summary>The rank of a player, during the match or at the end.</summary>
/// <param name="Place">The place of the player's team, counted from 1. Equal teams have the same place.</param>
/// <param name="Kills">How many rivals the player has popped.</param>
/// <param name="Saves">How many team-mates the player has freed.</param>
/// <param name="Captures">How many rivals the player has trapped.</param>
/// <param name="WinBonus">The part of the score that the player got for winning.</param>
public sealed record MatchRank(
    int Place, Player Player, MatchOutcome Outcome, int Score, int TeamScore, int Kills, int Saves, int Captures, int Deaths, int Revives,
        bool HasLeft = false, int WinBonus = 0);
