using Kiv.Client.Widgets;
using Kiv.Tables;
using Kiv.Tables.Monster;

namespace Kiv.Client.MonsterMode;

public sealed class MMGameRevivePopup : FrozenPopup
{
    /// <summary>
    /// The buttons ignore presses for this many seconds. A press that was meant for the fight must not end the run or spend gems.
    /// </summary>
    private const float SecondsBeforeAnswer = 0.8f;

    public MMGameRevivePopup(int reviveCountLeft, bool isFree, Action onClickQuitGame, Action onClickRevive) : base(UISlotType.kMMRevive_Popup)
    {
        var view = Open<ProxyData_MMRevivePopup>();
        view.ReviveCountLeftLabel.Value = $"{reviveCountLeft}";
        view.Price.Show(EMoneyType.kDiamond, isFree ? 0 : MMConfigGeneralTable.GetInt("MMUser:RevivalCost"));
        // Disable the button if the player lacks the gems, because the server would refuse and the run would end.
        view.ReviveButton.Enable = view.Price.IsAffordable;
        view.CostsGems.Value = !isFree;
        view.GemsButton.OnPointerHold = static () => SharedTooltip.OpenItemTooltip(EMoneyType.kDiamond.ToItemID(), 0);
        view.GemsButton.OnPointerRelease = SharedTooltip.CloseTooltip;
        view.DiamondAmount.Value = $"{DataManager.MMUser.CustomData.Diamond}";
        var start = Host.Current.Clock.UnscaledTime;
        view.QuitGameButton.Value = Answer(onClickQuitGame);
        view.ReviveButton.Value = Answer(onClickRevive);

        Action Answer(Action then) => () =>
        {
            if (Host.Current.Clock.UnscaledTime >= start + SecondsBeforeAnswer)
                Closing(then)();
        };
    }
}

public sealed class ProxyData_MMRevivePopup : ProxyData
{
    public readonly StringField ReviveCountLeftLabel = new(), DiamondAmount = new();
    public readonly BoolField CostsGems = new();
    public readonly ButtonField QuitGameButton = new(), ReviveButton = new(), GemsButton = new();

    public PriceTag Price { get; set; } = null!;
}
