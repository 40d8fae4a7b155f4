namespace Kiv.Tables.Economy.Shops;

/// <summary>The cards of the lucky draws.</summary>
public sealed class GachaListTable()
    : KeyedTable<GachaListTable, int, GachaListTable.GachaListData>("GachaList", "vk_gacha_list.json", row => row.Type)
{
    public sealed class GachaListData
    {
        public int Type { get; init; }
        /// <summary>An EGachaCategory value: the tab.</summary>
        public int Category { get; init; }
        public int Visual { get; init; }
        /// <summary>The feature that opens the card; 0 when it is always open.</summary>
        public int UnlockContentID { get; init; }
        /// <summary>A single draw and one of several.</summary>
        [RowOf<GachaTable>] public int GachaID1 { get; init; }
        [RowOf<GachaTable>] public int GachaID2 { get; init; }
        [TextKey] public string TitleText { get; init; } = "";
        [TextKey] public string DescText { get; init; } = "";

        /// <summary>The draws that the card offers; numbers that name none are left out.</summary>
        public IEnumerable<EGachaIds> GetDraws() => new[] { (EGachaIds)GachaID1, (EGachaIds)GachaID2 }.Where(Enum.IsDefined);
    }
}

public enum EGachaIds
{
    kGachaOneCore = 3,
    kGachaFiveCore = 4,
    kGachaOneCharacter = 5,
    kGachaFiveCharacter = 6,
    kGachaOneSkill = 7,
    kGachaFiveSkill = 8,
    kGachaOneRandom = 9,
    kGachaFiveRandom = 10,
    kGachaGuest = 11,
    kGachaOnePet = 12,
    kGachaFivePet = 13,
}
