using System.Numerics;
using Kiv.Simulation.Board;

namespace Kiv.Client.Match;

/// <summary>
/// Draws the roofs. A roof hides everything below it from players outside. It opens for the whole team when one player of the team is
/// inside. For a player who is inside, everything outside the open roofs is a little darker, but rivals and water there stay easy to see.
/// </summary>
public sealed class RoofPart : MatchPart
{
    /// <summary>In front of everything that stands or flies on the board.</summary>
    private const float Shade = Depth.Air - 3;

    /// <summary>The distance in cells by which the picture of a roof is shifted upwards.</summary>
    private const float Lift = 14 / 64f;
    private const float EdgeWidth = 0.055f;
    private static readonly Color Dark = Color.Parse("#241A5238");
    private static readonly Color Ink = Color.Parse("#2E2460");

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
        var watcher = View.Seeker;
        Array.Fill(_isOpen, watcher == null);
        _mine = CellGroups.None;
        // Where the players are drawn counts, so that a roof doesn't close over somebody who is being popped below it.
        foreach (var player in View.Players.All)
            if (player.Player.Team == watcher?.Team && _roofs[new StCellCoord(player.Motion.Position)] is >= 0 and var roof)
            {
                _isOpen[roof] = true;
                if (player.Player == watcher)
                    _mine = roof;
            }
    }

    /// <summary>Whether a closed roof covers the cell.</summary>
    public bool Covers(StCellCoord cell) => _isOpen.Length > 0 && _roofs[cell] is >= 0 and var roof && !_isOpen[roof];

    /// <summary>Whether the cell is dark for the player. Also works for cells outside the board.</summary>
    public bool IsDark(StCellCoord cell) => _mine != CellGroups.None && (_roofs[cell] is not (>= 0 and var roof) || !_isOpen[roof]);

    public override void Draw(in Painter painter)
    {
        if (_isOpen.Length == 0)
            return;
        foreach (var tile in Core.AllTiles)
        {
            var cell = tile.Coordinate;
            if (Covers(cell))
                DrawRoof(painter, cell);
            if (IsDark(cell))
                painter.Fill(Rect.Around(cell.Center, Vector2.One), Dark, Shade);
        }
        if (_mine != CellGroups.None)
            painter.FillAround(new Rect(0, 0, Core.Width, Core.Height), View.Camera.Camera.Area.Grow(1), Dark, Shade);
    }

    private void DrawRoof(in Painter painter, StCellCoord cell)
    {
        // The roof may have been destroyed a moment ago, while the list of roofs isn't updated yet.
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

    /// <summary>Draws dark lines along the left, right and upper edges of a roof. The lower edge has a picture of its own.</summary>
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

    /// <summary>Whether a closed roof is drawn on this cell: its own, or a tall roof on the cell below.</summary>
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
