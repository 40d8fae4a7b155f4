/*
 * Carries out a screen's commands on the UiRect and Transform of the control's own object and
 * answers its questions about their current place and size. UpdateBindingProxy resolves the field
 * and subscribes the methods to it, and from then on the screen works through the field's
 * delegates. Commands arrive as a list of floats, a Vector2 or a Vector3. The list is converted
 * and passed to one of the other two forms, and each form ignores the commands that it doesn't
 * handle. Leave undoes the subscriptions before a new binding and on destruction.
 */
using System.Numerics;
using Kiv.Engine.Templates;
using Kiv.Engine.Ui;
using static Kiv.Client.Ui.ProxyData.JOVRectTransformField;

namespace Kiv.Client.Ui;

/// <summary>Lets the screen move, turn, scale and resize its element.</summary>
[TemplateKind("rect")]
public sealed class JOVRectTransformControl : Component, IJOVControl
{
    [FieldPath(typeof(ProxyData.JOVRectTransformField)), Authored("field")]
    public string BindingFieldName = "";

    public ProxyData.JOVRectTransformField? ProxyField;

    /// <summary>
    /// Looked up at the first use and then kept. An object without a UiRect gets one, even if the
    /// screen only asks for a value.
    /// </summary>
    private UiRect Rect => field ??= Object.GetOrAdd<UiRect>();

    public bool UpdateBindingProxy()
    {
        if (JOVDefaultControls.GetProxyDataInParent(this) is not { } model)
            return false;
        if (string.IsNullOrEmpty(BindingFieldName))
            return true;
        // Must run before ProxyField is replaced, because it unsubscribes from the field stored
        // there. Without it, binding twice to the same field would carry out each command twice.
        Leave();
        ProxyField = model.Resolve<ProxyData.JOVRectTransformField>(BindingFieldName, this);
        if (ProxyField == null)
            return true;
        ProxyField.SetValueFloats += SetCommand;
        ProxyField.SetValueVector2 += SetCommand;
        ProxyField.SetValueVector3 += SetCommand;
        ProxyField.GetRectFromTransform += GetRect;
        ProxyField.GetPositionFromTransform += GetPosition;
        ProxyField.GetLocalPositionFromTransform += GetLocalPosition;
        ProxyField.GetLossyScaleFromTransform += GetLossyScale;
        ProxyField.SetTranslateScreenPosition += TranslateScreenPosition;
        return true;
    }

    /// <summary>
    /// Anchor commands need at least two values and the others three, and a shorter list throws.
    /// Further values are ignored, and so are other commands, such as kSizeDelta.
    /// </summary>
    public void SetCommand(ERectTransformCommand command, IReadOnlyList<float> values)
    {
        if (command is ERectTransformCommand.kAnchorMin or ERectTransformCommand.kAnchorMax or ERectTransformCommand.kAnchorPosition)
            SetCommand(command, new Vector2(values[0], values[1]));
        else if (command is ERectTransformCommand.kLocalPosition or ERectTransformCommand.kRotation or ERectTransformCommand.kScale)
            SetCommand(command, new Vector3(values[0], values[1], values[2]));
    }

    public void SetCommand(ERectTransformCommand command, Vector2 value)
    {
        switch (command)
        {
            case ERectTransformCommand.kAnchorMin:
                Rect.AnchorMin = value;
                break;
            case ERectTransformCommand.kAnchorMax:
                Rect.AnchorMax = value;
                break;
            case ERectTransformCommand.kAnchorPosition:
                Rect.AnchoredPosition = value;
                break;
            case ERectTransformCommand.kPosition:
                // Two values say nothing about depth, so the current Z stays.
                Rect.WorldPosition = new Vector3(value, Rect.WorldPosition.Z);
                break;
            case ERectTransformCommand.kSizeDelta:
                Rect.SizeDelta = value;
                break;
        }
    }

    public void SetCommand(ERectTransformCommand command, Vector3 value)
    {
        switch (command)
        {
            case ERectTransformCommand.kLocalPosition:
                Rect.LocalPosition = value;
                break;
            case ERectTransformCommand.kRotation:
                Transform.Rotation = RectAngles.ToRotation(value);
                break;
            case ERectTransformCommand.kScale:
                Transform.Scale = value;
                break;
            case ERectTransformCommand.kPosition:
                // X and Y replace the position, but Z is added to the current one: at a depth of
                // 5, a value of (10, 20, 2) leads to (10, 20, 7). Sending it again moves the
                // element 2 further.
                Rect.WorldPosition = value with { Z = Rect.WorldPosition.Z + value.Z };
                break;
        }
    }

    public void TranslateScreenPosition(Vector3 value)
    {
        var screen = Host.Screen;
        // Converts screen units to canvas units and moves the origin from the corner to the middle
        // of the canvas. With a scale of 2 and a canvas of 960 x 540, the point (960, 540) becomes
        // (0, 0). The Z of the value isn't used.
        var place = new Vector2(value.X, value.Y) / screen.CanvasScale - screen.CanvasSize / 2;
        Rect.WorldPosition = new Vector3(place, Rect.WorldPosition.Z);
    }

    public Rect GetRect() => Rect.Rect;

    public Vector3 GetPosition() => Rect.WorldPosition;

    public Vector3 GetLocalPosition() => Rect.LocalPosition;

    /// <summary>
    /// The first three rows of the world matrix hold the element's axes with the scales of its
    /// parents included, so their lengths are the total scale: 0.5 below a parent of 2 gives 1.
    /// Lengths have no sign, so a mirrored axis also reads as positive.
    /// </summary>
    public Vector3 GetLossyScale()
    {
        var world = Transform.World;
        return new Vector3(
            new Vector3(world.M11, world.M12, world.M13).Length(),
            new Vector3(world.M21, world.M22, world.M23).Length(),
            new Vector3(world.M31, world.M32, world.M33).Length());
    }

    protected override void OnDestroy() => Leave();

    private void Leave()
    {
        if (ProxyField == null)
            return;
        ProxyField.SetValueFloats -= SetCommand;
        ProxyField.SetValueVector2 -= SetCommand;
        ProxyField.SetValueVector3 -= SetCommand;
        ProxyField.GetRectFromTransform -= GetRect;
        ProxyField.GetPositionFromTransform -= GetPosition;
        ProxyField.GetLocalPositionFromTransform -= GetLocalPosition;
        ProxyField.GetLossyScaleFromTransform -= GetLossyScale;
        ProxyField.SetTranslateScreenPosition -= TranslateScreenPosition;
        ProxyField = null;
    }
}

/// <summary>
/// The library method takes the angles in the order y, x, z and in radians, so the parts of the
/// vector change places on the way.
/// </summary>
internal static class RectAngles
{
    /// <summary>Converts angles in degrees to a rotation: first around the z axis, then x, then y.</summary>
    public static Quaternion ToRotation(Vector3 degrees) => Quaternion.CreateFromYawPitchRoll(
        float.DegreesToRadians(degrees.Y), float.DegreesToRadians(degrees.X), float.DegreesToRadians(degrees.Z));
}
