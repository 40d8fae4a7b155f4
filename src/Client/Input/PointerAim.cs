using System.Numerics;
using Kiv.Common;
using Kiv.Engine.Drawing;
using Kiv.Engine.Scene;
using Kiv.Simulation.Players;
using Kiv.Simulation.World;

namespace Kiv.Client.Input;

/// <summary>Where skills go that need a cell when no cell was tapped: to the pointer while it is in use, else straight ahead.</summary>
public sealed class PointerAim(Host host, Camera camera)
{
    private const double PointerRest = 2;
    private const int Ahead = 3;

    private Vector2 _pointer = host.Input.PointerPosition;
    private double _lastMoved = double.MinValue;

    /// <summary>Once a frame.</summary>
    public void Update()
    {
        if (host.Input.PointerPosition == _pointer)
            return;
        _pointer = host.Input.PointerPosition;
        _lastMoved = host.Clock.UnscaledTime;
    }

    public StCellCoord GetCell(Player player)
    {
        var core = player.CoreLogic!;
        if (host.Clock.UnscaledTime - _lastMoved < PointerRest && GetCellAt(core, _pointer) is { } pointed)
            return pointed;
        var cell = player.TargetCoord;
        for (var step = 0; step < Ahead && IsInside(core, cell.Offset(player.Facing, 1)); step++)
            cell = cell.Offset(player.Facing, 1);
        return cell;
    }

    /// <summary>The cell of the board below a place on the screen.</summary>
    public StCellCoord? GetCellAt(GameCore core, Vector2 pixel)
    {
        var cell = new StCellCoord(camera.ToWorld(pixel));
        return IsInside(core, cell) ? cell : null;
    }

    private static bool IsInside(GameCore core, StCellCoord cell) => cell.X >= 0 && cell.Y >= 0 && cell.X < core.Width && cell.Y < core.Height;
}
