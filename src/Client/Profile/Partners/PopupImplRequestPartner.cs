/*
 * Runs one popup for two purposes: proposing to a player, and changing the ring of an existing
 * partnership. The two Load methods pass their texts and their request to Open, which fills the
 * view, selects the first ring and checks the message before sending. The chosen ring is kept in
 * _selectedRingId, which the requests read when they are sent. The popup closes before the request
 * goes out, so the outcome reaches the player through messages and the caller's callback.
 */
using Kiv.Client.Shops;
using Kiv.Client.Widgets;
using Kiv.Tables;
using Kiv.Tables.Config;
using Kiv.Tables.Economy.Clubs;
using Kiv.Tables.Items;

namespace Kiv.Client.Profile;

/// <summary>Lets the player choose a ring and a message, for a proposal or for their partner.</summary>
public sealed class PopupImplRequestPartner(string loginId, PlayerCardInfo player, Action? openMoneyShop)
    : OwningPopup(UISlotType.kProfile_Popup_RequestPartner)
{
    private ProxyData_Profile_PartnerRequestPopup _view = null!;
    /// <summary>
    /// Stays -1 until a ring is selected. Open selects the first one, so -1 remains only if the
    /// table offers no rings.
    /// </summary>
    private int _selectedRingId = -1;

    public void LoadToRequestPartner(Action onSucceeded) =>
        Open("PARTNER:WORD_PARTNER_REQUEST", "PARTNER:WORD_REQUEST", "PARTNER:MSG_REQUEST_PARTNER_CONFIRM", words =>
            Server.SendRequestProposePartner(loginId, _selectedRingId, words, _ =>
            {
                Tell.Words(I18N.Format("PARTNER:MSG_REQUEST_SUCCESSFUL", TypedText.Plain(player.Nickname)));
                onSucceeded();
            }, OnFailed));

    /// <summary>
    /// Doesn't send loginId; here the player is needed just for the card. The callback gets the
    /// partnership as it is after the change.
    /// </summary>
    public void LoadToChangeRing(Action<SCShowPartner.PartnerInfo> onSucceeded) =>
        Open("PARTNER:WORD_SWITCH_RING", "PARTNER:WORD_SWITCH", "PARTNER:MSG_SWITCH_RING_CONFIRM",
            words => Server.SendRequestChangePartnerRing(_selectedRingId, words, pair => onSucceeded(pair!), OnFailed));

    /// <summary>
    /// A ring that is missing from the inventory counts as 0.
    /// </summary>
    private static int CountOf(int ring) => (int)(DataManager.Inventory.CustomData.SocialItems.Value.GetValueOrDefault(ring)?.item_count ?? 0);

    private void Open(string title, string verb, string question, Action<string> send)
    {
        _view = Open<ProxyData_Profile_PartnerRequestPopup>();
        _view.PopupTitle.Value = I18N.Get(title);
        _view.SendRequestLabel.Value = I18N.Get(verb);
        _view.Cancel.Value = Unload;
        _view.Card.Show(player);
        var shortest = ConfigGlobalTable.GetInt("Partner:RequestMessageMinLength");
        _view.UserMessage.Show(
            "", ConfigGlobalTable.GetInt("Partner:CoupleGreetingMessageMaxLength"), shortest, I18N.Get("PARTNER:MSG_WRITE_LETTER"), checksWords: false);
        _view.UserMessage.Input.TakeCursor();
        _view.RingItemDataList.Value = [.. PartnerItemTable.Get()!.GetRings().Select(RowOf)];
        // Runs the click action of the first row, so that a ring, its check mark and its price are
        // set from the start. The list must be assigned before this, because the action goes
        // through all its rows.
        _view.RingItemDataList.Value.Cast<PartnerRingScrollItemData>().FirstOrDefault()?.RingItemData.SelectItem.Value?.Invoke();
        _view.SendRequest.Value = () =>
        {
            var words = _view.UserMessage.Text;
            // Spaces at the ends don't count: with a minimum of 2, " a " has length 1 and is
            // turned down. The words are sent as typed. On acceptance the combined action runs
            // Unload first and then send.
            if (words.Trim().Length < shortest)
                SharedOkMessageBox.Instance.Add(I18N.Format("GIFT:MSG_POPUP_ENTER_2CHAR", shortest));
            else
                Life.Confirm(title, I18N.Get(question), (Action)Unload + (() => send(words)));
        };
    }

    private PartnerRingScrollItemData RowOf(PartnerItemTable.PartnerItemData ring)
    {
        var row = new PartnerRingScrollItemData { ContentsItemId = ring.ItemID };
        var item = ItemTable.GetTableRow(ring.ItemID)!;
        // The price depends on how many of this ring the player owns. It is worked out once, when
        // the row is built, and the click action reuses it.
        var (view, price) = (row.RingItemData, ring.GetPrice(CountOf(ring.ItemID)));
        view.ItemIcon.Value = UIResourceWrapper.LoadItemSprite(item.ID);
        view.ItemName.Value = I18N.Get(item.Name);
        view.ItemDesc.Value = I18N.Get(item.Desc);
        view.ItemEffectDesc.Value = I18N.Format("COMMON:WORD_PARTNER_EXP_COUNT", ring.PartnerExp);
        view.ItemCount.Value = I18N.Format("COMMON:WORD_OWNED_COUNT", CountOf(ring.ItemID));
        view.PriceTypeIcon.Value = ShopUtil.GetMoneyIcon((EMoneyType)ring.MoneyType);
        view.PriceAmount.Value = $"{price}";
        view.SelectItem.Value = () =>
        {
            _selectedRingId = ring.ItemID;
            // Visits all rows, so that the mark of the previous ring goes off as the new one goes
            // on.
            foreach (var other in _view.RingItemDataList.Value!.Cast<PartnerRingScrollItemData>())
                other.RingItemData.ShowCheckMark.Value = other == row;
            // The loop changed the data of the rows; this brings the visible ones up to date.
            _view.RingItemDataList.RefreshVisibleItemViews();
            _view.Price.Show((EMoneyType)ring.MoneyType, price, isForSale: false);
        };
        return row;
    }

    /// <summary>
    /// A lack of diamonds is told with the way to the money shop, where the caller gave one; other
    /// codes get a plain box.
    /// </summary>
    private void OnFailed(ErrorCode code)
    {
        if (code == ErrorCode.EC_SHOP_NOT_ENOUGH_DIAMOND)
            Tell.LackOfGems(openMoneyShop);
        else
            Tell.Box(code);
    }
}

public sealed class ProxyData_Profile_PartnerRequestPopup : ProxyData
{
    public readonly StringField PopupTitle = new(), SendRequestLabel = new();
    public readonly ItemDataListField RingItemDataList = new();
    public readonly ButtonField Cancel = new(), SendRequest = new();
    public PlayerCard Card = null!;
    public PriceTag Price = null!;
    public LimitedTextEditor UserMessage = null!;
}
