namespace Kiv.Tables.Characters;

public sealed class PetBlessingTable()
    : KeyedTable<PetBlessingTable, int, PetBlessingTable.PetBlessingData>("PetBlessing", "vk_pet_blessing.json", row => row.BlessingType)
{
    public sealed class PetBlessingData
    {
        public int BlessingType { get; init; }
        /// <summary>Blessing outcomes for skill 1.</summary>
        public int[] Skill1Effect { get; init; } = [];
        /// <summary>As Skill1Effect, for skill 2.</summary>
        public int[] Skill2Effect { get; init; } = [];
        /// <summary>As Skill1Effect, for skill 3.</summary>
        public int[] Skill3Effect { get; init; } = [];
    }
}
