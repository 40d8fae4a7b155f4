using System.Numerics;
using Kiv.Simulation.Board;
using Kiv.Simulation.Players;

namespace Kiv.Client.Match;

/// <summary>
/// Roofs hide what is below them from everybody outside. One opens for a team as soon as one of its players is inside; for a player who is
/// inside, everything but the open roofs is dark.
/// </summary>
public sealed class RoofPart : MatchPart
{
    /// <summary>Over all that stands or flies.</summary>
    private const float Shade = Depth.Air - 3;

    /// <summary>The pictures lie so many cells above what they cover.</summary>
    private const float Lift = 14 / 64f;
    private const float EdgeWidth = 0.055f;
    private const float DimSeconds = 0.2f;
    private static readonly Color Dark = Color.Parse("#241A52A0");
    private static readonly Color Ink = Color.Parse("#2E2460");

    private readonly CellGroups _roofs;
    private readonly bool[] _isOpen;
    private int _mine = CellGroups.None;
    /// <summary>How dark it is outside, from 0 to 1.</summary>
    private float _dim;

    public RoofPart(MatchView view) : base(view)
    {
        _roofs = new CellGroups(Core, tileObject => tileObject.Specialty.IsCeiling());
        _roofs.Find();
        _isOpen = new bool[_roofs.Count];
    }

    public override void Update(float delta)
    {
        if (_isOpen.Length == 0)
            return;
        var watcher = View.Eyes;
        Array.Fill(_isOpen, watcher == null);
        foreach (var player in Core.Players)
            if (player.Team == watcher?.Team && player.State is not Player.PlayerDeadState && _roofs[player.TargetCoord] is >= 0 and var roof)
                _isOpen[roof] = true;
        _mine = watcher == null || watcher.State is Player.PlayerDeadState ? CellGroups.None : _roofs[watcher.TargetCoord];
        var step = delta / DimSeconds;
        _dim += Math.Clamp((_mine == CellGroups.None ? 0 : 1) - _dim, -step, step);
    }

    /// <summary>Whether a roof hides what is on the cell.</summary>
    public bool Covers(StCellCoord cell) => _isOpen.Length > 0 && _roofs[cell] is >= 0 and var roof && !_isOpen[roof];

    /// <summary>Also beyond the board.</summary>
    public bool IsDark(StCellCoord cell) => _mine != CellGroups.None && IsOutside(cell);

    public override void Draw(in Painter painter)
    {
        if (_isOpen.Length == 0)
            return;
        var dark = Dark.WithAlpha(Dark.A * _dim);
        foreach (var tile in Core.AllTiles)
        {
            var cell = tile.Coordinate;
            if (Covers(cell))
                DrawRoof(painter, cell);
            if (_dim > 0 && IsOutside(cell))
                painter.Fill(Rect.Around(cell.Center, Vector2.One), dark, Shade);
        }
        if (_dim > 0)
            painter.FillAround(new Rect(0, 0, Core.Width, Core.Height), View.Camera.Camera.Area.Grow(1), dark, Shade);
    }

    private bool IsOutside(StCellCoord cell) => _roofs[cell] is not (>= 0 and var roof) || !_isOpen[roof];

    private void DrawRoof(in Painter painter, StCellCoord cell)
    {
        // It may be gone already, before the roofs are told apart anew.
        if (FindRoof(cell) is not { } roof)
            return;
        var z = Depth.Effect(cell.Y) - 0.5f;
        for (var row = 0; row < roof.CeilingVerticalCover(); row++)
        {
            var part = new StCellCoord(cell.X, cell.Y + row);
            painter.Put(Art.Object(roof.Visual), part.Center, z);
            DrawEdges(painter, part, z);
        }
        if (!Covers(cell + EDirectionType.kDown.ToCellCoord()))
            painter.Put(Art.Object("roof_eaves"), cell.Center, z, order: 1);
    }

    /// <summary>Ink along the sides and the ridge; the eaves close it below.</summary>
    private void DrawEdges(in Painter painter, StCellCoord part, float z)
    {
        var area = Rect.Around(part.Center + new Vector2(0, Lift), Vector2.One);
        if (!IsRoofed(part + EDirectionType.kLeft.ToCellCoord()))
            painter.Fill(area with { Width = EdgeWidth }, Ink, z, 2);
        if (!IsRoofed(part + EDirectionType.kRight.ToCellCoord()))
            painter.Fill(area with { X = area.Right - EdgeWidth, Width = EdgeWidth }, Ink, z, 2);
        if (!IsRoofed(part + EDirectionType.kUp.ToCellCoord()))
            painter.Fill(area with { Y = area.Top - EdgeWidth, Height = EdgeWidth }, Ink, z, 2);
    }

    /// <summary>Whether a closed roof is drawn there: over its own cell, or a tall one from below.</summary>
    private bool IsRoofed(StCellCoord cell) =>
        Covers(cell) || (cell + EDirectionType.kDown.ToCellCoord() is var below && Covers(below) && FindRoof(below)?.CeilingVerticalCover() > 1);

    private TileObject? FindRoof(StCellCoord cell)
    {
        foreach (var tileObject in Core.TileAt(cell)!.ObjectCaches)
            if (tileObject is TileObject roof && roof.Specialty.IsCeiling())
                return roof;
        return null;
    }
}
