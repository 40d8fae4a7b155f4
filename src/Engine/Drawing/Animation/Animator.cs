using Kiv.Engine.Scene;
using Kiv.Engine.Templates;

namespace Kiv.Engine.Drawing.Animation;

/// <summary>Receives the events of animators on the same object.</summary>
public interface IAnimationListener
{
    void OnAnimationEvent(string name);
}

/// <summary>
/// Animates the children of its object: their position, size, rotation, colour and visibility. Each state has its own animation:
/// <code>
/// +animator
///   int hp=1
///   trigger on_burst
///   state idle length=1.2 loop
///     Visual scale=0:1,0.6:1.05,1.2:1 ease=SinusoidalInOut
///   state hit length=0.3 next=idle
///     Visual/image angle=0:0,0.1:8,0.3:0 color=0:#FFFFFF,0.3:#FF8080
///     event at=0.1 send=Crack
///   from any to hit on=on_burst when=hp&gt;0
/// </code>
/// </summary>
[TemplateKind("animator")]
public sealed class Animator : Component, IAnimate, ITemplateReader
{
    private readonly Dictionary<string, float> _values = new(StringComparer.OrdinalIgnoreCase);
    private readonly Dictionary<string, AnimatedPart?> _parts = [];
    private readonly List<Layer> _layers = [];

    [Authored] public AnimatorModel Model { get; private set; } = new();
    [Authored] public float Speed { get; set; } = 1;

    /// <summary>Whether the animation continues while the game is paused.</summary>
    [Authored] public bool Unscaled { get; set; }

    /// <summary>The name of the current state in the lowest layer, or an empty text.</summary>
    public string State => StateOf(0)?.Name ?? "";

    /// <summary>Raised with the name of a state that has ended. States that loop never end.</summary>
    public event Action<string>? StateEnded;

    public AnimatorState? StateOf(int layer) => layer < _layers.Count ? _layers[layer].State : null;

    public void Read(TemplateElement element) => Model = AnimatorModel.Read(element);

    public bool Has(string parameter) => Model.Parameters.ContainsKey(parameter);

    /// <summary>Returns a parameter's value. For a switch it is 0 or 1.</summary>
    public float Get(string parameter) =>
        _values.TryGetValue(parameter, out var value) ? value : Model.Parameters.GetValueOrDefault(parameter)?.Default ?? 0;

    public void Set(string parameter, float value) => _values[parameter] = value;

    /// <summary>The trigger stays set until a transition uses it.</summary>
    public void SetTrigger(string parameter) => _values[parameter] = 1;

    public void ResetTrigger(string parameter) => _values[parameter] = 0;

    /// <summary>Starts the state at once. Returns false if no state has this name.</summary>
    public bool Play(string state, float time = 0)
    {
        if (Model.Find(state) is not { } found)
            return false;
        Enter(found, time);
        return true;
    }

    public void Animate()
    {
        var seconds = (Unscaled ? Host.Clock.UnscaledDelta : Host.Clock.Delta) * Speed;
        for (var i = 0; i < _layers.Count; i++)
            if (_layers[i].State != null)
                Advance(_layers[i], seconds);
    }

    protected override void OnEnable() => Begin();

    protected override void OnDisable()
    {
        foreach (var layer in _layers)
            Leave(layer);
        _layers.Clear();
    }

    private void Begin()
    {
        foreach (var state in Model.States)
            if (StateOf(state.Layer) == null)
                Enter(state, 0);
    }

    private void Advance(Layer layer, float seconds)
    {
        var state = layer.State!;
        layer.Time += seconds * state.Speed;
        Apply(layer);
        SendEvents(layer, state);
        if (layer.State != state || FollowTransition(layer, state) || state.Loop || layer.IsOver || layer.Time < state.Length)
            return;
        layer.IsOver = true;
        StateEnded?.Invoke(state.Name);
        if (layer.State == state && state.Next != null)
            Play(state.Next);
    }

    private bool FollowTransition(Layer layer, AnimatorState state)
    {
        foreach (var transition in Model.Transitions)
        {
            var target = Model.Find(transition.To)!;
            if (target.Layer != state.Layer || transition.From != null && Model.Find(transition.From) != state || !IsOpen(transition, layer))
                continue;
            if (transition.Trigger != null)
                ResetTrigger(transition.Trigger);
            Enter(target, 0);
            return true;
        }
        return false;
    }

    private bool IsOpen(AnimatorTransition transition, Layer layer)
    {
        if (transition.Trigger != null && Get(transition.Trigger) == 0 || transition.AtEnd && layer.Time < layer.State!.Length)
            return false;
        foreach (var condition in transition.Conditions)
            if (!condition.Holds(Get(condition.Parameter)))
                return false;

        // A transition from any state that has no trigger must not lead to the current state. It would restart that state all the time.
        return transition.Trigger != null || transition.AtEnd || transition.From != null || transition.To != layer.State!.Name;
    }

    private void Enter(AnimatorState state, float time)
    {
        var layer = LayerAt(state.Layer);
        Leave(layer);
        (layer.State, layer.Time, layer.IsOver) = (state, time, false);

        // A little earlier than the start, so that an event at time 0 is sent too.
        layer.EventsUntil = time - 0.0001f;
        Apply(layer);
    }

    private void Leave(Layer layer)
    {
        if (layer.State == null)
            return;
        foreach (var track in layer.State.Tracks)
            PartAt(track.Path)?.Reset(track.Value);
        layer.State = null;
    }

    private void Apply(Layer layer)
    {
        var state = layer.State!;
        var time = state is { Loop: true, Length: > 0 } ? layer.Time % state.Length : Math.Min(layer.Time, state.Length);
        foreach (var track in state.Tracks)
            PartAt(track.Path)?.Apply(track, time);
    }

    private void SendEvents(Layer layer, AnimatorState state)
    {
        var (from, to) = (layer.EventsUntil, layer.Time);
        layer.EventsUntil = to;
        foreach (var (at, name) in state.Events)
        {
            var isPassed = state is { Loop: true, Length: > 0 }
                ? to >= at && MathF.Floor((to - at) / state.Length) > MathF.Floor((from - at) / state.Length)
                : from < at && at <= to;
            if (!isPassed)
                continue;
            foreach (var component in Object.Components.ToArray())
                if (component is IAnimationListener listener)
                    listener.OnAnimationEvent(name);
        }
    }

    private Layer LayerAt(int number)
    {
        while (_layers.Count <= number)
            _layers.Add(new Layer());
        return _layers[number];
    }

    /// <summary>The path "self" means the animator's own object.</summary>
    private AnimatedPart? PartAt(string path)
    {
        if (!_parts.TryGetValue(path, out var part))
            _parts[path] = part = (path == "self" ? Object : Object.FindPath(path)) is { } found ? new AnimatedPart(found) : null;
        return part;
    }

    private sealed class Layer
    {
        public AnimatorState? State { get; set; }
        public float Time { get; set; }
        public float EventsUntil { get; set; }
        public bool IsOver { get; set; }
    }
}
