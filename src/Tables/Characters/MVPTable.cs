/*
 * Ties a condition, a variable and a value to a game mode and a title, in rows that are looked up
 * by their ID.
 */
namespace Kiv.Tables.Characters;

public sealed class MVPTable()
    : KeyedTable<MVPTable, int, MVPTable.MVPData>("MVP", "vk_mvp.json", row => row.ID)
{
    public sealed class MVPData
    {
        public int ID { get; init; }
        [RowOf<GameModesTable>] public int GameMode { get; init; }
        [TextKey] public string Title { get; init; } = "";
        public int Condition { get; init; }
        public int Variable { get; init; }
        public int Value { get; init; }
    }
}
