/*
 * Takes requests for the shops, checks whether they may open now and opens their screens through
 * lobby.Screens. The routes to the ordinary shop build a StOpenShopData and end in the OpenShop
 * overload that takes one, which checks maintenance. The special sale and the first purchase open
 * screens of their own, after a check for a search or a party.
 */
using Kiv.Client.Widgets;
using Kiv.Tables;
using Kiv.Tables.Economy.Shops;
using Kiv.Tables.Menus;

namespace Kiv.Client.Lobby;

/// <summary>The screen of the special sale.</summary>
public interface ISpecialEventShop
{
    bool IsOnSale { get; }
    string LobbyButtonLabel { get; }

    /// <summary>The id of the current sale; -1 if there is none.</summary>
    long EventId { get; }
}

/// <summary>Opens the shops. Maintenance blocks all of them; a search for a match and a party block those that sell money.</summary>
public sealed class ShopEntrances(GameStageLobby lobby)
{
    public static bool IsShopAvailable => DataManager.Maintenance.IsAvailableContent(MaintenanceContent.MC_SHOP);

    /// <summary>The current special sale; null if there is none.</summary>
    public ISpecialEventShop? SpecialSale => lobby.Screens.Find(ELobbyScreen.kSpecialEventShop) is ISpecialEventShop { IsOnSale: true } sale ? sale : null;

    public static bool IsNew(ISpecialEventShop sale) => !PlayerPreferences.Has(SeenKey(sale));

    public void OpenShop(StOpenShopData openData)
    {
        var areGiftsClosed = openData.ShopMode == EShopMode.kPresentShop && !DataManager.Maintenance.IsAvailableContent(MaintenanceContent.MC_GIFT);
        if (!IsShopAvailable || areGiftsClosed)
            TellOfMaintenance();
        else
            lobby.Screens.OpenAlone(ELobbyScreen.kShop, openData, ELobbyCommandType.kOpenShop);
    }

    /// <summary>
    /// A ShopID of 0 means no row, so the shop opens without a command. With 12, it opens with a
    /// costume preview of row 12.
    /// </summary>
    public void OpenShop(ShopCommandArgs args) => OpenShop(new StOpenShopData(EShopMode.kShop, args.Category, args.SubCategory)
    {
        ItemID = args.ItemID,
        CenterFocusing = args.CenterFocusing,
        Command = args.ShopID == 0 ? null : new BaseShopCommand(EShopCommandType.kPreviewCostume, [args.ShopID]),
    });

    public void OnUIShowShopToBuyGameItem(int itemID)
    {
        // Takes the first row that sells the item. Without a table or such a row, nothing opens
        // and no message appears.
        if (ShopTable.Get()?.LookupByItemID(itemID).FirstOrDefault() is not { } offer)
            return;
        OpenShop(new StOpenShopData(EShopMode.kShop, ShopTableEnums.ECategory.kGameItem)
        {
            ItemID = itemID, ScrollerOffsetRatio = 0.1f, Command = new BaseShopCommand(EShopCommandType.kOpenPurchasePopup, [offer.ID]),
        });
    }

    public void OpenMoneyShop(EMoneyType money = EMoneyType.kDiamond)
    {
        // The tab becomes the SubCategory; diamonds, the default, give 0.
        var tab = money switch { EMoneyType.kVirir => 1, EMoneyType.kCash => 2, _ => 0 };
        // IsBusy comes last because it also shows a message, which would be pointless if there
        // were no shop to open.
        if (lobby.Screens.Has(ELobbyScreen.kShop) && !IsBusy())
            OpenShop(new StOpenShopData(EShopMode.kNewShop, ShopTableEnums.ECategory.kMoney, tab));
    }

    public void OpenSpecialEventShop()
    {
        if (!lobby.IsMyStageEnabled() || !lobby.Screens.Has(ELobbyScreen.kSpecialEventShop) || IsBusy())
            return;
        // Marked before the sale is looked up, so the lobby also refreshes when the sale turns out
        // to be over.
        lobby.MarkAsUpdateLobbyUI();
        if (SpecialSale is not { } sale)
        {
            Tell.Line("EC_GAME_GAME_MODE_NOT_OPEN");
            return;
        }

        // IsNew only asks whether the key exists, so the stored 0 has no meaning of its own.
        PlayerPreferences.Set(SeenKey(sale), 0);
        lobby.Screens.Open(ELobbyScreen.kSpecialEventShop, command: ELobbyCommandType.kOpenSpecialEventShop);
    }

    public void OpenFirstPaidPurcahsePopup()
    {
        if (IsBusy())
            return;
        if (IsShopAvailable)
            lobby.Screens.Open(ELobbyScreen.kFirstPurchase);
        else
            TellOfMaintenance();
    }

    /// <summary>
    /// The id is part of the key, so seeing sale 7 stores special_event_7 and leaves sale 8 new.
    /// </summary>
    private static string SeenKey(ISpecialEventShop sale) => $"special_event_{sale.EventId}";

    private static void TellOfMaintenance() => Tell.Line("COMMON:MSG_INSPECT_CONTENTS", 1.5f);

    /// <summary>
    /// Returns true after telling the player the reason, so callers just stop. If both reasons
    /// apply, the search is the one named.
    /// </summary>
    private bool IsBusy()
    {
        if (!lobby.Matching.IsUnderWay && !lobby.Party.HasFriend)
            return false;
        Tell.Line(lobby.Matching.IsUnderWay ? "CASHSHOP:MSG_CANNOT_ENTER_WHILE_MATCHING" : "CASHSHOP:MSG_CANNOT_ENTER_WHILE_PARTY");
        return true;
    }
}
