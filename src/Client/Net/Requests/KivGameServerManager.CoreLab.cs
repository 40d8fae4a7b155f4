/*
 * Keeps the player's cores, core pages and selected page in the Inventory model in step with the
 * server. SendRequestShowCoreLab loads all of it once, and the other requests then change single
 * entries through StorePage and StoreCore. Those two edit the lists in place and therefore notify
 * the listeners themselves. Setting, unsetting and levelling up a core use Attempt, which splits
 * the answer into a success and a failure callback. The rest use Ask and pass on the whole reply.
 */
using R3;

namespace Kiv.Client.Net;

// The core laboratory: the player's cores, and the pages that hold them.
public sealed partial class KivGameServerManager
{
    private static InventoryData.ServerDataDef Lab => DataManager.Inventory.ServerData;

    /// <param name="onReply">Receives null at once if the client already has the laboratory's data. The fields still notify their
    /// listeners.</param>
    public IDisposable SendRequestShowCoreLab(Action<SCShowCoreLab?>? onReply = null, bool forceUpdate = false)
    {
        var request = new CSShowCoreLab();
        // An empty page list counts as not loaded yet.
        if (forceUpdate || Lab.CorePages.Value.Count == 0)
            return Ask<SCShowCoreLab>(request, onReply, reply => HandleCSSCShowCoreLab(request, reply));
        // The values haven't changed, so the listeners must be notified by hand. The callback then
        // runs before this method returns, so the caller doesn't have the returned object yet.
        Lab.CoreInventory.Renotify();
        Lab.CorePages.Renotify();
        Lab.SelectedCorePage.Renotify();
        onReply.SafeInvoke(null);
        return Disposable.Empty;
    }

    public IDisposable SendRequestSelectMainPage(uint pageId, Action<SCSelectMainPage>? onReply = null) =>
        Ask(new CSSelectMainPage { page_number = pageId }, onReply, reply =>
        {
            if (reply.ShouldSerializepage_number())
                Lab.SelectedCorePage.Value = (int)reply.page_number;
        }, ShowFailure);

    /// <summary>
    /// After a refusal the player sees the error and onFailed gets its code. If the session closes
    /// first, only onFailed runs, with EC_SERVER_ERROR.
    /// </summary>
    public IDisposable SendRequestSetCore(uint coreId, uint slotInPage, Action? onSucceed = null, Action<ErrorCode>? onFailed = null) =>
        Attempt<SCSetCore>(new CSSetCore { core_id = coreId, page_slot = slotInPage }, _ => onSucceed?.Invoke(), onFailed, reply => StorePage(reply.page),
            ShowFailure);

    public IDisposable SendRequestUnsetCore(uint slotInPage, Action? onSucceed = null, Action<ErrorCode>? onFailed = null) =>
        Attempt<SCUnsetCore>(new CSUnsetCore { page_slot = slotInPage }, _ => onSucceed?.Invoke(), onFailed, reply => StorePage(reply.page), ShowFailure);

    public IDisposable SendRequestBuyCorePage(Action<SCBuyCorePage>? onReply = null) => Ask(new CSBuyCorePage(), onReply, reply =>
    {
        if (reply.ShouldSerializeprice_type() && reply.ShouldSerializecur_money())
            UpdateUserMoney(reply.price_type, reply.cur_money);
        // The page is stored before the selection changes, so a listener to the selection can
        // already find the new page. Without main_core_page in the reply, the current selection is
        // assigned again.
        StorePage(reply.page);
        Lab.SelectedCorePage.Value = reply.ShouldSerializemain_core_page() ? reply.main_core_page : Lab.SelectedCorePage;
    });

    public IDisposable SendRequestLevelupCore(uint coreId, Action? onSucceed = null, Action<ErrorCode>? onFailed = null) =>
        Attempt<SCLevelupCore>(new CSLevelupCore { core_id = coreId }, _ => onSucceed?.Invoke(), onFailed, reply =>
        {
            if (reply.ShouldSerializeprice_type() && reply.ShouldSerializecur_money())
                UpdateUserMoney(reply.price_type, reply.cur_money);
            StoreCore(reply.core);
        }, ShowFailure);

    public IDisposable SendRequestGrindCore(CSGrindCore request, Action<SCGrindCore>? onReply = null) => Ask(request, onReply, reply =>
    {
        // The reply has two balances, money and powder, and each needs its own update.
        DataManager.User.UpdateMoney(reply.money_info);
        DataManager.User.UpdateMoney(reply.powder_info);
        StoreCore(reply.core);
    });

    /// <summary>
    /// Replaces both lists as a whole, and only then the selection, so that its listeners look the
    /// page up in the new list. A refusal leaves the loaded data untouched.
    /// </summary>
    public void HandleCSSCShowCoreLab(CSShowCoreLab request, SCShowCoreLab reply)
    {
        if (reply.result != ErrorCode.EC_OK)
            return;
        Lab.CoreInventory.Value = reply.core_inven;
        Lab.CorePages.Value = reply.core_pages;
        if (reply.ShouldSerializemain_core_page())
            Lab.SelectedCorePage.Value = reply.main_core_page;
    }

    /// <summary>Finds the page by its number, because another page may have become the main one since the request.</summary>
    private static void StorePage(PbCorePage? page)
    {
        // A page whose number isn't in the list yet, such as one just bought, is added at the end.
        // Replacing or adding changes the same list object, hence the Renotify, which also runs
        // when the reply has no page.
        if (page != null && !Lab.CorePages.Value.ReplaceFirst(held => held.page_number == page.page_number, page))
            Lab.CorePages.Value.Add(page);
        Lab.CorePages.Renotify();
    }

    /// <summary>Removes a core that has neither a level nor copies left.</summary>
    private static void StoreCore(PbCore? core)
    {
        // Both numbers must be 0. A core with level 3 and no copies is kept and replaced by its
        // new state, while one with level 0 and no copies is removed.
        if (core is { core_count: 0, core_level: 0 })
            Lab.CoreInventory.Value.RemoveAll(held => held.core_id == core.core_id);
        else if (core != null)
            Lab.CoreInventory.Value.ReplaceFirst(held => held.core_id == core.core_id, core);
        Lab.CoreInventory.Renotify();
    }
}
