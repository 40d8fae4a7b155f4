namespace Kiv.Tables.Economy.Clubs;

/// <summary>The levels of clubs.</summary>
public sealed class ClubExpTable()
    : KeyedTable<ClubExpTable, int, ClubExpTable.ClubExpData>("ClubExp", "vk_club_exp.json", row => row.Level)
{
    /// <summary>The experience that the next level takes; null at the highest.</summary>
    public int? GetGoal(int level) => GetRow(level + 1)?.AccrueExp;

    public sealed class ClubExpData
    {
        public int Level { get; init; }
        public int NeedExp { get; init; }
        /// <summary>Total experience needed to reach this level.</summary>
        public int AccrueExp { get; init; }
    }
}
