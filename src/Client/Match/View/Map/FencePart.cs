using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Simulation.Board;

namespace Kiv.Client.Match;

/// <summary>
/// Draws what lies between cells: fences, gates that players can pass in one direction only, and bunting, which stops only those who fly.
/// </summary>
public sealed class FencePart : MatchPart
{
    /// <summary>The opacity of bunting while the user walks, because it doesn't matter then, and would hide bubbles and players.</summary>
    private const float Faded = 0.2f;

    private const float FadePerSecond = 5;

    private readonly List<Piece> _pieces = [];
    private float _buntingAlpha = Faded;

    public FencePart(MatchView view) : base(view)
    {
        foreach (var tile in Core.AllTiles)
        {
            Build(tile, EDirectionType.kRight, ECellGridSet.kLeft, ECellGridSet.kRight, "fence_side", "bunting_side");
            Build(tile, EDirectionType.kUp, ECellGridSet.kDown, ECellGridSet.kUp, "fence", "bunting");
        }
    }

    public override void Update(float delta)
    {
        var wanted = View.Watcher?.InTheAir == true ? 1 : Faded;
        _buntingAlpha += Math.Clamp(wanted - _buntingAlpha, -FadePerSecond * delta, FadePerSecond * delta);
    }

    public override void Draw(in Painter painter)
    {
        foreach (var piece in _pieces)
            painter.Put(piece.Sprite, piece.At, piece.Z, alpha: piece.IsBunting ? _buntingAlpha : 1);
    }

    /// <param name="entry">The side of the next cell that must be open to enter it from this cell.</param>
    /// <param name="back">The side of this cell that must be open to come back.</param>
    private void Build(Tile tile, EDirectionType way, ECellGridSet entry, ECellGridSet back, string fence, string bunting)
    {
        if (Core.TileAt(tile.Coordinate.Offset(way)) is not { } next)
            return;
        var (isOpenThere, isOpenBack) = ((next.OpenGround & entry) != 0, (tile.OpenGround & back) != 0);
        if (!isOpenThere || !isOpenBack)
            Put(isOpenThere ? GateOf(way) : isOpenBack ? GateOf(way.Opposite()) : fence, tile, way);
        if ((next.OpenAir & entry) == 0 || (tile.OpenAir & back) == 0)
            Put(bunting, tile, way, isBunting: true);
    }

    private static string GateOf(EDirectionType way) => way switch
    {
        EDirectionType.kLeft => "gate_left",
        EDirectionType.kRight => "gate_right",
        EDirectionType.kUp => "gate_up",
        _ => "gate_down",
    };

    private void Put(string name, Tile tile, EDirectionType way, bool isBunting = false)
    {
        // A piece between two rows is drawn in front of the upper row and behind the lower one.
        var z = way == EDirectionType.kUp ? Depth.Row * (tile.Coordinate.Y + 0.5f) : Depth.Object(tile.Coordinate.Y);
        _pieces.Add(new Piece(Art.Object(name), tile.Coordinate.Center + way.ToVector2() / 2, z, isBunting));
    }

    private sealed record Piece(Sprite? Sprite, Vector2 At, float Z, bool IsBunting);
}
