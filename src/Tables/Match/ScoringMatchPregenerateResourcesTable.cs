using Kiv.Protocol;

namespace Kiv.Tables.Match;

[MayBeEmpty("A match loads its pictures by its map and players.")]
public sealed class ScoringMatchPregenerateResourcesTable()
    : KeyedTable<ScoringMatchPregenerateResourcesTable, int,
        ScoringMatchPregenerateResourcesTable.ScoringMatchPregenerateResourcesData>("ScoringMatchPregenerateResources",
        "vk_scoring_match_pregenerate_resources.json", row => row.ID)
{
    public sealed class ScoringMatchPregenerateResourcesData
    {
        public int ID { get; init; }
        /// <summary>0 for all types.</summary>
        [ValueOf<ScoringMatchType>] public int ScoringMatchType { get; init; }
        /// <summary>The path of a template, in which {MAP_THEME} stands for the theme of the map.</summary>
        [ResourcePath] public string TemplatePath { get; init; } = "";
        public int Count { get; init; }
    }
}
