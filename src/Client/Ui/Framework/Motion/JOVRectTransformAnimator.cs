using System.Collections;
using System.Numerics;
using Kiv.Engine.Templates;
using Kiv.Engine.Ui;

namespace Kiv.Client.Ui;

/// <summary>Values at times between 0 and 1, connected by a smooth curve.</summary>
public sealed class Keyframes(params (float Time, float Value)[] keys)
{
    public float Evaluate(float time)
    {
        if (keys.Length == 0)
            return 0;
        for (var i = 1; i < keys.Length; i++)
        {
            if (time >= keys[i].Time)
                continue;
            var part = Math.Clamp((time - keys[i - 1].Time) / (keys[i].Time - keys[i - 1].Time), 0, 1);
            return keys[i - 1].Value + (keys[i].Value - keys[i - 1].Value) * part * part * (3 - 2 * part);
        }
        return keys[^1].Value;
    }

    /// <summary>Reads a text such as "0:1,0.5:2,1:1", which contains pairs of time and value.</summary>
    public static Keyframes Parse(string text) => new([.. text.Split(',').Select(static key =>
        key.Split(':') is [var time, var value] ? (float.Parse(time), float.Parse(value)) : throw new FormatException($"'{key}' should be TIME:VALUE"))]);
}

/// <summary>
/// Scales one element, turns another and moves a third, all at the same time. The motion has a fixed length and continues while the game is
/// paused.
/// </summary>
[TemplateKind("spin")]
public sealed class JOVRectTransformAnimator : Component, IJOVControl
{
    private Routine? _playing;

    [FieldPath(typeof(ProxyData.RectTransformAnimatorField)), Authored("field")]
    public string AnimatorFieldName = "";

    public ProxyData.RectTransformAnimatorField? ProxyField;

    [Authored("duration")]
    public float DurationSecs = 1;

    [Authored("scaled")]
    public SceneObject? ScaleHandle;

    [Authored]
    public Keyframes Scale = new((0, 1));

    [Authored]
    public float MaxScale = 1;

    [Authored("turned")]
    public SceneObject? RotationHandle;

    /// <summary>The number of full turns around the z axis.</summary>
    [Authored("turn")]
    public Keyframes RotationZ = new((0, 0), (1, 1));

    [Authored("turns")]
    public float MaxRotationCount;

    [Authored("moved")]
    public SceneObject? TranslationHandle;

    [Authored("x")]
    public Keyframes TranslationX = new();

    [Authored("y")]
    public Keyframes TranslationY = new();

    [Authored("distance")]
    public float MaxDistance;

    public bool UpdateBindingProxy()
    {
        ProxyField = string.IsNullOrEmpty(AnimatorFieldName) ? null
            : JOVDefaultControls.GetProxyDataInParent(this)?.Resolve<ProxyData.RectTransformAnimatorField>(AnimatorFieldName, this);
        if (ProxyField == null)
            return false;
        ProxyField.Play = () => Play();
        ProxyField.Stop = Stop;
        ProxyField.OnSetRotationCount = turns => MaxRotationCount = turns;
        ProxyField.Value = DurationSecs;
        return true;
    }

    /// <summary>Returns false if the motion is already playing.</summary>
    public bool Play()
    {
        if (_playing is { IsDone: false })
            return false;
        // Runs on the host, so that it continues while the element is hidden. Screens wait for its end.
        _playing = Host.StartRoutine(Steps());
        return true;
    }

    /// <summary>Stops the motion and moves the elements to their final places.</summary>
    public void Stop()
    {
        if (_playing is not { IsDone: false })
            return;
        _playing.Stop();
        Finish();
    }

    public void SetSRT(float progress)
    {
        if (ScaleHandle.IsAlive())
            ScaleHandle.Transform.Scale = new Vector3(Scale.Evaluate(progress) * MaxScale);
        if (RotationHandle.IsAlive())
            RotationHandle.Transform.Angle = RotationZ.Evaluate(progress) * MaxRotationCount * 360;
        if (TranslationHandle.IsAlive() && TranslationHandle.Get<UiRect>() is { } rect)
            rect.WorldPosition = new Vector3(TranslationX.Evaluate(progress), TranslationY.Evaluate(progress), 0) * MaxDistance;
    }

    protected override void OnDestroy() => _playing?.Stop();

    private IEnumerator Steps()
    {
        var start = Host.Clock.UnscaledTime;
        yield return null;
        for (double elapsed; (elapsed = Host.Clock.UnscaledTime - start) < DurationSecs;)
        {
            SetSRT((float)elapsed / DurationSecs);
            yield return null;
        }
        Finish();
    }

    private void Finish()
    {
        SetSRT(1);
        _playing = null;
        ProxyField?.OnFinished.SafeInvoke();
    }
}
