using System.Runtime.InteropServices;
using Kiv.Common;
using Kiv.Engine.Templates;

namespace Kiv.Engine.Drawing.Animation;

/// <summary>
/// The parameters, states and transitions of an animator, as a template defines them. Several animators can share one model.
/// </summary>
public sealed class AnimatorModel
{
    private readonly List<AnimatorState> _states = [];
    private readonly List<AnimatorTransition> _transitions = [];

    public Dictionary<string, AnimatorParameter> Parameters { get; } = new(StringComparer.OrdinalIgnoreCase);
    public IReadOnlyList<AnimatorState> States => _states;
    public ReadOnlySpan<AnimatorTransition> Transitions => CollectionsMarshal.AsSpan(_transitions);

    public AnimatorState? Find(string name)
    {
        foreach (var state in _states)
            if (state.Name.Equals(name, StringComparison.OrdinalIgnoreCase))
                return state;
        return null;
    }

    public static AnimatorModel Read(TemplateElement element)
    {
        var model = new AnimatorModel();
        foreach (var line in element.Children)
            switch (line.Kind)
            {
                case "state":
                    model._states.Add(AnimatorState.Read(line));
                    break;
                case "from":
                    model._transitions.Add(AnimatorTransition.Read(line));
                    break;
                case "trigger" or "bool" or "int" or "float":
                    model.AddParameters(line);
                    break;
                default:
                    throw new FormatException($"line {line.Line}: an animator has state, from, trigger, bool, int and float, not '{line.Kind}'");
            }
        foreach (var transition in model._transitions)
            if (model.Find(transition.To) == null || transition.From != null && model.Find(transition.From) == null)
                throw new FormatException($"there is no state for 'from {transition.From ?? "any"} to {transition.To}'");
        return model;
    }

    private void AddParameters(TemplateElement line)
    {
        var type = Enum.Parse<AnimatorParameterType>(line.Kind, ignoreCase: true);
        foreach (var token in line.Tokens)
            Parameters[token.Name] = new AnimatorParameter(type, token.Value switch
            {
                "" or "false" => 0,
                "true" => 1,
                var value => Keys.Number(value),
            });
    }
}

public enum AnimatorParameterType { Trigger, Bool, Int, Float }

public sealed record AnimatorParameter(AnimatorParameterType Type, float Default);

/// <summary>A state and its animation. Times are in seconds.</summary>
public sealed record AnimatorState(string Name, float Length)
{
    public bool Loop { get; init; }
    public float Speed { get; init; } = 1;

    /// <summary>States in different layers run at the same time. If two of them change the same value, the higher layer decides.</summary>
    public int Layer { get; init; }

    /// <summary>The state that follows automatically when this one ends.</summary>
    public string? Next { get; init; }
    public AnimatorTrack[] Tracks { get; init; } = [];
    public (float Time, string Name)[] Events { get; init; } = [];

    internal static AnimatorState Read(TemplateElement line)
    {
        var name = line.First(TokenType.Word)?.Name ?? throw new FormatException($"line {line.Line}: a state needs a name");
        var events = new List<(float, string)>();
        var tracks = new List<AnimatorTrack>();
        foreach (var part in line.Children)
            if (part.Kind == "event")
                events.Add((Keys.Number(part.Attribute("at") ?? "0"), part.Attribute("send")
                    ?? throw new FormatException($"line {part.Line}: an event needs send=")));
            else
                tracks.AddRange(AnimatorTrack.Read(part));
        return new AnimatorState(name, Keys.Number(line.Attribute("length") ?? "1"))
        {
            Loop = line.Tokens.Any(token => token is { Type: TokenType.Word, Name: "loop" }),
            Speed = Keys.Number(line.Attribute("speed") ?? "1"),
            Layer = (int)Keys.Number(line.Attribute("layer") ?? "0"),
            Next = line.Attribute("next"),
            Tracks = [.. tracks],
            Events = [.. events],
        };
    }
}

public enum AnimatedValue { X, Y, Z, Scale, ScaleX, ScaleY, Angle, Alpha, Color, Show }

/// <summary>
/// The changes of one value of a child over time. They are relative to the child's normal values: positions and angles are added, scales
/// and colours multiplied.
/// </summary>
public sealed record AnimatorTrack(string Path, AnimatedValue Value)
{
    public Curve? Curve { get; init; }
    public ColorCurve? Colors { get; init; }

    internal static IEnumerable<AnimatorTrack> Read(TemplateElement line)
    {
        var ease = line.Attribute("ease") is { } name ? Enum.Parse<EJOVEasingType>("k" + name, ignoreCase: true) : EJOVEasingType.kLinear;
        foreach (var token in line.Tokens)
        {
            if (token.Name == "ease")
                continue;
            if (!Enum.TryParse<AnimatedValue>(token.Name, ignoreCase: true, out var value))
                throw new FormatException(
                    $"line {line.Line}: '{token.Name}' is none of {string.Join(", ", Enum.GetNames<AnimatedValue>()).ToLowerInvariant()}");
            yield return value == AnimatedValue.Color
                ? new AnimatorTrack(line.Kind, value) { Colors = ColorCurve.Parse(token.Value) }
                : new AnimatorTrack(line.Kind, value) { Curve = Curve.Parse(token.Value, ease) };
        }
    }
}

/// <param name="From">Null means any state in the target's layer.</param>
public sealed record AnimatorTransition(string? From, string To)
{
    public string? Trigger { get; init; }
    public IReadOnlyList<AnimatorCondition> Conditions { get; init; } = [];

    /// <summary>Whether the transition waits for the end of the state.</summary>
    public bool AtEnd { get; init; }

    internal static AnimatorTransition Read(TemplateElement line)
    {
        var words = line.Tokens.Where(token => token.Type == TokenType.Word).Select(token => token.Name).ToList();
        if (words is not [var from, "to", var to, ..])
            throw new FormatException($"line {line.Line}: write 'from STATE to STATE', then on=TRIGGER, when=CONDITION or end");
        return new AnimatorTransition(from == "any" ? null : from, to)
        {
            Trigger = line.Attribute("on"),
            Conditions = line.Attribute("when")?.Split(',').Select(AnimatorCondition.Parse).ToArray() ?? [],
            AtEnd = words.Contains("end"),
        };
    }
}

/// <summary>
/// Compares a parameter with a value: <c>hp&gt;1</c>, <c>hp&lt;1</c> or <c>hp=1</c>. For a switch it is <c>open</c> or <c>!open</c>.
/// </summary>
public sealed record AnimatorCondition(string Parameter, char Comparison, float Value)
{
    public bool Holds(float value) => Comparison switch
    {
        '>' => value > Value,
        '<' => value < Value,
        '!' => value == 0,
        _ => value == Value,
    };

    internal static AnimatorCondition Parse(string text)
    {
        var at = text.IndexOfAny(['>', '<', '=']);
        return at > 0 ? new AnimatorCondition(text[..at], text[at], Keys.Number(text[(at + 1)..]))
            : text[0] == '!' ? new AnimatorCondition(text[1..], '!', 0)
            : new AnimatorCondition(text, '>', 0);
    }
}
