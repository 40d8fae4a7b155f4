using Kiv.Engine.Drawing;
using Kiv.Engine.Sound;
using Kiv.Engine.Templates;
using Kiv.Engine.Ui;

namespace Kiv.Client.Ui;

/// <summary>Plays a video as large as it fits. The last picture stays visible until the video is stopped.</summary>
[TemplateKind("video")]
public sealed class JOVVideo : FittedPicture, IJOVControl, IUpdate
{
    [FieldPath(typeof(ProxyData.VideoField)), Authored]
    public string BindFieldName = "";

    [Authored]
    public VideoClip? Clip;

    private ProxyData.VideoField? _field;
    private AudioSource? _sound;
    private TimeSpan _start;
    private int _frame;

    public bool IsPlaying { get; private set; }

    /// <summary>Whether there is a picture to show.</summary>
    public bool IsPrepared => Texture != null;

    public void Init() => UpdateBindingProxy();

    public bool UpdateBindingProxy()
    {
        Leave();
        _field = BindFieldName == "" ? null : JOVDefaultControls.GetProxyDataInParent(this)?.Resolve<ProxyData.VideoField>(BindFieldName, this);
        if (_field == null)
            return false;
        _field.SetValue(Clip, false);
        _field.OnChangedEvent += OnClipChanged;
        _field.Control = this;
        return true;
    }

    /// <summary>Plays a clip from its start. Null plays the current clip again.</summary>
    public bool Play(VideoClip? clip)
    {
        Stop();
        if ((Clip = clip ?? Clip)?.Decode(0) is not { } first)
            return false;
        Texture = new Texture(first) { IsAlone = true };
        IsPlaying = true;
        _frame = 0;
        _start = Host.Clock.Uptime;
        _sound ??= Host.Sound.CreateSource();
        (_sound.Clip, _sound.Volume) = (Clip!.Sound, _field?.Volume ?? 1);
        _sound.Play();
        return true;
    }

    public void Stop()
    {
        _sound?.Stop();
        Texture?.Release();
        (Texture, IsPlaying) = (null, false);
    }

    /// <summary>Chooses the picture by the real time, like the sound does. Slow computers skip pictures.</summary>
    public void Update()
    {
        if (!IsPlaying || Clip == null)
            return;
        _sound!.Volume = _field?.Volume ?? 1;
        var frame = (int)((Host.Clock.Uptime - _start).TotalSeconds * Clip.FramesPerSecond);
        IsPlaying = frame < Clip.FrameCount;
        if (IsPlaying && frame != _frame && Clip.Decode(_frame = frame) is { } picture)
            Texture!.Rewrite(picture);
    }

    protected override void OnDestroy()
    {
        Stop();
        Leave();
    }

    private void OnClipChanged(VideoClip? clip)
    {
        if (clip == null)
            Stop();
        Clip = clip;
    }

    private void Leave()
    {
        _field?.OnChangedEvent -= OnClipChanged;
        _field?.Control = null;
    }
}

/// <summary>Shows a texture as large as it fits into the rectangle, without distorting it.</summary>
public class FittedPicture : RawImage
{
    protected override void Build(UiMesh mesh)
    {
        if (Texture == null)
            return;
        var room = Rect.Rect;
        var scale = Math.Min(room.Width / Texture.Width, room.Height / Texture.Height);
        var (width, height) = (Texture.Width * scale, Texture.Height * scale);
        mesh.AddQuad(Texture, new Rect(room.Center.X - width / 2, room.Center.Y - height / 2, width, height), Uv, Color, Material);
    }
}
