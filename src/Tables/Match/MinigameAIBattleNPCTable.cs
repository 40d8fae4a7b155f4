/*
 * Holds the computer players of a minigame battle, one row each, keyed by ID from a JSON file; a
 * row mostly joins other tables, storing the row IDs of its behaviour, timing, character, skills
 * and parts.
 */
namespace Kiv.Tables.Match;

public sealed class MinigameAIBattleNPCTable()
    : KeyedTable<MinigameAIBattleNPCTable, int,
        MinigameAIBattleNPCTable.MinigameAIBattleNPCData>("MinigameAIBattleNPC", "vk_minigameai_battle_npc.json", row => row.ID)
{
    public sealed class MinigameAIBattleNPCData
    {
        public int ID { get; init; }
        [RowOf<AITypeTable>] public int AIType { get; init; }
        [RowOf<AITimeTable>] public int AITime { get; init; }
        [TextKey] public string NameKey { get; init; } = "";
        [RowOf<CharacterTable>] public int CharacterType { get; init; }
        public int CharacterLevel { get; init; }
        public int PositionX { get; init; }
        public int PositionY { get; init; }
        [RowOf<SkillTable>] public int SuperSkill { get; init; }
        [RowOf<SkillTable>] public int Skill1 { get; init; }
        [RowOf<SkillTable>] public int Skill2 { get; init; }
        /// <summary>The number of bubbles, at the start as well as at most. Power and speed also have only one value.</summary>
        public int BubbleCount { get; init; }
        public int PowerLevel { get; init; }
        public int SpeedLevel { get; init; }
        /// <summary>
        /// Unlike the parts, cores are plain numbers here, with no table named for them. Both core
        /// lists stay empty, not null, if a row leaves them out.
        /// </summary>
        public int[] Cores { get; init; } = [];
        public int[] CoreLevels { get; init; } = [];
        [RowOf<CharacterPartTable>] public int[] Parts { get; init; } = [];
    }
}
