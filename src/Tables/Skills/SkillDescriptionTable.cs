namespace Kiv.Tables.Skills;

public sealed class SkillDescriptionTable()
    : KeyedTable<SkillDescriptionTable, int, SkillDescriptionTable.SkillDescriptionData>("SkillDescription", "vk_skill_description.json", row => row.ID)
{
    public sealed class SkillDescriptionData
    {
        /// <summary>That of the skill.</summary>
        [RowOf<SkillTable>] public int ID { get; init; }
        public int ClassType { get; init; }
        [TextKey] public string Name { get; init; } = "";
        [TextKey] public string Description { get; init; } = "";
        [ResourcePath] public string IconResource { get; init; } = "";
        public string VideoClipResource { get; init; } = "";
        /// <summary>What the skill costs for one match.</summary>
        public int IngamePurchaseMoneyType { get; init; }
        public int IngamePurchasePrice { get; init; }
        /// <summary>Whether bots may have it.</summary>
        public bool AIAvailable { get; init; }
        /// <summary>Whether players are offered it.</summary>
        public bool SkillAvailable { get; init; }
        [RowOf<TrainingMenuTable>] public int TrainingID { get; init; }
        [ResourcePath] public string CancelButtonIconResourcePath { get; init; } = "";
    }
}
