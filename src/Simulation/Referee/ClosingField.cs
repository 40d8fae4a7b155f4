namespace Kiv.Simulation.Referee;

/// <summary>
/// The area of the board that shrinks in survival matches, and also when only computer players are left. A player who is
/// outside for too long is popped.
/// </summary>
internal sealed class ClosingField : ModeRule
{
    private const int StepsToLive = 3, CellsAfterTheTable = 2;

    /// <summary>So many cells to each side of the middle always stay open, so that the last players can still fight.</summary>
    private const int OpenCells = 1;

    /// <summary>
    /// The seconds between two steps when only computer players are left. They break boxes on their way then. Before the last step,
    /// they have more time to fight.
    /// </summary>
    private const float Pause = 3, LastPause = 15;

    private readonly SingleGameCore _core;
    private readonly RefereeTable.RefereeData _table;
    private readonly Scoreboard _scores;
    private readonly bool _isScheduled;
    private readonly float _pace;
    private readonly Dictionary<uint, Exposure> _exposures = [];
    private readonly List<KeyValuePair<Player, MagneticFieldStatus>> _changes = [];
    private RecvMagneticFieldShrinkEventData? _word;
    private int _nextStep;
    private Zone _from;
    private Zone _to;
    private float _shrinkStart;
    private float _toldStart;

    /// <param name="isScheduled">Whether the field closes at the times in the table, even if no people play.</param>
    /// <param name="usualDuration">The length of the matches to which these times belong, in seconds. In shorter ones, the field closes sooner.</param>
    public ClosingField(SingleGameCore core, RefereeTable.RefereeData table, Scoreboard scores, bool isScheduled, float usualDuration)
    {
        _core = core;
        _table = table;
        _scores = scores;
        _isScheduled = isScheduled;
        _pace = core.PlayDuration / usualDuration;
        _from = _to = new(new(0, 0), new(core.Width - 1, core.Height - 1));
    }

    public override void Update(float timeDelta)
    {
        if (!IsShrinking)
            Proceed();
        if (_nextStep == 0)
            return;
        var zone = GetZone();
        foreach (var player in _core.Players)
        {
            if (player.State is not Player.PlayerDeadState)
                Expose(player, zone.Contains(player.TargetCoord), timeDelta);
        }
        if (_changes.Count == 0)
            return;
        _core.Events.SendEvent(new MagneticFieldStatusEventData(_changes.ToArray()));
        _changes.Clear();
    }

    /// <summary>When a popped player comes back, their time outside starts from 0.</summary>
    public override void OnPop(Player popped, Player? killer) => _exposures.Remove(popped.UID);

    /// <summary>Pops the players who are trapped when the time is over. So nobody wins from inside a bubble while a rival is free.</summary>
    public override void Finish()
    {
        // If one side is left, it has won, whether trapped or not.
        if (!_isScheduled || _scores.IsOneSideLeft)
            return;
        foreach (var player in _core.Players)
        {
            if (player.IsInBalloonState)
                _core.TryPop(player);
        }
    }

    /// <summary>Also says who is outside. Players who have lost the connection may still know an older state.</summary>
    public override IEnumerable<IKivEventData> Recap()
    {
        if (_word != null)
            yield return _word;
        var exposed = _core.Players.FindAll(player => _exposures.ContainsKey(player.UID));
        if (exposed.Count > 0)
            yield return new MagneticFieldStatusEventData(
                [.. exposed.Select(player => KeyValuePair.Create(player, StatusOf(_exposures[player.UID].IsInside)))]);
    }

    private bool IsShrinking => _nextStep > 0 && _core.CurrentTime < _shrinkStart + _table.FieldStepDurationInMs.MsToSec();

    private void Proceed()
    {
        var (isHurried, next) = (AreOnlyComputersLeft(), GetNextZone());
        if ((!isHurried && !(_isScheduled && _nextStep < _table.FieldSteps.Length)) || next == _to)
            return;
        var start = isHurried ? _shrinkStart + _table.FieldStepDurationInMs.MsToSec() + (next.IsSmallest ? LastPause : Pause)
            : _core.PlayStart + _pace * _table.FieldSteps[_nextStep].StartInMs.MsToSec();
        if (_core.CurrentTime >= start)
            Shrink();
        else if (_word?.ShrinkType != MagneticShrinkType.MST_INFORM || start != _toldStart)
        {
            // The time changes when the last person goes out.
            _toldStart = start;
            Tell(MagneticShrinkType.MST_INFORM, _to, next, start - _core.CurrentTime);
        }
    }

    /// <summary>
    /// Whether all people are out. The field then closes almost completely and with short pauses, so that nobody has to wait for long.
    /// </summary>
    private bool AreOnlyComputersLeft()
    {
        var hasPeople = false;
        foreach (var player in _core.Players)
        {
            if (player.IsAI)
                continue;
            if (!_scores.IsOut(player))
                return false;
            hasPeople = true;
        }
        return hasPeople;
    }

    private void Shrink()
    {
        (_from, _to, _shrinkStart) = (_to, GetNextZone(), _core.CurrentTime);
        _nextStep++;
        Tell(MagneticShrinkType.MST_SHRINK, _from, _to, _table.FieldStepDurationInMs.MsToSec());
    }

    /// <summary>Returns the next area. Some cells in the middle of the board always stay open.</summary>
    private Zone GetNextZone()
    {
        var cells = _nextStep < _table.FieldSteps.Length ? _table.FieldSteps[_nextStep].Cells : CellsAfterTheTable;
        var middle = new StCellCoord((_to.BottomLeft.X + _to.TopRight.X) / 2, (_to.BottomLeft.Y + _to.TopRight.Y) / 2);
        return new(
            new(Math.Min(_to.BottomLeft.X + cells, middle.X - OpenCells), Math.Min(_to.BottomLeft.Y + cells, middle.Y - OpenCells)),
            new(Math.Max(_to.TopRight.X - cells, middle.X + OpenCells), Math.Max(_to.TopRight.Y - cells, middle.Y + OpenCells)));
    }

    /// <param name="seconds">How long this step takes, or how long it takes until the next one begins.</param>
    private void Tell(MagneticShrinkType type, Zone now, Zone next, float seconds) =>
        _core.Events.SendEvent(_word = new(type, now.BottomLeft, now.TopRight, next.BottomLeft, next.TopRight, _core.CurrentTimestamp, seconds));

    /// <summary>Returns the area that is open now. It stops shrinking one second before the step ends, as the view shows it.</summary>
    private Zone GetZone()
    {
        var duration = _table.FieldStepDurationInMs.MsToSec() - 1;
        var progress = duration > 0 ? Math.Clamp((_core.CurrentTime - _shrinkStart) / duration, 0, 1) : 1;
        return new(Between(_from.BottomLeft, _to.BottomLeft, progress), Between(_from.TopRight, _to.TopRight, progress));
    }

    private static StCellCoord Between(StCellCoord from, StCellCoord to, float progress) =>
        new(CellCoordUtil.ToVector2(from) + CellCoordUtil.ToVector2(to - from) * progress);

    /// <summary>
    /// Counts the time that a player spends outside, and pops them when it gets too long. Inside, the time slowly goes down again.
    /// </summary>
    private void Expose(Player player, bool isInside, float timeDelta)
    {
        var (time, wasInside) = _exposures.GetValueOrDefault(player.UID, new(0, IsInside: true));
        if (isInside != wasInside)
            _changes.Add(new(player, StatusOf(isInside)));
        time = Math.Max(0, time + (isInside ? -_core.FieldRecovery : 1) * timeDelta);
        _exposures[player.UID] = new(time, isInside);
        if (time >= StepsToLive * _core.FieldStepPeriod && _core.TryPop(player))
            _changes.Add(new(player, MagneticFieldStatus.MFS_DEAD));
    }

    private static MagneticFieldStatus StatusOf(bool isInside) => isInside ? MagneticFieldStatus.MFS_END : MagneticFieldStatus.MFS_START;

    /// <summary>A player's time outside, in seconds, less what they have recovered.</summary>
    private readonly record struct Exposure(float Time, bool IsInside);

    /// <summary>A rectangle of cells. Both corner cells belong to it.</summary>
    private readonly record struct Zone(StCellCoord BottomLeft, StCellCoord TopRight)
    {
        public bool IsSmallest => TopRight.X - BottomLeft.X <= 2 * OpenCells && TopRight.Y - BottomLeft.Y <= 2 * OpenCells;

        public bool Contains(StCellCoord cell) =>
            cell.X >= BottomLeft.X && cell.X <= TopRight.X && cell.Y >= BottomLeft.Y && cell.Y <= TopRight.Y;
    }
}
