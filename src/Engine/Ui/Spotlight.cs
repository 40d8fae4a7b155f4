using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Engine.Templates;

namespace Kiv.Engine.Ui;

/// <summary>Covers its rectangle except for the lit elements. These stay visible and can be clicked, even while they move.</summary>
[TemplateKind("spotlight")]
public sealed class Spotlight : Graphic
{
    private readonly List<Rect> _holes = [];

    /// <summary>The holes in the current triangles. A hit test may already have found newer ones.</summary>
    private readonly List<Rect> _drawn = [];

    public Spotlight() => IsHit = true;

    public List<UiRect> Lit { get; } = [];

    /// <summary>The width of the clear border around each lit element.</summary>
    [Authored]
    public float Margin { get; set; } = 8;

    public override bool AcceptsHit(Vector2 worldPoint)
    {
        FindHoles();
        var point = Rect.ToLocal(worldPoint);
        return !_holes.Exists(hole => hole.Contains(point)) && base.AcceptsHit(worldPoint);
    }

    protected internal override void Draw(Renderer2D renderer, SortKey sort, float alpha)
    {
        FindHoles();
        if (!_holes.SequenceEqual(_drawn))
            MarkDirty();
        base.Draw(renderer, sort, alpha);
    }

    /// <summary>The edges of all holes divide the area into cells. Cells outside all holes are filled.</summary>
    protected override void Build(UiMesh mesh)
    {
        _drawn.Clear();
        _drawn.AddRange(_holes);
        var area = Rect.Rect;
        var columns = Cut(area.Left, area.Right, static hole => (hole.Left, hole.Right));
        var rows = Cut(area.Bottom, area.Top, static hole => (hole.Bottom, hole.Top));
        for (var row = 1; row < rows.Length; row++)
            for (var column = 1; column < columns.Length; column++)
            {
                var cell = Common.Rect.Between(new Vector2(columns[column - 1], rows[row - 1]), new Vector2(columns[column], rows[row]));
                if (!_holes.Exists(hole => hole.Contains(cell.Center)))
                    mesh.AddQuad(null, cell, new Rect(0, 0, 1, 1), Color);
            }
    }

    private float[] Cut(float from, float to, Func<Rect, (float, float)> edgesOf)
    {
        var cuts = new SortedSet<float> { from, to };
        foreach (var (low, high) in _holes.Select(edgesOf))
        {
            cuts.Add(Math.Clamp(low, from, to));
            cuts.Add(Math.Clamp(high, from, to));
        }
        return [.. cuts];
    }

    private void FindHoles()
    {
        _holes.Clear();
        Span<Vector3> corners = stackalloc Vector3[4];
        foreach (var lit in Lit)
        {
            if (lit.Object is not { IsDestroyed: false, IsActive: true })
                continue;
            lit.GetWorldCorners(corners);
            var first = Rect.ToLocal(new Vector2(corners[0].X, corners[0].Y));
            var last = Rect.ToLocal(new Vector2(corners[2].X, corners[2].Y));
            _holes.Add(Common.Rect.Between(Vector2.Min(first, last), Vector2.Max(first, last)).Grow(Margin));
        }
    }
}
