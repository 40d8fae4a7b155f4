using System.Numerics;
using Kiv.Engine.Platform;
using Kiv.Engine.Text;

namespace Kiv.Engine.Drawing;

/// <summary>The colours and material with which something is drawn.</summary>
public readonly record struct Look(Color Tint)
{
    public static readonly Look Plain = new(Color.White);

    /// <summary>A colour over the picture. Its alpha decides how strong it is. It has no effect if there is a material.</summary>
    public Color Overlay { get; init; }

    /// <summary>Whether the picture adds light instead of covering what is behind it.</summary>
    public bool Additive { get; init; }

    public Material? Material { get; init; }
}

/// <summary>The projection and the part of the window for the next draw calls.</summary>
/// <param name="Matrix">Converts world positions to the range from -1 to 1 in the viewport.</param>
public readonly record struct View(Matrix4x4 Matrix, PixelArea Viewport)
{
    public int Target { get; init; }
    public Color? Clear { get; init; }

    /// <summary>Returns a view that shows <paramref name="world"/> in the whole viewport.</summary>
    public static View Of(Rect world, PixelArea viewport) =>
        new(Matrix4x4.CreateOrthographicOffCenter(world.Left, world.Right, world.Bottom, world.Top, -1, 1), viewport);
}

/// <summary>
/// Draws flat items. The calls between <see cref="Begin"/> and <see cref="End"/> can come in any order, because the items are sorted.
/// Neighbours with the same texture page and material are drawn in one call.
/// </summary>
public sealed class Renderer2D
{
    private readonly IGraphicsDevice _device;
    private readonly TexturePages _pages;
    private readonly Texture _white = new(new Picture(4, 4, Enumerable.Repeat((byte)255, 64).ToArray()));
    private readonly Texture _clear = new(new Picture(4, 4, new byte[64]));
    private readonly DrawQueue _queue = new();
    private readonly MeshPictures _meshPictures;
    private readonly Dictionary<MeshVertex[], MeshShape> _meshes = [];
    private readonly ShaderValues _figureValues = new();
    private readonly int _spriteProgram;
    private readonly int _textProgram;
    private View _view;
    private PixelArea _clip;

    public Renderer2D(IGraphicsDevice device)
    {
        _device = device;
        _pages = new TexturePages(device);
        Shaders = new Shaders(device);
        _spriteProgram = Shaders.Program("Sprite", []);
        _textProgram = Shaders.Program("Text", []);
        Glyphs = new GlyphAtlas(device);
        _meshPictures = new MeshPictures(device);
    }

    public Shaders Shaders { get; }

    public IGraphicsDevice Device => _device;
    internal GlyphAtlas Glyphs { get; private set; }

    /// <summary>
    /// Whether frames may leave out pictures that aren't decoded yet. Other threads decode them, and they appear a frame or two later. If
    /// false, each frame waits until it is complete.
    /// </summary>
    public bool Streams
    {
        get => _pages.Streams;
        set => _pages.Streams = value;
    }

    /// <summary>Whether this frame left out pictures that other threads are still decoding.</summary>
    public bool LacksPictures => _pages.LacksPictures;

    /// <summary>Limits the next draw calls to this part of the world. Null removes the limit.</summary>
    public Rect? Clip
    {
        set => _clip = value is { } area ? ToPixels(area) : default;
    }

    public void Begin(in View view)
    {
        _view = view;
        _clip = default;
    }

    public void Draw(Sprite sprite, in Matrix3x2 world, SortKey sort, in Look look) =>
        Draw(sprite.Texture, sprite.Bounds, sprite.Uv, world, sort, look);

    /// <summary>
    /// Fills <paramref name="area"/> with the part <paramref name="uv"/> of a texture. In both the y axis points upwards. A null texture
    /// means plain white.
    /// </summary>
    public void Draw(Texture? texture, Rect area, Rect uv, in Matrix3x2 world, SortKey sort, in Look look)
    {
        var place = _pages.Place(texture ?? _white);
        var corners = _queue.AddQuads(1, PaintOf(place, look), sort);
        var color = look.Tint.Premultiplied(look.Additive);
        var overlay = look.Overlay.Plain();
        var plain = look.Material == null;
        var (left, top, width, height) = place.Map(uv);
        var (right, bottom) = (left + width, top + height);

        var origin = Vector2.Transform(area.Min, world);
        var across = new Vector2(world.M11, world.M12) * area.Width;
        var up = new Vector2(world.M21, world.M22) * area.Height;
        corners[0] = new Vertex { Position = origin, Uv = new(left, bottom), Color = color, Effect = plain ? overlay : 0x0000 };
        corners[1] = new Vertex { Position = origin + across, Uv = new(right, bottom), Color = color, Effect = plain ? overlay : 0x00FF };
        corners[2] = new Vertex { Position = origin + across + up, Uv = new(right, top), Color = color, Effect = plain ? overlay : 0xFFFF };
        corners[3] = new Vertex { Position = origin + up, Uv = new(left, top), Color = color, Effect = plain ? overlay : 0xFF00 };
    }

    /// <summary>
    /// Draws triangles. Their uv are fractions of the texture with the y axis upwards, and their colours are multiplied by alpha.
    /// </summary>
    public void DrawTriangles(Texture? texture, ReadOnlySpan<Vertex> vertices, ReadOnlySpan<int> indices, SortKey sort, Material? material = null)
    {
        var place = _pages.Place(texture ?? _white);
        var look = Look.Plain with { Material = material };
        var corners = _queue.AddTriangles(vertices.Length, indices, PaintOf(place, look), sort);
        for (var i = 0; i < vertices.Length; i++)
        {
            corners[i] = vertices[i];
            corners[i].Uv = place.Origin + new Vector2(vertices[i].Uv.X, 1 - vertices[i].Uv.Y) * place.Scale;
        }
    }

    /// <summary>
    /// Draws a mesh that is moved by bones. The y axis of its uv points downwards. The arrays are copied to the graphics card only once, so
    /// don't change their content.
    /// </summary>
    public void DrawMesh(MeshVertex[] vertices, int[] indices, Texture? texture, in MeshPlace place, SortKey sort, Material material)
    {
        if (!_meshes.TryGetValue(vertices, out var shape))
            _meshes[vertices] = shape = new MeshShape(_device, vertices, indices);
        if (!place.JoinsLast || _meshPictures.IsEmpty)
        {
            _meshPictures.Prepare(_view.Viewport);
            _meshPictures.Begin(_queue.VertexCount, place);
            _figureValues.SetTexture("figures", _meshPictures.Sheet);
            _queue.AddQuads(1, new Paint(Shaders.Program("Figures", []), _meshPictures.Sheet, _figureValues, _clip) { IsFigure = true }, sort);
        }
        var picture = texture == null ? _pages.Place(_clear) : _pages.PlaceAlone(texture);
        foreach (var (name, other) in material.Textures)
            material.Values.SetTexture(name, _pages.PlaceAlone(other).Page.Texture);
        var call = new MeshCall(Shaders.Program(material), picture.Page.Texture, shape.Mesh)
        {
            Values = material.Values, Bones = place.Bones, Depth = new Vector2(place.Z, place.Reach), BackFaces = place.BackFaces,
        };
        _meshPictures.Add(call, shape.AreaOf(place.Bones.Span).Grow(material.GetFloat("_Outline")));
    }

    /// <summary>Frees the copy that <see cref="DrawMesh"/> has made of these vertices.</summary>
    public void UnloadMesh(MeshVertex[] vertices)
    {
        if (_meshes.Remove(vertices, out var shape))
            _device.DeleteMesh(shape.Mesh);
    }

    /// <summary>
    /// Adds several sprites with the same texture, which are sorted as one item. The caller fills the returned vertices, four for each
    /// sprite.
    /// </summary>
    internal Span<Vertex> AddQuads(Texture? texture, int count, SortKey sort, in Look look, out TexturePlace place)
    {
        place = _pages.Place(texture ?? _white);
        return _queue.AddQuads(count, PaintOf(place, look), sort);
    }

    /// <summary>Adds letters from one page of the atlas. The caller fills the returned vertices, four for each letter.</summary>
    internal Span<Vertex> AddGlyphs(int count, int page, SortKey sort) =>
        _queue.AddQuads(count, new Paint(_textProgram, page, null, _clip), sort);

    /// <summary>Sorts and draws everything that was added since <see cref="Begin"/>.</summary>
    public void End()
    {
        var pass = new DrawPass(_view.Viewport, _view.Matrix) { Target = _view.Target, Clear = _view.Clear };
        _meshPictures.Draw(pass, _queue);
        _device.BeginPass(pass);
        _queue.Flush(_device);
    }

    /// <summary>Returns the picture that the last view has drawn.</summary>
    public Picture Capture(int width, int height)
    {
        var pixels = new byte[width * height * 4];
        _device.ReadPixels(new PixelArea(0, 0, width, height), pixels);
        return new Picture(width, height, pixels);
    }

    /// <summary>
    /// Puts these textures on a single page together with plain white, so that they can be drawn in one call in any order. The page stays
    /// until the next call of this method.
    /// </summary>
    public void Gather(IEnumerable<Texture> textures) => _pages.Gather(textures.Append(_white));

    /// <summary>Sends the texture to the graphics card before its first use, and keeps it there.</summary>
    public void Prepare(Texture texture)
    {
        texture.IsKept = true;
        _pages.Prepare(texture);
    }

    /// <summary>
    /// Frees pages from which nothing was drawn during the last <paramref name="patience"/> calls of this method. Their textures are sent
    /// again when they are needed.
    /// </summary>
    public void ReleaseUnused(int patience) => _pages.ReleaseUnused(patience);

    /// <summary>Frees the pages with all letters. Each letter is drawn anew when a text next shows it.</summary>
    public void ReleaseGlyphs()
    {
        Glyphs.Dispose();
        Glyphs = new GlyphAtlas(_device);
    }

    internal void BeginFrame() => _pages.BeginFrame();

    /// <summary>Removes the texture from the graphics card. Drawing the texture sends it again.</summary>
    public void Unload(Texture texture) => _pages.Remove(texture);

    /// <summary>Makes <paramref name="texture"/> use a texture that already exists on the graphics card.</summary>
    internal void Adopt(Texture texture, int existing) => _pages.Adopt(texture, existing);

    private Paint PaintOf(TexturePlace place, in Look look)
    {
        if (look.Material is not { } material)
            return new Paint(_spriteProgram, place.Page.Texture, null, _clip) { TakesFigures = place.Scale is { X: < 1, Y: < 1 } };
        foreach (var (name, texture) in material.Textures)
            material.Values.SetTexture(name, _pages.Place(texture).Page.Texture);
        return new Paint(Shaders.Program(material), place.Page.Texture, material.Values, _clip);
    }

    private PixelArea ToPixels(Rect area)
    {
        var size = new Vector2(_view.Viewport.Width, _view.Viewport.Height);
        var min = (Project(area.Min) + Vector2.One) / 2 * size;
        var max = (Project(area.Max) + Vector2.One) / 2 * size;
        var left = Math.Clamp((int)MathF.Round(min.X), 0, (int)size.X);
        var bottom = Math.Clamp((int)MathF.Round(min.Y), 0, (int)size.Y);
        var right = Math.Clamp((int)MathF.Round(max.X), left, (int)size.X);
        var top = Math.Clamp((int)MathF.Round(max.Y), bottom, (int)size.Y);

        // An empty area would mean "no limit". So a limit that hides everything becomes an area outside the viewport.
        return right == left || top == bottom
            ? new PixelArea(-1, -1, 1, 1)
            : new PixelArea(_view.Viewport.X + left, _view.Viewport.Y + bottom, right - left, top - bottom);
    }

    private Vector2 Project(Vector2 point)
    {
        var projected = Vector4.Transform(new Vector4(point, 0, 1), _view.Matrix);
        return new Vector2(projected.X, projected.Y);
    }
}
