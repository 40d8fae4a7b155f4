using System.Text.Json.Serialization;

namespace Kiv.Tables.Match;

public sealed class AITable()
    : KeyedTable<AITable, int, AITable.AIData>("AI", "vk_ai.json", row => row.Index)
{
    [SnakeCase]
    public sealed class AIData
    {
        public int Index { get; init; }
        /// <summary>Its super skill, shown as an icon.</summary>
        [RowOf<SkillTable>] public int SuperSkill { get; init; }
        /// <summary>Its first basic skill, shown as an item icon.</summary>
        [JsonPropertyName("normal_skill_1")] [RowOf<SkillTable>] public int NormalSkill1 { get; init; }
        /// <summary>Its second basic skill, shown as an item icon.</summary>
        [JsonPropertyName("normal_skill_2")] [RowOf<SkillTable>] public int NormalSkill2 { get; init; }
        [RowOf<PetTable>] public int PetId { get; init; }
        /// <summary>Fake-player group from which the opponent's shown player is taken (the first entry of the group).</summary>
        public int FakeuserGroup { get; init; }
        /// <summary>Row of AIEquipLevelTable for its equipment level.</summary>
        [RowOf<AIEquipLevelTable>] public int EquipDataIndex { get; init; }
        [RowOf<GameModesTable>] public int[] GameMode { get; init; } = [];
        public int[] ScoringMatchType { get; init; } = [];
    }
}
