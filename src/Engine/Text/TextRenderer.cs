using Kiv.Engine.Drawing;
using Kiv.Engine.Drawing.Animation;
using Kiv.Engine.Templates;

namespace Kiv.Engine.Text;

/// <summary>Shows a text in the world. <see cref="TextLayout.Align"/> decides which point of the text is on the object.</summary>
[TemplateKind("label")]
public sealed class TextRenderer : Renderer, IColored
{
    public TextLayout Layout { get; } = new() { Align = TextAlign.Center, Style = TextStyle.Default with { Size = 0.4f } };

    [Authored]
    public string Text
    {
        get => Layout.Text;
        set => Layout.Text = value;
    }

    [Authored]
    public float Size
    {
        get => Layout.Style.Size;
        set => Layout.Style = Layout.Style with { Size = value };
    }

    [Authored] public Color Color { get; set; } = Color.White;

    public override void Draw(Renderer2D renderer) => Layout.Draw(renderer, default, Transform.World.Flat(), SortKey, Color);
}
