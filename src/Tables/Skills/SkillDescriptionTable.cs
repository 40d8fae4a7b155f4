namespace Kiv.Tables.Skills;

public sealed class SkillDescriptionTable()
    : KeyedTable<SkillDescriptionTable, int, SkillDescriptionTable.SkillDescriptionData>("SkillDescription", "vk_skill_description.json", row => row.ID)
{
    public sealed class SkillDescriptionData
    {
        /// <summary>The id of the skill.</summary>
        [RowOf<SkillTable>] public int ID { get; init; }
        [ValueOf<ESkillClassType>] public int ClassType { get; init; }
        [TextKey] public string Name { get; init; } = "";
        [TextKey] public string Description { get; init; } = "";
        [ResourcePath] public string IconResource { get; init; } = "";
        public string VideoClipResource { get; init; } = "";
        /// <summary>The kind of money for using the skill in one match. The next column is the price.</summary>
        [ValueOf<EMoneyType>] public int IngamePurchaseMoneyType { get; init; }
        public int IngamePurchasePrice { get; init; }
        /// <summary>Whether computer players can have the skill.</summary>
        public bool AIAvailable { get; init; }
        /// <summary>Whether players can choose the skill.</summary>
        public bool SkillAvailable { get; init; }
        [RowOf<TrainingMenuTable>] public int TrainingID { get; init; }
        [ResourcePath] public string CancelButtonIconResourcePath { get; init; } = "";
    }
}
