namespace Kiv.Tables.Economy.Clubs;

/// <summary>The levels that two players reach as partners.</summary>
public sealed class PartnerTable()
    : KeyedTable<PartnerTable, int, PartnerTable.PartnerData>("Partner", "vk_partner.json", row => row.PartnerLevel)
{
    public const int MaxLevel = 25;

    /// <summary>
    /// Returns how much experience the partners have gained for the next level, and how much they need. At the highest
    /// level the second value is null.
    /// </summary>
    public (long Exp, int? Goal) GetProgress(int level, long exp)
    {
        var current = GetRow(level);
        var goal = level < MaxLevel ? (GetRow(level + 1) ?? current)?.NeedPartnerExp : null;
        return (exp - (current?.AccumPartnerExp ?? 0), goal);
    }

    public sealed class PartnerData
    {
        public int PartnerLevel { get; init; }
        /// <summary>The experience from the level before to this one.</summary>
        public int NeedPartnerExp { get; init; }
        /// <summary>The whole experience that the partners need for this level.</summary>
        public int AccumPartnerExp { get; init; }
        /// <summary>In percent.</summary>
        public int PartyBonus { get; init; }
    }
}
