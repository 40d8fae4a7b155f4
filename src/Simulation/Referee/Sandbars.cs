namespace Kiv.Simulation.Referee;

/// <summary>
/// The mode with zones. A team takes a zone if its players are alone there for a while, and keeps it until another team takes it.
/// Each zone scores a point a second.
/// </summary>
internal sealed class Sandbars(SingleGameCore core, Scoreboard scores) : ModeRule
{
    private const int Nobody = -1;

    private readonly Bar[] _bars = [.. (core.DominionInfo?.Zones ?? []).Select((zone, number) => new Bar(zone, number))];
    private readonly float _seizeTime = (core.DominionInfo?.SeizeTime ?? 0).MsToSec();
    private float _sinceLastPay;

    public override IEnumerable<IKivEventData> Recap() => _bars.Select(bar => bar.Describe(core));

    public override void Update(float timeDelta)
    {
        foreach (var bar in _bars)
            bar.Update(core, timeDelta, _seizeTime);
        _sinceLastPay += timeDelta;
        if (_sinceLastPay < 1)
            return;
        _sinceLastPay -= 1;
        foreach (var bar in _bars)
        {
            if (bar.Holder != Nobody)
                scores.AddTeamScore(bar.Holder, 1);
        }
    }

    private sealed class Bar(StZone zone, int number)
    {
        private int _challenger = Nobody;
        private float _time;

        public int Holder { get; private set; } = Nobody;

        public void Update(SingleGameCore core, float timeDelta, float seizeTime)
        {
            var team = FindOnlyTeam(core);
            if (team != _challenger)
            {
                _challenger = team;
                _time = 0;
                Report(core);
            }
            if (team == Nobody || team == Holder)
                return;
            _time += timeDelta;
            if (_time < seizeTime)
                return;
            Holder = team;
            Report(core);
        }

        public ZoneStateEventData Describe(SingleGameCore core) => new(number, Holder, _challenger, core.CurrentTimestamp);

        private void Report(SingleGameCore core) => core.Events.SendEvent(Describe(core));

        private int FindOnlyTeam(SingleGameCore core)
        {
            var only = Nobody;
            foreach (var player in core.Players)
            {
                var cell = player.TargetCoord;
                if (player.State is not Player.PlayerNeutralState || cell.X < zone.LeftBottom.X || cell.X > zone.RightTop.X
                    || cell.Y < zone.LeftBottom.Y || cell.Y > zone.RightTop.Y)
                    continue;
                if (only != Nobody && only != player.Team)
                    return Nobody;
                only = player.Team;
            }
            return only;
        }
    }
}
