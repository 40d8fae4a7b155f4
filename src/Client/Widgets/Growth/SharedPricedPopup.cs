using Kiv.Client.Ui.Framework.Root;
using Kiv.Engine.Drawing;
using Kiv.Tables;
using Kiv.Tables.Texts;

namespace Kiv.Client.Widgets.Growth;

/// <summary>A step that costs pieces and money. An opening calls <see cref="InitializeUI"/>, fills in its kind, then <c>Open</c>.</summary>
public abstract class SharedPricedPopup<T>(UISlotType slotType) : SharedPopup<T>(slotType) where T : ProxyData_PricedPopup
{
    protected EMoneyType MoneyType { get; private set; }

    /// <summary>Clears what the last opening left and wires the buttons.</summary>
    protected abstract void InitializeUI();

    /// <summary>Sends the request.</summary>
    protected abstract void Confirm();

    protected void SetMoneyType(EMoneyType moneyType) =>
        SharedPopupExtension.SetMoneyIcon(MoneyType = moneyType, Proxy.MoneyIcon, Proxy.MoneyIconDisabled, Proxy.MoneyIconWithInsuffcientFunds);

    protected void SetPrice(int price) => Proxy.PriceText.Value = Proxy.PriceTextDisabled.Value = Proxy.PriceTextWithInsuffcientFunds.Value = $"{price}";

    protected void SetMaximumLevel(int maxLevel) => Proxy.MaxLevelMessage.Value = I18N.Format("COMMON:MSG_LEVEL_UPGRADE_LIMIT", maxLevel);

    protected void SetPieceInfo(ProxyData_UpgradePopup.EIcon index, Sprite? pieceImage, int neededCount, int currentCount) =>
        Proxy.PieceHolder.GetProxyData<ProxyData_PieceInfo>()?.Set(index, pieceImage, neededCount, currentCount);
}

public abstract class SharedAcquirementPopup() : SharedPricedPopup<ProxyData_AcquirementPopup>(UISlotType.kGlobal_AcquirementPopup)
{
    protected override void InitializeUI()
    {
        (Proxy.AcquireButton.Value, Proxy.CancelButton.Value, Proxy.MaxLevelMessage.Value) = (Confirm, Close, "");
        (Proxy.AcquireButton.Busy.Value, Proxy.DisabledAcquireButton.Value, Proxy.DescText.Value) = (false, null, "");
        foreach (var view in Proxy.AcquirementViewSets)
            view.EnableRoot.Value = false;
    }
}

public abstract class SharedUpgradePopup() : SharedPricedPopup<ProxyData_UpgradePopup>(UISlotType.kGlobal_UpgradePopup)
{
    protected override void InitializeUI()
    {
        (Proxy.UpgradeButton.Value, Proxy.CloseButton.Value, Proxy.MaxLevelMessage.Value) = (Confirm, Close, "");
        (Proxy.UpgradeButton.Enable, Proxy.DisabledUpgradeButton.Value) = (true, null);
        Proxy.UpgradeButton.Busy.Value = Proxy.BalloonSlotsActivation.Value = false;
        foreach (var view in Proxy.UpgradeViewSets)
            view.EnableRoot.Value = false;
    }
}
