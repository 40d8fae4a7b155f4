using System.Text.RegularExpressions;
using Kiv.Tables.Texts;

namespace Kiv.Journeys.Driving;

/// <summary>Guesses how a journey's English words are translated in the language of a tour. For English, there are no guesses.</summary>
internal static partial class Translations
{
    /// <summary>Shorter parts would be found in too many texts.</summary>
    private const int ShortestPart = 6;

    private static readonly Dictionary<(I18N.Localization, string), (string[] Whole, string[] Parts)> Known = [];

    /// <summary>Returns the translations of a whole text. Its placeholders may be filled in.</summary>
    public static string[] Of(string english) => Guess(english).Whole;

    /// <summary>For each text that contains these words, returns the longest part without placeholders from its translation.</summary>
    public static string[] Around(string english) => Guess(english).Parts;

    private static (string[] Whole, string[] Parts) Guess(string english)
    {
        if (I18N.Locale == I18N.Localization.kEnglish || I18NAllTable.Get() is not { } texts)
            return ([], []);
        if (Known.TryGetValue((I18N.Locale, english), out var known))
            return known;
        var whole = texts.Rows.Select(row => Fill(row.Key, row.English ?? "", english)).OfType<string>();
        var parts = texts.Rows.Where(row => Holds(row.English ?? "", english))
            .Select(static row => Places().Split(I18N.Get(row.Key)).MaxBy(static piece => piece.Length)!.Trim());
        return Known[(I18N.Locale, english)] = ([.. whole], [.. parts.Where(static part => part.Length > 1)]);
    }

    private static string? Fill(string key, string format, string english)
    {
        var pieces = Places().Split(format);
        if (pieces.Length == 1)
            return format == english ? I18N.Get(key) : null;
        if (!pieces.All(english.Contains) || !pieces.Any(static piece => piece.Any(char.IsLetter)))
            return null;
        var match = Regex.Match(english, $"^{string.Join("(.+)", pieces.Select(Regex.Escape))}$");
        var places = Places().Matches(format).Select(static place => place.Value).ToList();
        return match.Success ? Places().Replace(I18N.Get(key), place => match.Groups[places.IndexOf(place.Value) + 1].Value) : null;
    }

    private static bool Holds(string format, string english) => english.Length >= ShortestPart
        && (format.Contains(english) || format.IndexOf('{') is >= ShortestPart - 1 and var end && english.StartsWith(format[..end], StringComparison.Ordinal));

    [GeneratedRegex(@"\{\d[^}]*\}")]
    private static partial Regex Places();
}
