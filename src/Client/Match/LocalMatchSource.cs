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
    private readonly IReadOnlyList<uint> _people;
    // The players who were hunters in a game of tag. Recorded here because the end of a match removes all transformations.
    private readonly HashSet<uint> _hunters = [];
    private uint? _decider;
    private bool _hasStarted;

    /// <param name="people">The UIDs of all people who play on this screen, if there are several.</param>
    public LocalMatchSource(LocalMatch match, IReadOnlyList<uint>? people = null)
    {
        (_match, _people) = (match, people ?? []);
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

    /// <summary>Returns the outcome for the people at this screen. Null if the user only watches, or if some have won and others have lost.</summary>
    public static MatchOutcome? FindOutcome(IReadOnlyList<MatchRank> ranks, IReadOnlyList<uint> people) =>
        ranks.FirstOrDefault(static rank => rank.Player.IsMe)?.Outcome is { } mine
        && ranks.All(rank => rank.Outcome == mine || !people.Contains(rank.Player.UID)) ? mine : null;

    private static EGameResultType ToResult(MatchOutcome outcome) => outcome switch
    {
        MatchOutcome.Win => EGameResultType.kWin,
        MatchOutcome.Draw => EGameResultType.kDraw,
        _ => EGameResultType.kLose,
    };

    private MatchEnd Conclude(IReadOnlyList<MatchRank> ranks)
    {
        var outcome = FindOutcome(ranks, _people);
        var result = new ResultUIRequestEventData(IsObserverMode: outcome == null, ToResult(outcome ?? ranks[0].Outcome))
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
            Outcomes = ranks.ToDictionary(static rank => rank.Player.UID, static rank => ToResult(rank.Outcome)),
        };
    }
}
