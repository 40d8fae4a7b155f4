namespace Kiv.Tables.Economy.Clubs;

/// <summary>The levels of clubs.</summary>
public sealed class ClubExpTable()
    : KeyedTable<ClubExpTable, int, ClubExpTable.ClubExpData>("ClubExp", "vk_club_exp.json", row => row.Level)
{
    /// <summary>Returns the experience that a club needs for the next level. Returns null at the highest level.</summary>
    public int? GetGoal(int level) => GetRow(level + 1)?.AccrueExp;

    public sealed class ClubExpData : IExpLevel
    {
        public int Level { get; init; }
        public int NeedExp { get; init; }
        /// <summary>The whole experience that a club needs for this level.</summary>
        public int AccrueExp { get; init; }
    }
}
