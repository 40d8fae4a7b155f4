namespace Kiv.Tables.Characters;

public sealed class PetBlessingTable()
    : KeyedTable<PetBlessingTable, int, PetBlessingTable.PetBlessingData>("PetBlessing", "vk_pet_blessing.json", row => row.BlessingType)
{
    public sealed class PetBlessingData
    {
        public int BlessingType { get; init; }
        /// <summary>
        /// The possible results of a blessing. 1000 adds one more use of the skill, and any other number adds to its chance. Empty
        /// if the skill can't be blessed.
        /// </summary>
        public int[] Skill1Effect { get; init; } = [];
        public int[] Skill2Effect { get; init; } = [];
        public int[] Skill3Effect { get; init; } = [];
    }
}
