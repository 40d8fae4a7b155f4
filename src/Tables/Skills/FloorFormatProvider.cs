/*
 * Formats the numbers in skill explanations: string.Format asks GetFormat for a custom formatter,
 * gets this object back and calls Format for each placeholder, where floats with an F format pass
 * through Floor first.
 */
using System.Globalization;
using Kiv.Tables.Texts;

namespace Kiv.Tables.Skills;

/// <summary>Cuts off decimals. A format such as F1 alone would round them up, and a description would then promise too much.</summary>
internal sealed class FloorFormatProvider : IFormatProvider, ICustomFormatter
{
    public static readonly FloorFormatProvider Instance = new();

    public object? GetFormat(Type? formatType) => formatType == typeof(ICustomFormatter) ? this : null;

    public string Format(string? format, object? arg, IFormatProvider? formatProvider)
    {
        if (arg is float number && format is ['F', ..])
            arg = Floor(number, format);
        return arg is IFormattable formattable ? formattable.ToString(format, I18N.Culture) : arg?.ToString() ?? "";
    }

    private static double Floor(float number, string format)
    {
        var decimals = 1;
        if (format.Length > 1 && !int.TryParse(format.AsSpan(1), CultureInfo.InvariantCulture, out decimals))
            throw new FormatException($"The format of '{format}' is invalid.");
        var scale = MathF.Pow(10, decimals);
        // The product is rounded to float before it is widened, so 0.29f with F2 gives 29 and
        // stays 0.29; multiplied as doubles, it would be cut to 0.28.
        return Math.Truncate((double)(scale * number)) / scale;
    }
}
