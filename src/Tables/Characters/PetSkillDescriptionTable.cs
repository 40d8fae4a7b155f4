namespace Kiv.Tables.Characters;

public sealed class PetSkillDescriptionTable()
    : KeyedTable<PetSkillDescriptionTable, int, PetSkillDescriptionTable.PetSkillDescriptionData>("PetSkillDescription", "vk_pet_skill_description.json", row => row.ID)
{
    public sealed class PetSkillDescriptionData
    {
        public int ID { get; init; }
        [TextKey] public string Name { get; init; } = "";
        /// <summary>Localisation key of the skill's description, a format text with placeholders {0}, {1} and so on.</summary>
        [TextKey] public string Description { get; init; } = "";
        /// <summary>One entry per placeholder of Description, in order, naming the argument.</summary>
        public int[] DescriptionType { get; init; } = [];
        [TextKey] public string ConditionDescription { get; init; } = "";
        /// <summary>Resource path of the skill's icon sprite; a missing sprite shows the common icon mask.</summary>
        public string IconResource { get; init; } = "";
    }
}
