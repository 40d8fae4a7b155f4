namespace Kiv.Tables.Match;

public sealed class MinigameAIBattleNPCTable()
    : KeyedTable<MinigameAIBattleNPCTable, int, MinigameAIBattleNPCTable.MinigameAIBattleNPCData>("MinigameAIBattleNPC", "vk_minigameai_battle_npc.json", row => row.ID)
{
    public sealed class MinigameAIBattleNPCData
    {
        public int ID { get; init; }
        /// <summary>AI type of the opponent's brain.</summary>
        [RowOf<AITypeTable>] public int AIType { get; init; }
        /// <summary>AI time setting of the opponent's brain.</summary>
        [RowOf<AITimeTable>] public int AITime { get; init; }
        [TextKey] public string NameKey { get; init; } = "";
        /// <summary>Character id the opponent plays.</summary>
        [RowOf<CharacterTable>] public int CharacterType { get; init; }
        public int CharacterLevel { get; init; }
        /// <summary>Start cell column.</summary>
        public int PositionX { get; init; }
        /// <summary>Start cell row.</summary>
        public int PositionY { get; init; }
        /// <summary>Super skill id.</summary>
        [RowOf<SkillTable>] public int SuperSkill { get; init; }
        /// <summary>First normal skill id.</summary>
        [RowOf<SkillTable>] public int Skill1 { get; init; }
        /// <summary>Second normal skill id.</summary>
        [RowOf<SkillTable>] public int Skill2 { get; init; }
        /// <summary>Bubble count stat (minimum and maximum alike).</summary>
        public int BubbleCount { get; init; }
        /// <summary>Bubble power stat (minimum and maximum alike).</summary>
        public int PowerLevel { get; init; }
        /// <summary>Speed stat (minimum and maximum alike).</summary>
        public int SpeedLevel { get; init; }
        public int[] Cores { get; init; } = [];
        public int[] CoreLevels { get; init; } = [];
        /// <summary>The character part ids of the opponent's look.</summary>
        [RowOf<CharacterPartTable>] public int[] Parts { get; init; } = [];
    }
}
