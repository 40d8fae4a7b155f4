/*
 * Turns clips written in a template into changes of elements at or below the animator's object.
 * Reading splits each clip into tracks, one for each target and property, and a list of timed
 * events. A clip starts by name, by a condition from the screen, on enabling or as the successor
 * of another clip. It then notes the current values of its elements and shows its state at time 0.
 * After that, Animate advances the shared time, applies the tracks and raises the events that were
 * passed. UpdateBindingProxy must connect the screen's field before conditions can arrive or
 * events can leave.
 */
using System.Globalization;
using System.Numerics;
using Kiv.Engine.Templates;
using Kiv.Engine.Ui;

namespace Kiv.Client.Ui;

/// <param name="Time">The seconds since the clip began.</param>
public readonly record struct AnimatorState(string? Clip, float Time, float Length, float Speed);

/// <summary>
/// Plays clips that move, scale, turn and fade the elements below its object. A clip starts when the screen sends the clip's condition,
/// and sends its events to the screen.
/// <code>
/// +animator =Animator
///   clip Open on=open then=Idle
///     0 #Lid scale 0
///     0.3 #Lid scale 1 outBack
///     0.3 sound box_open
///     1.2 event End
/// </code>
/// </summary>
[TemplateKind("animator")]
public sealed class JOVAnimatorControl : Component, IJOVControl, IAnimate, ITemplateReader
{
    /// <summary>
    /// Keeps the order of the template. It matters when a condition fits several clips, because the
    /// first one is played.
    /// </summary>
    private readonly List<AnimatorClip> _clips = [];
    /// <summary>
    /// Stays set when a clip without a successor has ended, so Animate keeps writing the clip's
    /// last values over changes made elsewhere.
    /// </summary>
    private AnimatorClip? _playing;
    private float _time;
    /// <summary>
    /// Set when a clip is started while the component is inactive. OnEnable then keeps that clip
    /// instead of replacing it with the start clip.
    /// </summary>
    private bool _isAskedWhileHidden;

    [FieldPath(typeof(ProxyData.AnimatorField)), Authored("field")]
    public string ProxyFieldName = "";

    public ProxyData.AnimatorField? ProxyField;

    [Authored("unscaled")]
    public bool IgnoresPauses { get; set; }

    public AnimatorState State => _playing == null ? default
        : new AnimatorState(_playing.Name, _time, _playing.Length, _playing.IsLoop || _time < _playing.Length ? 1 : 0);

    public void Read(TemplateElement element)
    {
        foreach (var clip in element.Children)
            _clips.Add(AnimatorClip.Read(clip));
    }

    public void Init() => UpdateBindingProxy();

    /// <summary>
    /// Returns false only if no proxy data is found above. A missing field name or an unresolved
    /// field still gives true, and the animator then works without a screen.
    /// </summary>
    public bool UpdateBindingProxy()
    {
        if (JOVDefaultControls.GetProxyDataInParent(this) is not { } model)
            return false;
        if (string.IsNullOrEmpty(ProxyFieldName))
            return true;
        ProxyField = model.Resolve<ProxyData.AnimatorField>(ProxyFieldName, this);
        if (ProxyField == null)
            return true;
        // Also marks the owner of the field. OnDestroy compares it, so an animator whose field was
        // taken over by another one leaves the new callbacks alone.
        ProxyField.AnimatorComponent = this;
        ProxyField.OnSendBool = (name, value) => SendCondition(name, value ? "true" : "false");
        ProxyField.OnSendInt = (name, value) => SendCondition(name, value.ToString(CultureInfo.InvariantCulture));
        // The invariant culture keeps the text equal to the template's on every system: 1.5
        // becomes "name:1.5", not "name:1,5".
        ProxyField.OnSendFloat = (name, value) => SendCondition(name, value.ToString(CultureInfo.InvariantCulture));
        ProxyField.OnSendTrigger = SendTriggerCondition;
        return true;
    }

    public void SendTriggerCondition(string name) => SendCondition(name, null);

    /// <summary>Plays a clip from its start.</summary>
    public void Play(string clip)
    {
        if (_clips.Find(other => other.Name == clip) is { } found)
            Play(found);
    }

    public void Animate()
    {
        if (_playing == null)
            return;
        var from = _time;
        _time += IgnoresPauses ? Host.Clock.UnscaledDelta : Host.Clock.Delta;
        // An event can start another clip while this step is still running, so the step keeps its
        // own reference to compare with.
        var clip = _playing;
        clip.Apply(_time);
        RaiseEvents(clip, from, _time);
        if (_playing != clip || _time < clip.Length)
            return;
        if (clip.IsLoop)
        {
            // Keeps the time beyond the end, so that the loop doesn't drift: with a length of 1, a
            // time of 1.05 continues at 0.05. The lower limit prevents a remainder by zero, which
            // would give NaN.
            _time %= Math.Max(clip.Length, 0.001f);
            // The first call covered the events up to the clip's end. This one covers those
            // between the start and the new time.
            RaiseEvents(clip, 0, _time);
        }
        else if (clip.Next != null)
        {
            Play(clip.Next);
        }
    }

    protected override void OnEnable()
    {
        if (!_isAskedWhileHidden && _clips.Find(static clip => clip.IsStart) is { } start)
            Play(start);
        // Valid for one activation only. The next time the object is enabled, the start clip plays
        // again.
        _isAskedWhileHidden = false;
    }

    private void RaiseEvents(AnimatorClip clip, float from, float to)
    {
        // Events at the very end of the clip belong to the last step, because no step follows it.
        var reachesEnd = from < clip.Length && to >= clip.Length;
        foreach (var (time, text, isSound) in clip.Events)
        {
            // The step includes its start but not its end, so an event on the border of two steps
            // is raised once: 0.3 is skipped in the step from 0.2 to 0.3 and raised in the next.
            // The last condition stops a finished clip from repeating an event at its very end,
            // yet lets a clip of length 0 raise its events once. The first one drops the remaining
            // events when a callback has switched to another clip.
            if (_playing != clip || time < from || time >= to && !reachesEnd || from > 0 && from >= clip.Length)
                continue;
            if (isSound)
                Object.GetOrAdd<AnimationSoundPlayerComponent>().TryPlaySoundClip(text);
            else
                ProxyField?.ReceiveCondition(text);
        }
    }

    protected override void OnDestroy()
    {
        if (ProxyField?.AnimatorComponent != this)
            return;
        ProxyField.OnSendBool = null;
        ProxyField.OnSendInt = null;
        ProxyField.OnSendFloat = null;
        ProxyField.OnSendTrigger = null;
    }

    private void SendCondition(string name, string? value)
    {
        var condition = value == null ? name : $"{name}:{value}";
        // A bool that is true fits both "name:true" and the plain name, so a clip with on=open
        // reacts to a trigger and to a bool. False fits only "name:false". Without a match, the
        // current clip continues.
        if (_clips.Find(clip => clip.Condition == condition || value == "true" && clip.Condition == name) is { } clip)
            Play(clip);
    }

    private void Play(AnimatorClip clip)
    {
        (_playing, _time, _isAskedWhileHidden) = (clip, 0, !IsActive);
        // Must come before Apply, which uses the values noted here until a track reaches its first
        // key.
        clip.Begin(Object);
        clip.Apply(0);
    }
}

internal sealed class AnimatorClip
{
    private readonly List<AnimatorTrack> _tracks = [];

    public string Name { get; private init; } = "";

    /// <summary>The condition that starts the clip: the name of a trigger, or a parameter and its value as "name:value".</summary>
    public string? Condition { get; private init; }

    public string? Next { get; private init; }
    public bool IsLoop { get; private init; }

    /// <summary>Whether the clip plays when the animator is enabled.</summary>
    public bool IsStart { get; private init; }

    /// <summary>
    /// The latest time of all keys, events included. In the example above, the event at 1.2 makes
    /// the clip last 1.2 seconds, although the last movement ends at 0.3.
    /// </summary>
    public float Length { get; private set; }
    public List<(float Time, string Text, bool IsSound)> Events { get; } = [];

    public static AnimatorClip Read(TemplateElement element)
    {
        var words = element.Tokens.Where(static token => token.Type == TokenType.Word).Select(static token => token.Name).ToArray();
        var clip = new AnimatorClip
        {
            Name = words.FirstOrDefault() ?? "",
            Condition = element.Attribute("on"),
            Next = element.Attribute("then"),
            IsLoop = words.Contains("loop"),
            IsStart = words.Contains("start"),
        };
        foreach (var line in element.Children)
        {
            try
            {
                clip.ReadKey(line);
            }
            catch (Exception error) when (TemplateFactory.IsFaultOfText(error))
            {
                // Adds the line of the faulty key to the error, so that it can be found in the
                // template.
                throw new TemplateLineException(line.Line,
                    $"a key reads TIME #Object property value [ease], TIME event NAME or TIME sound NAME. {error.Message}");
            }
        }
        return clip;
    }

    public void Begin(SceneObject top)
    {
        foreach (var track in _tracks)
            track.Begin(top);
    }

    public void Apply(float time)
    {
        foreach (var track in _tracks)
            track.Apply(time);
    }

    private void ReadKey(TemplateElement line)
    {
        var time = float.Parse(line.Kind, CultureInfo.InvariantCulture);
        Length = Math.Max(Length, time);
        var words = line.Tokens.Where(static token => token.Type == TokenType.Word).Select(static token => token.Name).ToArray();
        if (words is ["event" or "sound", var text])
        {
            Events.Add((time, text, words[0] == "sound"));
            return;
        }
        if (words.Length < 2)
            throw new FormatException("This one is too short.");
        // Without a #Object the target is null, which stands for the animator's own object.
        var target = line.First(TokenType.Name)?.Name;
        var property = Enum.Parse<AnimatedProperty>(words[0], ignoreCase: true);
        // Keys with the same target and property share a track, so they form one curve even if
        // other lines stand between them.
        var track = _tracks.Find(other => other.Target == target && other.Property == property);
        if (track == null)
            _tracks.Add(track = new AnimatorTrack(target, property));
        track.Add(time, property == AnimatedProperty.Active ? words[1] == "true" ? 1 : 0 : float.Parse(words[1], CultureInfo.InvariantCulture),
            words.Length > 2 ? ReadEase(words[2]) : EJOVEasingType.kLinear);
    }

    /// <summary>Converts a name from a template. For example, "outBack" becomes <see cref="EJOVEasingType.kBackOut"/>.</summary>
    private static EJOVEasingType ReadEase(string name)
    {
        // "inOut" is tested first because it also starts with "in". "inOutCubic" is thus split
        // into "InOut" and "Cubic" and gives "kCubicInOut".
        var side = name.StartsWith("inOut", StringComparison.Ordinal) ? "InOut" : name.StartsWith("in", StringComparison.Ordinal) ? "In" : "Out";
        return Enum.Parse<EJOVEasingType>($"k{name[side.Length..]}{side}");
    }
}

internal enum AnimatedProperty { X, Y, Scale, ScaleX, ScaleY, Angle, Alpha, Active, Fill }

/// <summary>
/// The values of one property of one element over time. Before the first key, the property changes from its current value.
/// </summary>
internal sealed class AnimatorTrack(string? target, AnimatedProperty property)
{
    /// <summary>
    /// Must be in ascending order of time, as Apply stops at the first key that is still ahead. The
    /// keys aren't sorted, so the order of lines in the template counts.
    /// </summary>
    private readonly List<(float Time, float Value, EJOVEasingType Ease)> _keys = [];
    private SceneObject? _object;
    private float _start;

    public string? Target => target;
    public AnimatedProperty Property => property;

    public void Add(float time, float value, EJOVEasingType ease) => _keys.Add((time, value, ease));

    public void Begin(SceneObject top)
    {
        // The element is searched once and again only after it was destroyed. Inactive elements
        // are included, because a track can be the one that activates them.
        if (!_object.IsAlive())
            _object = target == null ? top : top.FindName(target, includeInactive: true);
        // Read at each start of the clip, so the motion continues from wherever an earlier clip
        // left the element.
        _start = _object == null ? 0 : Read(_object);
    }

    public void Apply(float time)
    {
        if (!_object.IsAlive())
            return;
        // Walks to the last key that was reached, then blends towards the next with that next
        // key's ease. With linear keys 10 at 0.5 and 20 at 1, a time of 0.75 gives 10 + 10 * 0.5 =
        // 15. After the last key, its value stays.
        var (from, value) = (0f, _start);
        foreach (var key in _keys)
        {
            if (time < key.Time)
            {
                // The active state changes only at its keys. All other properties change gradually between the keys.
                if (property != AnimatedProperty.Active)
                    value += (key.Value - value) * JOVEasing.Filter01(key.Ease, (time - from) / (key.Time - from));
                break;
            }
            (from, value) = (key.Time, key.Value);
        }
        Write(_object, value);
    }

    /// <summary>
    /// Scale is represented by its X part alone, while Write sets all three axes. An element with
    /// unequal axes therefore becomes uniform as soon as a Scale track is applied.
    /// </summary>
    private float Read(SceneObject at) => property switch
    {
        AnimatedProperty.X => at.Get<UiRect>()?.AnchoredPosition.X ?? at.Transform.Position.X,
        AnimatedProperty.Y => at.Get<UiRect>()?.AnchoredPosition.Y ?? at.Transform.Position.Y,
        AnimatedProperty.Scale or AnimatedProperty.ScaleX => at.Transform.Scale.X,
        AnimatedProperty.ScaleY => at.Transform.Scale.Y,
        AnimatedProperty.Angle => at.Transform.Angle,
        AnimatedProperty.Alpha => at.Get<Fade>()?.Alpha ?? 1,
        AnimatedProperty.Fill => at.Get<Image>()?.FillAmount ?? 0,
        _ => at.ActiveSelf ? 1 : 0,
    };

    private void Write(SceneObject at, float value)
    {
        switch (property)
        {
            case AnimatedProperty.X or AnimatedProperty.Y:
                Move(at, value);
                break;
            case AnimatedProperty.Scale:
                at.Transform.Scale = new Vector3(value);
                break;
            case AnimatedProperty.ScaleX:
                at.Transform.Scale = at.Transform.Scale with { X = value };
                break;
            case AnimatedProperty.ScaleY:
                at.Transform.Scale = at.Transform.Scale with { Y = value };
                break;
            case AnimatedProperty.Angle:
                at.Transform.Angle = value;
                break;
            case AnimatedProperty.Alpha:
                at.GetOrAdd<Fade>().Alpha = value;
                break;
            case AnimatedProperty.Fill:
                at.Get<Image>()?.FillAmount = value;
                break;
            case AnimatedProperty.Active:
                at.ActiveSelf = value > 0;
                break;
        }
    }

    /// <summary>
    /// Changes one axis and keeps the other, so that an X track and a Y track can move the same
    /// element together.
    /// </summary>
    private void Move(SceneObject at, float value)
    {
        if (at.Get<UiRect>() is { } rect)
            rect.AnchoredPosition = property == AnimatedProperty.X ? rect.AnchoredPosition with { X = value } : rect.AnchoredPosition with { Y = value };
        else
            at.Transform.Position = property == AnimatedProperty.X ? at.Transform.Position with { X = value } : at.Transform.Position with { Y = value };
    }
}
