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

    /// <summary>
    /// Adds a path of arrows from the first cell to the edge of the last one. Each cell but the last one has an arrow in its middle, which is
    /// turned halfway in a corner, and one where the path enters it.
    /// </summary>
    public IDisposable AddPath(params StCellCoord[] cells)
    {
        var arrows = new List<(Vector2 At, float Turn)>();
        if (cells.Length > 1)
            arrows.Add((cells[0].Center, TurnTo(cells[1].Center - cells[0].Center)));
        for (var i = 1; i < cells.Length - 1; i++)
        {
            var (from, at, to) = (cells[i - 1].Center, cells[i].Center, cells[i + 1].Center);
            arrows.Add(((from + at) / 2, TurnTo(at - from)));
            arrows.Add((at, TurnTo(to - from)));
        }
        return Add(_paths, arrows);
    }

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

    private static float TurnTo(Vector2 way) => float.RadiansToDegrees(MathF.Atan2(-way.X, way.Y));

    private static IDisposable Add<T>(List<T> list, T mark)
    {
        list.Add(mark);
        return Disposable.Create(() => list.Remove(mark));
    }
}
