using Kiv.Client.Net;
using Kiv.Client.Shops;
using Kiv.Client.Ui;
using Kiv.Journeys.Lobby;
using Kiv.Server;
using Kiv.Tables;
using Kiv.Tables.Economy.Shops;
using static Kiv.Client.Ui.UISlotType;

namespace Kiv.Journeys.Shops;

internal static class ShopDriver
{
    public static void EnterRich(this Driver game, Action<Account>? build = null) => game.EnterLobby(13, account =>
    {
        account.Rich();
        build?.Invoke(account);
    });

    public static void OpenShop(this Driver game, string tab)
    {
        game.Until(() => LobbyDriver.TheLobby.IsIdle);
        game.Click("Shop");
        game.See(kShop_Main);
        game.Run(0.5f);
        game.Click($"Shop_Main/{tab}");
        game.Run(0.5f);
    }

    /// <summary>How many of this item the player has on the server, after all pending requests are done.</summary>
    public static long Holds(this Driver game, int itemId)
    {
        game.Until(() => !KivGameServerManager.Instance.IsWaitingReply);
        return game.WithAccount(account => account.Inventory.Count(itemId));
    }

    public static long Holds(this Driver game, EMoneyType money) => game.Holds(money.ToItemID());

    public static ShopTable.ShopData Goods(this Place card) => card.Object.Get<ShopGoodsScrollItem>()!.Data.ShopDescData;

    /// <summary>The items that the figure beside the shop's goods wears.</summary>
    public static IReadOnlyList<int> TriedOn(this Driver game, UISlotType shop = kShop_Main) =>
        KivUIs.Instance.FindProxyBySlotType<ProxyData>(shop)!.Object.Find<ProxyData_ShopPreview>()!.Items;

    public static IEnumerable<int> Worn(this Driver game) =>
        KivUIs.Instance.FindProxyBySlotType<ProxyData>(kShop_Main)!.Object.Find<ProxyData_ShopPreview>()!.Decoration.GetCharacter()!.ItemIdentifiers;

    public static Place Card(this Driver game, string list, Func<ShopTable.ShopData, bool> isWanted) =>
        Enumerable.Range(0, 60).Select(index => game.Row(index, list)).First(card => isWanted(card.Goods()));

    /// <summary>Confirms the topmost message box.</summary>
    public static void Confirm(this Driver game)
    {
        game.Click("Confirm");
        game.Run(0.6f);
    }

    /// <summary>Waits for the message that goods from the test store have arrived, and closes it.</summary>
    public static void Receive(this Driver game)
    {
        game.See("CASHSHOP:MSG_SUCCEED_PAYMENT");
        game.Confirm();
    }

    /// <summary>Clicks through the message boxes and animations after a purchase.</summary>
    public static void Dismiss(this Driver game)
    {
        for (var turn = 0; turn < 8; turn++)
        {
            game.Run(1.5f);
            if (game.IsShown("ReceiveSuccessPopup/OkButton"))
                game.Click("ReceiveSuccessPopup/OkButton");
            else if (game.IsShown(kGlobal_OkMessageBox))
                game.Confirm();
            else if (game.IsShown(kGlobal_OkCancelMessageBox))
                game.Click("OkCancelMessageBox/Cancel");
            else
                return;
        }
    }
}
