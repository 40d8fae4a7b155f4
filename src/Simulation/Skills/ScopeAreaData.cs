using System.Collections;

namespace Kiv.Simulation.Skills;

/// <summary>The cells that a skill reaches. They can be a list, a rectangular part of the board, or none.</summary>
public sealed class ScopeAreaData
{
    public static readonly ScopeAreaData EmptyAreaData = new(default(StZone?));

    private readonly List<StCellCoord>? _cells;
    private readonly BitArray? _members;
    private readonly int _width;
    private readonly StZone? _window;

    /// <summary>Creates an empty list, to which cells can be added.</summary>
    public ScopeAreaData(IGameWorld world)
    {
        _cells = [];
        _width = world.Width;
        _members = new(world.Width * world.Height);
    }

    private ScopeAreaData(StZone? window) => _window = window;

    /// <summary>The list of the cells; null if the area is a rectangular part of the board.</summary>
    public IReadOnlyList<StCellCoord>? Cells => _cells;

    public bool CanShowWarningArea => _cells is { Count: > 0 };

    public static ScopeAreaData OfWindow(StCellCoord bottomLeft, StCellCoord topRight) => new(new StZone(bottomLeft, topRight));

    /// <summary>Adds a cell of the board, unless it is already in the list.</summary>
    public void Add(StCellCoord cell)
    {
        var index = cell.X + cell.Y * _width;
        if (_members![index])
            return;
        _members[index] = true;
        _cells!.Add(cell);
    }

    public bool IsInArea(StCellCoord cell)
    {
        if (_members != null)
            return (uint)cell.X < (uint)_width && (uint)(cell.X + cell.Y * _width) < (uint)_members.Length && _members[cell.X + cell.Y * _width];
        return _window is { } zone
            && cell.X >= zone.LeftBottom.X && cell.X <= zone.RightTop.X && cell.Y >= zone.LeftBottom.Y && cell.Y <= zone.RightTop.Y;
    }
}
