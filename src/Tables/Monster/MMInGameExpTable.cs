namespace Kiv.Tables.Monster;

/// <summary>The levels within a run.</summary>
public sealed class MMInGameExpTable()
    : KeyedTable<MMInGameExpTable, int, MMInGameExpTable.MMInGameExpData>("MMInGameExp", "vk_mmin_game_exp.json", row => row.Level)
{
    public sealed class MMInGameExpData : IExpLevel
    {
        public int Level { get; init; }
        /// <summary>Experience needed from the previous level.</summary>
        public int NeedExp { get; init; }
        /// <summary>Total experience needed to reach this level.</summary>
        public int AccrueExp { get; init; }
    }
}
