namespace Kiv.Simulation.Referee;

/// <summary>
/// The mode with zones. A team takes a zone if its players are alone there for a while, and keeps it until another team takes it.
/// Each zone scores a point a second, which counts for the player who took it.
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
            if (bar.Taker is { } taker)
                scores.AddScore(taker, 1);
        }
    }

    private sealed class Bar(StZone zone, int number)
    {
        /// <summary>The player of the only team in the zone who takes it. If they leave, a team-mate who is there takes over.</summary>
        private Player? _challenger;

        private float _time;

        /// <summary>The player who took the zone for the team that holds it.</summary>
        public Player? Taker { get; private set; }

        private int Holder => Taker?.Team ?? Nobody;

        public void Update(SingleGameCore core, float timeDelta, float seizeTime)
        {
            var only = FindOnlyTeam(core);
            var isOther = only?.Team != _challenger?.Team;
            _challenger = only;
            if (isOther)
            {
                _time = 0;
                Report(core);
            }
            if (_challenger == null || _challenger.Team == Holder)
                return;
            _time += timeDelta;
            if (_time < seizeTime)
                return;
            Taker = _challenger;
            Report(core);
        }

        public ZoneStateEventData Describe(SingleGameCore core) => new(number, Holder, _challenger?.Team ?? Nobody, core.CurrentTimestamp);

        private void Report(SingleGameCore core) => core.Events.SendEvent(Describe(core));

        /// <summary>Returns a player of the only team in the zone, or null if it is empty or several teams are there.</summary>
        private Player? FindOnlyTeam(SingleGameCore core)
        {
            Player? only = null;
            foreach (var player in core.Players)
            {
                var cell = player.TargetCoord;
                if (player.State is not Player.PlayerNeutralState || cell.X < zone.LeftBottom.X || cell.X > zone.RightTop.X
                    || cell.Y < zone.LeftBottom.Y || cell.Y > zone.RightTop.Y)
                    continue;
                if (only != null && only.Team != player.Team)
                    return null;
                only = only == null || player == _challenger ? player : only;
            }
            return only;
        }
    }
}
