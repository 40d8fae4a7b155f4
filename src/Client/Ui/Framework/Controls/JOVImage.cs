/*
 * Connects pictures on the screen to view-model fields. A control looks up its data through its
 * parents, resolves a field by name, hands it the current picture and colour, and from then on
 * follows the field's events. Binding again drops the handlers on the earlier field first, and
 * destroying the control drops them too. The animated kind also resolves the same name as an
 * animated field: an identifier sent through it makes the provider supply frames, which Update
 * then shows in turn until the field sends a plain sprite.
 */
using Kiv.Engine.Drawing;
using Kiv.Engine.Templates;
using Kiv.Engine.Ui;

namespace Kiv.Client.Ui;

/// <summary>An image that shows the sprite of a view-model field.</summary>
[TemplateKind("image")]
public class JOVImage : Image, IJOVControl
{
    public ProxyData? ProxyData;

    [FieldPath(typeof(ProxyData.SpriteField)), Authored]
    public string ImageFieldName = "";

    public ProxyData.SpriteField? ProxyField;

    /// <summary>If true, the image draws nothing without a sprite. Otherwise it draws a plain area.</summary>
    [Authored("optional")]
    public bool IsOptional;

    public void Init() => UpdateBindingProxy();

    public virtual bool UpdateBindingProxy()
    {
        ProxyData = JOVDefaultControls.GetProxyDataInParent(this);
        if (ProxyData == null || string.IsNullOrEmpty(ImageFieldName))
            return false;
        // Must run before ProxyField is replaced, because it unsubscribes through that reference.
        // Without it, binding twice to the same field would run the handlers twice for each
        // change.
        Clear();
        ProxyField = ProxyData.Resolve<ProxyData.SpriteField>(ImageFieldName, this);
        if (ProxyField == null)
            return false;
        // The field receives what the image shows now. The handlers are added only afterwards, so
        // this step can't call them.
        ProxyField.SetValue(Sprite, false);
        ProxyField.SetColorValue(Color, false);
        ProxyField.OnChangedEvent += OnChanged;
        ProxyField.OnChangedColorEvent += OnChangedColor;
        // These three are assigned, not added. If several images share a field, the one bound last
        // answers for fill and type, while sprite and colour changes reach them all.
        ProxyField.SetFillAmount = amount => FillAmount = amount;
        ProxyField.GetFillAmount = () => FillAmount;
        ProxyField.OnSendImageType = type => Type = type;
        return true;
    }

    /// <summary>Ends the binding to the field.</summary>
    public void Clear()
    {
        if (ProxyField == null)
            return;
        ProxyField.OnChangedEvent -= OnChanged;
        ProxyField.OnChangedColorEvent -= OnChangedColor;
    }

    /// <summary>Called before a new sprite from the field is shown.</summary>
    public virtual void ResetSpriteEvent() { }

    protected override void Build(UiMesh mesh)
    {
        if (Sprite != null || !IsOptional)
            base.Build(mesh);
    }

    protected override void OnDestroy() => Clear();

    private void OnChanged(Sprite? sprite)
    {
        // Runs before the assignment so that a running animation is dropped. Otherwise its next
        // Update would overwrite the new sprite.
        ResetSpriteEvent();
        Sprite = sprite;
    }

    private void OnChangedColor(Color color) => Color = color;
}

/// <summary>Finds the pictures that belong to an identifier.</summary>
public abstract class JOVAnimatedImageProvider : Kiv.Engine.Scene.Component
{
    /// <summary>Sets both values for a known identifier, and leaves them unchanged for an unknown one.</summary>
    public abstract void GetFrames(ref List<Sprite?>? frames, ref float interval, object? frameIdentifier);
}

/// <summary>An image that can also play a sequence of sprites.</summary>
[TemplateKind("anim")]
public sealed class JOVAnimatedImage : JOVImage, Kiv.Engine.Scene.IUpdate
{
    private List<Sprite?>? _frames;
    /// <summary>
    /// Seconds per frame. At zero the sequence stands still on its first frame.
    /// </summary>
    private float _interval;
    private double _startTime;
    private ProxyData.AnimatedImageField? _identifierField;

    [Authored("provider")]
    public JOVAnimatedImageProvider? FramesProvider;

    public override bool UpdateBindingProxy()
    {
        if (JOVDefaultControls.GetProxyDataInParent(this) is not { } model || string.IsNullOrEmpty(ImageFieldName))
            return false;
        LeaveIdentifier();
        _identifierField = model.Resolve<ProxyData.AnimatedImageField>(ImageFieldName, this);
        if (_identifierField == null)
            return false;
        _identifierField.OnSetIdentifier += LoadThenPlay;
        // The base resolves the same name as a sprite field, so the binding succeeds only if the
        // name fits both types.
        return base.UpdateBindingProxy();
    }

    public override void ResetSpriteEvent() => ResetAnimatiedImage();

    public void ResetAnimatiedImage() => (_frames, _interval) = (null, 0);

    public void LoadThenPlay(object? frameIdentifier)
    {
        if (FramesProvider is not { IsDestroyed: false })
            return;
        // An unknown identifier leaves the earlier frames in place, so a sequence that was already
        // playing starts again from its first frame.
        FramesProvider.GetFrames(ref _frames, ref _interval, frameIdentifier);
        if (_interval > 0)
            _startTime = Host.Clock.Time;
        if (_frames is { Count: > 0 })
            Sprite = _frames[0];
    }

    public void Update()
    {
        // The check on the interval prevents a division by zero. The cast applies before the
        // remainder: with 3 frames of 0.25 seconds, 1.1 seconds give 4.4, cut to 4, and 4 % 3
        // selects index 1.
        if (_frames is { Count: > 0 } && _interval > 0)
            Sprite = _frames[(int)((Host.Clock.Time - _startTime) / _interval) % _frames.Count];
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        LeaveIdentifier();
    }

    private void LeaveIdentifier()
    {
        if (_identifierField != null)
            _identifierField.OnSetIdentifier -= LoadThenPlay;
    }
}

/// <summary>An image that shows the texture of a view-model field.</summary>
[TemplateKind("raw")]
public sealed class JOVRawImage : RawImage, IJOVControl
{
    public ProxyData? ProxyData;

    [FieldPath(typeof(ProxyData.TextureField)), Authored]
    public string ImageFieldName = "";

    public ProxyData.TextureField? ProxyField;

    public void Init() => UpdateBindingProxy();

    public bool UpdateBindingProxy()
    {
        ProxyData = JOVDefaultControls.GetProxyDataInParent(this);
        if (ProxyData == null || string.IsNullOrEmpty(ImageFieldName))
            return false;
        Leave();
        ProxyField = ProxyData.Resolve<ProxyData.TextureField>(ImageFieldName, this);
        if (ProxyField == null)
            return false;
        ProxyField.SetValue(Texture, false);
        ProxyField.SetColorValue(Color, false);
        ProxyField.OnChangedEvent += OnChanged;
        ProxyField.OnChangedColor += OnChangedColor;
        ProxyField.OnSetNativeSize += SetNativeSize;
        return true;
    }

    /// <summary>Does nothing if the control was destroyed, for example during a download.</summary>
    public void SetTextureSafely(Texture? texture)
    {
        if (!IsDestroyed)
            Texture = texture;
    }

    protected override void OnDestroy()
    {
        if (ProxyField == null)
            return;
        // Leaves first, so that clearing the value can't call back into this destroyed control.
        Leave();
        ProxyField.Value = null;
    }

    private void Leave()
    {
        if (ProxyField == null)
            return;
        ProxyField.OnChangedEvent -= OnChanged;
        ProxyField.OnChangedColor -= OnChangedColor;
        ProxyField.OnSetNativeSize -= SetNativeSize;
    }

    private void OnChanged(Texture? texture) => Texture = texture;

    private void OnChangedColor(Color color) => Color = color;
}
