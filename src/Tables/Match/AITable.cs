/*
 * Describes the loadouts of computer players, keyed by Index: each row joins skills, a pet and an
 * equipment preset by their keys in other tables, and lists game modes and scoring match types.
 */
using System.Text.Json.Serialization;
using Kiv.Protocol;

namespace Kiv.Tables.Match;

public sealed class AITable()
    : KeyedTable<AITable, int, AITable.AIData>("AI", "vk_ai.json", row => row.Index)
{
    [SnakeCase]
    public sealed class AIData
    {
        public int Index { get; init; }
        [RowOf<SkillTable>] public int SuperSkill { get; init; }
        /// <summary>
        /// The explicit name keeps the underscore before the digit, which NormalSkill1 lacks.
        /// </summary>
        [JsonPropertyName("normal_skill_1")] [RowOf<SkillTable>] public int NormalSkill1 { get; init; }
        [JsonPropertyName("normal_skill_2")] [RowOf<SkillTable>] public int NormalSkill2 { get; init; }
        [RowOf<PetTable>] public int PetId { get; init; }
        public int FakeuserGroup { get; init; }
        [RowOf<AIEquipLevelTable>] public int EquipDataIndex { get; init; }
        [RowOf<GameModesTable>] public int[] GameMode { get; init; } = [];
        [ValueOf<ScoringMatchType>] public int[] ScoringMatchType { get; init; } = [];
    }
}
