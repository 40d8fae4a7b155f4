using Kiv.Simulation.Events;
using Kiv.Simulation.Referee;
using Kiv.Simulation.World;
using Kiv.Tables.Match;

namespace Kiv.Client.Match;

/// <summary>A match that is judged on this computer.</summary>
public sealed class LocalMatchSource : IMatchSource
{
    /// <summary>
    /// In seconds. After a long frame the match runs slower for a moment, because a larger step would make everything jump.
    /// </summary>
    private const float LongestTick = 1 / 20f;

    private readonly LocalMatch _match;
    // The players who were hunters in a game of tag. Recorded here because the end of a match removes all transformations.
    private readonly HashSet<uint> _hunters = [];
    private uint? _decider;
    private bool _hasStarted;

    public LocalMatchSource(LocalMatch match)
    {
        _match = match;
        Core.Events.RegisterEventCallback<PlayerDeathEventData>(death => _decider = death.IsFinaleDeathEvent ? death.DeadPlayer.UID : null);
        Core.Events.RegisterEventCallback<PlayerTurnedIntoPolymorphEventData>(turned =>
        {
            if (turned.BecomesHunter)
                _hunters.Add(turned.TargetPlayer.UID);
        });
    }

    public GameCore Core => _match.Core;
    public MatchEnd? End { get; private set; }

    public void Start() => _hasStarted = true;

    public void Update(float delta)
    {
        if (!_hasStarted || End != null)
            return;
        _match.Update(MathF.Min(delta, LongestTick));
        if (_match.IsOver)
            End = Conclude(_match.Ranks);
    }

    private static EGameResultType ToResult(MatchRank rank) => rank.Outcome switch
    {
        MatchOutcome.Win => EGameResultType.kWin,
        MatchOutcome.Draw => EGameResultType.kDraw,
        _ => EGameResultType.kLose,
    };

    private MatchEnd Conclude(IReadOnlyList<MatchRank> ranks)
    {
        var mine = ranks.FirstOrDefault(static rank => rank.Player.IsMe);
        var result = new ResultUIRequestEventData(IsObserverMode: mine == null, ToResult(mine ?? ranks[0]))
        {
            PlayerScores = ranks.ToDictionary(static rank => rank.Player.UID, static rank => rank.Score),
            PlayerRankings = ranks.ToDictionary(static rank => rank.Player.UID, static rank => rank.Place),
            TeamScores = ranks.Select(static rank => rank.Player.OriginTeamId).Distinct().ToDictionary(static team => (uint)team, _match.GetDecidingScore),
            ZombieResult = Core.ScoringMatchType != ScoringMatchType.SMT_ZOMBIE ? null
                : _hunters.Contains(ranks[0].Player.UID) ? EWinningTeam.kZombie : EWinningTeam.kHuman,
        };
        return new MatchEnd(result)
        {
            SlowMotionOn = GameModesTable.GetTableRow((int)Core.CurrentGameMode) is not { SlowMotion: true } || _decider == null ? null
                : Core.Type == EGameModeType.kSurvival ? ranks[0].Player.UID : _decider,
            Outcomes = ranks.ToDictionary(static rank => rank.Player.UID, ToResult),
        };
    }
}
