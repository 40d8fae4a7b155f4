using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Simulation.Board;

namespace Kiv.Client.Match;

/// <summary>Draws fences between cells, and gates that players can pass in one direction only.</summary>
public sealed class FencePart : MatchPart
{
    private readonly List<(Sprite? Sprite, Vector2 At, float Z)> _pieces = [];

    public FencePart(MatchView view) : base(view)
    {
        foreach (var tile in Core.AllTiles)
        {
            Build(tile, EDirectionType.kRight, ECellGridSet.kLeft, ECellGridSet.kRight, "fence_side");
            Build(tile, EDirectionType.kUp, ECellGridSet.kDown, ECellGridSet.kUp, "fence");
        }
    }

    public override void Draw(in Painter painter)
    {
        foreach (var (sprite, at, z) in _pieces)
            painter.Put(sprite, at, z);
    }

    /// <param name="entry">The side of the next cell that must be open to enter it from this cell.</param>
    /// <param name="back">The side of this cell that must be open to come back.</param>
    private void Build(Tile tile, EDirectionType way, ECellGridSet entry, ECellGridSet back, string fence)
    {
        if (Core.TileAt(tile.Coordinate.Offset(way)) is not { } next || (next.OpenGround & entry) != 0 && (tile.OpenGround & back) != 0)
            return;
        var open = (next.OpenGround & entry) != 0 ? way : (tile.OpenGround & back) != 0 ? way.Opposite() : EDirectionType.kNone;
        var name = open == EDirectionType.kNone ? fence : "gate_" + open switch
        {
            EDirectionType.kLeft => "left",
            EDirectionType.kRight => "right",
            EDirectionType.kUp => "up",
            _ => "down",
        };
        // A fence between two rows is drawn in front of the upper row and behind the lower one.
        var z = way == EDirectionType.kUp ? Depth.Row * (tile.Coordinate.Y + 0.5f) : Depth.Object(tile.Coordinate.Y);
        _pieces.Add((Art.Object(name), tile.Coordinate.Center + way.ToVector2() / 2, z));
    }
}
