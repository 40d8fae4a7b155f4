namespace Kiv.Tables.Characters;

public sealed class PetTable()
    : KeyedTable<PetTable, int, PetTable.PetData>("Pet", "vk_pet.json", row => row.ID)
{
    public sealed class PetData
    {
        public int ID { get; init; }
        /// <summary>Localisation key of the pet's name; the pet mesh object is named with it.</summary>
        [TextKey] public string Name { get; init; } = "";
        /// <summary>The pet is available when the server's content version is at least this value.</summary>
        public int ContentsVersion { get; init; }
        /// <summary>Grade of the pet.</summary>
        public int Grade { get; init; }
        /// <summary>Key of the pet's row in the Models table.</summary>
        [RowOf<ModelsTable>] public int ModelID { get; init; }
        /// <summary>Sprite file name of the pet's slot image, under "UI/Commons/Pets/image/slice/".</summary>
        public string SlotImage { get; init; } = "";
        /// <summary>Base name of the pet's egg sprites: egg image n (1 to 3) is the sprite named EggImage followed by the digit n in the folder "UI/JOVScenes/Pet/image/slice".</summary>
        public string EggImage { get; init; } = "";
        /// <summary>Entry L: pieces needed to go from level L to L+1 (entry 0: pieces to acquire the pet).</summary>
        public int[] PieceCount { get; init; } = [];
        /// <summary>Item id of the pet's piece item; the inventory counts the pet's pieces under it, and the level-up and acquire requests send it.</summary>
        public int PieceId { get; init; }
        /// <summary>Entry L: virir price of the step from level L (entry 0: acquiring).</summary>
        public int[] VirirPrice { get; init; } = [];
        /// <summary>Key of the pet's row in PetBlessingTable.</summary>
        [RowOf<PetBlessingTable>] public int BlessingType { get; init; }
        /// <summary>Three entries, the PetSkillDescriptionTable ids of skills 1, 2 and 3; 0 means the pet has no skill in that slot.</summary>
        [RowOf<PetSkillDescriptionTable>] public int[] SkillList { get; init; } = [];
        /// <summary>Chance of skill 1 per level: entry L-1 holds level L.</summary>
        public int[] Skill1Prob { get; init; } = [];
        /// <summary>Count of skill 1 per level, indexed like Skill1Prob.</summary>
        public int[] Skill1Count { get; init; } = [];
        /// <summary>As Skill1Prob, for skill 2.</summary>
        public int[] Skill2Prob { get; init; } = [];
        /// <summary>As Skill1Count, for skill 2.</summary>
        public int[] Skill2Count { get; init; } = [];
        /// <summary>As Skill1Prob, for skill 3.</summary>
        public int[] Skill3Prob { get; init; } = [];
        /// <summary>As Skill1Count, for skill 3.</summary>
        public int[] Skill3Count { get; init; } = [];
        /// <summary>Pet food the pet uses per match.</summary>
        public int FoodPerMatch { get; init; }
        public int PieceToFood { get; init; }
        /// <summary>Pet powder received per piece ground.</summary>
        public int GrindingReward { get; init; }
        /// <summary>EMoneyType of the grinding price; a value that is not a member of EMoneyType leaves the grinding popup's default money type.</summary>
        public int GrindingPriceType { get; init; }
        /// <summary>Price per piece ground.</summary>
        public int GrindingPrice { get; init; }
        public int InitialCooltime { get; init; }
        public int GlobalCooltime { get; init; }
    }
}
