using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Simulation.Board;

namespace Kiv.Client.Match;

/// <summary>Draws open water inside the board and around the visible part of a large board, with a round coast.</summary>
public sealed class CoastPart : MatchPart
{
    /// <summary>The picture name of blocks that are only holes in the floor, filled with water.</summary>
    public const string OpenWater = "edge";

    private const float Shore = Depth.Light;
    private const float Water = Depth.Light - 0.05f;

    private static readonly EDirectionType[] Ways = [EDirectionType.kUp, EDirectionType.kLeft, EDirectionType.kDown, EDirectionType.kRight];

    private readonly Sprite? _shore;
    private readonly Sprite? _roundShore;
    private readonly Sprite? _water;
    private readonly Sprite? _roundWater;
    private readonly Sprite? _cove;

    /// <summary>
    /// Each water cell is drawn as four quarters. Corner is the corner of the cell in which the quarter lies; IsRound means that the coast
    /// bends there.
    /// </summary>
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
                // Each corner of a cell lies between two neighbouring directions. The corners are visited counter-clockwise, beginning at
                // the upper left.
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
        if (View.Camera.Window != View.Camera.Camera.Area)
            DrawFrame(painter, View.Camera.Window);
    }

    /// <summary>Draws calm sea around the visible part of a large board. The panels lie on it.</summary>
    private void DrawFrame(in Painter painter, Rect window)
    {
        // The cells of the frame are a little larger or smaller than usual, so that they join at all four corners.
        var (columns, rows) = ((int)MathF.Round(window.Width), (int)MathF.Round(window.Height));
        var scale = new Vector2(window.Width / columns, window.Height / rows);
        var around = (View.Camera.Camera.Area.Size - window.Size) / 2;
        var (aside, beyond) = ((int)around.X + 2, (int)around.Y + 2);
        for (var y = -beyond; y < rows + beyond; y++)
            for (var x = -aside; x < columns + aside; x++)
                if (x < 0 || x >= columns || y < 0 || y >= rows)
                    painter.Put(_water, window.Min + new Vector2(x + 0.5f, y + 0.5f) * scale, scale, Depth.Frame, 0, 0, Look.Plain);
        for (var i = 0; i < Ways.Length; i++)
        {
            // The middle of the shore is stretched along the whole side.
            var (side, next) = (Ways[i].ToVector2(), Ways[(i + 1) % Ways.Length].ToVector2());
            var length = MathF.Abs(Vector2.Dot(next, window.Size));
            painter.PutPart(_shore, new Rect(-0.05f, -1, 0.1f, 0.5f), default, window.Center + side * (window.Size / 2 + new Vector2(0.5f)),
                new Vector2(length / 0.1f, 1), Depth.Frame, 1, i * 90);
            painter.Put(_cove, window.Center + (side + next) * (window.Size / 2 - new Vector2(0.5f)), Depth.Frame, order: 2, turn: i * 90);
        }
    }

    /// <summary>Cells outside the board count as water too.</summary>
    private bool IsWater(StCellCoord cell) => Core.TileAt(cell) is not { } tile || tile.Find<TileObject>() is { Visual: OpenWater };
}
