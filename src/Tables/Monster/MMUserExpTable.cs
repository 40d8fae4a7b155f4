namespace Kiv.Tables.Monster;

/// <summary>The levels that a player reaches by playing many runs.</summary>
public sealed class MMUserExpTable()
    : KeyedTable<MMUserExpTable, int, MMUserExpTable.MMUserExpData>("MMUserExp", "vk_mmuser_exp.json", row => row.Level)
{
    public sealed class MMUserExpData : IExpLevel
    {
        public int Level { get; init; }
        /// <summary>The experience from the level before to this one.</summary>
        public int NeedExp { get; init; }
        /// <summary>The whole experience that a player needs for this level.</summary>
        public int AccrueExp { get; init; }
    }
}
