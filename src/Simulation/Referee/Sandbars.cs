namespace Kiv.Simulation.Referee;

/// <summary>
/// The mode with zones. A team takes a zone if its players are alone there for a while, and keeps it until another team takes it.
/// Each zone scores a point a second, which counts for a player of the team.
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
            if (bar.FindNextScorer(core) is { } scorer)
                scores.AddScore(scorer, 1);
        }
    }

    private sealed class Bar(StZone zone, int number)
    {
        /// <summary>The only team in the zone.</summary>
        private int _challenger = Nobody;

        private float _time;
        private int _holder = Nobody;

        /// <summary>The players who were in the zone when their team took it.</summary>
        private List<Player> _takers = [];

        private int _turn;

        public void Update(SingleGameCore core, float timeDelta, float seizeTime)
        {
            var team = FindOnlyTeam(core);
            if (team != _challenger)
            {
                (_challenger, _time) = (team, 0);
                Report(core);
            }
            if (team == Nobody || team == _holder)
                return;
            _time += timeDelta;
            if (_time < seizeTime)
                return;
            _holder = team;
            _takers = FindHolders(core);
            Report(core);
        }

        /// <summary>
        /// Returns the player who gets the next point: one of the team who is in the zone or, while none is, one who took it. Several take turns.
        /// </summary>
        public Player? FindNextScorer(SingleGameCore core)
        {
            var scorers = FindHolders(core) is { Count: > 0 } present ? present : _takers;
            return scorers.Count > 0 ? scorers[_turn++ % scorers.Count] : null;
        }

        public ZoneStateEventData Describe(SingleGameCore core) => new(number, _holder, _challenger, core.CurrentTimestamp);

        private void Report(SingleGameCore core) => core.Events.SendEvent(Describe(core));

        private List<Player> FindHolders(SingleGameCore core) => core.Players.FindAll(player => player.Team == _holder && IsInside(player));

        /// <summary>Returns the only team in the zone, or nobody if it is empty or several teams are there.</summary>
        private int FindOnlyTeam(SingleGameCore core)
        {
            var only = Nobody;
            foreach (var player in core.Players)
            {
                if (player.Team == only || !IsInside(player))
                    continue;
                if (only != Nobody)
                    return Nobody;
                only = player.Team;
            }
            return only;
        }

        private bool IsInside(Player player)
        {
            var cell = player.TargetCoord;
            return player.State is Player.PlayerNeutralState && cell.X >= zone.LeftBottom.X && cell.X <= zone.RightTop.X
                && cell.Y >= zone.LeftBottom.Y && cell.Y <= zone.RightTop.Y;
        }
    }
}
