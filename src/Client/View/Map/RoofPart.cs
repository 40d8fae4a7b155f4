using System.Numerics;
using Kiv.Common;
using Kiv.Simulation.Board;
using Kiv.Simulation.Players;

namespace Kiv.Client.View.Map;

/// <summary>
/// Roofs hide what is below them from everybody outside. One opens for a team as soon as a player of it is inside; for whoever
/// is inside itself, all the rest of the board lies in the dark.
/// </summary>
public sealed class RoofPart : MatchPart
{
    /// <summary>Roofs lie a little above their cells.</summary>
    private const float Rise = 0.22f;

    private static readonly Color Dark = Color.Parse("#241A52A0");

    private readonly CellGroups _roofs;
    private readonly bool[] _isOpen;
    private int _mine;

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
        var watcher = View.Focus ?? Core.MyPlayer;
        Array.Fill(_isOpen, watcher == null);
        foreach (var player in Core.Players)
            if (player.Team == watcher?.Team && player.State is not Player.PlayerDeadState && _roofs[player.TargetCoord] is >= 0 and var roof)
                _isOpen[roof] = true;
        _mine = watcher == null ? CellGroups.None : _roofs[watcher.TargetCoord];
    }

    /// <summary>Whether a roof hides what is on the cell.</summary>
    public bool Covers(StCellCoord cell) => _isOpen.Length > 0 && _roofs[cell] is >= 0 and var roof && !_isOpen[roof];

    public override void Draw(in Painter painter)
    {
        if (_isOpen.Length == 0)
            return;
        foreach (var tile in Core.AllTiles)
        {
            var roof = _roofs[tile.Coordinate];
            if (roof >= 0 && !_isOpen[roof] && tile.Find<TileObject>() is { } block)
                painter.Put(Art.Object(block.Visual), tile.Coordinate.Center + new Vector2(0, Rise), Depth.Effect(tile.Coordinate.Y) - Depth.Row);
            if (_mine != CellGroups.None && roof != _mine)
                painter.Fill(Rect.Around(tile.Coordinate.Center, Vector2.One), Dark, Depth.Air);
        }
    }
}
