using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Simulation.Events;
using Kiv.Simulation.Skills;
using Kiv.Simulation.World;
using Kiv.Tables.Skills;

namespace Kiv.Client.Match;

/// <summary>
/// Finds the target cell of a charged skill. If the user has moved the mouse recently, this is the cell under the pointer. Otherwise it is
/// a cell in front of the player, which the direction keys can move. While a skill is charged, the cells that it would reach are marked.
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

    /// <summary>False for a player who uses only the keyboard while the mouse belongs to another player.</summary>
    public bool TakesPointer { get; init; } = true;

    /// <summary>The only cell that lessons allow as the target of the super skill. Null allows all cells.</summary>
    public StCellCoord? ForceTarget { get; set; }

    /// <summary>The skill that the player is charging now.</summary>
    public KivSkill? Charging { get; private set; }

    /// <summary>Call this once a frame, before the match is updated.</summary>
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

    /// <summary>
    /// Call this once a frame. A player who charges a skill can't walk, so the direction keys move the target cell instead.
    /// </summary>
    /// <param name="angle">In degrees clockwise from up. Null while no direction is held.</param>
    public void Steer(float? angle)
    {
        var (before, now) = (_way, host.Clock.UnscaledTime);
        var (sin, cos) = angle is { } degrees ? MathF.SinCos(float.DegreesToRadians(degrees)) : default;
        _way = ((int)MathF.Round(sin), (int)MathF.Round(cos));
        if (Charging == null)
        {
            // A key that was already held for walking doesn't move the target.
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

    /// <summary>The target cell of the skill on this button. Null for skills that need no target.</summary>
    public StCellCoord? GetCell(EInputType button) =>
        SkillTable.GetTableRow(player.GetSkill(button)) is { } row && row.IsChargingSkill() ? Aim(button) : null;

    /// <summary>The cell of the board at a point on the screen, or null outside the board.</summary>
    public StCellCoord? GetCellAt(Vector2 pixel)
    {
        var cell = new StCellCoord(GetPlaceAt(pixel));
        return Core.TileAt(cell) != null ? cell : null;
    }

    public Vector2 GetPlaceAt(Vector2 pixel) => camera.ToWorld(pixel);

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

    /// <summary>Moves the target by one cell. At the edge of the board it slides along the edge.</summary>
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
        Core.Events.SendEvent(new ShowChargingSkillAreaEventData(player.Player.UID, cells, Core.CurrentTimestamp));
    }
}
