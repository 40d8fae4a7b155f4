using Kiv.Common;
using Kiv.Engine.Drawing;
using Kiv.Engine.Scene;
using Kiv.Simulation.Bubbles;

namespace Kiv.Client.View.Water;

/// <summary>
/// Marks the cells that water will reach, with arrows that tell from where. Its object stands at the board's lower left corner.
/// </summary>
public sealed class DangerRenderer : Renderer, IUpdate
{
    /// <summary>How long before the burst a marking appears.</summary>
    public const float Ahead = 0.7f;

    private const float MarkZ = 184;

    private readonly Dictionary<StCellCoord, Mark> _marks = [];
    private readonly List<StCellCoord> _over = [];
    private float _age;

    private readonly record struct Mark(EDirectionType Direction, float Left);

    /// <param name="cells">The water as the match announces it.</param>
    /// <param name="left">Seconds until it comes.</param>
    public void Show(IEnumerable<StBurst> cells, float left = Ahead)
    {
        foreach (var cell in cells)
            if (cell.BurstType is EBurst.kNormal or EBurst.kEnd)
                _marks[cell.Coordinate] = new Mark(cell.Direction, left);
    }

    public void Clear() => _marks.Clear();

    public void Update()
    {
        _age += Host.Clock.Delta;
        foreach (var (cell, mark) in _marks)
            if (mark.Left <= Host.Clock.Delta)
                _over.Add(cell);
            else
                _marks[cell] = mark with { Left = mark.Left - Host.Clock.Delta };
        foreach (var cell in _over)
            _marks.Remove(cell);
        _over.Clear();
    }

    public override void Draw(Renderer2D renderer)
    {
        var sprites = WaterSprites.Instance;
        var origin = Transform.World.Flat().Translation;
        var alpha = 0.85f + 0.15f * MathF.Cos(_age * MathF.Tau / 0.35f);
        foreach (var (cell, mark) in _marks)
        {
            renderer.Draw(sprites.Danger, origin + cell.Center, new SortKey(SortingLayer, MarkZ), alpha: alpha);
            if (mark.Direction == EDirectionType.kNone)
                continue;
            var angle = mark.Direction switch { EDirectionType.kUp => 0, EDirectionType.kLeft => 90, EDirectionType.kDown => 180, _ => -90 };
            renderer.Draw(sprites.DangerArrow, origin + cell.Center, new SortKey(SortingLayer, MarkZ, 1), angle: angle, alpha: alpha);
        }
    }
}
