using Kiv.Client.Lobby;
using Kiv.Client.Tutorials;
using Kiv.Client.Widgets;
using Kiv.Tables;
using Kiv.Tables.Economy.Shops;
using Kiv.Tables.Items;
using Kiv.Tables.Menus;

namespace Kiv.Client.Growth;

/// <summary>
/// A lobby page for upgrading something. It opens again in the state in which the player left it, and shows the dust that upgrades cost.
/// </summary>
public abstract class GrowthScreen(UISlotType slot) : LobbyPage(slot)
{
    protected static InventoryData.Manager Inventory => DataManager.Inventory;

    public override void Open(StageContext? context)
    {
        Close();
        base.Open(context);
    }

    public override bool Close()
    {
        if (IsVisible && UISceneManager.GetLastScene() == this)
            UISceneManager.ReplaceCurrentSceneParams(Remember());
        return base.Close();
    }

    /// <summary>What the screen needs to open again in its present state when the player comes back.</summary>
    protected virtual StageContext? Remember() => null;

    /// <param name="dust">The kinds of dust that the top bar shows before the usual money.</param>
    protected T ShowView<T>(string titleKey, StageImplEncyclopedia.EPage help, params EMoneyType[] dust) where T : ProxyData
    {
        var view = ShowView<T>();
        ShowTitle(I18N.Get(titleKey), help);
        Lobby.TopUserInfo.ShowOnlyMoney([.. dust, EMoneyType.kVirir, EMoneyType.kCash, EMoneyType.kDiamond]);
        return view;
    }

    /// <summary>Enables the button if the player has pieces. Otherwise a click on it shows the reason.</summary>
    protected static void ShowGrinding(ProxyData.ButtonField button, int pieces)
    {
        button.Enable = pieces > 0;
        button.Refused = static () => Tell.Line("EC_NOT_ENOUGH_PIECE_COUNT", isModal: false);
    }

    /// <summary>
    /// Starts the tutorial about grinding unless the player has completed it. Open the popup before this call, because the back key ignores
    /// popups that open during a tutorial.
    /// </summary>
    protected void GuideGrinding()
    {
        if (!TutorialManager.Instance.IsTutorialCleared(ETutorialType.kGuideGrind))
            Lobby.StartRoutine(TutorialManager.Instance.Start(ETutorialType.kGuideGrind, Lobby.Disposables));
    }

    protected void GoToGacha(EGachaIds draw) => Lobby.ExecuteLobbyCommand(ELobbyCommandType.kOpenGachaGrowth, new GachaCommandArgs(draw));

    /// <summary>Logs a tab as a visit of its own, for the statistics and for quests.</summary>
    protected void VisitTab(int index)
    {
        TryFinishUserBehaviourLogging();
        UserBehaviourLogResolver = UserBehaviourLogManager.Instance?.StartLogging(GetType().Name, $"{index}");
        UpdateQuestCondition(index);
    }

    protected void OfferMoneyShop(string titleKey = "SETTINGS:WORD_SETTING_ALARM") =>
        Tell.LackOfGems(() => Lobby.Shops.OpenMoneyShop(), titleKey);

    protected static void AskToPay(string titleKey, string messageKey, EMoneyType money, int price, Action pay, bool canPay = true,
        string confirmKey = "COMMON:WORD_OK") =>
        SharedOkCancelMessagebox.Instance.Add(I18N.Get(titleKey), I18N.Get(messageKey), pay, null, new()
        {
            Prices = [new(money, price)],
            EnableConfirmButton = canPay,
            ConfirmButtonString = I18N.Get(confirmKey),
        });

    /// <summary>Returns whether the request succeeded. If it failed, shows the error.</summary>
    protected static bool Succeeded(ErrorCode result, float seconds = 1, bool isModal = false) => Tell.Succeeded(result, seconds, isModal);

    protected void ShowDust(EMoneyType dust, List<PbMoneyInfo> changes) =>
        ShowDust(dust, changes.Where(money => (EMoneyType)money.type == dust).Sum(money => money.delta));

    /// <summary>
    /// Shows the dust that the player has received, even if they have left the screen meanwhile. In a match, no popup should open.
    /// </summary>
    protected void ShowDust(EMoneyType dust, int count)
    {
        if (!IsMyImplEnabled())
            return;
        var popup = new SharedGrindingResultPopup();
        (IsVisible ? Own(popup) : popup).Open((EMoneyItemIds)dust.ToItemID(), count);
    }
}

internal static class GrowthFieldExtension
{
    /// <summary>Selects a tab without calling the group's listener.</summary>
    public static void Choose(this ProxyData.ToggleGroupField tabs, int chosen)
    {
        var listener = tabs.OnChangedToggleEvent;
        tabs.OnChangedToggleEvent = null;
        tabs.Value[chosen].Value = true;
        foreach (var (index, tab) in tabs.Value.Index())
            tab.Value = index == chosen;
        tabs.OnChangedToggleEvent = listener;
    }

    /// <summary>Replaces the rows and keeps the scroll position.</summary>
    public static void Refill(this ProxyData.ItemDataListField list, IEnumerable<JOVScrollItemData> rows) =>
        list.SetValueExtension([.. rows], new StRefreshConfig(KeepPosition: true));

    /// <summary>Switches the effect off and on, which restarts the animations below it.</summary>
    public static void Restart(this ProxyData.BoolField effect)
    {
        effect.Value = false;
        effect.Value = true;
    }
}
