namespace Kiv.Tables.Characters;

public sealed class PetSkillDescriptionTable()
    : KeyedTable<PetSkillDescriptionTable, int,
        PetSkillDescriptionTable.PetSkillDescriptionData>("PetSkillDescription", "vk_pet_skill_description.json", row => row.ID)
{
    public sealed class PetSkillDescriptionData
    {
        public int ID { get; init; }
        [TextKey] public string Name { get; init; } = "";
        [TextKey] public string Description { get; init; } = "";
        /// <summary>The values for the placeholders in the description: 1 and 3 for the chance, 2 for the number of uses.</summary>
        [OneOf(1, 2, 3)] public int[] DescriptionType { get; init; } = [];
        [TextKey] public string ConditionDescription { get; init; } = "";
        [ResourcePath] public string IconResource { get; init; } = "";
    }
}
