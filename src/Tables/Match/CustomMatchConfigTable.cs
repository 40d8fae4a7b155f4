namespace Kiv.Tables.Match;

public sealed class CustomMatchConfigTable()
    : RecordTable<CustomMatchConfigTable,
        CustomMatchConfigTable.CustommatchConfigData>("CustomMatchConfig", "vk_custom_match_config.json", "custommatch_config")
{
    public CustommatchConfigData CustommatchConfig => Row;

    public sealed class CustommatchConfigData
    {
        public int[] PlayTime { get; init; } = [];
        /// <summary>How fast super skills get ready, in thousandths; 0 switches them off.</summary>
        public int[] SuperSkillCoolTimeRatio { get; init; } = [];
        /// <summary>How fast basic skills get ready, in thousandths; 0 switches them off.</summary>
        public int[] SkillCoolTimeRatio { get; init; } = [];
        [RowOf<GameModesTable>] public int[] GameModes { get; init; } = [];
    }
}
