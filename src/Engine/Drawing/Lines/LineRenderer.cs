using System.Numerics;
using System.Runtime.InteropServices;
using Kiv.Engine.Drawing.Animation;
using Kiv.Engine.Templates;

namespace Kiv.Engine.Drawing.Lines;

/// <summary>Draws a line through its points. The positions are relative to the object.</summary>
[TemplateKind("line")]
public sealed class LineRenderer : Renderer, IColored
{
    public List<Vector2> Points { get; } = [];

    /// <summary>The sprite is stretched over the whole line. Null draws a plain band.</summary>
    [Authored] public Sprite? Sprite { get; set; }
    [Authored] public float Width { get; set; } = 0.1f;
    [Authored] public Color Color { get; set; } = Color.White;

    /// <summary>Factors that change the width and colour along the line, from 0 at its start to 1 at its end.</summary>
    [Authored] public Curve? Widths { get; set; }
    [Authored] public ColorCurve? Colors { get; set; }
    [Authored] public bool Additive { get; set; }
    public Material? Material { get; set; }

    public override void Draw(Renderer2D renderer)
    {
        var look = new RibbonLook(Width, Color) { Sprite = Sprite, Widths = Widths, Colors = Colors, Additive = Additive, Material = Material };
        Ribbon.Draw(renderer, CollectionsMarshal.AsSpan(Points), look, Transform.World.Flat(), SortKey);
    }
}
