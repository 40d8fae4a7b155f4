using System.Collections;
using Kiv.Client.Lobby;
using Kiv.Client.Widgets;
using Kiv.Tables;
using Kiv.Tables.Economy.Shops;
using R3;
using static Kiv.Client.Shops.PopupImplPresent;
using ECategory = Kiv.Tables.Economy.Shops.ShopTableEnums.ECategory;

namespace Kiv.Client.Shops;

/// <summary>The screen of the item shop and the gift shop. It shows one of them at a time.</summary>
[LobbyScreen(ELobbyScreen.kShop)]
public sealed class StageImplShop : StageImpl, IHasNews, ILobbyPart
{
    private ProxyData_Shop? _view;
    private ShopPanelImplBase? _panel;
    private Routine? _opening;

    /// <summary>The rows that the open page shows. The server can replace the table with newer prices.</summary>
    private IReadOnlyList<ShopTable.ShopData>? _shownRows;

    public GameStageLobby Lobby => (GameStageLobby)Stage;

    /// <summary>
    /// The friend whom the player last chose for a gift, and for a wish. If the player opened the shop from a friend's card, it is that
    /// friend. Kept until the shop closes.
    /// </summary>
    public Dictionary<EPresentPopupStep, string> LastFriends { get; } = [];

    private static KivGameServerManager Server => KivGameServerManager.Instance;

    /// <summary>Updates a table if the server has a newer version.</summary>
    public static IEnumerator UpdateTable<T>(T? table) where T : Table<T>
    {
        var isDone = false;
        DataTableLoader.Instance.TryUpdateFile(table).Subscribe(_ => isDone = true);
        while (!isDone)
            yield return null;
    }

    public int CountNews() => PanelImplNewShop.HasAvailableFreePackageItem() ? 1 : 0;

    public override void EnterStage()
    {
        // The store says which packages are free.
        Lobby.RefreshOn(DataManager.Billing.CustomData.Products);
        Lobby.During(DataManager.Billing.ServerData.PaidPurchaseHistory, _ => _panel?.RefreshPage());
        Lobby.During(DataManager.User.CustomData.ShopBannerList, _ => _panel?.RefreshPage());
        // In a new season, the player can take the free package again.
        Lobby.During(DataManager.Season.ServerData.CurrentSeason, _ => Server.SendCSSCGetMoneyShopHistory());
        // Refresh the page when the player receives goods in the mailbox, which can open above the shop.
        Lobby.During(DataManager.Inventory.CustomData.PartItemList, _ => _panel?.RefreshPage());
        Lobby.During(DataManager.Inventory.CustomData.Emoticons, _ => _panel?.RefreshPage());
        Lobby.During(DataManager.User.ServerData.ProfileBoxBorders, _ => _panel?.RefreshPage());
    }

    public void Refresh()
    {
        _view?.BlockGiftShopActive.Value = !DataManager.Maintenance.IsAvailableContent(MaintenanceContent.MC_GIFT);
        _panel?.RefreshTabs();
    }

    public void EachSecond()
    {
        _panel?.EachSecond();
        if (_panel == null || _shownRows == ShopTable.Get()!.Rows)
            return;
        _shownRows = ShopTable.Get()!.Rows;
        _panel.RefreshPage();
    }

    public override void Open(StageContext? context)
    {
        var data = (context as LobbyRequest)?.Args as StOpenShopData ?? new StOpenShopData();
        // Store no arguments in the history, so that the back button opens the shop's first page and repeats no command.
        UISceneManager.MoveNext(this, null);
        base.Open(context);
        _view ??= KivUIs.Instance.Open<ProxyData_Shop>(UISlotType.kShop_Main);
        IsVisible = true;
        _shownRows = ShopTable.Get()!.Rows;
        if (data.Command is { Command: EShopCommandType.kPresentPopup or EShopCommandType.kOpenRequestPopup } gift)
        {
            foreach (var step in new[] { EPresentPopupStep.kPresent, EPresentPopupStep.kRequest })
                LastFriends[step] = gift.OpenID;
            DataManager.Mail.AnswerWish(gift.Wish);
        }
        SwitchShopMode(data);
        Refresh();
        _opening?.Stop();
        _opening = StartRoutine(CatchUp(data.Command));
    }

    public void SwitchShopMode(StOpenShopData data)
    {
        var sellsGifts = data.ShopMode is EShopMode.kPresentShop or EShopMode.kNewPresentShop;
        if (sellsGifts && !DataManager.Maintenance.IsAvailableContent(MaintenanceContent.MC_GIFT))
        {
            Tell.Line("COMMON:MSG_INSPECT_CONTENTS", 1.5f);
            if (_panel != null)
                return;
            sellsGifts = false;
        }

        _panel?.Hide();
        _panel = sellsGifts ? new PanelImplNewPresentShop(this, _view!) : new PanelImplNewShop(this, _view!);
        _view!.SwitchShopButtonActive.Value = sellsGifts;
        _view.SwitchGiftShopButtonActive.Value = !sellsGifts;
        _view.SwitchShopButton.Value = () => SwitchShopMode(new StOpenShopData(EShopMode.kShop, ECategory.kPackage));
        _view.SwitchGiftShopButton.Value = () => SwitchShopMode(new StOpenShopData(EShopMode.kPresentShop, ECategory.kSet));
        Lobby.TopUserInfo.SetAsShopMode(I18N.Get(sellsGifts ? "SHOP:WORD_GIFT_SHOP" : "COMMON:WORD_SHOP"));
        _panel.OpenShop(data);
    }

    public override bool Close()
    {
        if (!IsVisible)
            return true;
        _opening?.Stop();
        _panel?.Hide();
        _view.Unload();
        LastFriends.Clear();
        DataManager.Mail.AnswerWish(null);
        (_view, _panel, IsVisible) = (null, null, false);
        Lobby.TopUserInfo.ShowOnlyMoney(EMoneyType.kVirir, EMoneyType.kCash, EMoneyType.kDiamond);
        return base.Close();
    }

    /// <summary>Loads new prices and completes unfinished payments. The shop is already open and shows the old data meanwhile.</summary>
    private IEnumerator CatchUp(BaseShopCommand? command)
    {
        // The lobby checks this only before it opens the shop, and not when the player comes back to it, so check again.
        if (!ShopEntrances.IsShopAvailable)
        {
            Tell.Line("COMMON:MSG_INSPECT_CONTENTS", 1.5f);
            yield return null;
            UISceneManager.MoveBack();
            yield break;
        }

        var place = (_panel, _panel?.Page);
        yield return UpdateTable(ShopTable.Get());
        EachSecond();
        // Run the command only if the player is still on the same page and has no popup open.
        if (command != null && place == (_panel, _panel?.Page) && !UISceneManager.HasOpenPopup)
            _panel?.CommandProcess(command);
        Server.SendCSSCShopBanner();
        yield return StageImplBilling.Instance.CatchUp();
    }
}

public sealed class ProxyData_Shop : ProxyData
{
    public readonly BoolField SwitchShopButtonActive = new(), SwitchGiftShopButtonActive = new(), BlockGiftShopActive = new(), GoodsPageActive = new(),
        PiecePageActive = new(), MoneyPageActive = new(), PackagePageActive = new(), RecommandPageActive = new(), BannerTextureActive = new(),
        PackageRedDotActive = new(), MoneyRedDotActive = new(),
        Character_FilterDropdown_Active = new(), Character_FilterDropdown_PopupActive = new(), BasketPurchaseActive = new();
    public readonly ButtonField SwitchShopButton = new(), SwitchGiftShopButton = new(), Character_FilterDropdown_Button = new(), BasketPurchase = new();
    public readonly MiniPopupField Character_FilterDropdown_PopupBackground = new();
    public readonly ToggleGroupField NewShopCategoryToggleGroup = new();
    public readonly ItemDataListField SubTabList = new(), GoodsPageList = new(), PiecePageList = new(), MoneyPageList = new(), PackagePageList = new(),
        BannerList = new(), Character_FilterDropdown_PopupList = new();
    public readonly StringField Character_FilterDropdown_SelectName = new(), PackageRemainTimeText = new(), MoneyNote = new();
    public readonly SpriteField Character_FilterDropdown_SelectSprite = new();
    public readonly GameControlHolderField Preview = new();

    [FieldIndexer(typeof(EShopCategory))] public readonly BoolField[] CategoryActive = Populate<BoolField, EShopCategory>();

    /// <summary>The sections of the page with recommendations.</summary>
    public ShopRowLayoutScrollItem[] Sections { get; set; } = [];
}
