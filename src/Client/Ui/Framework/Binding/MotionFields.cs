using System.Numerics;
using Kiv.Engine.Ui;

namespace Kiv.Client.Ui;

public partial class ProxyData
{
    /// <summary>Moves an element across a frame. Screens must set the first three callbacks before the template is bound.</summary>
    public class RectTransformTweenerField : ProxyField<Action?>
    {
        public Action? OnTweenStart = static () => { };
        public Action? OnTweenInterrupt = static () => { };
        public Action? OnTweenComplete = static () => { };

        public Func<float>? GetProgressRatioDelegate = static () => 0;
        public Action<float>? SetSpeedAmplifierDelegate = static _ => { };
        public Action<float>? StartTweenDelegate = static _ => { };

        public float GetProgressRatio() => GetProgressRatioDelegate?.Invoke() ?? 0;
        public void SetAmplifySpeed(float amplifySpeed) => SetSpeedAmplifierDelegate?.Invoke(amplifySpeed);
        public void StartTween(float initialRatio) => StartTweenDelegate.SafeInvoke(initialRatio);
    }

    public class TextTweenerField : RectTransformTweenerField;

    /// <summary>Sets the position, rotation and size of an element.</summary>
    public class JOVRectTransformField : ProxyField<UiRect?>
    {
        public Action<ERectTransformCommand, IReadOnlyList<float>>? SetValueFloats = static (_, _) => { };
        public Action<ERectTransformCommand, Vector2>? SetValueVector2 = static (_, _) => { };
        public Action<ERectTransformCommand, Vector3>? SetValueVector3 = static (_, _) => { };
        public Func<Rect>? GetRectFromTransform;
        public Func<Vector3>? GetPositionFromTransform;
        public Func<Vector3>? GetLocalPositionFromTransform;
        public Func<Vector3>? GetLossyScaleFromTransform;
        public Action<Vector3>? SetTranslateScreenPosition;

        public enum ERectTransformCommand
        {
            kNone,
            kAnchorMin,
            kAnchorMax,
            kAnchorPosition,
            kLocalPosition,

            /// <summary>Angles in degrees.</summary>
            kRotation,
            kScale,
            kPosition,
            kSizeDelta,
            kMax,
        }

        public void SetValue(ERectTransformCommand command, IReadOnlyList<float> values) => SetValueFloats?.Invoke(command, values);
        public void SetValue(ERectTransformCommand command, Vector2 value) => SetValueVector2?.Invoke(command, value);
        public void SetValue(ERectTransformCommand command, Vector3 value) => SetValueVector3?.Invoke(command, value);

        /// <summary>Sets the position in pixels of the view.</summary>
        public void SetTranslateToScreenPosition(Vector3 value) => SetTranslateScreenPosition?.Invoke(value);

        // The following methods return zero while no control is bound.
        public Rect GetRect() => GetRectFromTransform?.Invoke() ?? default;
        public Vector3 GetPosition() => GetPositionFromTransform?.Invoke() ?? default;
        public Vector3 GetLocalPosition() => GetLocalPositionFromTransform?.Invoke() ?? default;
        public Vector3 GetLossyScale() => GetLossyScaleFromTransform?.Invoke() ?? default;
    }

    /// <summary>Plays a short motion. The value is its length in seconds.</summary>
    public class RectTransformAnimatorField : ProxyField<float>
    {
        public Action<float>? OnSetRotationCount = static _ => { };
        public Action? Play = static () => { };
        public Action? Stop = static () => { };

        /// <summary>The screen sets this to be called at the end.</summary>
        public Action? OnFinished = static () => { };

        public void SetRotationCount(float value) => OnSetRotationCount?.Invoke(value);
    }
}
