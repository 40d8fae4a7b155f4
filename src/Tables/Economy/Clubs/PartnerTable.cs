namespace Kiv.Tables.Economy.Clubs;

/// <summary>The levels of two players who are partners.</summary>
public sealed class PartnerTable()
    : KeyedTable<PartnerTable, int, PartnerTable.PartnerData>("Partner", "vk_partner.json", row => row.PartnerLevel)
{
    public const int MaxLevel = 25;

    /// <summary>What the partners have of the next level, and what it takes; no goal at the highest.</summary>
    public (long Exp, int? Goal) GetProgress(int level, long exp)
    {
        var current = GetRow(level);
        var goal = level < MaxLevel ? (GetRow(level + 1) ?? current)?.NeedPartnerExp : null;
        return (exp - (current?.AccumPartnerExp ?? 0), goal);
    }

    public sealed class PartnerData
    {
        public int PartnerLevel { get; init; }
        /// <summary>Experience needed from the previous level.</summary>
        public int NeedPartnerExp { get; init; }
        /// <summary>Total experience needed to reach this level.</summary>
        public int AccumPartnerExp { get; init; }
        /// <summary>In percent.</summary>
        public int PartyBonus { get; init; }
    }
}
