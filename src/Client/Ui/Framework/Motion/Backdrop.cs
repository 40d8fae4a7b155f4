using Kiv.Engine.Drawing;
using Kiv.Engine.Templates;
using Kiv.Engine.Ui;

namespace Kiv.Client.Ui;

/// <summary>Shows a blurred picture of the screen behind a popup. The picture is drawn once, in a small size.</summary>
[TemplateKind("backdrop")]
public sealed class Backdrop : Component
{
    private const int Height = 144;

    private static readonly Material Blur = new("blur");

    private readonly List<SceneObject> _cameras = [];
    private RenderTarget? _target;
    private IDisposable? _begin;
    private IDisposable? _end;

    protected override void OnEnable()
    {
        if (Host.Graphics.Renderer == null)
            return;
        _target?.Dispose();
        _target = new RenderTarget(Host.Graphics, (int)(Height * Host.Screen.View.Aspect), Height);
        // Hides the popup for one frame, so that it doesn't appear in the picture. A line of text or a guide in front of the popup would stay in
        // the picture after its end, so it is hidden too.
        var popup = Object.FindAbove<JOVProxyRoot>()?.Object ?? Object;
        var others = new[] { UISlotType.kGlobal_MessageBox, UISlotType.kGlobal_MessageBox_NotModal, UISlotType.kMMIngame_AddOnSplash,
                UISlotType.kGuide_GuidePopup }
            .Select(static slot => KivUIs.Instance.GetSlotFromAllBones(slot)?.Object).OfType<SceneObject>();
        Fade[] hidden = [.. others.Prepend(popup).Select(static shown => shown.GetOrAdd<Fade>())];
        foreach (var layer in new[] { Layers.Default, Layers.Ui })
            if (Host.Graphics.CameraFor(layer) is { } camera && camera.Target == null)
                AddCamera(camera);
        _begin = Host.On(FramePhase.Draw, () => Show(!Host.Graphics.IsDrawing), order: -1);
        _end = Host.On(FramePhase.End, () =>
        {
            if (!Host.Graphics.IsDrawing)
                return;
            Show(true);
            Finish();
        });
        if (Object.Get<RawImage>() is { } image)
            (image.Texture, image.Material) = (_target.Content, Blur);

        void Show(bool isShown) => Array.ForEach(hidden, fade => fade.Alpha = isShown ? 1 : 0);
    }

    protected override void OnDisable() => Finish();

    protected override void OnDestroy() => _target?.Dispose();

    private void AddCamera(Camera original)
    {
        var copy = new SceneObject("Backdrop");
        copy.Transform.SetWorld(original.Transform.World);
        copy.Add(new Camera
        {
            Height = original.Height, Mask = original.Mask, Place = original.Place - 1000, Viewport = original.Viewport, Target = _target,
            Background = _cameras.Count == 0 ? original.Background ?? Host.Graphics.Background : original.Background,
        });
        _cameras.Add(copy);
    }

    private void Finish()
    {
        _begin?.Dispose();
        _end?.Dispose();
        _begin = _end = null;
        foreach (var camera in _cameras)
            camera.Destroy();
        _cameras.Clear();
    }
}
