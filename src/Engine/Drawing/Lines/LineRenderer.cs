using System.Numerics;
using System.Runtime.InteropServices;
using Kiv.Engine.Drawing.Animation;
using Kiv.Engine.Templates;

namespace Kiv.Engine.Drawing.Lines;

/// <summary>Draws a line along its points, which are counted from the object.</summary>
[TemplateKind("line")]
public class LineRenderer : Renderer, IColored
{
    public List<Vector2> Points { get; } = [];

    /// <summary>Stretched over the whole line. None is a plain band.</summary>
    [Authored] public Sprite? Sprite { get; set; }
    [Authored] public float Width { get; set; } = 0.1f;
    [Authored] public Color Color { get; set; } = Color.White;

    /// <summary>Factors of width and colour from the start of the line, 0, to its end, 1.</summary>
    [Authored] public Curve? Widths { get; set; }
    [Authored] public ColorCurve? Colors { get; set; }
    [Authored] public bool Additive { get; set; }
    public Material? Material { get; set; }

    protected virtual Matrix3x2 World => Transform.World.Flat();

    public override void Draw(Renderer2D renderer)
    {
        var look = new RibbonLook(Width, Color) { Sprite = Sprite, Widths = Widths, Colors = Colors, Additive = Additive, Material = Material };
        Ribbon.Draw(renderer, CollectionsMarshal.AsSpan(Points), look, World, SortKey);
    }
}
