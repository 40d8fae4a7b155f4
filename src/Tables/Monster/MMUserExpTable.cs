namespace Kiv.Tables.Monster;

/// <summary>The levels of a player over all runs.</summary>
public sealed class MMUserExpTable()
    : KeyedTable<MMUserExpTable, int, MMUserExpTable.MMUserExpData>("MMUserExp", "vk_mmuser_exp.json", row => row.Level)
{
    public sealed class MMUserExpData : IExpLevel
    {
        public int Level { get; init; }
        /// <summary>Experience needed from the previous level.</summary>
        public int NeedExp { get; init; }
        /// <summary>Total experience needed to reach this level.</summary>
        public int AccrueExp { get; init; }
    }
}
