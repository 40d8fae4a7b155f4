using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Simulation.Referee;
using Kiv.Tables.Match;

namespace Kiv.Server;

// Announces a win a few seconds ahead, so that clients can count down. A team wins when the time runs out, or when zones, which pay a point
// each second, bring it to the goal.
internal sealed partial class VerdictWriter
{
    private const int LongestCountdown = 10;

    private readonly Dictionary<int, int> _zoneHolders = [];
    private (uint Team, uint At)? _winByGoal;
    private (uint Team, uint At)? _forecast;

    private void ListenToZones()
    {
        On<ZoneStateEventData>(zone => _zoneHolders[zone.Zone] = zone.Holder);
        On<ScoreInfoEventData>(scores => _winByGoal = FindWinByGoal(scores));
    }

    private void Forecast()
    {
        var forecast = _winByGoal ?? FindWinByTime();
        if (forecast == _forecast || _match.IsOver)
            return;
        _forecast = forecast;
        _messages.Add(forecast is var (team, at)
            ? new SCMatchWinningEstimate { type = WinningNoticeType.WNT_WINNING, ts = Now, winning_team = team, winning_estimate_ts = at }
            : new SCMatchWinningEstimate { type = WinningNoticeType.WNT_CANCEL, ts = Now });
    }

    private (uint Team, uint At)? FindWinByGoal(ScoreInfoEventData scores)
    {
        var first = _zoneHolders.Values.Where(team => team >= 0 && scores.GoalScore > 0).CountBy(team => (uint)team)
            .Select(held => (Team: held.Key, Seconds: MathF.Ceiling((scores.GoalScore - (float)scores.GetTeamScore(held.Key)) / held.Value)))
            .OrderBy(side => side.Seconds).FirstOrDefault();
        return first.Seconds is > 0 and <= LongestCountdown && _core.CurrentTime + first.Seconds < _core.GameDuration
            ? (first.Team, scores.Timestamp + first.Seconds.SecToMs()) : null;
    }

    /// <summary>
    /// The team that leads when the time runs out. Null while the best teams are equal, in tag, where players change sides, and in modes in
    /// which all play together. It is also null in survival while the leaders are trapped, because they would be popped at the end.
    /// </summary>
    private (uint Team, uint At)? FindWinByTime()
    {
        if (_match.TimeLeft is <= 0 or > LongestCountdown || _core.ScoringMatchType == ScoringMatchType.SMT_ZOMBIE)
            return null;
        var ranks = _match.Ranks;
        var (best, next) = (ranks[0], ranks.FirstOrDefault(rank => rank.Player.OriginTeamId != ranks[0].Player.OriginTeamId));
        // With equal scores, the next pop decides, so nobody should feel safe.
        return next != null && ScoreOf(best) != ScoreOf(next) && (_core.Type != EGameModeType.kSurvival || _core.Players.Exists(IsFreeLeader))
            ? ((uint)best.Player.OriginTeamId, _core.GameDuration.SecToMs()) : null;

        bool IsFreeLeader(Player player) =>
            player.OriginTeamId == best.Player.OriginTeamId && player.State is not (Player.PlayerInBalloonState or Player.PlayerDeadState);

        int ScoreOf(MatchRank rank) => _match.GetDecidingScore(rank.Player.OriginTeamId);
    }
}
