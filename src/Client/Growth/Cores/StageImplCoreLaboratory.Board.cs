using Kiv.Client.Lobby;
using Kiv.Client.Widgets;
using Kiv.Tables;
using Kiv.Tables.Economy;
using Kiv.Tables.Economy.Growth;

namespace Kiv.Client.Growth;

// The main page with its five slots, and the list of the other pages.
public sealed partial class StageImplCoreLaboratory
{
    private void ShowPages()
    {
        var owned = _cores.CorePages.Count;
        foreach (var (index, page) in _view.CorePageSets.Index())
        {
            page.TextPageNumber.Value = index < owned ? $"{index + 1}" : "";
            page.ActiveChecked.Value = index == _cores.SelectedCorePage;
            page.ActiveAddable.Value = index == owned;
            page.ActiveLocked.Value = index > owned;
            page.ButtonSelectPage.Enable = index <= owned;
            page.ButtonSelectPage.Value = index < owned ? () => _cores.SendRequestSelectMainPage((uint)index) : OfferPage;
        }
    }

    private void OfferPage()
    {
        if (ConfigPriceCorePageTable.GetTableRow(_cores.CorePages.Count + 1) is not { } offer)
            return;
        var money = (EMoneyType)offer.MoneyType;
        AskToPay("CORE:WORD_BUY_PAGE", "CORE:MSG_BUY_PAGE_CONFIRM", money, offer.Price, () => _cores.SendRequestBuyCorePage(reply =>
        {
            if (reply.result == ErrorCode.EC_SHOP_NOT_ENOUGH_DIAMOND)
                OfferMoneyShop();
            else
                Succeeded(reply.result);
        }), canPay: _cores.GetAmount(money) >= offer.Price);
    }

    private void ShowSlots()
    {
        var (page, canSet) = (MainPage, _cores.Holding(_selectedCore ?? 0).Level > 0);
        foreach (var (index, slot) in _view.CoreSlotSets.Index())
        {
            var feature = EUnlockIdForContents.kCoreSlot1 + index;
            var core = feature.IsUnlock() ? Describe(page.ElementAtOrDefault(index)) : null;
            slot.ActiveLockedRoot.Value = !feature.IsUnlock();
            slot.TextUnlockableLevel.Value = I18N.Format("SHOP:WORD_LIMIT_LEVEL_{0}", feature.RequiredLevel());
            slot.ActiveSetRoot.Value = core is { Level: > 0 };
            slot.ActiveSettableMark.Value = canSet && feature.IsUnlock();
            slot.ButtonUnset.Value = () => _cores.SendRequestSetCore((uint)(_selectedCore ?? 0), (uint)index, () => Select(null));
            if (core != null)
                Fill(slot, index, core);
        }
        _view.ActiveUnlockLine0To1.Value = AreSet(0, 1);
        _view.ActiveUnlockLine0To2.Value = AreSet(0, 2);
        _view.ActiveUnlockLine1To3.Value = AreSet(1, 3);
        _view.ActiveUnlockLine2To4.Value = AreSet(2, 4);
        _view.ActiveUnlockLine3To4.Value = AreSet(3, 4);

        bool AreSet(int first, int second) => _view.CoreSlotSets[first].ActiveSetRoot && _view.CoreSlotSets[second].ActiveSetRoot;
    }

    private void Fill(ProxyData_CoreLaboratory.CoreSlotSet slot, int index, CoreListScrollItemData core)
    {
        slot.SpriteCoreImage.Value = UIResourceWrapper.LoadCoreSprite(core.CoreID);
        slot.TextCoreName.Value = I18N.Get(core.Item.Name);
        slot.TextCoreLevel.Value = $"{core.Level}";
        slot.TextCoreDescAtToolTip.Value = core.Ability;
        slot.SliderCoreCountRatio.Value = core.CoreCountRatio;
        slot.TextCoreCountRatio.Value = core.CoreCountText;
        slot.ActiveUpgadabbleMark.Value = core.HasEnoughPieces;
        slot.ButtonSet.Value = () => Highlight(slot);
        slot.ButtonCloseToolTip.Value = () => Highlight(null);
        slot.ButtonUpgradeCore.Value = slot.ButtonCoreInfo.Value = slot.ButtonCloseToolTip.Value + core.UpgradeFunction;
        slot.ButtonUpgradeCore.Enable = !core.IsMaxLevel;
        slot.ButtonDisassembleCore.Value = slot.ButtonCloseToolTip.Value + core.ExtractionFunction;
        ShowGrinding(slot.ButtonDisassembleCore, core.CoreCount);
        slot.ButtonOpenGrowthPopup.Value = core.InfoFunction;
        slot.ButtonUnsetCore.Value = () => _cores.SendRequestUnsetCore((uint)index, () => Select(null));
    }

    private void Highlight(ProxyData_CoreLaboratory.CoreSlotSet? chosen)
    {
        foreach (var slot in _view.CoreSlotSets)
            slot.ActiveSelectedRoot.Value = slot == chosen;
    }

    private void ShowAbility()
    {
        var set = MainPage.Select(Describe).OfType<CoreListScrollItemData>().ToList();
        foreach (var (index, text) in _view.AbilityTexts.Index())
        {
            var core = set.ElementAtOrDefault(index);
            text.Value = core == null ? "" : I18N.Get(core.Item.Desc);
            _view.AbilityValues[index].Value = core == null ? "" : $"{CoreTable.GetTableRow(core.CoreID)!.AbilityValue.ElementAtOrDefault(core.Level - 1)}%";
        }
        (_view.ActiveAbilityInfo.Value, _view.ActiveNocore.Value) = (true, set.Count == 0);
    }
}
