/*
 * Fills and shows one reusable popup for locked content. ContentsLockProcess is the gate that
 * callers use before opening a feature, and it goes on to ShowContentsLockPopup only if the
 * content is locked. ShowCharacterLockPopup is the separate path for characters and leads to the
 * piece shop. Both Show methods first call Reset, which clears what the last use left in the
 * shared view, then switch on the parts they need, and call Show last.
 */
using Kiv.Engine.Drawing;
using Kiv.Tables;
using Kiv.Tables.Characters;
using Kiv.Tables.Economy;
using static Kiv.Tables.Economy.ContentsUnlockTable;

namespace Kiv.Client.Widgets;

/// <summary>Explains that a feature, mode, skill or character is still locked, and how the player can unlock it.</summary>
public sealed class PopupImplLockedContent() : PopupImpl<AllowBackBtn>(UISlotType.kGlobal_ContentLockedPopup)
{
    public static PopupImplLockedContent Instance => Singleton<PopupImplLockedContent>.Instance;

    private ProxyData_ContentLockedPopup View => KivUIs.Instance.GetProxyBySlotType<ProxyData_ContentLockedPopup>(SlotType)!;

    /// <summary>Call this before opening a feature. If the feature is locked, it shows the popup and returns true.</summary>
    /// <param name="forceOffAction">Runs when the player wants to buy the content, if it has a price.</param>
    public bool ContentsLockProcess(EContentType type, int id, Action<EContentType, int>? forceOffAction = null)
    {
        // False means that the caller may go on. The popup isn't touched in that case.
        if (GetDefault().IsUnlock(type, id))
            return false;
        ShowContentsLockPopup(type, id, forceOffAction);
        return true;
    }

    /// <inheritdoc cref="ContentsLockProcess(EContentType, int, Action{EContentType, int})"/>
    public bool ContentsLockProcess(EUnlockIdForContents feature) => ContentsLockProcess(EContentType.kContents, (int)feature);

    public void ShowContentsLockPopup(EContentType type, int id, Action<EContentType, int>? forceOffAction = null)
    {
        var view = Reset("OPEN:WORD_LOCK");
        // Without an unlock row, or with a Condition of 0, the popup still opens, but with only
        // its title and the OK button.
        if (ContentsUnlockTable.GetDefault().GetContentsUnlock(type, id) is { Condition: not 0 } content)
        {
            view.ActiveContentsLayer.Value = true;
            view.HolderContentsIcon.ClearedIcon().SetContent(type, id, JOVResources.Load<Sprite>(content.Spritepath));
            view.ContentName.Value = I18N.Get(content.Name);
            view.Description.Value = I18N.Get(content.ContentsDescrption);
            // Only a level condition gets a message, with the needed level taken from Value. Other
            // conditions rely on the description.
            view.Message.Value = content.Condition == (int)EConditionType.kLevel ? I18N.Format("OPEN:MSG_NOT_ENOUGH_LEVEL", content.Value) : "";
            // A MoneyType of 0 means that the content has no price, so the OK button stays.
            if (content.MoneyType != 0)
                OfferPurchase(view, (EMoneyType)content.MoneyType, content.Price, () => forceOffAction?.Invoke(type, id));
        }
        Show();
    }

    /// <summary>If the player can already acquire the character, this offers to do so instead.</summary>
    /// <param name="goPieceShop">Receives the id of the character's piece.</param>
    public void ShowCharacterLockPopup(int characterID, Action? unlockCallback, Action<int>? goPieceShop)
    {
        // Both the player's data and the table row are needed. If either is missing, nothing opens
        // and no callback runs.
        if (DataManager.Characters.GetCharacterInfo(characterID) is not { } info || CharacterTable.GetTableRow(characterID) is not { } row)
            return;
        if (info.IsAcquirable)
        {
            // This is the only path that runs unlockCallback. The locked popup is neither reset
            // nor shown.
            new AcquireCharacterPopup().Open(info, _ => unlockCallback?.Invoke());
            return;
        }
        var view = Reset("CHARCTER:WORD_CHARACTER_LOCKED");
        view.ContentName.Value = I18N.Get(row.DispName);
        view.Message.Value = I18N.Get(row.Desc);
        view.ActiveCharacterLayer.Value = true;
        // Reset turned the OK button on. Here the piece shop's buttons take its place.
        view.ActiveConfirmButton.Value = false;
        view.ActivePieceShopButtonGroup.Value = true;
        var description = view.HolderCharacterDesc.GetProxyData<ProxyData_CharacterDescription>()!;
        CharacterPopupHelper.SetCharacterStat(description, info, row, isNextGrade: false);
        // Set after SetCharacterStat, so that this value is final whatever the helper wrote.
        description.CharacterGradeActive.Value = false;
        CharacterPopupHelper.SetCharacterPieceInfo(view.HolderPieceInfo.GetProxyData<ProxyData_PieceInfo>()!, info);
        // Without a callback there is no shop to go to, so the button is disabled.
        view.PieceShopButton.Enable = goPieceShop != null;
        view.PieceShopButton.Value = () =>
        {
            // The popup is hidden before the callback, so hiding can't undo anything that the
            // callback opens.
            Hide();
            goPieceShop?.Invoke(info.PieceId);
        };
        Show();
    }

    /// <summary>Only hides the popup. Its slot stays loaded, because the popup is reused.</summary>
    public override void Unload() => Hide();

    /// <summary>
    /// Restores the defaults: no layer, no message, no purchase or piece shop buttons, and an OK
    /// button that closes the popup. A part that only some cases switch on must be switched off
    /// here, or it would still be visible the next time.
    /// </summary>
    private ProxyData_ContentLockedPopup Reset(string titleKey)
    {
        var view = View;
        view.TitleLabel.Value = I18N.Get(titleKey);
        view.Confirm.Value = I18N.Get("COMMON:WORD_OK");
        view.Message.Value = "";
        view.ActiveCharacterLayer.Value = view.ActiveContentsLayer.Value = view.ActiveCharacterStat.Value = false;
        view.ActiveConfirmButton.Value = true;
        view.ActivePurchaseButtonGroup.Value = false;
        view.ActivePieceShopButtonGroup.Value = false;
        view.ConfirmButton.Value = view.CloseButton.Value = Hide;
        return view;
    }

    /// <summary>
    /// Swaps the OK button for the purchase buttons. It must run after Reset, which does the
    /// opposite.
    /// </summary>
    private void OfferPurchase(ProxyData_ContentLockedPopup view, EMoneyType money, int price, Action buy)
    {
        (view.ActiveConfirmButton.Value, view.ActivePurchaseButtonGroup.Value) = (false, true);
        view.MoneyIcon.Value = UIResourceWrapper.LoadCommonSprite(money.ToItemID());
        // Groups the digits by the player's culture, such as 12,000 for 12000. This format gives
        // an empty text for 0.
        view.MoneyLabel.Value = price.ToString("#,###", I18N.Culture);
        // Having exactly the price is enough. The balance is read once, when the popup is filled,
        // and isn't followed while it is open.
        view.PurchaseButton.Enable = DataTableWrapper.GetMoneyQuantity(money) >= price;
        view.PurchaseButton.Value = () =>
        {
            // The callback runs while the popup is still open. It returns nothing, so the popup
            // closes whether or not the purchase went through.
            buy();
            Hide();
        };
    }
}

/// <summary>
/// State of the popup for locked content. ActiveContentsLayer and ActiveCharacterLayer choose
/// between its two views: Reset turns both off, and each Show method turns on only its own.
/// </summary>
public sealed class ProxyData_ContentLockedPopup : ProxyData
{
    public readonly StringField Message = new(), ContentName = new(), Description = new(), TitleLabel = new(), MoneyLabel = new(), Confirm = new(),
        SpeedString = new(), PowerString = new(), BalloonString = new();
    public readonly BoolField ActiveCharacterStat = new(), ActiveConfirmButton = new(), ActivePurchaseButtonGroup = new(), ActivePieceShopButtonGroup = new(),
        ActiveCharacterLayer = new(), ActiveContentsLayer = new();
    public readonly GameControlHolderField HolderCharacterDesc = new(), HolderPieceInfo = new(), HolderContentsIcon = new();
    public readonly SpriteField MoneyIcon = new();
    public readonly ButtonField ConfirmButton = new(), CloseButton = new(), PurchaseButton = new(), PieceShopButton = new();
}
