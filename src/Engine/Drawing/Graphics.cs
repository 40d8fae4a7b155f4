using Kiv.Engine.Platform;
using Kiv.Engine.Scene;

namespace Kiv.Engine.Drawing;

/// <summary>Draws a host's scene: every camera in its order, and through each the renderers whose layer it shows.</summary>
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

        // Last of all, so that what runs after drawing can still read the picture.
        host.On(FramePhase.End, Present, int.MaxValue);
    }

    /// <summary>Null in hosts that draw nothing.</summary>
    public Renderer2D? Renderer { get; }

    /// <summary>The colour of the bars beside the view, and of places that no camera fills.</summary>
    public Color Background { get; set; } = Color.Black;

    /// <summary>Switched off, frames run without being drawn.</summary>
    public bool IsDrawing { get; set; } = true;

    /// <summary>The camera that draws this layer last, so on top, or null.</summary>
    public Camera? CameraFor(int layer)
    {
        Camera? found = null;
        foreach (var camera in _cameras.All)
            if (camera.Shows(layer) && (found == null || camera.Place >= found.Place))
                found = camera;
        return found;
    }

    /// <summary>The whole window as it now looks. Only within the frame, after drawing.</summary>
    public Picture Capture() =>
        Renderer?.Capture(_host.Screen.Width, _host.Screen.Height) ?? throw new InvalidOperationException("This host draws nothing.");

    internal void Add(Camera camera) => _cameras.Add(camera, camera.Id);
    internal void Remove(Camera camera) => _cameras.Remove(camera.Id);
    internal void Add(Renderer renderer) => _renderers.Add(renderer, renderer.Id);
    internal void Remove(Renderer renderer) => _renderers.Remove(renderer.Id);

    /// <summary>Waits for the display, which frames that aren't drawn don't need.</summary>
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

    /// <summary>PERF: without a graphics card, clearing the window twice takes noticeable time.</summary>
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
            // What stands on the interface, such as a figure, is cut off by the mask around it like any picture.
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

    /// <summary>Active components, the oldest first whatever order they became active in.</summary>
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
