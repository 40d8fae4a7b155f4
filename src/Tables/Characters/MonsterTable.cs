namespace Kiv.Tables.Characters;

public sealed class MonsterTable()
    : KeyedTable<MonsterTable, int, MonsterTable.MonsterData>("Monster", "vk_monster.json", row => row.ID)
{
    public sealed class MonsterData
    {
        public int ID { get; init; }
        /// <summary>Name of the monster.</summary>
        public string Name { get; init; } = "";
        /// <summary>Key of the monster's row in the Models table.</summary>
        [RowOf<ModelsTable>] public int ModelID { get; init; }
    }
}
