using Kiv.Server.Rooms;
using Kiv.Tables.Economy;

namespace Kiv.Server;

/// <summary>The pages into which a player sets his cores. The main one goes with him into matches.</summary>
[Stored("core-lab")]
public sealed class CoreLab
{
    public const int SlotsPerPage = 5;

    /// <summary>Item ids by slot, 0 for an empty one.</summary>
    public List<int[]> Pages { get; set; } = [new int[SlotsPerPage], new int[SlotsPerPage]];

    public int MainPage { get; set; }

    /// <summary>Those on the main page, with their levels.</summary>
    public static List<(int ID, int Level)> CoresOf(Account account)
    {
        var lab = account.Get<CoreLab>();
        return [.. lab.Pages[lab.MainPage].Select(id => (ID: id, Level: account.Inventory.GradeOf(id))).Where(core => core.Level > 0)];
    }

    [Handler]
    private static SCShowCoreLab Show(Call call, CSShowCoreLab request)
    {
        var lab = Opened(call.Me);
        var reply = new SCShowCoreLab { main_core_page = lab.MainPage };
        foreach (var (number, slots) in lab.Pages.Index())
        {
            reply.core_pages.Add(new PbCorePage { page_number = (uint)number });
            reply.core_pages[number].core_slot.AddRange(slots.Select(id => (uint)id));
        }
        reply.core_inven.AddRange(call.Me.Inventory.OfType(EItemType1.kCore)
            .Select(core => new PbCore { core_id = (uint)core.Row.ID, core_level = (uint)core.Holding.Grade, core_count = (uint)core.Holding.Count }));
        return reply;
    }

    [Handler]
    private static SCSelectMainPage Select(Call call, CSSelectMainPage request)
    {
        var lab = Opened(call.Me);
        Refusal.Unless(request.page_number < lab.Pages.Count, EC_INVALID_CORE_PAGE_NUM);
        lab.MainPage = (int)request.page_number;
        return new() { page_number = request.page_number };
    }

    private static CoreLab Opened(Account account)
    {
        Refusal.Unless(account.HasUnlocked(ContentsUnlockTable.EContentType.kContents, (int)EUnlockIdForContents.kCoreLaboratory),
            EC_GAME_GAME_MODE_NOT_AVAILABLE);
        return account.Get<CoreLab>();
    }
}
