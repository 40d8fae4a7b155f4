namespace Kiv.Tables.Texts;

/// <summary>The first and second halves of nicknames. The game itself doesn't read them.</summary>
public sealed class PelkrinNicknameCandidatesTable()
    : RecordTable<PelkrinNicknameCandidatesTable, PelkrinNicknameCandidatesTable.Lists>("pelkrin_nickname_candidates", "vk_pelkrin_nickname_candidates.json")
{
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
