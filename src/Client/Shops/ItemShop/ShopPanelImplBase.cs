/*
 * Keeps the state of an open shop panel, which is the tab, the page in it, the character and the
 * clothes being tried on, and copies it into the view. OpenShop subscribes to the server and the
 * fitting room and Hide undoes that, so the two belong in pairs. Changes of tab, page or character
 * end in SetCategory, which fills the list that ShownList picks with the rows a derived class
 * creates. A reply to a purchase arrives in OnBuy, whose routine Conclude refreshes the page and
 * may offer to put the goods on.
 */
using System.Collections;
using Kiv.Client.Lobby;
using Kiv.Client.Widgets;
using Kiv.Tables.Characters;
using Kiv.Tables.Economy.Shops;
using Kiv.Tables.Items;
using static Kiv.Client.Shops.PopupImplPresent;

namespace Kiv.Client.Shops;

/// <summary>
/// The common base of the item shop and the gift shop: the tabs and pages, the filter by character, the goods, and the character beside
/// them.
/// </summary>
public abstract class ShopPanelImplBase(StageImplShop shop, ProxyData_Shop view)
{
    /// <summary>
    /// An index into the pages of the chosen tab. SetCategory writes both together, so that Page
    /// can't reach beyond the array.
    /// </summary>
    private int _subTab;
    private UserBehaviourLogManager.LogResolver? _log;
    private PopupImplPresent? _present;
    /// <summary>
    /// The running Conclude. OnBuy stops it before it starts another, so only the latest reply is
    /// followed up.
    /// </summary>
    private Routine? _afterPurchase;

    public ShopPage Page => ShopPage.Of(SelectNewShopCategory)[_subTab];

    protected StageImplShop Shop => shop;
    protected ProxyData_Shop Proxy => view;
    protected EShopCategory SelectNewShopCategory { get; private set; }
    protected int SelectCharacterID { get; private set; }
    protected bool IsOpened { get; private set; }
    protected FittingRoom Fitting { get; } = new();

    /// <summary>
    /// Must hold at least one tab, because Tabs[0] is the fallback. It is read again at each
    /// refresh, so its content may change while the shop is open.
    /// </summary>
    protected abstract IReadOnlyList<EShopCategory> Tabs { get; }

    protected static KivGameServerManager Server => KivGameServerManager.Instance;

    /// <summary>Whether the goods are for a friend. The character then keeps wearing them when the player opens another page.</summary>
    protected virtual bool SellsGifts => false;

    /// <summary>
    /// The recommendations fall under the default and share the goods list, which is why
    /// SetCategory needs a second check to hide the goods page for them.
    /// </summary>
    private ProxyData.ItemDataListField ShownList => SelectNewShopCategory switch
    {
        EShopCategory.kPackage => view.PackagePageList,
        EShopCategory.kMoney => view.MoneyPageList,
        EShopCategory.kPiece => view.PiecePageList,
        _ => view.GoodsPageList,
    };

    public virtual void OpenShop(StOpenShopData data)
    {
        IsOpened = true;
        Server.OnShopBuy += OnBuy;
        Fitting.Changed += RefreshPreview;
        ShowTabs();
        view.NewShopCategoryToggleGroup.OnChangedToggleEvent = () =>
        {
            // SetCategory itself selects the toggle, after it has stored the new tab. The
            // comparison with the current tab ignores an event from that, and a negative index is
            // ignored too.
            if ((EShopCategory)view.NewShopCategoryToggleGroup.GetSelectedIndex() is >= 0 and var tab && tab != SelectNewShopCategory)
                SetCategory(tab, 0);
        };
        // Chooses the character, which has to happen before SetCategory, because a gift shop draws
        // the preview from there and needs SelectCharacterID.
        SettingCharacterFilterUI();
        var wanted = ShopPage.ConvertToShopCategory(data.Category);
        SetCategory(Tabs.Contains(wanted) ? wanted : Tabs[0], data.SubCategory);
        // Works only after SetCategory, which decides what ShownList is and fills it. If the item
        // isn't listed, FindIndex gives -1 and the list stays where it is.
        if (data.ItemID > 0 && ShownList.Value?.FindIndex(row => row.ContentsItemId == data.ItemID) is >= 0 and var index)
            ShownList.JumpDataIndex(index, data.CenterFocusing, data.ScrollerOffsetRatio);
    }

    /// <summary>Updates the tabs. A party or a search may have begun or ended while the shop is open.</summary>
    public void RefreshTabs()
    {
        // Without a difference between the visible tabs and Tabs, nothing is filled again.
        if (Enum.GetValues<EShopCategory>().All(tab => view.CategoryActive[(int)tab] == Tabs.Contains(tab)))
            return;
        ShowTabs();
        // The chosen tab may have just disappeared. Only then does the player lose the page and
        // land on the first tab.
        if (Tabs.Contains(SelectNewShopCategory))
            RefreshPage();
        else
            SetCategory(Tabs[0], 0);
    }

    public virtual void Hide()
    {
        // Conclude runs on the stage and may still be waiting. It reads this flag afterwards and
        // stops.
        IsOpened = false;
        // The server manager outlives the panel, and the stage creates a new panel at each switch.
        // A handler left here would answer purchases for a hidden one.
        Server.OnShopBuy -= OnBuy;
        Fitting.Changed -= RefreshPreview;
        UserBehaviourLogManager.TryFinishLogging(ref _log);
        _present?.Hide();
    }

    public void CommandProcess(BaseShopCommand command)
    {
        // IDs without a row in the table drop out. If none are left, the guarded cases don't match
        // and the command does nothing.
        var rows = command.ShopIDs.Select(ShopTable.GetTableRow).OfType<ShopTable.ShopData>().ToList();
        switch (command.Command)
        {
            case EShopCommandType.kOpenPurchasePopup when rows.Count > 0:
                BuyBtnAction(ShopGoodsScrollItemData.Of(rows[0]));
                break;
            case EShopCommandType.kPresentPopup or EShopCommandType.kOpenRequestPopup when rows.Count > 0:
                OpenPresent(rows, command.Command == EShopCommandType.kPresentPopup ? EPresentPopupStep.kPresent : EPresentPopupStep.kRequest);
                break;
            case EShopCommandType.kPreviewCostume when rows is [{ IsRecommend: true } set, ..]:
                // Otherwise, the page may not list the set.
                if (CharacterTable.GetTableRow(set.CharacterID) is { } wearer)
                    ChooseCharacter(wearer);
                // The set is put on after the change of page, because SetCategory resets the
                // fitting room unless the shop sells gifts.
                SetCategory(EShopCategory.kSet, 0);
                Fitting.PutOn(set);
                break;
        }
    }

    /// <summary>Fills the page again without changing its scroll position.</summary>
    public void RefreshPage()
    {
        FillPage(keepsPosition: true);
        RefreshSubTabs();
    }

    public virtual void EachSecond() { }

    protected abstract void BuyBtnAction(ShopGoodsScrollItemData goods);

    protected abstract List<JOVScrollItemData> CreateRows();

    protected virtual void FillPage(bool keepsPosition)
    {
        if (keepsPosition)
            ShownList.SetValueExtension(CreateRows(), new StRefreshConfig(true));
        else
            ShownList.Value = CreateRows();
    }

    protected void OpenPresent(List<ShopTable.ShopData> rows, EPresentPopupStep step)
    {
        // The popup is created once and reused, so the actions below are assigned again for each
        // call. The dictionary of friends belongs to the stage and therefore survives a switch
        // between the shops.
        _present ??= new PopupImplPresent(shop.LastFriends);
        _present.AssignedActionParameter(Fitting.Hooks);
        // Taking off only these rows leaves the other clothes on.
        _present.OnClickBuy = () => rows.ForEach(Fitting.TakeOff);
        // On the tab with sets, cancelling resets the fitting room. Elsewhere, cancelling a gift
        // of everything takes off the same rows as buying, and for other steps nothing happens to
        // the clothes.
        _present.OnClickCancel = SelectNewShopCategory == EShopCategory.kSet ? Fitting.ResetAction
            : step == EPresentPopupStep.kPresentAll ? _present.OnClickBuy : null;
        Fitting.PutOn([.. rows.SelectMany(ShopUtil.GetItemIds)]);
        _present.Show(step, rows, SelectCharacterID);
    }

    protected void SetCategory(EShopCategory tab, int subTab)
    {
        // The cast turns a negative index into a huge one, so a single comparison covers both
        // ends. For the three pages of kMoney, 2 stays 2, while 3 and -1 become 0. Page 0 exists
        // for each tab.
        var pages = ShopPage.Of(tab);
        (SelectNewShopCategory, _subTab) = (tab, (uint)subTab < pages.Length ? subTab : 0);
        view.NewShopCategoryToggleGroup.Select((int)tab);
        RefreshSubTabs();
        view.RecommandPageActive.Value = tab == EShopCategory.kRecommend;
        view.PackagePageActive.Value = tab == EShopCategory.kPackage;
        view.MoneyPageActive.Value = tab == EShopCategory.kMoney;
        view.PiecePageActive.Value = tab == EShopCategory.kPiece;
        // Has to come after the flag for the recommendations, which it reads.
        view.GoodsPageActive.Value = ShownList == view.GoodsPageList && !view.RecommandPageActive;
        view.Character_FilterDropdown_Active.Value = Page.IsFiltered;
        view.Character_FilterDropdown_PopupActive.Value = false;
        // The tab, the page and the character must be final here, since ShownList depends on the
        // tab and the rows on the page shown. The clothes come next: a gift shop only redraws
        // them, the other resets them.
        FillPage(keepsPosition: false);
        if (SellsGifts)
            RefreshPreview();
        else
            Fitting.ResetAction();
        EachSecond();
        shop.Lobby.TopUserInfo.ShowOnlyMoney(Page.Moneys);

        // Ends the entry of the previous page before starting one for this page. The second page
        // of kCostume, for example, is logged as 3-1 under the derived class's name. Hide ends the
        // last entry.
        UserBehaviourLogManager.TryFinishLogging(ref _log);
        _log = UserBehaviourLogManager.Instance?.StartLogging(GetType().Name, $"{(int)tab}-{_subTab}");
        shop.UpdateQuestCondition((int)pages[0].Category);
    }

    /// <summary>
    /// The flags also serve as the record of what was last shown, which RefreshTabs compares with
    /// Tabs.
    /// </summary>
    private void ShowTabs()
    {
        foreach (var tab in Enum.GetValues<EShopCategory>())
            view.CategoryActive[(int)tab].Value = Tabs.Contains(tab);
    }

    /// <summary>
    /// Builds the buttons anew each time, because the selection and the red dots are plain values
    /// fixed at creation. RefreshPage therefore calls this after a purchase, when a free product
    /// may be gone.
    /// </summary>
    private void RefreshSubTabs() => view.SubTabList.Value = SelectNewShopCategory == EShopCategory.kRecommend ? [] :
    [
        .. ShopPage.Of(SelectNewShopCategory).Select((page, index) => new ShopCostumeTabScrollItemData
        {
            TabName = I18N.Get(page.NameKey), IsSelect = index == _subTab, TabAction = () => SetCategory(SelectNewShopCategory, index),
            IsDefault = index == _subTab && SelectNewShopCategory == EShopCategory.kMoney && page.SubCategory == ShopPage.Gems,
            HasRedDot = SelectNewShopCategory switch
            {
                EShopCategory.kPackage => PanelImplNewShop.HasAvailableFreePackageItem(),
                EShopCategory.kMoney => page.SubCategory == ShopPage.Gems && PanelImplNewShop.HasFreeGems,
                _ => false,
            },
        }),
    ];

    /// <summary>Shows the new clothes on the character, and of all their bubbles the new one first.</summary>
    private void Keep(List<PbAddedItem> goods)
    {
        // Added before the reset, so that a preview drawn from then on already counts the new
        // goods as bought.
        Fitting.Bought.UnionWith(goods.Select(static added => added.item.item_id));
        Fitting.ResetAction();
        if (goods.Find(static added => ItemTable.GetTableRow(added.item.item_id)?.CheckBalloonItem() == true) is { } balloon)
            view.Preview.GetProxyData<ProxyData_ShopPreview>()!.Decoration.GotoAndReplayBalloonRotation(balloon.item.item_id);
    }

    /// <summary>
    /// Runs when the fitting room changes, and from SetCategory in a gift shop. The basket is
    /// updated on all pages, but the character is drawn only while the goods page is active.
    /// </summary>
    private void RefreshPreview()
    {
        view.BasketPurchaseActive.Value = SellsGifts;
        view.BasketPurchase.Enable = Fitting.CurrentPreviewEquips.Count > 0;
        if (!view.GoodsPageActive)
            return;
        var preview = view.Preview.GetProxyData<ProxyData_ShopPreview>()!;
        preview.Show(SelectCharacterID, Fitting.Items, Fitting.Bought.Contains);
        preview.ShowCostumePoint(Fitting.GetCostumePoint(SellsGifts));
    }

    private void SettingCharacterFilterUI()
    {
        // This is the field itself and not its current value, so the actions below read and change
        // the live state.
        var isOpen = view.Character_FilterDropdown_PopupActive;
        view.Character_FilterDropdown_Button.Value = () => isOpen.Value = !isOpen;
        view.Character_FilterDropdown_PopupBackground.Value = () => isOpen.Value = false;
        // IsSelected is a function, so that ChooseCharacter can move the mark by redrawing the
        // visible entries, without building the list again.
        view.Character_FilterDropdown_PopupList.Value =
        [
            .. CharacterTable.Get()!.Rows.Where(row => !row.IsGuestStar).Select(row => new ShopCharacterListItemData
            {
                CharData = row,
                IsSelected = () => row.ID == SelectCharacterID,
                SelectedBtn = () =>
                {
                    // The explicit reset matters in a gift shop, where SetCategory leaves the
                    // clothes on. SetCategory then fills the same page for the new character and
                    // closes the dropdown.
                    ChooseCharacter(row);
                    Fitting.ResetAction();
                    SetCategory(SelectNewShopCategory, _subTab);
                },
            }),
        ];
        ChooseCharacter(CharacterTable.GetTableRow(DataManager.Characters.ServerData.CurrentCharacterID)!);
    }

    /// <summary>
    /// Doesn't fill the page, so callers follow it with SetCategory. The ID is set first because
    /// the redrawn entries compare themselves with it.
    /// </summary>
    private void ChooseCharacter(CharacterTable.CharacterData character)
    {
        SelectCharacterID = character.ID;
        view.Character_FilterDropdown_SelectSprite.Value = UIResourceWrapper.LoadCharacterSprite(character.ID);
        view.Character_FilterDropdown_SelectName.Value = I18N.Get(character.DispName);
        view.Character_FilterDropdown_PopupList.RefreshVisibleItemViews();
    }

    /// <summary>
    /// A failed purchase resets the clothes at once. After a success they stay as they are until
    /// Conclude has asked the player.
    /// </summary>
    private void OnBuy(SCShopBuy reply)
    {
        _afterPurchase?.Stop();
        if (reply.result != ErrorCode.EC_OK)
            Fitting.ResetAction();
        _afterPurchase = shop.StartRoutine(Conclude(reply, ShopUtil.TellResult(reply.result)));
    }

    /// <summary>Updates the page after the line about the purchase, and offers to put on the new goods.</summary>
    private IEnumerator Conclude(SCShopBuy reply, int line)
    {
        yield return Shared1LineMessagePopup.Instance.WaitForTask(line);
        // The player may have closed or switched the shop while the message was showing.
        if (!IsOpened)
            yield break;
        RefreshPage();
        var goods = reply.get_items.FindAll(added => DataTableWrapper.IsWearableItem(added.item.item_id));
        // A Type2 of 0 names no wearer. Values 0, 5, 5 give character 5, only zeros give the
        // selected character, and 5 with 7 gives two wearers and no offer.
        List<int> wearers = [.. goods.Select(added => ItemTable.GetTableRow(added.item.item_id)!.Type2).Where(id => id != 0).Distinct()];
        // Goods for several characters can't be put on together.
        if (reply.result == ErrorCode.EC_OK && goods.Count > 0 && wearers.Count <= 1)
            ShopPurchaseRoutines.OfferToWear(wearers.FirstOrDefault(SelectCharacterID), goods,
                wear => ShopPurchaseRoutines.AskToWear(wear, Fitting.ResetAction), () => Keep(goods));
    }
}
