/*
 * Holds the equipment presets of computer players: three grades and five numbered pairs of a core
 * and its level. Rows are keyed by Index, which EquipDataIndex in AITable refers to, so changing
 * an index here also means changing the rows there. If an index repeats, the first row counts.
 */
using System.Text.Json.Serialization;

namespace Kiv.Tables.Match;

public sealed class AIEquipLevelTable()
    : KeyedTable<AIEquipLevelTable, int, AIEquipLevelTable.AIEquipLevelData>("AIEquipLevel", "vk_ai_equip_level.json", row => row.Index)
{
    [SnakeCase]
    public sealed class AIEquipLevelData
    {
        public int Index { get; init; }
        /// <summary>Counted from 0.</summary>
        public int CharGrade { get; init; }
        public int PetGrade { get; init; }
        public int SuperSkillGrade { get; init; }
        /// <summary>
        /// Named explicitly because the column has an underscore before its number, which
        /// DisplayCore01 lacks. Columns pair up by number: display_corelev_01 is the level for
        /// display_core_01.
        /// </summary>
        [JsonPropertyName("display_core_01")] public int DisplayCore01 { get; init; }
        [JsonPropertyName("display_corelev_01")] public int DisplayCorelev01 { get; init; }
        [JsonPropertyName("display_core_02")] public int DisplayCore02 { get; init; }
        [JsonPropertyName("display_corelev_02")] public int DisplayCorelev02 { get; init; }
        [JsonPropertyName("display_core_03")] public int DisplayCore03 { get; init; }
        [JsonPropertyName("display_corelev_03")] public int DisplayCorelev03 { get; init; }
        [JsonPropertyName("display_core_04")] public int DisplayCore04 { get; init; }
        [JsonPropertyName("display_corelev_04")] public int DisplayCorelev04 { get; init; }
        [JsonPropertyName("display_core_05")] public int DisplayCore05 { get; init; }
        [JsonPropertyName("display_corelev_05")] public int DisplayCorelev05 { get; init; }
    }
}
