using System.Numerics;
using Kiv.Client.Match;
using Kiv.Engine.Drawing;
using R3;

namespace Kiv.Client.Tutorials;

/// <summary>Draws the marks of a lesson on the floor: cells and paths.</summary>
public sealed class BoardMarks : Renderer
{
    private const float GlowSpeed = 5, PathSpeed = 9, PathWave = 8;

    private readonly Sprite? _step = JOVResources.Load<Sprite>("UI/Tutorial/step");
    private readonly Sprite? _spot = JOVResources.Load<Sprite>("UI/Tutorial/spot");
    private readonly List<StCellCoord> _spots = [];
    private readonly List<List<(Vector2 At, float Turn)>> _paths = [];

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
        foreach (var cell in _spots)
            painter.Put(_spot, cell.Center, Depth.Marks, 9, 0.95f + 0.05f * MathF.Cos(time * GlowSpeed));
        foreach (var path in _paths)
            for (var i = 0; i < path.Count; i++)
            {
                var glow = 0.5f + 0.5f * MathF.Cos((time * PathSpeed - i) / PathWave * MathF.Tau);
                painter.Put(_step, path[i].At, Depth.Marks, 10, 0.8f + 0.25f * glow, path[i].Turn, 0.7f + 0.3f * glow);
            }
    }

    private static IDisposable Add<T>(List<T> list, T mark)
    {
        list.Add(mark);
        return Disposable.Create(() => list.Remove(mark));
    }
}
