using System.Numerics;
using Kiv.Client.Match;
using Kiv.Engine.Drawing;
using R3;

namespace Kiv.Client.Tutorials;

/// <summary>Draws the marks of a lesson on the board: arrows above cells or heads, and paths on the floor.</summary>
public sealed class BoardMarks : Renderer
{
    private const float FloatingPower = 0.075f, FloatingSpeed = 5, PathSpeed = 9, PathWave = 8;

    private readonly Sprite? _arrow = JOVResources.Load<Sprite>("UI/Tutorial/arrow");
    private readonly Sprite? _step = JOVResources.Load<Sprite>("UI/Tutorial/step");
    private readonly Sprite? _spot = JOVResources.Load<Sprite>("UI/Tutorial/spot");
    private readonly List<Func<Vector2?>> _arrows = [];
    private readonly List<StCellCoord> _spots = [];
    private readonly List<List<(Vector2 At, float Turn)>> _paths = [];

    /// <summary>The points to which the arrows point.</summary>
    public IReadOnlyList<Func<Vector2?>> Tips => _arrows;

    /// <param name="tip">Returns the point to which the arrow points. Null hides the arrow for the moment.</param>
    public IDisposable AddArrow(Func<Vector2?> tip) => Add(_arrows, tip);

    /// <summary>Adds a glow on the floor of a cell.</summary>
    public IDisposable AddSpot(StCellCoord cell) => Add(_spots, cell);

    /// <summary>Adds a path with two arrows per cell. It leads in straight lines from corner to corner.</summary>
    public IDisposable AddPath(params StCellCoord[] corners) => Add(_paths,
    [
        .. corners.Zip(corners.Skip(1), static (from, to) => (Start: from.Center, Way: to.Center - from.Center)).SelectMany(static leg =>
            Enumerable.Range(0, (int)(2 * leg.Way.Length())).Select(i =>
                (leg.Start + Vector2.Normalize(leg.Way) * (0.25f + i / 2f), float.RadiansToDegrees(MathF.Atan2(-leg.Way.X, leg.Way.Y))))),
    ]);

    public override void Draw(Renderer2D renderer)
    {
        var (painter, time) = (new Painter(renderer), (float)Host.Clock.Time);
        var bob = MathF.Cos(time * FloatingSpeed);
        foreach (var cell in _spots)
            painter.Put(_spot, cell.Center, Depth.Marks, 9, 0.95f + 0.05f * bob);
        foreach (var path in _paths)
            for (var i = 0; i < path.Count; i++)
            {
                var glow = 0.5f + 0.5f * MathF.Cos((time * PathSpeed - i) / PathWave * MathF.Tau);
                painter.Put(_step, path[i].At, Depth.Marks, 10, 0.8f + 0.25f * glow, path[i].Turn, 0.7f + 0.3f * glow);
            }
        foreach (var arrow in _arrows)
            if (arrow() is { } tip)
                painter.Put(_arrow, tip + new Vector2(0, (1 + bob) * FloatingPower), Depth.Signs, 10);
    }

    private static IDisposable Add<T>(List<T> list, T mark)
    {
        list.Add(mark);
        return Disposable.Create(() => list.Remove(mark));
    }
}
