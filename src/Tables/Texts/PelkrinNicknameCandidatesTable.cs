namespace Kiv.Tables.Texts;

/// <summary>First and last parts of nicknames.</summary>
[MayBeEmpty("No screen proposes nicknames.")]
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
    }
}
