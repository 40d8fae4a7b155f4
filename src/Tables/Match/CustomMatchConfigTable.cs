namespace Kiv.Tables.Match;

public sealed class CustomMatchConfigTable()
    : RecordTable<CustomMatchConfigTable, CustomMatchConfigTable.CustommatchConfigData>("CustomMatchConfig", "vk_custom_match_config.json", "custommatch_config")
{
    public CustommatchConfigData CustommatchConfig => Row;

    public sealed class CustommatchConfigData
    {
        public int[] PlayTime { get; init; } = [];
        /// <summary>The super-skill charge speed choices, as per-mille ratios, in choice order.</summary>
        public int[] SuperSkillCoolTimeRatio { get; init; } = [];
        /// <summary>The normal-skill cool-down speed choices, as per-mille ratios, in choice order.</summary>
        public int[] SkillCoolTimeRatio { get; init; } = [];
        /// <summary>The game mode ids offered in custom matches, in display order.</summary>
        [RowOf<GameModesTable>] public int[] GameModes { get; init; } = [];
    }
}
