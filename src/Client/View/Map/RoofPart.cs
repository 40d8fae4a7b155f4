using System.Numerics;
using Kiv.Common;
using Kiv.Simulation.Board;
using Kiv.Simulation.Players;

namespace Kiv.Client.View.Map;

/// <summary>
/// Roofs hide what is below them from everybody outside. One opens for a team as soon as one of its players is inside; for a player who is
/// inside, everything but the open roofs is dark.
/// </summary>
public sealed class RoofPart : MatchPart
{
    /// <summary>Over all that stands or flies.</summary>
    private const float Shade = Depth.Air - 3;

    private static readonly Color Dark = Color.Parse("#241A52A0");

    private readonly CellGroups _roofs;
    private readonly bool[] _isOpen;
    private int _mine = CellGroups.None;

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
        var watcher = View.Watcher;
        Array.Fill(_isOpen, watcher == null);
        foreach (var player in Core.Players)
            if (player.Team == watcher?.Team && player.State is not Player.PlayerDeadState && _roofs[player.TargetCoord] is >= 0 and var roof)
                _isOpen[roof] = true;
        _mine = watcher == null || watcher.State is Player.PlayerDeadState ? CellGroups.None : _roofs[watcher.TargetCoord];
    }

    /// <summary>Whether a roof hides what is on the cell.</summary>
    public bool Covers(StCellCoord cell) => _isOpen.Length > 0 && _roofs[cell] is >= 0 and var roof && !_isOpen[roof];

    /// <summary>Also beyond the board.</summary>
    public bool IsDark(StCellCoord cell) => _mine != CellGroups.None && (_roofs[cell] is not (>= 0 and var roof) || !_isOpen[roof]);

    public override void Draw(in Painter painter)
    {
        if (_isOpen.Length == 0)
            return;
        foreach (var tile in Core.AllTiles)
        {
            var cell = tile.Coordinate;
            if (Covers(cell))
                DrawRoof(painter, tile);
            if (IsDark(cell))
                painter.Fill(Rect.Around(cell.Center, Vector2.One), Dark, Shade);
        }
        if (_mine != CellGroups.None)
            painter.FillAround(new Rect(0, 0, Core.Width, Core.Height), View.Camera.Camera.Area.Grow(1), Dark, Shade);
    }

    private void DrawRoof(in Painter painter, Tile tile)
    {
        var (cell, z) = (tile.Coordinate, Depth.Effect(tile.Coordinate.Y) - 0.5f);
        foreach (var tileObject in tile.ObjectCaches)
            if (tileObject is TileObject roof && roof.Specialty.IsCeiling())
                for (var row = 0; row < roof.CeilingVerticalCover(); row++)
                    painter.Put(Art.Object(roof.Visual), cell.Center + new Vector2(0, row), z);
        if (!Covers(cell + EDirectionType.kDown.ToCellCoord()))
            painter.Put(Art.Object("roof_eaves"), cell.Center, z, order: 1);
    }
}
