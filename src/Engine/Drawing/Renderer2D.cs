using System.Numerics;
using Kiv.Engine.Platform;
using Kiv.Engine.Text;

namespace Kiv.Engine.Drawing;

/// <summary>How something is coloured.</summary>
public readonly record struct Look(Color Tint)
{
    public static readonly Look Plain = new(Color.White);

    /// <summary>Laid over the picture as strongly as its alpha. Has no effect with a material.</summary>
    public Color Overlay { get; init; }

    /// <summary>Adds light in place of covering what is behind.</summary>
    public bool Additive { get; init; }

    public Material? Material { get; init; }
}

/// <summary>How the following draw calls are projected, and where they may draw.</summary>
/// <param name="Matrix">From the world to the window's -1 to 1.</param>
public readonly record struct View(Matrix4x4 Matrix, PixelArea Viewport)
{
    public int Target { get; init; }
    public Color? Clear { get; init; }

    /// <summary>Shows <paramref name="world"/> in the whole viewport.</summary>
    public static View Of(Rect world, PixelArea viewport) =>
        new(Matrix4x4.CreateOrthographicOffCenter(world.Left, world.Right, world.Bottom, world.Top, -1, 1), viewport);
}

/// <summary>
/// Draws flat things between <see cref="Begin"/> and <see cref="End"/>, in whatever order they are handed over:
/// they are sorted, and all neighbours with the same texture page and material go out in one call.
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
    internal GlyphAtlas Glyphs { get; }

    /// <summary>
    /// A frame then decodes only a few pictures itself. Workers do the others, which are left out until they are ready, a frame or two later.
    /// Without it every frame is complete, however long that takes.
    /// </summary>
    public bool Streams
    {
        get => _pages.Streams;
        set => _pages.Streams = value;
    }

    /// <summary>Whether this frame left pictures out, because workers still decode them.</summary>
    public bool LacksPictures => _pages.LacksPictures;

    /// <summary>What is drawn from now on shows only inside this part of the world; null ends that.</summary>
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

    /// <summary>Fills <paramref name="area"/> with the part <paramref name="uv"/> of a texture, both y up; no texture is plain white.</summary>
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

    /// <summary>Draws triangles; their uv are shares of the texture from 0 to 1, y up, their colours multiplied by alpha.</summary>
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
    /// Draws a mesh moved by its bones, with the texture that its uv refer to, y down. The arrays are copied to the graphics card once, and known by
    /// their identity.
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

    /// <summary>Frees what <see cref="DrawMesh"/> keeps of these corners.</summary>
    public void UnloadMesh(MeshVertex[] vertices)
    {
        if (_meshes.Remove(vertices, out var shape))
            _device.DeleteMesh(shape.Mesh);
    }

    /// <summary>Room for many sprites of one texture that are sorted as one, four corners each.</summary>
    internal Span<Vertex> AddQuads(Texture? texture, int count, SortKey sort, in Look look, out TexturePlace place)
    {
        place = _pages.Place(texture ?? _white);
        return _queue.AddQuads(count, PaintOf(place, look), sort);
    }

    /// <summary>Room for glyphs of one atlas page, four corners each.</summary>
    internal Span<Vertex> AddGlyphs(int count, int page, SortKey sort) =>
        _queue.AddQuads(count, new Paint(_textProgram, page, null, _clip), sort);

    /// <summary>Sorts and draws everything since <see cref="Begin"/>.</summary>
    public void End()
    {
        var pass = new DrawPass(_view.Viewport, _view.Matrix) { Target = _view.Target, Clear = _view.Clear };
        _meshPictures.Draw(pass, _queue);
        _device.BeginPass(pass);
        _queue.Flush(_device);
    }

    /// <summary>Reads back the target that the last view drew into.</summary>
    public Picture Capture(int width, int height)
    {
        var pixels = new byte[width * height * 4];
        _device.ReadPixels(new PixelArea(0, 0, width, height), pixels);
        return new Picture(width, height, pixels);
    }

    /// <summary>Puts them on one page with plain white, so that they go out in one call in whatever order. It lasts until the next such call.</summary>
    public void Gather(IEnumerable<Texture> textures) => _pages.Gather(textures.Append(_white));

    /// <summary>Brings the texture to the graphics card before it is drawn, and keeps it there.</summary>
    public void Prepare(Texture texture)
    {
        texture.IsKept = true;
        _pages.Prepare(texture);
    }

    /// <summary>Frees the pages from which nothing was drawn since so many calls ago. What is drawn again comes back.</summary>
    public void ReleaseUnused(int patience) => _pages.ReleaseUnused(patience);

    internal void BeginFrame() => _pages.BeginFrame();

    /// <summary>Frees the texture's room on the graphics card; drawing it again brings it back.</summary>
    public void Unload(Texture texture) => _pages.Remove(texture);

    /// <summary>Draws <paramref name="texture"/> from one that the device has already.</summary>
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

        // An empty area would mean no limit, so a clip that hides everything lies outside the viewport.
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
