using Kiv.Client.Widgets;
using Kiv.Tables;
using Kiv.Tables.Monster;

namespace Kiv.Client.MonsterMode;

public sealed class MMGameRevivePopup : FrozenPopup
{
    public MMGameRevivePopup(int reviveCountLeft, bool isFree, string quitWarning, Action onClickQuitGame, Action onClickRevive)
        : base(UISlotType.kMMRevive_Popup)
    {
        var view = Open<ProxyData_MMRevivePopup>();
        view.ReviveCountLeftLabel.Value = $"{reviveCountLeft}";
        view.Price.Show(EMoneyType.kDiamond, isFree ? 0 : MMConfigGeneralTable.GetInt("MMUser:RevivalCost"));
        // Disable the button if the player lacks the gems, because the server would refuse and the run would end.
        view.ReviveButton.Enable = view.Price.IsAffordable;
        // This window comes by itself, so the focus begins where Enter spends no gems.
        (isFree ? view.ReviveButton : view.QuitGameButton).IsDefault.Value = true;
        var giveUp = Closing(onClickQuitGame);
        // The focus is on this button, so one press must not end a run that can still go on.
        view.QuitGameButton.Value = !isFree && view.Price.IsAffordable ? Ask : giveUp;
        view.ReviveButton.Value = Closing(onClickRevive);

        void Ask() => SharedOkCancelMessagebox.Instance.Add(I18N.Get("MM_POPUP:WORD_QUIT"), quitWarning, giveUp,
            optionalParam: new() { PrefersCancel = true, ConfirmButtonString = I18N.Get("MM_POPUP:WORD_GIVE_UP") });
    }
}

public sealed class ProxyData_MMRevivePopup : ProxyData
{
    public readonly StringField ReviveCountLeftLabel = new();
    public readonly ButtonField QuitGameButton = new(), ReviveButton = new();

    public PriceTag Price { get; set; } = null!;
}
