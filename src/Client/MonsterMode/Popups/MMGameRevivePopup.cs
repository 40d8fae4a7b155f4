using Kiv.Client.Models;
using Kiv.Client.Ui.Framework.Binding;
using Kiv.Client.Ui.Framework.Root;
using Kiv.Tables.Monster;

namespace Kiv.Client.MonsterMode.Popups;

public sealed class MMGameRevivePopup : FrozenPopup
{
    public MMGameRevivePopup(int reviveCountLeft, Action onClickQuitGame, Action onClickRevive) : base(UISlotType.kMMRevive_Popup)
    {
        var view = Open<ProxyData_MMRevivePopup>();
        view.ReviveCountLeftLabel.Value = $"{reviveCountLeft}";
        view.RevivePriceLabel.Value = $"{MMConfigGeneralTable.GetInt("MMUser:RevivalCost")}";
        view.DiamondAmount.Value = $"{DataManager.MMUser.CustomData.Diamond}";
        view.QuitGameButton.Value = Closing(onClickQuitGame);
        view.ReviveButton.Value = Closing(onClickRevive);
    }
}

public sealed class ProxyData_MMRevivePopup : ProxyData
{
    public readonly StringField ReviveCountLeftLabel = new(), RevivePriceLabel = new(), DiamondAmount = new();
    public readonly ButtonField QuitGameButton = new(), ReviveButton = new();
    public readonly SpriteField ReviveCurrencySprite = new();
}
