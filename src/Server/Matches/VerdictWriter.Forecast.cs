using Kiv.Simulation.Events;
using Kiv.Tables.Match;

namespace Kiv.Server;

// Zones pay a point a second each, so their holders' win can be counted down to.
internal sealed partial class VerdictWriter
{
    private const int LongestCountdown = 10;

    private readonly Dictionary<int, int> _zoneHolders = [];
    private bool _isCountingDown;

    private void ListenToZones()
    {
        On<ZoneStateEventData>(zone => _zoneHolders[zone.Zone] = zone.Holder);
        On<ScoreInfoEventData>(Forecast);
    }

    private void Forecast(ScoreInfoEventData scores)
    {
        var first = _zoneHolders.Values.Where(team => team >= 0 && scores.GoalScore > 0).CountBy(team => (uint)team)
            .Select(held => (Team: held.Key, Seconds: MathF.Ceiling((scores.GoalScore - (float)scores.GetTeamScore(held.Key)) / held.Value)))
            .OrderBy(side => side.Seconds).FirstOrDefault();
        var isNear = first.Seconds is > 0 and <= LongestCountdown && _core.CurrentTime + first.Seconds < _core.GameDuration;
        if (isNear)
        {
            _messages.Add(new SCMatchWinningEstimate
            {
                type = WinningNoticeType.WNT_WINNING, ts = Now, winning_team = first.Team, winning_estimate_ts = scores.Timestamp + first.Seconds.SecToMs(),
            });
        }
        else if (_isCountingDown)
        {
            _messages.Add(new SCMatchWinningEstimate { type = WinningNoticeType.WNT_CANCEL, ts = Now });
        }
        _isCountingDown = isNear;
    }
}
