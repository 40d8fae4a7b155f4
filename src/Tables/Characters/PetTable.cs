namespace Kiv.Tables.Characters;

[Served(AtLogin = true)]
public sealed class PetTable()
    : KeyedTable<PetTable, int, PetTable.PetData>("Pet", "vk_pet.json", row => row.ID)
{
    public sealed class PetData
    {
        public int ID { get; init; }
        [TextKey] public string Name { get; init; } = "";
        public int ContentsVersion { get; init; }
        public int Grade { get; init; }
        [RowOf<ModelsTable>] public int ModelID { get; init; }
        [ResourcePath("UI/Commons/Pets/image/slice/{0}")] public string SlotImage { get; init; } = "";
        [ResourcePath("UI/JOVScenes/Pet/image/slice/{0}1")] public string EggImage { get; init; } = "";
        /// <summary>How many pieces each level costs. Entry 0 is for getting the pet, and entry n for rising from level n.</summary>
        public int[] PieceCount { get; init; } = [];
        [RowOf<ItemTable>] public int PieceId { get; init; }
        /// <summary>What each level costs. Entry 0 is for getting the pet, and entry n for rising from level n.</summary>
        [AsLongAs(nameof(PieceCount))] public int[] VirirPrice { get; init; } = [];
        [RowOf<PetBlessingTable>] public int BlessingType { get; init; }
        /// <summary>The pet's three skills; 0 for none.</summary>
        [RowOf<PetSkillDescriptionTable>] public int[] SkillList { get; init; } = [];
        /// <summary>The chance of the skill at each level from 1 on, in thousandths. The other two skills have the same columns.</summary>
        public int[] Skill1Prob { get; init; } = [];
        public int[] Skill1Count { get; init; } = [];
        public int[] Skill2Prob { get; init; } = [];
        public int[] Skill2Count { get; init; } = [];
        public int[] Skill3Prob { get; init; } = [];
        public int[] Skill3Count { get; init; } = [];
        public int FoodPerMatch { get; init; }
        public int PieceToFood { get; init; }
        public int GrindingReward { get; init; }
        [ValueOf<EMoneyType>] public int GrindingPriceType { get; init; }
        public int GrindingPrice { get; init; }
        public int InitialCooltime { get; init; }
        public int GlobalCooltime { get; init; }
    }
}
