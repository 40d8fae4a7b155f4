namespace Kiv.Tables.Monster;

/// <summary>The levels that a hero reaches during a run.</summary>
public sealed class MMInGameExpTable()
    : KeyedTable<MMInGameExpTable, int, MMInGameExpTable.MMInGameExpData>("MMInGameExp", "vk_mmin_game_exp.json", row => row.Level)
{
    public sealed class MMInGameExpData : IExpLevel
    {
        public int Level { get; init; }
        /// <summary>The experience from the level before to this one.</summary>
        public int NeedExp { get; init; }
        /// <summary>The whole experience that the hero needs for this level.</summary>
        public int AccrueExp { get; init; }
    }
}
