using System.Numerics;
using Kiv.Engine.Templates;
using Kiv.Engine.Ui;

namespace Kiv.Client.Ui;

public enum EDurationType
{
    /// <summary>Takes <see cref="JOVTweener.Duration"/> seconds.</summary>
    kFixedDuration,

    /// <summary>Moves at the speed <see cref="JOVTweener.PointPerSec"/>.</summary>
    kPointPerSec,
}

/// <summary>
/// Moves an element across another one, called the grid. For example, a line of news moves through its bar. The path is calculated in each
/// frame, so it stays right when one of the two moves or changes its size.
/// </summary>
public abstract class JOVTweener : Component, IJOVControl, IUpdate, ITweenTrigger
{
    private ProxyData.RectTransformTweenerField? _field;
    private float _timeLeftInSec;
    private float _durationExpectedInSec;
    private bool _isTweenerRunning;
    private bool _tellsStart;

    /// <summary>The element to cross. The default is the parent of the moved element.</summary>
    [Authored("grid")]
    public UiRect? GridRectTransform;

    // The points at which the two elements touch, as parts of their size, counted from the upper right corner. The names are reversed: the
    // points named "Start" touch at the end of the motion.
    [Authored]
    public Vector2 MoveRectAnchorAtStart = new(0, 0.5f);

    [Authored]
    public Vector2 MoveRectAnchorAtFinish = new(1, 0.5f);

    [Authored]
    public Vector2 GridRectAnchorAtStart = new(1, 0.5f);

    [Authored]
    public Vector2 GridRectAnchorAtFinish = new(0, 0.5f);

    [Authored("by")]
    public EDurationType DurationType = EDurationType.kPointPerSec;

    [Authored]
    public float Duration = 50;

    /// <summary>The speed in canvas units per second.</summary>
    [Authored("speed")]
    public float PointPerSec = 30;

    [Authored("ease")]
    public EJOVEasingType EasingType;

    public float AmplifySpeed { get; set; } = 1;

    public event Action? OnTweeningStart;
    public event Action? OnTweeningInterrupt;
    public event Action? OnTweeningComplete;

    public float ProgressRatio
    {
        get => _durationExpectedInSec == 0 ? 0 : 1 - _timeLeftInSec / _durationExpectedInSec;
        set => _timeLeftInSec = _durationExpectedInSec * (1 - Math.Clamp(value, 0, 1));
    }

    private UiRect? Grid => GridRectTransform ?? Moved?.Parent;

    protected abstract string FieldName { get; }

    /// <summary>The element that moves.</summary>
    protected abstract UiRect? Moved { get; }

    /// <summary>The area that counts as the element's size, in the element's own coordinates.</summary>
    protected abstract Rect MovedArea { get; }

    public bool UpdateBindingProxy()
    {
        Leave();
        if (JOVDefaultControls.GetProxyDataInParent(this) is not { } model)
            return false;
        if (string.IsNullOrEmpty(FieldName))
            return true;
        _field = model.Resolve<ProxyData.RectTransformTweenerField>(FieldName, this);
        if (_field == null)
            return false;
        OnTweeningStart += _field.OnTweenStart;
        OnTweeningInterrupt += _field.OnTweenInterrupt;
        OnTweeningComplete += _field.OnTweenComplete;
        _field.GetProgressRatioDelegate += GetProgressRatio;
        _field.StartTweenDelegate += StartTween;
        _field.SetSpeedAmplifierDelegate += SetAmplifySpeed;
        return true;
    }

    /// <summary>The callback for the start runs in the next frame, when the element also moves to its first position.</summary>
    public void StartTween(float initialRatio)
    {
        if (!CheckReferenceValid())
            return;
        TryStop();
        Measure(initialRatio);
        _isTweenerRunning = _tellsStart = true;
    }

    /// <summary>Starts the motion again whenever the text changes.</summary>
    public void OnTweenTriggered(JOVTextChangedEventInvoker invoker) => StartTween(0);

    /// <summary>Stops a running motion and moves the element to the end of its path.</summary>
    public void TryStop()
    {
        if (!_isTweenerRunning)
            return;
        (_timeLeftInSec, _isTweenerRunning) = (0, false);
        OnTweeningInterrupt.SafeInvoke();
    }

    public bool CheckReferenceValid() => Moved.IsAlive() && Grid.IsAlive();

    public void Update()
    {
        if (!CheckReferenceValid())
            return;
        if (_tellsStart)
            OnTweeningStart.SafeInvoke();
        _tellsStart = false;
        // A new element has its final size only after its first layout.
        Measure(ProgressRatio);
        if (_isTweenerRunning)
            _timeLeftInSec = Math.Max(0, _timeLeftInSec - Host.Clock.Delta * AmplifySpeed);
        if (_isTweenerRunning && _timeLeftInSec == 0)
        {
            _isTweenerRunning = false;
            OnTweeningComplete.SafeInvoke();
            // The callback can have removed the element.
            if (!CheckReferenceValid())
                return;
        }
        HandlePosition(ProgressRatio);
    }

    protected override void OnDestroy() => Leave();

    private void Measure(float ratio)
    {
        _durationExpectedInSec = DurationType == EDurationType.kFixedDuration ? Duration : GetTravel() / Math.Max(0.001f, PointPerSec);
        ProgressRatio = ratio;
    }

    private void HandlePosition(float timeRatio)
    {
        // Curves that would move beyond the end stop there.
        var eased = Math.Clamp(JOVEasing.Filter01(EasingType, timeRatio), 0, 1);
        var (min, max) = GetWorldArea(Moved!, MovedArea);
        var target = Vector2.Lerp(GetGridPoint(GridRectAnchorAtFinish), GetGridPoint(GridRectAnchorAtStart), eased);
        var anchor = Vector2.Lerp(MoveRectAnchorAtFinish, MoveRectAnchorAtStart, eased);
        // The anchor counts from the upper right corner.
        var point = max - (max - min) * anchor;
        var place = Moved!.WorldPosition;
        Moved.WorldPosition = place + new Vector3(target - point, 0);
    }

    private float GetTravel()
    {
        var (min, max) = GetWorldArea(Moved!, MovedArea);
        return ((max - min) * (MoveRectAnchorAtFinish - MoveRectAnchorAtStart)).Length()
            + Vector2.Distance(GetGridPoint(GridRectAnchorAtStart), GetGridPoint(GridRectAnchorAtFinish));
    }

    private Vector2 GetGridPoint(Vector2 anchor)
    {
        var (min, max) = GetWorldArea(Grid!, Grid!.Rect);
        return max - (max - min) * anchor;
    }

    private static (Vector2 Min, Vector2 Max) GetWorldArea(UiRect rect, Rect area)
    {
        var min = Vector3.Transform(new Vector3(area.Min, 0), rect.Transform.World);
        var max = Vector3.Transform(new Vector3(area.Max, 0), rect.Transform.World);
        return (new Vector2(min.X, min.Y), new Vector2(max.X, max.Y));
    }

    private float GetProgressRatio() => ProgressRatio;

    private void SetAmplifySpeed(float value) => AmplifySpeed = value;

    private void Leave()
    {
        if (_field == null)
            return;
        OnTweeningStart -= _field.OnTweenStart;
        OnTweeningInterrupt -= _field.OnTweenInterrupt;
        OnTweeningComplete -= _field.OnTweenComplete;
        _field.GetProgressRatioDelegate -= GetProgressRatio;
        _field.StartTweenDelegate -= StartTween;
        _field.SetSpeedAmplifierDelegate -= SetAmplifySpeed;
        _field = null;
    }
}

/// <summary>Moves a rectangle.</summary>
[TemplateKind("roll")]
public sealed class JOVRectTransformTweener : JOVTweener
{
    [FieldPath(typeof(ProxyData.RectTransformTweenerField)), Authored("field")]
    public string TweenerHandlerName = "";

    /// <summary>The rectangle to move. The default is the component's own rectangle.</summary>
    [Authored("move")]
    public UiRect? MoveRectTransform;

    protected override string FieldName => TweenerHandlerName;
    protected override UiRect? Moved => MoveRectTransform ?? Object.Get<UiRect>();
    protected override Rect MovedArea => Moved!.Rect;
}
