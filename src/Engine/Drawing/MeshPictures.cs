using System.Numerics;
using Kiv.Engine.Platform;

namespace Kiv.Engine.Drawing;

/// <summary>
/// Draws each mesh as a picture on a separate texture, called the sheet, at twice its size. The frame then shows the pictures like sprites.
/// This gives smooth edges on every computer, and lets meshes be sorted like everything else.
/// </summary>
internal sealed class MeshPictures(IGraphicsDevice device)
{
    private const int Finest = 2;

    /// <summary>If a still picture would be enlarged by more than this factor, the mesh is drawn again in each frame instead.</summary>
    private const float LargestStretch = 1.4f;

    /// <summary>
    /// Subtracted from the uv of mesh pictures. <see cref="ShaderText.Figures"/> uses it to tell them from ordinary sprites.
    /// </summary>
    private static Vector2 OnTheSheet => new(4, 0);

    private readonly List<MeshCall> _calls = [];
    private readonly List<Figure> _figures = [];
    private readonly MeshStills _stills = new();
    private int _size;
    private int _x;
    private int _y;
    private int _rowHeight;
    private bool _isCrowded;

    /// <summary>The texture that contains the mesh pictures of this view.</summary>
    public int Sheet { get; private set; }

    public bool IsEmpty => _figures.Count == 0;

    public void Prepare(in PixelArea viewport)
    {
        var needed = Math.Max(viewport.Width, viewport.Height) > 1920 || _isCrowded ? 4096 : 2048;
        if (Sheet != 0 && _size >= needed)
            return;
        if (Sheet != 0)
            device.DeleteTexture(Sheet);
        _size = needed;
        _stills.TakeAllBack();
        Sheet = device.CreateTexture(new TextureSpec(needed, needed) { Target = true });
    }

    /// <summary>Starts a new picture. Its vertices in the queue begin at <paramref name="corners"/>.</summary>
    public void Begin(int corners, in MeshPlace place) =>
        _figures.Add(new Figure(_calls.Count, corners, 1 - place.Faded, default) { Overlay = place.Overlay, Still = place.Still, Side = place.Side });

    /// <summary>Adds a mesh to the current picture, or the same mesh again with another material.</summary>
    public void Add(in MeshCall call, Rect area)
    {
        _calls.Add(call);
        var figure = _figures[^1];
        _figures[^1] = figure with { Area = figure.Area.IsEmpty ? area
            : Rect.Between(Vector2.Min(figure.Area.Min, area.Min), Vector2.Max(figure.Area.Max, area.Max)) };
    }

    /// <summary>Draws the pictures on the sheet, and fills the vertices that show them in the frame.</summary>
    public void Draw(in DrawPass pass, DrawQueue queue)
    {
        if (IsEmpty)
            return;
        DrawNewStills(pass);
        if (!PlaceAll(pass, Finest) || _y + _rowHeight > _size / 2)
            PlaceOverStills(pass);
        BeginOnSheet(new PixelArea(0, 0, _size, Math.Min(_y + _rowHeight, _size)), pass.View);
        for (var i = 0; i < _figures.Count; i++)
        {
            var figure = _figures[i];
            WriteCorners(queue.CornersAt(figure.Corners), figure, pass);
            if (figure.Fineness > 0)
                DrawCalls(i, figure.ViewportOf(pass.Viewport), figure.OnSheet);
        }
        _calls.Clear();
        _figures.Clear();
    }

    private void BeginOnSheet(in PixelArea area, in Matrix4x4 view) =>
        device.BeginPass(new DrawPass(area, view) { Target = Sheet, Clear = Vector4.Zero, NeedsDepth = true });

    private void DrawCalls(int figure, in PixelArea viewport, in PixelArea clip)
    {
        var end = figure + 1 < _figures.Count ? _figures[figure + 1].FirstCall : _calls.Count;
        for (var call = _figures[figure].FirstCall; call < end; call++)
            device.DrawMesh(_calls[call] with { Viewport = viewport, Clip = clip });
    }

    /// <summary>PERF: a still mesh is drawn only once. After that it costs no more than a sprite.</summary>
    private void DrawNewStills(in DrawPass pass)
    {
        var side = MeshStills.SideOn(_size);
        for (var i = 0; i < _figures.Count; i++)
        {
            if (_figures[i] is not { Still: { Slot: < 0 } still, Area: var area })
                continue;
            var pixels = ToPixels(area, pass);
            if (pixels.Width * pixels.Height == 0 || Math.Max(pixels.Width, pixels.Height) > side * LargestStretch || !_stills.Lend(still))
                continue;
            // The empty margin prevents neighbouring squares from appearing at the picture's edges.
            still.Area = area.Grow(2 * MathF.Max(area.Width, area.Height) / side);
            var square = MeshStills.PlaceOf(still, _size);
            BeginOnSheet(square, View.Of(still.Area, square).Matrix);
            DrawCalls(i, square, square);
        }
    }

    private void PlaceOverStills(in DrawPass pass)
    {
        _stills.TakeAllBack();
        if (PlaceAll(pass, Finest))
            return;
        // There are too many large figures for the sheet. This frame draws them with fewer pixels, and the next one uses a larger sheet.
        _isCrowded = true;
        PlaceAll(pass, 1);
    }

    /// <summary>Returns false if the sheet has no room for all pictures.</summary>
    private bool PlaceAll(in DrawPass pass, int fineness)
    {
        (_x, _y, _rowHeight) = (0, 0, 0);
        var allFit = true;
        for (var i = 0; i < _figures.Count; i++)
        {
            var pixels = ToPixels(_figures[i].Area, pass);
            _figures[i] = _figures[i] with { InWindow = default, OnSheet = default, Fineness = 0 };
            if (pixels.Width <= 0 || pixels.Height <= 0 || _figures[i].IsKept)
                continue;
            var scale = _figures[i].Side == 0 ? fineness : MathF.Min(fineness, (float)_figures[i].Side / Math.Max(pixels.Width, pixels.Height));
            var width = (int)MathF.Ceiling(pixels.X * scale % 1 + pixels.Width * scale);
            var height = (int)MathF.Ceiling(pixels.Y * scale % 1 + pixels.Height * scale);
            if (_x + width > _size)
                (_x, _y, _rowHeight) = (0, _y + _rowHeight, 0);
            if (width > _size || _y + height > _size)
            {
                allFit = false;
                continue;
            }
            _figures[i] = _figures[i] with { InWindow = pixels, OnSheet = new PixelArea(_x, _y, width, height), Fineness = scale };
            _x += width;
            _rowHeight = Math.Max(_rowHeight, height);
        }
        return allFit;
    }

    /// <summary>
    /// Returns the pixels that the area covers in the view, counted from the view's corner. Parts outside the view are cut off.
    /// </summary>
    private static PixelArea ToPixels(Rect area, in DrawPass pass)
    {
        var (min, max) = (new Vector2(float.MaxValue), new Vector2(float.MinValue));
        foreach (var corner in (ReadOnlySpan<Vector2>)[area.Min, new(area.Right, area.Bottom), area.Max, new(area.Left, area.Top)])
        {
            var clip = Vector4.Transform(new Vector4(corner, 0, 1), pass.View);
            var pixel = (new Vector2(clip.X, clip.Y) + Vector2.One) / 2 * new Vector2(pass.Viewport.Width, pass.Viewport.Height);
            (min, max) = (Vector2.Min(min, pixel), Vector2.Max(max, pixel));
        }
        min = Vector2.Clamp(min - Vector2.One, Vector2.Zero, new Vector2(pass.Viewport.Width, pass.Viewport.Height));
        max = Vector2.Clamp(max + Vector2.One, Vector2.Zero, new Vector2(pass.Viewport.Width, pass.Viewport.Height));
        var (left, bottom) = ((int)min.X, (int)min.Y);
        return new PixelArea(left, bottom, (int)MathF.Ceiling(max.X) - left, (int)MathF.Ceiling(max.Y) - bottom);
    }

    private void WriteCorners(Span<Vertex> corners, in Figure figure, in DrawPass pass)
    {
        var view = pass.View.Flat();
        Matrix3x2.Invert(view, out var toWorld);
        var scale = new Vector2(2f / pass.Viewport.Width, 2f / pass.Viewport.Height);
        var source = figure.IsKept && MeshStills.PlaceOf(figure.Still!, _size) is var square
            ? new Rect(square.X, square.Y, square.Width, square.Height) : figure.Source;
        for (var i = 0; i < 4; i++)
        {
            var (right, top) = (i is 1 or 2 ? 1 : 0, i >= 2 ? 1 : 0);
            var pixel = new Vector2(figure.InWindow.X + right * figure.InWindow.Width, figure.InWindow.Y + top * figure.InWindow.Height);
            corners[i] = new Vertex
            {
                Position = figure is { IsKept: true, Still.Area: var area }
                    ? area.Min + new Vector2(right * area.Width, top * area.Height) : Vector2.Transform(pixel * scale - Vector2.One, toWorld),
                Uv = new Vector2(source.X + right * source.Width, source.Y + top * source.Height) / _size - OnTheSheet,
                Effect = figure.Overlay.Plain(),
                Color = 0x01010101u * (uint)(Math.Clamp(figure.Alpha, 0, 1) * 255 + 0.5f),
            };
        }
    }

    private readonly record struct Figure(int FirstCall, int Corners, float Alpha, Rect Area)
    {
        public Color Overlay { get; init; }
        public MeshStill? Still { get; init; }
        public bool IsKept => Still is { Slot: >= 0 };
        public PixelArea InWindow { get; init; }
        public PixelArea OnSheet { get; init; }

        /// <summary>The number of pixels on the sheet for each pixel in the window. It is 0 if the figure isn't visible.</summary>
        public float Fineness { get; init; }

        /// <summary>The most pixels of the sheet that the picture may have on a side. 0 means as many as usual.</summary>
        public int Side { get; init; }

        /// <summary>The exact place of the picture on the sheet. It can begin within a pixel, because the view is moved by whole pixels only.</summary>
        public Rect Source => new(OnSheet.X + InWindow.X * Fineness % 1, OnSheet.Y + InWindow.Y * Fineness % 1,
            InWindow.Width * Fineness, InWindow.Height * Fineness);

        /// <summary>Returns where the whole view would be on the sheet if this figure's part of it is in its right place.</summary>
        public PixelArea ViewportOf(in PixelArea view) =>
            new(OnSheet.X - (int)(InWindow.X * Fineness), OnSheet.Y - (int)(InWindow.Y * Fineness),
                (int)MathF.Round(view.Width * Fineness), (int)MathF.Round(view.Height * Fineness));
    }
}
