using Kiv.Protocol;
using static Kiv.Tables.Economy.Shops.ShopTableEnums;

namespace Kiv.Tables.Economy.Shops;

/// <summary>The cards of the page for lucky draws.</summary>
public sealed class GachaListTable()
    : KeyedTable<GachaListTable, int, GachaListTable.GachaListData>("GachaList", "vk_gacha_list.json", row => row.Type)
{
    public sealed class GachaListData
    {
        [ValueOf<ShopGachaType>] public int Type { get; init; }
        /// <summary>The tab of the card.</summary>
        [ValueOf<EGachaCategory>] public int Category { get; init; }
        public int Visual { get; init; }
        /// <summary>The number of the feature that makes the card available; 0 if it always is.</summary>
        [ValueOf<EUnlockIdForContents>] public int UnlockContentID { get; init; }
        /// <summary>The card has two buttons: for one draw, and for several at once.</summary>
        [RowOf<GachaTable>] public int GachaID1 { get; init; }
        [RowOf<GachaTable>] public int GachaID2 { get; init; }
        [TextKey] public string TitleText { get; init; } = "";
        [TextKey] public string DescText { get; init; } = "";

        /// <summary>Returns the draws that the card offers. Ids that don't exist are left out.</summary>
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
