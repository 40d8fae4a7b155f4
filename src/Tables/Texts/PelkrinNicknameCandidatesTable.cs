using Kiv.Common;

namespace Kiv.Tables.Texts;

/// <summary>The first and second halves of nicknames that the game proposes to new players.</summary>
public sealed class PelkrinNicknameCandidatesTable()
    : RecordTable<PelkrinNicknameCandidatesTable, PelkrinNicknameCandidatesTable.Lists>("pelkrin_nickname_candidates", "vk_pelkrin_nickname_candidates.json")
{
    /// <summary>Returns a random nickname in the player's language with four digits, such as "LazyCrab4821".</summary>
    public string Draw(int longest)
    {
        var names = FindNames(longest - 4).ToArray();
        return $"{(names.Length > 0 ? names[GlobalRandom.Range(0, names.Length)] : "KIV")}{GlobalRandom.Range(1000, 10000)}";
    }

    /// <summary>Returns all combinations in the player's language that are short enough.</summary>
    public IEnumerable<string> FindNames(int longest) =>
        from first in InLanguage(Row.FirstnameCandidates)
        from last in InLanguage(Row.LastnameCandidates)
        where first.Length + last.Length <= longest
        select first + last;

    private static string[] InLanguage(CandidatesData[] rows)
    {
        var language = I18N.GetLowerStringFromLocale(I18N.Locale);
        var own = rows.Where(row => row.Language == language).ToArray();
        return [.. (own.Length > 0 ? own : rows.Where(static row => row.Language == null)).Select(static row => row.Candidates)];
    }

    public sealed class Lists
    {
        public CandidatesData[] FirstnameCandidates { get; init; } = [];
        public CandidatesData[] LastnameCandidates { get; init; } = [];
    }

    public sealed class CandidatesData
    {
        public string Candidates { get; init; } = "";

        /// <summary>
        /// The language of the row, such as "korean". Rows without one are for English, and for all languages without rows.
        /// </summary>
        public string? Language { get; init; }
    }
}
