using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Simulation.Board;

namespace Kiv.Client.Match;

/// <summary>Open water within the board, with a coast round it that has no corners.</summary>
public sealed class CoastPart : MatchPart
{
    /// <summary>A block that is no more than a hole in the floor.</summary>
    public const string OpenWater = "edge";

    private const float Shore = Depth.Light;
    private const float Water = Depth.Light - 0.05f;

    private static readonly EDirectionType[] Ways = [EDirectionType.kUp, EDirectionType.kLeft, EDirectionType.kDown, EDirectionType.kRight];

    private readonly Sprite? _shore;
    private readonly Sprite? _roundShore;
    private readonly Sprite? _water;
    private readonly Sprite? _roundWater;
    private readonly Sprite? _cove;

    /// <summary>A quarter of a cell of water, with the corner of the cell in which it lies, and whether the coast turns there.</summary>
    private readonly List<(Vector2 At, Vector2 Corner, bool IsRound)> _quarters = [];
    private readonly List<(Vector2 At, float Turn)> _coves = [];

    public CoastPart(MatchView view) : base(view)
    {
        (_shore, _roundShore) = (Art.Object("edge_shore"), Art.Object("edge_shore_round"));
        _water = Art.Object(OpenWater);
        _roundWater = Art.Object("edge_round");
        _cove = Art.Object("edge_cove");
        foreach (var tile in Core.AllTiles)
            for (var i = 0; i < Ways.Length; i++)
            {
                // Each corner lies between one way and the next, counter-clockwise from the upper left.
                var (one, other) = (Ways[i].ToCellCoord(), Ways[(i + 1) % Ways.Length].ToCellCoord());
                var cell = tile.Coordinate;
                var corner = Ways[i].ToVector2() + Ways[(i + 1) % Ways.Length].ToVector2();
                if (IsWater(cell))
                    _quarters.Add((cell.Center, corner, !IsWater(cell + one) && !IsWater(cell + other)));
                else if (Core.InBounds(cell + one + other) && IsWater(cell + one) && IsWater(cell + other) && IsWater(cell + one + other))
                    _coves.Add((cell.Center, i * 90));
            }
    }

    public override void Draw(in Painter painter)
    {
        foreach (var (at, corner, isRound) in _quarters)
        {
            var part = Rect.Between(Vector2.Min(corner, default), Vector2.Max(corner, default));
            painter.PutPart(isRound ? _roundShore : _shore, part, default, at, Vector2.One, Shore, 0, 0);
            painter.PutPart(isRound ? _roundWater : _water, part, default, at, Vector2.One, Water, 0, 0);
        }
        foreach (var (at, turn) in _coves)
            painter.Put(_cove, at, Water, turn: turn);
    }

    /// <summary>Beyond the board it goes on.</summary>
    private bool IsWater(StCellCoord cell) => Core.TileAt(cell) is not { } tile || tile.Find<TileObject>() is { Visual: OpenWater };
}
