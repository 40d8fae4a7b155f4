/*
 * Lists the prizes of a capsule machine with their chances in percent, with one tab for each
 * machine that still has a draw. Show filters the machines, fills the view for the one at the
 * given index, and gives each tab an action that calls Show again with the filtered list. The
 * weights come from GachaOdds, and Shares turns them into percentages.
 */
using Kiv.Client.Widgets;
using Kiv.Tables.Economy;
using Kiv.Tables.Economy.Shops;
using Kiv.Tables.Items;

namespace Kiv.Client.Shops;

/// <summary>Shows the chance of each prize for each machine, computed from the numbers that the server uses.</summary>
public sealed class PopupImplGachaRates() : PopupImpl<AllowBackBtn>(UISlotType.kGacha_RatesPopup)
{
    public void Show(List<GachaListTable.GachaListData> machines, int shown = 0)
    {
        // The host may have taken out all draws of a machine.
        machines = machines.FindAll(static machine => DrawOf(machine) != null);
        if (machines.Count == 0)
            return;
        // A tab calls Show while the popup is open, so the view is reused and just its values
        // change.
        var view = ProxyRef as ProxyData_GachaRates ?? Open<ProxyData_GachaRates>();
        // The index counts in the filtered list, which is also the list that the tabs pass on.
        var draw = DrawOf(machines[shown])!;
        var kind = draw.RewardType;
        // Empty unless the bonus category is GuestStars. An empty list adds neither rates nor a
        // note below.
        List<(ItemTable.ItemData Value, int Weight)> sure = draw.BonusRewardCategory == GachaOdds.GuestStars
            ? GachaOdds.Pool(draw.BonusRewardType, draw.BonusRewardCategory) : [];
        view.CloseButton.Value = Unload;
        view.Machines.Value =
        [
            .. machines.Select((machine, index) => new ShopCostumeTabScrollItemData
            {
                TabName = I18N.Get(machine.TitleText), IsSelect = index == shown, TabAction = () => Show(machines, index),
            }),
        ];

        // Guest characters have their own capsule, so their chances are computed separately.
        view.Rates.Value =
        [
            .. Shares(sure).Concat(Shares(kind > 0 ? GachaOdds.Pool(kind)
                : GachaOdds.MixedPool(GachaTable.Get()!, static feature => ((EUnlockIdForContents)feature).IsUnlock())))
                .Select(share => new GachaRateScrollItemData { ContentsItemId = share.Value.ID, Rate = share.Rate }),
        ];
        List<string> notes = [];
        if (sure.Count > 0)
            notes.Add(I18N.Format("GACHA:MSG_GUEST_SURE", string.Join(", ", sure.Select(static lot => I18N.Get(lot.Value.Name)))));
        notes.Add(kind == (int)EItemType1.kCore ? I18N.Get("GACHA:MSG_ONE_CORE")
            : I18N.Format("GACHA:MSG_SIZES", string.Join(", ", Shares(GachaOdds.Sizes).Select(share => $"{share.Value} ({share.Rate})"))));
        if (kind == (int)EItemType1.kNone)
            notes.Add(I18N.Get("GACHA:MSG_CORE_ALONE"));
        if (draw.CompletesSomething())
            notes.Add(I18N.Get("GACHA:MSG_COMPLETES"));
        view.Sizes.Value = string.Join('\n', notes);
    }

    /// <summary>
    /// The first draw that has a table row stands for the whole machine; null means that none of
    /// its draws has one.
    /// </summary>
    private static GachaRow? DrawOf(GachaListTable.GachaListData machine) =>
        machine.GetDraws().Select(static id => GachaTable.GetTableRow((int)id)).FirstOrDefault(static row => row != null);

    /// <summary>
    /// Divides each weight by the sum of its own list, so weights 3 and 1 give 75% and 25%, and
    /// three equal weights give 33.33% each. Two lists that are joined afterwards therefore add up
    /// to about 200%. An empty list gives no rows and never reaches the division.
    /// </summary>
    private static IEnumerable<(T Value, string Rate)> Shares<T>(IReadOnlyList<(T Value, int Weight)> lots) =>
        lots.OrderByDescending(lot => lot.Weight)
            .Select(lot => (lot.Value, string.Create(I18N.Culture, $"{100.0 * lot.Weight / lots.Sum(other => other.Weight):0.##}%")));
}

public sealed class ProxyData_GachaRates : ProxyData
{
    public readonly ItemDataListField Machines = new(), Rates = new();
    public readonly StringField Sizes = new();
    public readonly ButtonField CloseButton = new();
}

public sealed class GachaRateScrollItemData : JOVScrollItemData
{
    public string Rate { get; init; } = "";
}

public sealed class GachaRateScrollItem : JOVScrollItem<GachaRateScrollItemData>
{
    public JOVImage Icon = null!;
    public JOVText ItemName = null!, Rate = null!;

    protected override void Show(GachaRateScrollItemData row) => (Icon.Sprite, ItemName.Text, Rate.Text) =
        (UIResourceWrapper.LoadItemSprite(row.ContentsItemId), I18N.Get(ItemTable.GetTableRow(row.ContentsItemId)!.Name), row.Rate);
}
