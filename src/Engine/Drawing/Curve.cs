using System.Globalization;
using System.Numerics;
using Kiv.Common;

namespace Kiv.Engine.Drawing;

/// <summary>Values over time, with a straight line between two keys. Written as pairs of time and value: <c>0:0,0.2:1,1:0</c>.</summary>
public sealed class Curve
{
    private readonly (float Time, float Value)[] _keys;

    public Curve(params ReadOnlySpan<(float Time, float Value)> keys) => _keys = keys.ToArray();

    /// <summary>The easing between two keys. Linear by default.</summary>
    public EJOVEasingType Ease { get; init; }

    public float At(float time)
    {
        if (time <= _keys[0].Time)
            return _keys[0].Value;
        for (var i = 1; i < _keys.Length; i++)
            if (time < _keys[i].Time)
            {
                var share = (time - _keys[i - 1].Time) / (_keys[i].Time - _keys[i - 1].Time);
                return float.Lerp(_keys[i - 1].Value, _keys[i].Value, Ease == EJOVEasingType.kLinear ? share : JOVEasing.Filter01(Ease, share));
            }
        return _keys[^1].Value;
    }

    /// <summary>Returns the value of the last key before this time. Switches use this.</summary>
    public float LastAt(float time)
    {
        var value = _keys[0].Value;
        foreach (var key in _keys)
            if (key.Time <= time)
                value = key.Value;
        return value;
    }

    public static Curve Parse(string text, EJOVEasingType ease = EJOVEasingType.kLinear) =>
        new([.. Keys.Split(text).Select(key => (key.Time, Keys.Number(key.Value)))]) { Ease = ease };
}

/// <summary>Colours over time. Written as pairs of time and colour: <c>0:#FFFFFF,1:#FFFFFF00</c>.</summary>
public sealed class ColorCurve
{
    private readonly (float Time, Vector4 Color)[] _keys;

    public ColorCurve(params ReadOnlySpan<(float Time, Color Color)> keys) => _keys = [.. keys.ToArray().Select(key => (key.Time, (Vector4)key.Color))];

    public Color At(float time)
    {
        if (time <= _keys[0].Time)
            return (Color)(_keys[0].Color);
        for (var i = 1; i < _keys.Length; i++)
            if (time < _keys[i].Time)
                return (Color)(Vector4.Lerp(_keys[i - 1].Color, _keys[i].Color, (time - _keys[i - 1].Time) / (_keys[i].Time - _keys[i - 1].Time)));
        return (Color)(_keys[^1].Color);
    }

    public static ColorCurve Parse(string text) => new([.. Keys.Split(text).Select(key => (key.Time, Color.Parse(key.Value)))]);
}

/// <summary>
/// A range from which a random number is chosen each time. Written as <c>0.4,0.7</c>, or as <c>0.5</c> for a fixed number.
/// </summary>
public readonly record struct Between(float Low, float High)
{
    public static implicit operator Between(float value) => new(value, value);

    public float Pick(Random random) => Low + (High - Low) * random.NextSingle();

    public static Between Parse(string text) => text.Split(',') is [var low, var high]
        ? new Between(Keys.Number(low), Keys.Number(high)) : Keys.Number(text);
}

internal static class Keys
{
    public static IEnumerable<(float Time, string Value)> Split(string text)
    {
        var last = float.NegativeInfinity;
        foreach (var key in text.Split(','))
        {
            if (key.Split(':') is not [var time, var value])
                throw new FormatException($"'{key}' should be a moment and its value, such as 0.5:1");
            if (Number(time) <= last)
                throw new FormatException($"'{text}' must go forward in time");
            yield return (last = Number(time), value);
        }
    }

    public static float Number(string text) =>
        float.TryParse(text, CultureInfo.InvariantCulture, out var number) ? number : throw new FormatException($"'{text}' is no number");
}
