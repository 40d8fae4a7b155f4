using System.Globalization;
using System.Text;

namespace Kiv.Engine.Text;

/// <summary>A part of the text with a single look. It ends where the next part begins.</summary>
internal readonly record struct TextSpan(int Start, FontWeight Weight, bool Italic, float Size, Color? Color)
{
    /// <summary>The name of a picture that is shown here instead of a letter.</summary>
    public string? Picture { get; init; }
}

/// <summary>
/// Reads the tags <c>b</c>, <c>i</c>, <c>size=</c>, <c>color=</c> and <c>material=</c> with their closing tags, and <c>&lt;quad name=NAME
/// /&gt;</c> for a picture. Other tags are shown as text.
/// </summary>
internal static class TextMarkup
{
    /// <summary>The character that replaces a picture in the plain text.</summary>
    public const char PictureCharacter = '\uFFFC';

    private static readonly Dictionary<string, Color> Names = new(StringComparer.OrdinalIgnoreCase)
    {
        ["white"] = Color.White, ["black"] = Color.Black, ["red"] = new(1, 0, 0), ["green"] = new(0, 0.5f, 0), ["blue"] = new(0, 0, 1),
        ["yellow"] = new(1, 1, 0), ["orange"] = new(1, 0.65f, 0), ["grey"] = new(0.5f, 0.5f, 0.5f), ["lime"] = new(0, 1, 0),
        ["cyan"] = new(0, 1, 1), ["magenta"] = new(1, 0, 1), ["purple"] = new(0.5f, 0, 0.5f),
    };

    /// <summary>
    /// Returns the text without its tags, and fills <paramref name="spans"/>. The first span always starts at character 0.
    /// </summary>
    public static string Parse(string text, TextStyle style, List<TextSpan> spans)
    {
        spans.Clear();
        var current = new TextSpan(0, style.Weight, style.Italic, style.Size, null);
        spans.Add(current);
        if (!text.Contains('<'))
            return text;

        var plain = new StringBuilder(text.Length);
        var open = new List<(string Tag, TextSpan Before)>();
        for (var i = 0; i < text.Length; i++)
        {
            var end = text[i] == '<' ? text.IndexOf('>', i) : -1;
            if (end < 0 || !Apply(text.AsSpan(i + 1, end - i - 1), ref current, open, out var picture))
            {
                plain.Append(text[i]);
                continue;
            }
            if (picture != null)
            {
                spans.Add(current with { Start = plain.Length, Picture = picture });
                plain.Append(PictureCharacter);
            }
            spans.Add(current with { Start = plain.Length });
            i = end;
        }
        return plain.ToString();
    }

    private static bool Apply(ReadOnlySpan<char> tag, ref TextSpan current, List<(string Tag, TextSpan Before)> open, out string? picture)
    {
        picture = null;
        if (tag.StartsWith("/"))
        {
            var name = tag[1..].ToString();
            var index = open.FindLastIndex(entry => entry.Tag == name);
            if (index < 0)
                return false;
            current = open[index].Before;
            open.RemoveRange(index, open.Count - index);
            return true;
        }
        if (tag.StartsWith("quad name=") && tag.EndsWith("/"))
        {
            picture = tag["quad name=".Length..^1].Trim().Trim('"').ToString();
            return true;
        }
        var equals = tag.IndexOf('=');
        var kind = (equals < 0 ? tag : tag[..equals]).ToString();
        var value = equals < 0 ? "" : tag[(equals + 1)..].Trim('"').ToString();
        var before = current;
        switch (kind)
        {
            case "b" when equals < 0:
                current = current with { Weight = FontWeight.Bold };
                break;
            case "i" when equals < 0:
                current = current with { Italic = true };
                break;
            case "size" when float.TryParse(value, CultureInfo.InvariantCulture, out var size) && size > 0:
                current = current with { Size = size };
                break;
            case "color" when Names.TryGetValue(value, out var color) || value.StartsWith('#') && Color.TryParse(value, out color):
                current = current with { Color = color };
                break;
            case "material" when equals > 0:
                break;
            default:
                return false;
        }
        open.Add((kind, before));
        return true;
    }
}
