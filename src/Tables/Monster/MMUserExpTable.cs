namespace Kiv.Tables.Monster;

/// <summary>The levels of a player over all runs.</summary>
public sealed class MMUserExpTable()
    : KeyedTable<MMUserExpTable, int, MMUserExpTable.MMUserExpData>("MMUserExp", "vk_mmuser_exp.json", row => row.Level)
{
    public sealed class MMUserExpData : IExpLevel
    {
        public int Level { get; init; }
        /// <summary>From the level below.</summary>
        public int NeedExp { get; init; }
        /// <summary>From the start.</summary>
        public int AccrueExp { get; init; }
    }
}
