namespace Kiv.Tables.Characters;

public sealed class PetBlessingTable()
    : KeyedTable<PetBlessingTable, int, PetBlessingTable.PetBlessingData>("PetBlessing", "vk_pet_blessing.json", row => row.BlessingType)
{
    public sealed class PetBlessingData
    {
        public int BlessingType { get; init; }
        /// <summary>Outcomes by index: 1000 adds one to the count, others add to the chance. Empty for a skill that can't be blessed.</summary>
        public int[] Skill1Effect { get; init; } = [];
        public int[] Skill2Effect { get; init; } = [];
        public int[] Skill3Effect { get; init; } = [];
    }
}
