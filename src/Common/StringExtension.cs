using System.Globalization;
using System.Text;
using System.Text.RegularExpressions;

namespace Kiv.Common;

public static partial class StringExtension
{
    /// <summary>Returns the first characters and three dots, if the text is longer.</summary>
    public static string FrontOf(this string text, int length) => length < text.Length ? $"{text[..length]}..." : text;

    /// <summary>Changes a command to the form that the user has to type. On Windows it has no "./".</summary>
    public static string ForShell(this string text) => OperatingSystem.IsWindows() ? text.Replace("./", "") : text;

    /// <summary>Changes "ChangeCharacter" to "change_character".</summary>
    public static string ToSnakeCase(this string text)
    {
        var result = new StringBuilder(text.Length + 4);
        for (var i = 0; i < text.Length; i++)
        {
            if (i > 0 && char.IsUpper(text[i]) && !char.IsWhiteSpace(text[i - 1]))
                result.Append('_');
            result.Append(char.ToLowerInvariant(text[i]));
        }
        return result.ToString();
    }

    /// <summary>Changes "change character" to "ChangeCharacter".</summary>
    public static string ToPascalCase(this string text) => string.Concat(Words(text).Select(UpperFirst));

    /// <summary>Changes "Change character" to "changeCharacter".</summary>
    public static string ToCamelCase(this string text) =>
        string.Concat(Words(text).Select((word, i) => i == 0 ? word.ToLowerInvariant() : UpperFirst(word)));

    /// <summary>Changes "changeCharacter" to "Change Character".</summary>
    public static string ToProperCase(this string text)
    {
        var result = new StringBuilder(text.Length + 4);
        foreach (var character in UpperFirst(text))
        {
            if (result.Length > 0 && char.IsUpper(character))
                result.Append(' ');
            result.Append(character);
        }
        return result.ToString();
    }

    public static string? ReplaceIfNullOrEmpty(this string? self, string? alternative) => string.IsNullOrEmpty(self) ? alternative : self;

    public static int ParseInt32OrDefault(this string? self, int defaultValue) =>
        int.TryParse(self, NumberStyles.Integer, CultureInfo.InvariantCulture, out var number) ? number : defaultValue;

    /// <summary>Removes line breaks and the character that separates the fields of a log.</summary>
    public static string ReplaceForbiddenCharacterForTlog(this string? text) =>
        text == null ? "" : LineBreak().Replace(text.Replace('|', '/'), " ");

    private static string[] Words(string text) => text.Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries);

    private static string UpperFirst(string word) => word.Length == 0 ? word : char.ToUpperInvariant(word[0]) + word[1..];

    [GeneratedRegex(@"\r\n|\r|\n")]
    private static partial Regex LineBreak();
}
