namespace Kiv.Tables.Match;

public sealed class ScoringMatchPregenerateResourcesTable()
    : KeyedTable<ScoringMatchPregenerateResourcesTable, int, ScoringMatchPregenerateResourcesTable.ScoringMatchPregenerateResourcesData>("ScoringMatchPregenerateResources", "vk_scoring_match_pregenerate_resources.json", row => row.ID)
{
    public sealed class ScoringMatchPregenerateResourcesData
    {
        public int ID { get; init; }
        /// <summary>The scoring match type the row serves; 0 serves every type.</summary>
        public int ScoringMatchType { get; init; }
        /// <summary>Path of the template to create; the text "{MAP_THEME}" in it stands for the map's theme name.</summary>
        public string TemplatePath { get; init; } = "";
        /// <summary>How many instances to create ahead.</summary>
        public int Count { get; init; }
    }
}
