using Kiv.Engine.Drawing;
using Kiv.Tables;
using Kiv.Tables.Economy.Growth;
using static Kiv.Client.Widgets.ProxyData_UpgradePopup;

namespace Kiv.Client.Widgets;

/// <summary>
/// A popup for an upgrade that costs pieces and money. To open it, derived classes call <see cref="InitializeUI"/>, fill their own part and
/// then call <c>Open</c>.
/// </summary>
public abstract class SharedPricedPopup<T>(UISlotType slotType) : SharedPopup<T>(slotType) where T : ProxyData_PricedPopup
{
    protected EMoneyType MoneyType { get; private set; }

    /// <summary>Removes the values of the last popup, and connects the buttons.</summary>
    protected abstract void InitializeUI();

    /// <summary>Sends the request.</summary>
    protected abstract void Confirm();

    /// <summary>Shows the costs of the next level. Returns whether the player can pay all of them.</summary>
    /// <param name="refusal">The button in front of the disabled one. A click on it reports that the player has too little money.</param>
    /// <param name="wallet">Returns the balances to check. Null checks the player's own.</param>
    protected bool ShowCost(EIcon kind, GrowthPlan plan, int level, int pieceCount, ProxyData.ButtonField refusal, Func<EMoneyType, long>? wallet)
    {
        var isShort = (wallet ?? SharedPopupExtension.GetAmount)(plan.Money) < plan.PriceFrom(level);
        SetMaximumLevel(plan.MaxLevel);
        SetMoneyType(plan.Money);
        SetPrice(plan.PriceFrom(level));
        SetPieceInfo(kind, UIResourceWrapper.LoadItemSprite(plan.PieceId), plan.PiecesFrom(level), pieceCount);
        Proxy.PriceLayoutForDisabledWithEnoughFunds.Value = !isShort;
        Proxy.PriceLayoutForDisabledWithInsuffcientFunds.Value = isShort;
        refusal.Value = isShort ? static () => Tell.Line("PET:MSG_NOT_ENOUGH_MONEY", isModal: false) : null;
        return !isShort && level < plan.MaxLevel && pieceCount >= plan.PiecesFrom(level);
    }

    protected void SetMoneyType(EMoneyType moneyType) =>
        SharedPopupExtension.SetMoneyIcon(MoneyType = moneyType, Proxy.MoneyIcon, Proxy.MoneyIconDisabled, Proxy.MoneyIconWithInsuffcientFunds);

    protected void SetPrice(int price) =>
        Proxy.PriceText.Value = Proxy.PriceTextDisabled.Value = Proxy.PriceTextWithInsuffcientFunds.Value = $"{price}";

    protected void SetMaximumLevel(int maxLevel) => Proxy.MaxLevelMessage.Value = I18N.Format("COMMON:MSG_LEVEL_UPGRADE_LIMIT", maxLevel);

    protected void SetPieceInfo(ProxyData_UpgradePopup.EIcon index, Sprite? pieceImage, int neededCount, int currentCount) =>
        Proxy.PieceHolder.GetProxyData<ProxyData_PieceInfo>()?.Set(index, pieceImage, neededCount, currentCount);
}

public abstract class SharedAcquirementPopup() : SharedPricedPopup<ProxyData_AcquirementPopup>(UISlotType.kGlobal_AcquirementPopup)
{
    /// <summary>Fills the popup except for the description. Returns the description's view model for the caller to fill.</summary>
    protected TView Prepare<TView>(EIcon kind, GrowthPlan plan, int pieceCount, Func<EMoneyType, long>? wallet = null) where TView : ProxyData
    {
        InitializeUI();
        Proxy.AcquireButton.Enable = ShowCost(kind, plan, level: 0, pieceCount, Proxy.DisabledAcquireButton, wallet);
        var view = Proxy.AcquirementViewSets[(int)kind];
        view.EnableRoot.Value = true;
        return view.Desc.GetProxyData<TView>()!;
    }

    /// <param name="name">The name of what the player gets.</param>
    protected void Open(string? name)
    {
        Proxy.TitleText.Value = I18N.Format("WIDGET:WORD_ACQUIRE_TITLE", name);
        Open();
    }

    protected override void InitializeUI()
    {
        Proxy.AcquireButton.Value = Confirm;
        Proxy.CancelButton.Value = Close;
        Proxy.DescText.Value = Proxy.MaxLevelMessage.Value = "";
        Proxy.AcquireButton.Busy.Value = false;
        foreach (var view in Proxy.AcquirementViewSets)
            view.EnableRoot.Value = false;
    }
}

public abstract class SharedUpgradePopup() : SharedPricedPopup<ProxyData_UpgradePopup>(UISlotType.kGlobal_UpgradePopup)
{
    /// <summary>Fills the popup except for the descriptions of the two levels. Returns their view models for the caller to fill.</summary>
    protected (TView Current, TView Next) Prepare<TView>(EIcon kind, GrowthPlan plan, int level, int pieceCount, Func<EMoneyType, long>? wallet = null)
        where TView : ProxyData
    {
        InitializeUI();
        Proxy.UpgradeButton.Enable = ShowCost(kind, plan, level, pieceCount, Proxy.DisabledUpgradeButton, wallet);
        var view = Proxy.UpgradeViewSets[(int)kind];
        view.EnableRoot.Value = true;
        return (view.Current.GetProxyData<TView>()!, view.Next.GetProxyData<TView>()!);
    }

    protected override void InitializeUI()
    {
        Proxy.UpgradeButton.Value = Confirm;
        Proxy.CloseButton.Value = Close;
        Proxy.MaxLevelMessage.Value = "";
        Proxy.UpgradeButton.Busy.Value = Proxy.BalloonSlotsActivation.Value = false;
        foreach (var view in Proxy.UpgradeViewSets)
            view.EnableRoot.Value = false;
    }
}
