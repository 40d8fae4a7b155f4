/*
 * Turns template text into typed values through a table that maps each target type to a parsing
 * delegate. The constructor adds loaders for content types to the built-in parsers, and callers
 * can register further types before they convert. Both Convert overloads end in the same lookup,
 * except that a bare word becomes true for a bool member without reaching it. Text that names no
 * enum value, content that isn't found and types without a converter raise FormatException.
 */
using System.Globalization;
using System.Numerics;
using Kiv.Engine.Content;
using Kiv.Engine.Drawing;

namespace Kiv.Engine.Templates;

/// <summary>Converts the text of an attribute to the type of the member that receives it.</summary>
public sealed class TemplateValues
{
    private readonly Resources _resources;
    /// <summary>
    /// Missing vector components are filled in: "2" gives (2, 2, 2) for a Vector3, but "2,3" gives
    /// (2, 3, 0). Numbers beyond those needed are ignored.
    /// </summary>
    private readonly Dictionary<Type, Func<string, object>> _converters = new()
    {
        [typeof(string)] = static text => text,
        [typeof(int)] = static text => int.Parse(text, CultureInfo.InvariantCulture),
        [typeof(float)] = static text => Number(text),
        [typeof(bool)] = static text => bool.Parse(text),
        [typeof(Vector2)] = static text => Numbers(text) is var n ? new Vector2(n[0], n.Length > 1 ? n[1] : n[0]) : default,
        [typeof(Vector3)] = static text =>
            Numbers(text) is var n ? new Vector3(n[0], n.Length > 1 ? n[1] : n[0], n.Length > 2 ? n[2] : n.Length > 1 ? 0 : n[0]) : default,
        [typeof(float[])] = static text => Numbers(text),
        [typeof(string[])] = static text => text.Split(','),
        [typeof(Color)] = static text => Color.Parse(text),
        [typeof(Color[])] = static text => text.Split(',').Select(static color => Color.Parse(color)).ToArray(),
        [typeof(Curve)] = static text => Curve.Parse(text),
        [typeof(ColorCurve)] = static text => ColorCurve.Parse(text),
        [typeof(Between)] = static text => Between.Parse(text),
    };

    public TemplateValues(Resources resources)
    {
        _resources = resources;
        AddResource<Sprite>();
        AddResource<Texture>();
    }

    /// <summary>
    /// A later registration for the same type replaces the earlier one. The extra lambda boxes
    /// value types, which a direct delegate conversion can't do.
    /// </summary>
    public void AddConverter<T>(Func<string, T> convert) where T : notnull => _converters[typeof(T)] = text => convert(text);

    /// <summary>Lets templates set members of this type by the path of their content, which is then loaded.</summary>
    public void AddResource<T>() where T : class =>
        _converters[typeof(T)] = path => _resources.Load<T>(path) ?? throw new FormatException($"there is no {typeof(T).Name} '{path}'");

    /// <summary>A single word sets its member to true.</summary>
    public object Convert(TemplateToken token, Type type) =>
        token.Type != TokenType.Word ? Convert(token.Value, type)
        : (Nullable.GetUnderlyingType(type) ?? type) == typeof(bool) ? true
        : throw new FormatException($"it needs a value: {token.Name}=...");

    public object Convert(string text, Type type)
    {
        type = Nullable.GetUnderlyingType(type) ?? type;
        // Enums are handled before the table, so a converter registered for an enum type is not
        // consulted.
        if (type.IsEnum)
            return Enum.TryParse(type, text, ignoreCase: true, out var value)
                ? value : throw new FormatException($"'{text}' is none of {string.Join(", ", Enum.GetNames(type))}");
        // The lookup needs the exact type; base classes and interfaces of a registered type don't
        // match.
        return _converters.TryGetValue(type, out var convert)
            ? convert(text) : throw new FormatException($"a {type.Name} can't be written in a template");
    }

    private static float Number(string text) => float.Parse(text, CultureInfo.InvariantCulture);

    /// <summary>
    /// Split returns at least one part and an empty part fails to parse, so callers can rely on
    /// n[0].
    /// </summary>
    private static float[] Numbers(string text) => [.. text.Split(',').Select(Number)];
}
