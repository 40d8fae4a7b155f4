using System.Collections;
using Kiv.Client.Lobby;
using Kiv.Client.Models;
using Kiv.Client.Net;
using Kiv.Client.Stages;
using Kiv.Client.Tutorials;
using Kiv.Client.Ui.Framework.Binding;
using Kiv.Client.Ui.Framework.Lists;
using Kiv.Client.Ui.Framework.Root;
using Kiv.Client.Widgets;
using Kiv.Client.Widgets.Boxes;
using Kiv.Client.Widgets.Growth;
using Kiv.Client.Widgets.Help;
using Kiv.Client.Widgets.TopBar;
using Kiv.Protocol;
using Kiv.Tables;
using Kiv.Tables.Items;
using Kiv.Tables.Menus;
using Kiv.Tables.Texts;
using R3;

namespace Kiv.Client.Growth;

/// <summary>A screen that takes the lobby's place and its top bar until it is closed.</summary>
public abstract class GrowthScreen : StageImpl
{
    protected static KivGameServerManager Server => KivGameServerManager.Instance;
    protected static InventoryData.Manager Inventory => DataManager.Inventory;
    protected GameStageLobby Lobby => (GameStageLobby)Stage;

    /// <summary>Disposed when the screen closes.</summary>
    protected CompositeDisposable Disposables { get; } = [];

    protected abstract UISlotType Slot { get; }

    public override void Open(StageContext? context)
    {
        Close();
        UISceneManager.MoveNext(this, context);
        base.Open(context);
    }

    public override bool Close()
    {
        if (IsVisible && UISceneManager.GetLastScene() == this)
            UISceneManager.ReplaceCurrentSceneParams(Remember());
        Disposables.Clear();
        if (!IsVisible)
            return true;
        IsVisible = false;
        KivUIs.Instance.UnloadUI(Slot);
        UISlotType.kLobby_Main.Activate();
        UISlotType.kGlobal_TopUserInfo.Activate();
        Lobby.TopUserInfo.SetAsLobbyMode();
        Lobby.MarkAsUpdateLobbyUI();
        return base.Close();
    }

    public override void ExitStage(StageEnum targetStage)
    {
        Close();
        base.ExitStage(targetStage);
    }

    /// <summary>What the history opens the screen with on the way back.</summary>
    protected virtual StageContext? Remember() => null;

    /// <param name="dust">Shown in the top bar before the usual money.</param>
    protected T ShowView<T>(string titleKey, StageImplEncyclopedia.EPage help, params EMoneyType[] dust) where T : ProxyData
    {
        UISlotType.kLobby_Main.inactivate();
        var view = KivUIs.Instance.Open<T>(Slot);
        var bar = Lobby.TopUserInfo;
        bar.SetAsShopMode(I18N.Get(titleKey));
        (bar.InfoButtonActive.Value, bar.OnClickInfoPopup.Value) = (true, () => StageImplEncyclopedia.OpenEncyclopedia(help));
        bar.ShowOnlyMoney([.. dust, EMoneyType.kVirir, EMoneyType.kCash, EMoneyType.kDiamond]);
        IsVisible = true;
        return view;
    }

    /// <summary>Hears of the field's changes while the screen is open.</summary>
    protected void Watch<T>(DataField<T> field, Action onChanged) => OnClose(field.Listen(onChanged).Dispose);

    protected void OnClose(Action action) => Disposables.Add(Disposable.Create(action));

    /// <summary>A callback that does nothing once the screen has closed.</summary>
    protected Action<T> WhileOpen<T>(Action<T> callback)
    {
        var isOpen = true;
        OnClose(() => isOpen = false);
        return value =>
        {
            if (isOpen)
                callback(value);
        };
    }

    /// <summary>Takes the popup away with the screen, if it is still there.</summary>
    protected T Own<T>(T popup) where T : PartialPanelImpl
    {
        OnClose(() =>
        {
            if (popup.IsShowing)
                (popup as IClosePopup)?.ClosePopup();
        });
        return popup;
    }

    protected void RunWhileOpen(IEnumerator steps) => OnClose(StartRoutine(steps).Stop);

    /// <summary>Explains grinding, the first time. Open the popup before: the back key knows none that opens during a guide.</summary>
    protected void GuideGrinding()
    {
        if (!TutorialManager.Instance.IsTutorialCleared(ETutorialType.kGuideGrind))
            Lobby.StartRoutine(TutorialManager.Instance.Start(ETutorialType.kGuideGrind, Lobby.Disposables));
    }

    protected void GoToGacha() => Lobby.ExecuteLobbyCommand(ELobbyCommandType.kOpenGachaGrowth);

    /// <summary>Counts as a visit of its own, for the log and for quests.</summary>
    protected void VisitTab(int index)
    {
        TryFinishUserBehaviourLogging();
        UserBehaviourLogResolver = UserBehaviourLogManager.Instance.StartLogging(GetType().Name, $"{index}");
        UpdateQuestCondition(index);
    }

    protected void OfferMoneyShop(string titleKey = "SETTINGS:WORD_SETTING_ALARM") =>
        Tell.LackOfGems(() => Lobby.Shops.OpenMoneyShop(), titleKey);

    protected static void AskToPay(string titleKey, string messageKey, EMoneyType money, int price, Action pay, bool canPay = true,
        string confirmKey = "COMMON:WORD_OK") =>
        SharedOkCancelMessagebox.Instance.Add(I18N.Get(titleKey), I18N.Get(messageKey), pay, null, new()
        {
            Prices = [new(UIResourceWrapper.LoadItemSprite(money.ToItemID()), $"{price}")],
            EnableConfirmButton = canPay,
            ConfirmButtonString = I18N.Get(confirmKey),
        });

    /// <summary>Refusals leave these screens usable.</summary>
    protected static bool Succeeded(ErrorCode result, float seconds = 1, bool isModal = false) => Tell.Succeeded(result, seconds, isModal);

    protected static void ShowDust(EMoneyType dust, List<PbMoneyInfo> changes) =>
        new SharedGrindingResultPopup().Open((EMoneyItemIds)dust.ToItemID(), changes.Where(money => (EMoneyType)money.type == dust).Sum(money => money.delta));
}

internal static class GrowthFieldExtension
{
    /// <summary>Without telling the group's listener.</summary>
    public static void Choose(this ProxyData.ToggleGroupField tabs, int chosen)
    {
        var listener = tabs.OnChangedToggleEvent;
        tabs.OnChangedToggleEvent = null;
        tabs.Value[chosen].Value = true;
        foreach (var (index, tab) in tabs.Value.Index())
            tab.Value = index == chosen;
        tabs.OnChangedToggleEvent = listener;
    }

    /// <summary>The list stays where it is.</summary>
    public static void Refill(this ProxyData.ItemDataListField list, IEnumerable<JOVScrollItemData> rows) =>
        list.SetValueExtension([.. rows], new StRefreshConfig(KeepPosition: true));

    /// <summary>Lets the clips below it start again.</summary>
    public static void Restart(this ProxyData.BoolField effect)
    {
        effect.Value = false;
        effect.Value = true;
    }
}
