namespace Kiv.Simulation.Referee;

/// <summary>The zone that shrinks in survival matches. Whoever stays outside too long is popped.</summary>
internal sealed class ClosingField
{
    private const int StepsToLive = 3;

    private readonly SingleGameCore _core;
    private readonly RefereeTable.RefereeData _table;
    private readonly float _stepPeriod;
    private readonly float _recovery;
    private readonly Dictionary<uint, Exposure> _exposures = [];
    private readonly List<KeyValuePair<Player, MagneticFieldStatus>> _changes = [];
    private int _nextStep;
    private int _announcedStep = -1;
    private Zone _from;
    private Zone _to;
    private float _shrinkStart;

    public ClosingField(SingleGameCore core, RefereeTable.RefereeData table)
    {
        _core = core;
        _table = table;
        var mode = core.GameModeConfig;
        _stepPeriod = Math.Max(1, mode.SurvivalKillingFieldStepPeriod).MsToSec();
        _recovery = _stepPeriod / Math.Max(_stepPeriod, mode.SurvivalKillingFieldOutStepPeriod.MsToSec());
        _from = _to = new(new(0, 0), new(core.Width - 1, core.Height - 1));
    }

    /// <summary>Players whom the field pops in this tick go to the list.</summary>
    public void Update(float timeDelta, List<Player> popped)
    {
        if (_nextStep < _table.FieldSteps.Length && _core.CurrentTimestamp >= _table.FieldSteps[_nextStep].StartInMs)
            Shrink(_table.FieldSteps[_nextStep++].Cells);
        Announce();
        if (_nextStep == 0)
            return;
        var zone = GetZone();
        foreach (var player in _core.Players)
        {
            if (player.State is not Player.PlayerDeadState && Expose(player, zone.Contains(player.TargetCoord), timeDelta))
                popped.Add(player);
        }
        if (_changes.Count == 0)
            return;
        _core.Events.SendEvent(new MagneticFieldStatusEventData(_changes.ToArray()));
        _changes.Clear();
    }

    private static Zone Narrow(Zone zone, int cells)
    {
        var middle = new StCellCoord((zone.BottomLeft.X + zone.TopRight.X) / 2, (zone.BottomLeft.Y + zone.TopRight.Y) / 2);
        // However small the board, its middle stays open.
        return new(
            new(Math.Min(zone.BottomLeft.X + cells, middle.X), Math.Min(zone.BottomLeft.Y + cells, middle.Y)),
            new(Math.Max(zone.TopRight.X - cells, middle.X), Math.Max(zone.TopRight.Y - cells, middle.Y)));
    }

    /// <summary>Once a step is over, tells when the next one comes and what it leaves open.</summary>
    private void Announce()
    {
        var isShrinking = _nextStep > 0 && _core.CurrentTime < _shrinkStart + _table.FieldStepDurationInMs.MsToSec();
        if (isShrinking || _announcedStep == _nextStep || _nextStep >= _table.FieldSteps.Length)
            return;
        _announcedStep = _nextStep;
        var step = _table.FieldSteps[_nextStep];
        var next = Narrow(_to, step.Cells);
        _core.Events.SendEvent(new RecvMagneticFieldShrinkEventData(
            MagneticShrinkType.MST_INFORM, _to.BottomLeft, _to.TopRight, next.BottomLeft, next.TopRight,
            _core.CurrentTimestamp, step.StartInMs.MsToSec() - _core.CurrentTime));
    }

    private void Shrink(int cells)
    {
        (_from, _to) = (_to, Narrow(_to, cells));
        _shrinkStart = _core.CurrentTime;
        _core.Events.SendEvent(new RecvMagneticFieldShrinkEventData(
            MagneticShrinkType.MST_SHRINK, _from.BottomLeft, _from.TopRight, _to.BottomLeft, _to.TopRight,
            _core.CurrentTimestamp, _table.FieldStepDurationInMs.MsToSec()));
    }

    /// <summary>The zone that is open now. Its edges move a second less than the step lasts, as they are shown.</summary>
    private Zone GetZone()
    {
        var duration = _table.FieldStepDurationInMs.MsToSec() - 1;
        var progress = duration > 0 ? Math.Clamp((_core.CurrentTime - _shrinkStart) / duration, 0, 1) : 1;
        return new(Between(_from.BottomLeft, _to.BottomLeft, progress), Between(_from.TopRight, _to.TopRight, progress));
    }

    private static StCellCoord Between(StCellCoord from, StCellCoord to, float progress) =>
        new(Vector2.Lerp(new(from.X, from.Y), new(to.X, to.Y), progress));

    /// <summary>True when the player has been outside too long. Inside it recovers, slower.</summary>
    private bool Expose(Player player, bool isInside, float timeDelta)
    {
        var (time, wasInside) = _exposures.GetValueOrDefault(player.UID, new(0, IsInside: true));
        if (isInside != wasInside)
            _changes.Add(new(player, isInside ? MagneticFieldStatus.MFS_END : MagneticFieldStatus.MFS_START));
        time = Math.Max(0, time + (isInside ? -_recovery : 1) * timeDelta);
        _exposures[player.UID] = new(time, isInside);
        if (time < StepsToLive * _stepPeriod)
            return false;
        _changes.Add(new(player, MagneticFieldStatus.MFS_DEAD));
        return true;
    }

    /// <summary>Seconds outside that the player has not recovered from.</summary>
    private readonly record struct Exposure(float Time, bool IsInside);

    /// <summary>Cells, both corners included.</summary>
    private readonly record struct Zone(StCellCoord BottomLeft, StCellCoord TopRight)
    {
        public bool Contains(StCellCoord cell) =>
            cell.X >= BottomLeft.X && cell.X <= TopRight.X && cell.Y >= BottomLeft.Y && cell.Y <= TopRight.Y;
    }
}
