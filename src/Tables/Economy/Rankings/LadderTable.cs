using Kiv.Protocol;
using Kiv.Tables.Texts;

namespace Kiv.Tables.Economy.Rankings;

/// <summary>The tiers of ranked matches.</summary>
public sealed class LadderTable()
    : KeyedTable<LadderTable, int, LadderTable.LadderData>("Ladder", "vk_ladder.json", row => row.Id)
{
    private const int LastTierWithStars = 15;

    /// <summary>
    /// Returns the tier for a number of stars, and how many of the stars belong to it. Returns null for the
    /// highest tiers, which have no stars.
    /// </summary>
    public (LadderData Tier, int Stars)? GetStars(int total)
    {
        foreach (var tier in Rows.Where(row => row.Id <= LastTierWithStars).OrderBy(row => row.Id))
        {
            if (total >= 1 && total <= tier.StarSlot)
                return (tier, total);
            total -= tier.StarSlot;
        }
        return null;
    }

    public sealed class LadderData
    {
        [ValueOf<LadderTierType>] public int Id { get; init; }
        [TextKey] public string Name { get; init; } = "";
        [ResourcePath] public string MarkImage { get; init; } = "";
        public int OldMatchRating { get; init; }
        public int MatchRating { get; init; }
        public int TeamMatchRating { get; init; }
        /// <summary>How many stars the tier has.</summary>
        public int StarSlot { get; init; }
        public int DispositionRating { get; init; }
        /// <summary>The colour in hexadecimal digits.</summary>
        public string TextColor { get; init; } = "";

        public string GetColoredName() => $"<color=#{TextColor}>{I18N.Get(Name)}</color>";
    }
}
