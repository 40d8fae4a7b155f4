using Kiv.Engine.Platform;
using Kiv.Engine.Scene;

namespace Kiv.Engine.Drawing;

/// <summary>Draws the scene of a host. The cameras draw one after another, and each draws the renderers on its layers.</summary>
public sealed class Graphics
{
    private readonly Host _host;
    private readonly CreationOrder<Camera> _cameras = new();
    private readonly CreationOrder<Renderer> _renderers = new();

    internal Graphics(Host host, IGraphicsDevice? device)
    {
        _host = host;
        Renderer = device == null ? null : new Renderer2D(device);
        SpriteFiles.AddLoaders(host.Resources);
        Text.Fonts.TakeFrom(host.Resources);
        host.Resources.AddLoader(VideoClip.Extension, (path, file) => VideoClip.Read(file, host.Resources.Load<Sound.AudioClip>(path)));
        Meshes.MeshFiles.AddLoaders(host.Resources);
        if (Renderer != null)
            Renderer.Shaders.Find = name => host.Resources.Load<Content.TextResource>($"shaders/{name}")?.Text;
        host.On(FramePhase.Draw, Draw);

        // Runs at the very end of the frame, so that code that runs after drawing can still read the picture.
        host.On(FramePhase.End, Present, int.MaxValue);
    }

    /// <summary>Null if the host doesn't draw anything.</summary>
    public Renderer2D? Renderer { get; }

    /// <summary>The colour of the bars beside the view, and of areas that no camera fills.</summary>
    public Color Background { get; set; } = Color.Black;

    /// <summary>If false, frames run without being drawn.</summary>
    public bool IsDrawing { get; set; } = true;

    /// <summary>Returns the camera that draws this layer last, and therefore in front, or null.</summary>
    public Camera? CameraFor(int layer)
    {
        Camera? found = null;
        foreach (var camera in _cameras.All)
            if (camera.Shows(layer) && (found == null || camera.Place >= found.Place))
                found = camera;
        return found;
    }

    /// <summary>Returns a picture of the whole window. Call it after drawing, before the frame ends.</summary>
    public Picture Capture() =>
        Renderer?.Capture(_host.Screen.Width, _host.Screen.Height) ?? throw new InvalidOperationException("This host draws nothing.");

    internal void Add(Camera camera) => _cameras.Add(camera, camera.Id);
    internal void Remove(Camera camera) => _cameras.Remove(camera.Id);
    internal void Add(Renderer renderer) => _renderers.Add(renderer, renderer.Id);
    internal void Remove(Renderer renderer) => _renderers.Remove(renderer.Id);

    /// <summary>Shows the finished frame and waits for the display. A frame that wasn't drawn doesn't need to wait.</summary>
    private void Present()
    {
        if (IsDrawing)
            _host.Platform.Present();
    }

    private void Draw()
    {
        if (Renderer == null || !IsDrawing)
            return;
        Renderer.BeginFrame();
        if (!IsFilledByCamera())
        {
            var window = new PixelArea(0, 0, _host.Screen.Width, _host.Screen.Height);
            Renderer.Begin(View.Of(new Rect(0, 0, 1, 1), window) with { Clear = Background });
            Renderer.End();
        }

        var last = int.MinValue;
        while (NextPlace(last) is { } place)
        {
            foreach (var camera in _cameras.All)
                if (camera.Place == place)
                    Draw(camera, Renderer);
            last = place;
        }
    }

    /// <summary>
    /// PERF: if the first camera fills the whole window, the window needn't be cleared before. Without a graphics card, clearing takes
    /// noticeable time.
    /// </summary>
    private bool IsFilledByCamera()
    {
        var first = NextPlace(int.MinValue);
        foreach (var camera in _cameras.All)
            if (camera.Place == first && camera.Target == null)
                return camera.Background is { A: >= 1 } && camera.View.Viewport == new PixelArea(0, 0, _host.Screen.Width, _host.Screen.Height);
        return false;
    }

    private void Draw(Camera camera, Renderer2D renderer2D)
    {
        renderer2D.Begin(camera.View);
        var seen = camera.Area;
        foreach (var renderer in _renderers.All)
        {
            if (!camera.Shows(renderer.Object.Layer) || renderer.Bounds is { } bounds && !bounds.Overlaps(seen))
                continue;
            // A figure is no part of a canvas, but it disappears together with the window that it stands in.
            if (renderer.Object.Layer == Layers.Ui && Ui.Fade.GetAlphaOf(renderer.Object) == 0)
                continue;
            // Masks of the interface also cut off scene objects that are shown inside them, such as characters.
            renderer2D.Clip = renderer.Object.Layer == Layers.Ui ? renderer.Object.FindAbove<IClip>()?.GetWorldArea() : null;
            _host.Guard((renderer, renderer2D), static pair => pair.renderer.Draw(pair.renderer2D));
        }
        renderer2D.End();
    }

    private int? NextPlace(int after)
    {
        int? next = null;
        foreach (var camera in _cameras.All)
            if (camera.Place > after && (next == null || camera.Place < next))
                next = camera.Place;
        return next;
    }

    /// <summary>
    /// Keeps active components in the order in which they were created, and not in the order in which they became active.
    /// </summary>
    private sealed class CreationOrder<T> where T : class
    {
        private readonly List<int> _ids = [];

        public List<T> All { get; } = [];

        public void Add(T item, int id)
        {
            var index = ~_ids.BinarySearch(id);
            _ids.Insert(index, id);
            All.Insert(index, item);
        }

        public void Remove(int id)
        {
            var index = _ids.BinarySearch(id);
            _ids.RemoveAt(index);
            All.RemoveAt(index);
        }
    }
}
