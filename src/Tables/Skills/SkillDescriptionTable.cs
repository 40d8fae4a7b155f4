namespace Kiv.Tables.Skills;

public sealed class SkillDescriptionTable()
    : KeyedTable<SkillDescriptionTable, int, SkillDescriptionTable.SkillDescriptionData>("SkillDescription", "vk_skill_description.json", row => row.ID)
{
    public sealed class SkillDescriptionData
    {
        [RowOf<SkillTable>] public int ID { get; init; }
        /// <summary>ESkillClassType.</summary>
        public int ClassType { get; init; }
        [TextKey] public string Name { get; init; } = "";
        [TextKey] public string Description { get; init; } = "";
        /// <summary>Resource path of the skill icon (skill slots, item icons).</summary>
        public string IconResource { get; init; } = "";
        /// <summary>Resource path of a preview video; carried, no rule reads it.</summary>
        public string VideoClipResource { get; init; } = "";
        /// <summary>EMoneyType of buying the skill for one match.</summary>
        public int IngamePurchaseMoneyType { get; init; }
        /// <summary>Price of that purchase: a basic skill that the player neither owns nor has on a free pass is selectable when the player holds at least this much of that money.</summary>
        public int IngamePurchasePrice { get; init; }
        /// <summary>The skill may be given to computer players.</summary>
        public bool AIAvailable { get; init; }
        /// <summary>The skill is offered: it is listed, selectable, and a candidate for random super skills.</summary>
        public bool SkillAvailable { get; init; }
        /// <summary>Key of the skill's training in TrainingMenuTable; 0 none.</summary>
        [RowOf<TrainingMenuTable>] public int TrainingID { get; init; }
        /// <summary>Resource path of the icon of the cancel button while the skill runs.</summary>
        public string CancelButtonIconResourcePath { get; init; } = "";
    }
}
