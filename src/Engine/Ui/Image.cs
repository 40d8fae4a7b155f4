using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Engine.Templates;

namespace Kiv.Engine.Ui;

public enum ImageType { Simple, Sliced, Tiled, Filled }

public enum FillMethod { Horizontal, Vertical, Radial }

/// <summary>Shows a sprite, or a plain area if there is none.</summary>
[TemplateKind("image")]
public class Image : Graphic, ILayoutSource, IKeepsSize
{
    /// <summary>Sprites with this number of pixels per world unit have one pixel per canvas unit in the interface.</summary>
    public const float PixelsPerUnit = Sprite.DefaultPixelsPerUnit;

    private Sprite? _sprite;
    private ImageType _type;
    private float _fillAmount = 1;

    [Authored]
    public Sprite? Sprite
    {
        get => _sprite;
        set
        {
            if (_sprite == value)
                return;
            var resized = _sprite?.Size != value?.Size;
            _sprite = value;
            MarkDirty();
            if (resized && Object != null)
                UiLayout.MarkDirty(Rect);
        }
    }

    /// <summary>Sprites with a border are stretched in their middle only, unless another type is set.</summary>
    [Authored]
    public ImageType Type
    {
        get => _type == ImageType.Simple && _sprite is { Border.IsNone: false } ? ImageType.Sliced : _type;
        set
        {
            _type = value;
            MarkDirty();
        }
    }

    /// <summary>The colour at the bottom of an area without a sprite, for a gradient from <see cref="Graphic.Color"/>.</summary>
    [Authored("lower")]
    public Color? LowerColor { get; set; }

    [Authored("method")]
    public FillMethod FillMethod { get; set; }

    /// <summary>Whether the image fills from the right, from the top or anticlockwise.</summary>
    [Authored("reversed")]
    public bool FillsReversed { get; set; }

    [Authored("amount")]
    public float FillAmount
    {
        get => _fillAmount;
        set
        {
            value = Math.Clamp(value, 0, 1);
            if (_fillAmount == value)
                return;
            _fillAmount = value;
            MarkDirty();
        }
    }

    [Authored("aspect")]
    public bool PreserveAspect { get; set; } = true;

    /// <summary>Whether to show only a circle from the middle of a sprite without a border, as for portraits.</summary>
    [Authored("disc")]
    public bool IsRound { get; set; }

    [Authored]
    public Material? Material { get; set; }

    public Vector2 NativeSize => _sprite == null ? Vector2.Zero : _sprite.Size * PixelsPerUnit - new Vector2(2 * Outset);

    /// <summary>How far the sprite extends beyond the rectangle, for example with its shadow.</summary>
    private float Outset => _sprite == null ? 0 : _sprite.Outset * PixelsPerUnit / _sprite.PixelsPerUnit;

    public bool KeepsSize => _sprite != null && Type is ImageType.Simple or ImageType.Filled;

    public LayoutSize Measure(int axis) => Type == ImageType.Sliced ? default : new LayoutSize(0, NativeSize[axis], 0);

    protected override void Build(UiMesh mesh)
    {
        var area = Rect.Rect.Grow(Outset);
        if (area.IsEmpty || Color.A <= 0)
            return;
        if (_sprite == null)
        {
            if (Type == ImageType.Filled)
                BuildFilled(mesh, null, area, new Rect(0, 0, 1, 1));
            else
                mesh.AddQuad(null, area, new Rect(0, 0, 1, 1), Color, LowerColor ?? Color, Material);
            return;
        }
        switch (Type)
        {
            case ImageType.Sliced:
                BuildSliced(mesh, _sprite, area);
                break;
            case ImageType.Tiled:
                BuildTiled(mesh, _sprite, area);
                break;
            case ImageType.Filled:
                BuildFilled(mesh, _sprite.Texture, KeepAspect(area), _sprite.Uv);
                break;
            default:
                if (IsRound)
                    mesh.AddDisc(_sprite.Texture, KeepAspect(area), _sprite.Uv, Color, Material);
                else
                    mesh.AddQuad(_sprite.Texture, KeepAspect(area), _sprite.Uv, Color, Material);
                break;
        }
    }

    private Rect KeepAspect(Rect area)
    {
        var size = NativeSize + new Vector2(2 * Outset);
        if (!PreserveAspect || size.X <= 0 || size.Y <= 0)
            return area;
        var scale = Math.Min(area.Width / size.X, area.Height / size.Y);
        return Common.Rect.Around(area.Center, size * scale);
    }

    private void BuildSliced(UiMesh mesh, Sprite sprite, Rect area)
    {
        var unit = PixelsPerUnit / sprite.PixelsPerUnit;
        var border = sprite.Border;
        // If the area is smaller than the corners of the sprite, all corners become smaller.
        var scale = Math.Min(1, Math.Min(
            area.Width / Math.Max(1, (border.Left + border.Right) * unit), area.Height / Math.Max(1, (border.Bottom + border.Top) * unit)));
        unit *= scale;
        Span<float> x = [area.Left, area.Left + border.Left * unit, area.Right - border.Right * unit, area.Right];
        Span<float> y = [area.Bottom, area.Bottom + border.Bottom * unit, area.Top - border.Top * unit, area.Top];
        var uv = sprite.Uv;
        var (width, height) = ((float)sprite.Texture.Width, (float)sprite.Texture.Height);
        Span<float> u = [uv.Left, uv.Left + border.Left / width, uv.Right - border.Right / width, uv.Right];
        Span<float> v = [uv.Bottom, uv.Bottom + border.Bottom / height, uv.Top - border.Top / height, uv.Top];

        var first = mesh.Begin(sprite.Texture, Material, 16, 54);
        for (var row = 0; row < 4; row++)
            for (var column = 0; column < 4; column++)
                mesh.Add(new Vector2(x[column], y[row]), new Vector2(u[column], v[row]), Color);
        for (var row = 0; row < 3; row++)
            for (var column = 0; column < 3; column++)
            {
                if (x[column + 1] <= x[column] || y[row + 1] <= y[row])
                    continue;
                var corner = first + row * 4 + column;
                mesh.AddTriangle(corner, corner + 1, corner + 5);
                mesh.AddTriangle(corner, corner + 5, corner + 4);
            }
    }

    private void BuildTiled(UiMesh mesh, Sprite sprite, Rect area)
    {
        var tile = Vector2.Max(NativeSize, Vector2.One);
        var uv = sprite.Uv;
        for (var top = area.Top; top > area.Bottom; top -= tile.Y)
            for (var left = area.Left; left < area.Right; left += tile.X)
            {
                var size = new Vector2(Math.Min(tile.X, area.Right - left), Math.Min(tile.Y, top - area.Bottom));
                var part = size / tile;
                mesh.AddQuad(sprite.Texture, new Rect(left, top - size.Y, size.X, size.Y),
                    new Rect(uv.Left, uv.Top - uv.Height * part.Y, uv.Width * part.X, uv.Height * part.Y), Color, Material);
            }
    }

    private void BuildFilled(UiMesh mesh, Texture? texture, Rect area, Rect uv)
    {
        if (_fillAmount <= 0)
            return;
        if (FillMethod == FillMethod.Radial)
        {
            BuildRadial(mesh, texture, area, uv);
            return;
        }
        var (from, to) = FillsReversed ? (1 - _fillAmount, 1f) : (0f, _fillAmount);
        mesh.AddQuad(texture, Cut(area, from, to), Cut(uv, from, to), Color, Material);
    }

    private Rect Cut(Rect whole, float from, float to) => FillMethod == FillMethod.Horizontal
        ? new Rect(whole.Left + whole.Width * from, whole.Bottom, whole.Width * (to - from), whole.Height)
        : new Rect(whole.Left, whole.Bottom + whole.Height * from, whole.Width, whole.Height * (to - from));

    /// <summary>Builds a fan of triangles around the middle. It starts at the top and continues clockwise.</summary>
    private void BuildRadial(UiMesh mesh, Texture? texture, Rect area, Rect uv)
    {
        const int MostSteps = 32;
        var steps = Math.Max(1, (int)MathF.Ceiling(MostSteps * _fillAmount));
        var first = mesh.Begin(texture, Material, steps + 2, steps * 3);
        mesh.Add(area.Center, uv.Center, Color);
        for (var i = 0; i <= steps; i++)
        {
            var angle = MathF.Tau * _fillAmount * i / steps * (FillsReversed ? -1 : 1);
            var (x, y) = (MathF.Sin(angle), MathF.Cos(angle));
            // Moves the point from the circle to the edge of the square around it.
            var edge = new Vector2(x, y) / Math.Max(Math.Abs(x), Math.Abs(y)) / 2;
            mesh.Add(area.Center + edge * area.Size, uv.Center + edge * uv.Size, Color);
        }
        for (var i = 0; i < steps; i++)
            mesh.AddTriangle(first, first + i + 1, first + i + 2);
    }
}

/// <summary>Shows a texture or a part of it.</summary>
[TemplateKind("raw")]
public class RawImage : Graphic, ILayoutSource, IKeepsSize
{
    private Texture? _texture;

    [Authored]
    public Texture? Texture
    {
        get => _texture;
        set
        {
            if (_texture == value)
                return;
            _texture = value;
            MarkDirty();
            if (Object != null)
                UiLayout.MarkDirty(Rect);
        }
    }

    /// <summary>The visible part of the texture, as fractions from 0 to 1. With larger values a repeating texture continues.</summary>
    public Rect Uv { get; set; } = new(0, 0, 1, 1);

    [Authored]
    public Material? Material { get; set; }

    /// <summary>Whether to show only a circle from the middle, as for profile pictures.</summary>
    [Authored("disc")]
    public bool IsRound { get; set; }

    /// <summary>Whether to keep the shape of the picture instead of stretching it.</summary>
    [Authored("aspect")]
    public bool PreserveAspect { get; set; }

    public bool KeepsSize => _texture != null;

    public LayoutSize Measure(int axis) => new(0, _texture == null ? 0 : axis == 0 ? _texture.Width : _texture.Height, 0);

    public void SetNativeSize()
    {
        if (_texture != null)
            Rect.SetSize(new Vector2(_texture.Width, _texture.Height));
    }

    protected override void Build(UiMesh mesh)
    {
        // Without a texture nothing is visible, but the area can still be hit.
        if (_texture == null)
            return;
        if (IsRound)
            mesh.AddDisc(_texture, Rect.Rect, Uv, Color, Material);
        else
            mesh.AddQuad(_texture, PreserveAspect ? Fit(new Vector2(_texture.Width, _texture.Height)) : Rect.Rect, Uv, Color, Material);
    }

    private Rect Fit(Vector2 size) => Common.Rect.Around(Rect.Rect.Center, size * Math.Min(Rect.Width / size.X, Rect.Height / size.Y));
}
