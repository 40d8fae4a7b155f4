using System.Numerics;
using Kiv.Common;
using Kiv.Engine.Drawing;
using Kiv.Engine.Scene;
using Kiv.Simulation.Events;
using Kiv.Simulation.Skills;
using Kiv.Simulation.World;
using Kiv.Tables.Skills;

namespace Kiv.Client.Input;

/// <summary>
/// Where charged skills go: to the cell under the pointer while it is in use, else straight ahead. While one is charging the
/// cells are marked that it would reach.
/// </summary>
public sealed class PointerAim(Host host, Camera camera, PlayerInput player)
{
    private const double PointerRest = 2;
    private const int Ahead = 3;

    private static readonly EInputType[] Buttons = [EInputType.kSuperSkillButton, EInputType.kNormalSkill01Button, EInputType.kNormalSkill02Button];

    private Vector2 _pointer = host.Input.PointerPosition;
    private EInputType _charged;
    private double _lastMoved = double.MinValue;
    private (StCellCoord Cell, int Level, EDirectionType Facing)? _shown;

    private GameCore Core => player.Core;

    /// <summary>The only cell that the super skill may go to, for lessons.</summary>
    public StCellCoord? ForceTarget { get; set; }

    /// <summary>The skill that is charging now.</summary>
    public KivSkill? Charging { get; private set; }

    /// <summary>Once a frame, before the match.</summary>
    public void Update()
    {
        if (host.Input.PointerPosition != _pointer)
            (_pointer, _lastMoved) = (host.Input.PointerPosition, host.Clock.UnscaledTime);
        Charging = null;
        foreach (var button in Buttons)
            if (Charging == null && SkillTable.GetTableRow(player.GetSkill(button)) is { } row && row.IsChargingSkill())
                (Charging, _charged) = (player.Player.GetPrepareKivSkill(row.ID), button);
        ShowArea();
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
        if (host.Clock.UnscaledTime - _lastMoved < PointerRest && GetCellAt(_pointer) is { } pointed)
            return pointed;
        var cell = player.Player.TargetCoord;
        for (var step = 0; step < Ahead && Core.TileAt(cell.Offset(player.Player.Facing)) != null; step++)
            cell = cell.Offset(player.Player.Facing);
        return cell;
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
