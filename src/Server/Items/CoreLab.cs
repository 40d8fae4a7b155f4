/*
 * Stores the pages of cores that an account has arranged, and handles showing, selecting, filling
 * and buying pages as well as levelling and grinding cores. Each request first passes through
 * Opened, which refuses accounts that haven't unlocked the laboratory. Pages hold only item ids,
 * while levels and counts stay in the inventory and are looked up when needed, so a level-up
 * changes no page. Put writes to the main page alone, so a player has to select another page
 * before changing it.
 */
using Kiv.Tables.Economy;
using Kiv.Tables.Economy.Growth;

namespace Kiv.Server;

/// <summary>The pages into which a player puts cores. Only the main page counts in matches.</summary>
[Stored("core-lab")]
public sealed class CoreLab
{
    public const int SlotsPerPage = 5;

    /// <summary>The item ids of each page by slot, with 0 for an empty slot.</summary>
    public List<int[]> Pages { get; set; } = [new int[SlotsPerPage], new int[SlotsPerPage]];

    /// <summary>
    /// An index from 0 that must stay below the number of pages, since CoresOf and Put use it
    /// unchecked.
    /// </summary>
    public int MainPage { get; set; }

    /// <summary>The cores on the main page, with their levels.</summary>
    public static List<(int ID, int Level)> CoresOf(Account account)
    {
        var lab = account.Get<CoreLab>();
        // The filter on the level also drops empty slots, because id 0 has no grade. Five slots
        // with two levelled cores give a list of two.
        return [.. lab.Pages[lab.MainPage].Select(id => (ID: id, Level: account.Inventory.GradeOf(id))).Where(core => core.Level > 0)];
    }

    [Handler]
    private static SCShowCoreLab Show(Call call, CSShowCoreLab request)
    {
        var lab = Opened(call.Me);
        var reply = new SCShowCoreLab { main_core_page = lab.MainPage };
        reply.core_pages.AddRange(Enumerable.Range(0, lab.Pages.Count).Select(lab.DescribePage));
        reply.core_inven.AddRange(call.Me.Inventory.OfType(EItemType1.kCore).Select(core => Describe(call.Me, core.Row.ID)));
        return reply;
    }

    [Handler]
    private static SCSelectMainPage Select(Call call, CSSelectMainPage request)
    {
        var lab = Opened(call.Me);
        // Pages count from 0: with two pages, 0 and 1 pass and 2 is refused.
        Refusal.Unless(request.page_number < lab.Pages.Count, EC_INVALID_CORE_PAGE_NUM);
        lab.MainPage = (int)request.page_number;
        return new() { page_number = request.page_number };
    }

    [Handler]
    private static SCSetCore Set(Call call, CSSetCore request)
    {
        var (lab, id) = (Opened(call.Me), (int)request.core_id);
        // Having copies isn't enough. The core needs at least grade 1, which Raise gives.
        Refusal.Unless(call.Me.Inventory.GradeOf(PlanOf(request.core_id).PieceId) > 0, EC_NOT_EXIST_CORE);
        // Looks at the main page only, so one core may lie on several pages. Putting a core into
        // the slot where it already lies is refused too.
        Refusal.If(lab.Pages[lab.MainPage].Contains(id), EC_OVERLAP_CORE);
        return new() { page = lab.Put(call.Me, request.page_slot, id) };
    }

    [Handler]
    private static SCUnsetCore Unset(Call call, CSUnsetCore request) => new() { page = Opened(call.Me).Put(call.Me, request.page_slot, 0) };

    [Handler]
    private static SCBuyCorePage Buy(Call call, CSBuyCorePage request)
    {
        var lab = Opened(call.Me);
        // The row's key is the number of the page to buy, counted from 1: an account with two
        // pages looks up row 3. A missing row marks the limit, and is found before any money is
        // taken.
        var offer = ConfigPriceCorePageTable.GetTableRow(lab.Pages.Count + 1) ?? throw new Refusal(EC_OVER_CORE_PAGE);
        var money = call.Me.Inventory.Charge((EMoneyType)offer.MoneyType, offer.Price);
        // The count before the page is added is the new page's index: with two pages it is 2. The
        // new page becomes the main page at once.
        lab.MainPage = lab.Pages.Count;
        lab.Pages.Add(new int[SlotsPerPage]);
        return new()
        {
            page = lab.DescribePage(lab.MainPage), main_core_page = lab.MainPage, price_type = money.type, cur_money = money.count, money_delta = money.delta,
        };
    }

    [Handler]
    private static SCLevelupCore LevelUp(Call call, CSLevelupCore request)
    {
        // Called only for its refusal; the pages themselves aren't needed here.
        Opened(call.Me);
        var money = call.Me.Raise(PlanOf(request.core_id), EC_CORE_ALREADY_MAX_LEVEL, EC_NOT_ENOUGH_CORE_COUNT);
        return new() { core = Describe(call.Me, (int)request.core_id), price_type = money.type, cur_money = money.count, money_delta = money.delta };
    }

    [Handler]
    private static SCGrindCore Grind(Call call, CSGrindCore request)
    {
        Opened(call.Me);
        var (money, dust) = call.Me.Grind(PlanOf(request.core_id), request.count, EC_NOT_ENOUGH_CORE_COUNT);
        // Grinding lowers the count but not the grade, so a core on a page stays there with its
        // level, even when no copies are left.
        return new() { core = Describe(call.Me, (int)request.core_id), money_info = money, powder_info = dust };
    }

    /// <summary>
    /// Fills a slot of the main page, or empties it if the id is 0. Emptying needs an unlocked slot
    /// as well.
    /// </summary>
    private PbCorePage Put(Account account, uint slot, int coreId)
    {
        // The range is checked first, so the sum stays within five ids in a row: slot 2 asks for
        // kCoreSlot1 + 2.
        Refusal.Unless(slot < SlotsPerPage && account.HasUnlocked(ContentsUnlockTable.EContentType.kContents, (int)EUnlockIdForContents.kCoreSlot1 + (int)slot),
            EC_INVALID_PAGE_SLOT);
        Pages[MainPage][slot] = coreId;
        return DescribePage(MainPage);
    }

    private PbCorePage DescribePage(int number)
    {
        var page = new PbCorePage { page_number = (uint)number };
        page.core_slot.AddRange(Pages[number].Select(id => (uint)id));
        return page;
    }

    private static PbCore Describe(Account account, int id) =>
        new() { core_id = (uint)id, core_level = (uint)account.Inventory.GradeOf(id), core_count = (uint)account.Inventory.Count(id) };

    private static GrowthPlan PlanOf(uint coreId) => GrowthPlan.OfCore((int)coreId) ?? throw new Refusal(EC_INVALID_CORE_DATA);

    private static CoreLab Opened(Account account)
    {
        Refusal.Unless(account.HasUnlocked(ContentsUnlockTable.EContentType.kContents, (int)EUnlockIdForContents.kCoreLaboratory),
            EC_GAME_GAME_MODE_NOT_AVAILABLE);
        return account.Get<CoreLab>();
    }
}
