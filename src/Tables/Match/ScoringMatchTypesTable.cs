/*
 * Gives scoring match types their icon and the text key of their name.
 */
using Kiv.Protocol;

namespace Kiv.Tables.Match;

public sealed class ScoringMatchTypesTable()
    : KeyedTable<ScoringMatchTypesTable, int, ScoringMatchTypesTable.ScoringMatchTypesData>("ScoringMatchTypes", "vk_scoring_match_types.json", row => row.ID)
{
    public sealed class ScoringMatchTypesData
    {
        /// <summary>
        /// The key is itself a ScoringMatchType value, so the enum cast to int finds the row.
        /// </summary>
        [ValueOf<ScoringMatchType>] public int ID { get; init; }
        [ResourcePath] public string MatchTypeIconPath { get; init; } = "";
        [TextKey] public string DisplayMajorMatchName { get; init; } = "";
    }
}
