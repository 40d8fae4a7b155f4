using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Simulation.Events;
using Kiv.Simulation.Skills;
using Kiv.Simulation.World;
using Kiv.Tables.Skills;

namespace Kiv.Client.Match;

/// <summary>
/// Where charged skills go: to the cell under the pointer while it is in use, else straight ahead, or wherever the player
/// steers from there. While one is charging the cells are marked that it would reach.
/// </summary>
public sealed class PointerAim(Host host, Camera camera, PlayerInput player)
{
    private const double PointerRest = 2;
    private const int Ahead = 3;
    private const double FirstRepeat = 0.25, NextRepeat = 0.07;

    private static readonly EInputType[] Buttons = [EInputType.kSuperSkillButton, EInputType.kNormalSkill01Button, EInputType.kNormalSkill02Button];

    private Vector2 _pointer = host.Input.PointerPosition;
    private EInputType _charged;
    private double _lastMoved = double.MinValue;
    private (StCellCoord Cell, int Level, EDirectionType Facing)? _shown;
    private StCellCoord? _steered;
    private (int X, int Y) _way;
    private double _nextRepeat;

    private GameCore Core => player.Core;

    /// <summary>False for a player whom only keys steer, while somebody else has the pointer.</summary>
    public bool TakesPointer { get; init; } = true;

    /// <summary>The only cell that the super skill may go to, for lessons.</summary>
    public StCellCoord? ForceTarget { get; set; }

    /// <summary>The skill that is charging now.</summary>
    public KivSkill? Charging { get; private set; }

    /// <summary>Once a frame, before the match.</summary>
    public void Update()
    {
        if (TakesPointer && host.Input.PointerPosition != _pointer)
        {
            _pointer = host.Input.PointerPosition;
            _lastMoved = host.Clock.UnscaledTime;
            _steered = null;
        }
        Charging = null;
        foreach (var button in Buttons)
            if (Charging == null && SkillTable.GetTableRow(player.GetSkill(button)) is { } row && row.IsChargingSkill())
                (Charging, _charged) = (player.Player.GetPrepareKivSkill(row.ID), button);
        ShowArea();
    }

    /// <summary>Once a frame. A player who charges a skill can't walk, so meanwhile the same keys move its mark, cell by cell.</summary>
    /// <param name="angle">Degrees clockwise from up; null while nothing is held.</param>
    public void Steer(float? angle)
    {
        var (before, now) = (_way, host.Clock.UnscaledTime);
        var (sin, cos) = angle is { } degrees ? MathF.SinCos(float.DegreesToRadians(degrees)) : default;
        _way = ((int)MathF.Round(sin), (int)MathF.Round(cos));
        if (Charging == null)
        {
            // What was held for walking doesn't move the mark.
            (_steered, _nextRepeat) = (null, double.MaxValue);
            return;
        }
        if (_way != before)
        {
            _nextRepeat = now + FirstRepeat;
            Move(_way.X == before.X ? 0 : _way.X, _way.Y == before.Y ? 0 : _way.Y);
        }
        else if (now >= _nextRepeat)
        {
            _nextRepeat = now + NextRepeat;
            Move(_way.X, _way.Y);
        }
    }

    /// <summary>Null for skills that need no cell.</summary>
    public StCellCoord? GetCell(EInputType button) =>
        SkillTable.GetTableRow(player.GetSkill(button)) is { } row && row.IsChargingSkill() ? Aim(button) : null;

    /// <summary>The cell of the board below a place on the screen.</summary>
    public StCellCoord? GetCellAt(Vector2 pixel)
    {
        var cell = new StCellCoord(camera.ToWorld(pixel));
        return Core.TileAt(cell) != null ? cell : null;
    }

    private StCellCoord Aim(EInputType button)
    {
        if (button == EInputType.kSuperSkillButton && ForceTarget is { } forced)
            return forced;
        if (_steered is { } steered)
            return steered;
        if (host.Clock.UnscaledTime - _lastMoved < PointerRest && GetCellAt(_pointer) is { } pointed)
            return pointed;
        var cell = player.Player.TargetCoord;
        for (var step = 0; step < Ahead && Core.TileAt(cell.Offset(player.Player.Facing)) != null; step++)
            cell = cell.Offset(player.Player.Facing);
        return cell;
    }

    /// <summary>Along the edge of the board where it can't go on.</summary>
    private void Move(int x, int y)
    {
        if ((x, y) == default)
            return;
        var cell = Aim(_charged);
        foreach (var step in (ReadOnlySpan<StCellCoord>)[(x, 0), (0, y)])
            cell = Core.TileAt(cell + step) != null ? cell + step : cell;
        _steered = cell;
    }

    private void ShowArea()
    {
        (StCellCoord, int, EDirectionType)? aimed = Charging == null ? null
            : (Aim(_charged), Charging.CalculateSkillLevelFromCharging(1), player.Player.Facing);
        if (aimed == _shown)
            return;
        _shown = aimed;
        List<StCellCoord> cells = aimed is var (cell, level, facing)
            && SkillConditions.TryCorrectTarget(player.Player, SkillTable.GetTableRow(player.GetSkill(_charged))!, ref cell)
            ? SkillScopes.GetOpenCells(Core, cell, Charging!.CalculateScope(cell, facing, level)) : [];
        Core.Events.SendEvent(new ShowChargingSkillAreaEventData(cells, Core.CurrentTimestamp));
    }
}
