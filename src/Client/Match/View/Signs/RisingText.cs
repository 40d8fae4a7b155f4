using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Engine.Text;

namespace Kiv.Client.Match;

/// <summary>A text that rises and fades, for example when a player gains or loses points.</summary>
/// <param name="seconds">How long the text is visible.</param>
public sealed class RisingText(float seconds = 1.4f)
{
    /// <summary>How far the text rises, in cells.</summary>
    public const float Rise = 0.7f;

    private const float Size = 0.34f;
    private const float PictureSize = 0.5f;

    private readonly TextLayout _text = new() { Align = TextAlign.Center };
    private Sprite? _picture;
    private float _age = float.PositiveInfinity;

    /// <summary>Null after the text has faded.</summary>
    public string? Text => _age < seconds ? _text.Text : null;

    public float Width => _text.Size.X;

    public void Show(string text, Color color, Sprite? picture = null)
    {
        _text.Text = text;
        _text.Style = NameTag.Style with { Size = Size, Color = color };
        _picture = picture;
        _age = 0;
    }

    public void End() => _age = float.PositiveInfinity;

    public void Update(float delta) => _age += delta;

    /// <param name="side">1 if the text begins at this position, -1 if it ends there, and 0 if its middle is there.</param>
    public void Draw(in Painter painter, Vector2 from, int side = 0)
    {
        if (_age >= seconds)
            return;
        var at = from + new Vector2(side * _text.Size.X / 2, Rise * _age / seconds);
        var alpha = 1 - MathF.Pow(_age / seconds, 4);
        if (_picture != null)
        {
            at.X += PictureSize / 2;
            painter.Put(_picture, at - new Vector2((_text.Size.X + PictureSize) / 2, 0), Depth.Signs, 2, PictureSize / _picture.Size.Y, alpha: alpha);
        }
        painter.Write(_text, at, alpha);
    }
}
