namespace Kiv.Tables.Monster;

/// <summary>The levels within a run.</summary>
public sealed class MMInGameExpTable()
    : KeyedTable<MMInGameExpTable, int, MMInGameExpTable.MMInGameExpData>("MMInGameExp", "vk_mmin_game_exp.json", row => row.Level)
{
    public sealed class MMInGameExpData : IExpLevel
    {
        public int Level { get; init; }
        /// <summary>From the level below.</summary>
        public int NeedExp { get; init; }
        /// <summary>From the start.</summary>
        public int AccrueExp { get; init; }
    }
}
