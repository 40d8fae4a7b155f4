using Kiv.Tables.Paths;

namespace Kiv.Tables.Characters;

/// <summary>The names and models of monsters. No screen uses this table, because matches draw monsters from <see cref="AnimatableSpriteTable"/>.</summary>
public sealed class MonsterTable()
    : KeyedTable<MonsterTable, int, MonsterTable.MonsterData>("Monster", "vk_monster.json", row => row.ID)
{
    public sealed class MonsterData
    {
        public int ID { get; init; }
        public string Name { get; init; } = "";
        [RowOf<ModelsTable>] public int ModelID { get; init; }
    }
}
