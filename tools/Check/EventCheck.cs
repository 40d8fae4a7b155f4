/*
 * Checks the tables for quests, events, unlocks, promotions and the treasure island against each
 * other and against names that the client code defines. Run passes the rows of several tables to
 * LookAtLinks, each with a function that picks their links, and event patterns take the way
 * through LookAtPattern to filter theirs first. Visits, settings and the island follow. Nothing is
 * kept between the steps except the findings, but the tables must be loaded before Run.
 */
using Kiv.Client.Events;
using Kiv.Client.Platform;
using Kiv.Client.Stages;
using Kiv.Common;
using Kiv.Protocol;
using Kiv.Tables;
using Kiv.Tables.Economy;
using Kiv.Tables.Economy.Events;
using Kiv.Tables.Economy.Growth;
using Kiv.Tables.Economy.Quests;
using Kiv.Tables.Economy.Rankings;
using Kiv.Tables.Economy.Rewards;
using Kiv.Tables.Economy.Shops;
using Kiv.Tables.Items;
using Kiv.Tables.Menus;

namespace Kiv.Check;

/// <summary>
/// Checks quests and events: links must name existing commands and sets, visits must name existing screens, and
/// all ways on the island must lead to its goal. Gold keys must lead to lands that the player reaches without a shortcut.
/// </summary>
internal static class EventCheck
{
    [Check("events")]
    public static void Run(Findings findings)
    {
        LookAtLinks(findings, QuestsTable.Get()!, QuestsTable.Get()!.Rows, row => [row.QuickLink]);
        LookAtLinks(findings, GrowthGuideVirirTable.Get()!, GrowthGuideVirirTable.Get()!.Rows, row => [row.QuickLink]);
        // The SubID is joined to the link so that it is read as the number of the command: with
        // SubID 3, the link ends in ":3".
        LookAtLinks(findings, SeasonEventTable.Get()!, SeasonEventTable.Get()!.Rows, row => [row.SubID == 0 ? row.QuickLink : $"{row.QuickLink}:{row.SubID}"]);
        foreach (var row in EventPatternTable.Get()!.Rows)
            LookAtPattern(findings, EventPatternTable.Get()!, row);
        LookAtLinks(findings, ContentsUnlockTable.Get()!, ContentsUnlockTable.Get()!.Rows, row => [row.QuickLink]);
        foreach (var row in ContentsUnlockTable.Get()!.Rows.Where(row => row.MoneyType != 0))
            findings.Add(ContentsUnlockTable.Get()!, row, $"{row.Name} has a price, but nothing can be unlocked for money");
        LookAtLinks(findings, PromotionPageTable.Get()!, PromotionPageTable.Get()!.Rows, row => [row.Link]);
        LookAtVisits(findings);
        LookAtSettings(findings);
        var island = TreasureIslandMapTable.Get()!;
        // The number of lands is enough as a limit, since a way that visits more steps than there
        // are lands has come to one of them twice.
        foreach (var land in island.Rows.Where(land => !LeadsToGoal(land.ID, island.Rows.Count)))
            findings.Add(island, land, $"from land {land.ID}, Next never leads to {TreasureIslandWorld.LAND_ID_START}");
        var (ring, cards) = (new HashSet<int>(), TreasureIslandGoldKeyTable.Get()!);
        // Follows Next from the start and collects the lands until one comes up a second time,
        // when Add returns false. If the start leads to 5, 5 to 9 and 9 back to the start, the
        // ring holds these three. A land reached only by another way is not in it.
        for (var land = TreasureIslandWorld.LAND_ID_START; ring.Add(land);)
            land = TreasureIslandMapTable.GetTableRow(land)?.Next ?? 0;
        // Value is a land only for cards of the type GKT_MOVETO, so other cards must not be
        // compared with the ring.
        foreach (var card in cards.Rows.Where(card => card.RewardType == (int)GoldKeyType.GKT_MOVETO && !ring.Contains(card.Value)))
            findings.Add(cards, card, $"gold key {card.ID} leads to land {card.Value}, which is on no way without a shortcut");
    }

    /// <summary>
    /// The rows are passed apart from the table so that a caller can check a single one. Empty
    /// links are allowed and skipped.
    /// </summary>
    private static void LookAtLinks<TRow>(Findings findings, TableDataBase table, IEnumerable<TRow> rows, Func<TRow, IEnumerable<string>> linksOf)
        where TRow : class
    {
        foreach (var row in rows)
        {
            foreach (var link in linksOf(row).Where(static link => link != ""))
            {
                if (!LobbyCommandUtility.TryReadLink(link, out var command, out var number))
                    findings.Add(table, row, $"the link {link} names no lobby command");
                else if (command == ELobbyCommandType.kOpenShop && number != 0 && ShopTable.GetTableRow(number)
                    is not { IsOnSale: true, IsRecommend: true, Category: (int)ShopTableEnums.ECategory.kSet })
                    findings.Add(table, row, $"the link {link} leads to no recommended set of the shop");
            }
        }
    }

    /// <summary>
    /// Web addresses are dropped before the links are checked as lobby commands. So are links to a
    /// tab, provided that this row and the target are both tabs, which means no notice and no
    /// window. Any other link to a tab stays in the list and must pass as a command.
    /// </summary>
    private static void LookAtPattern(Findings findings, EventPatternTable table, EventPatternTable.EventPatternData row)
    {
        // A link may also lead to another tab, but only from a tab.
        LookAtLinks(findings, table, [row], row => row.Links.Where(link => Web.ParseAddress(link) == null && !(row is { IsNotice: false, Window: "" }
            && EventPatternTable.TabOf(link) is { } tab && table.GetRow(tab) is { IsNotice: false, Window: "" })));
        if (row.Window is not ("" or EventPatternTable.LoginWindow or EventPatternTable.LobbyWindow))
            findings.Add(table, row, $"event {row.ID}: there is no window {row.Window}");
        if (row.Type == (int)TimedEventType.TET_HOTTIME_BOOST && row.MinLevel + row.MaxLevel > 0)
            findings.Add(table, row, $"event {row.ID}: a boost of pay holds for every level");
    }

    private static void LookAtVisits(Findings findings)
    {
        // Screens are known by the class names of the stages, so renaming such a class also means
        // changing StageImplName in the table.
        var screens = ReflectionHelper.GetSubclassTypeList<StageImpl>().Select(type => type.Name).ToHashSet();
        var (visits, quests) = (QuestConditionUITypesTable.Get()!, QuestsTable.Get()!);
        foreach (var visit in visits.Rows.Where(visit => !screens.Contains(visit.StageImplName)))
            findings.Add(visits, visit, $"there is no screen {visit.StageImplName}");
        // Cond1 is the key of a visit only for quests of the type kVisitUI, hence the test of the
        // type comes first.
        foreach (var quest in quests.Rows.Where(quest => quest.Type == (int)EQuestType.kVisitUI && visits.GetRow(quest.Cond1) == null))
            findings.Add(quests, quest, $"quest {quest.ID} asks for visit {quest.Cond1}, which has no row");
    }

    /// <summary>Settings with which the lucky sale or the free coins would fail for everybody.</summary>
    private static void LookAtSettings(Findings findings)
    {
        var (sale, reward) = (ConfigEventShopTable.Get()!, ConfigTimeRewardTable.Get()!);
        // These names are looked up as keys, so renaming a setting in the game means renaming it
        // here too.
        NeedRows(sale, "Days", "Products", "ProductCount", "Rates", "Weights", "MaxPurchaseCount", "RedrawPriceType", "RedrawPrice");
        NeedRows(reward, "MostHours", "VirirPerHour", "HoursPerItem", "ItemID");
        // Every part between commas must parse: "10,20" passes, but "10,,20", "10,x" and an empty
        // text are reported.
        foreach (var row in sale.Rows.Where(static row => row.ID is "Products" or "Rates" or "Weights"
            && !Array.TrueForAll(row.StringValue.Split(','), static number => int.TryParse(number, out _))))
            findings.Add(sale, row, $"{row.ID} can have only whole numbers with commas between them");
        // Rates and Weights belong together by position. Three rates with two weights are
        // reported, and so are weights without a row of Rates, because null differs from any
        // length. Missing weights are left to NeedRows.
        if (sale.GetRow("Weights") is { } weights && sale.GetRow("Rates")?.StringValue.Split(',').Length != weights.StringValue.Split(',').Length)
            findings.Add(sale, weights, "Weights needs a number for each of the Rates");
        foreach (var row in sale.Rows.Where(static row => row is { ID: "Days", IntValue: < 1 }))
            findings.Add(sale, row, "a sale lasts at least one day");
        foreach (var row in reward.Rows.Where(static row => row is { ID: "HoursPerItem", IntValue: < 1 }))
            findings.Add(reward, row, "HoursPerItem must be at least 1");
        foreach (var row in reward.Rows.Where(static row => row.ID == "ItemID" && ItemTable.GetTableRow(row.IntValue) == null))
            findings.Add(reward, row, $"there is no item {row.IntValue}");

        // A missing row has no line, so the finding goes to the start of the table's file.
        void NeedRows(TableDataBase table, params string[] names)
        {
            foreach (var name in names.Where(name => !table.HasKey(name)))
                findings.Add(table.GetLocalDataPath(), 1, $"there is no row {name}, which the game needs");
        }
    }

    /// <summary>
    /// Each call follows Next once and uses up one step, so a loop that misses the start ends with
    /// false instead of running forever. With three lands and 7 leading to 8 and 8 to itself, the
    /// steps go 3, 2, 1, 0. The start is held to the same rule: its own way must lead back to it. A
    /// land without a row also gives false.
    /// </summary>
    private static bool LeadsToGoal(int land, int steps) => steps > 0 && TreasureIslandMapTable.GetTableRow(land) is { } row
        && (row.Next == TreasureIslandWorld.LAND_ID_START || LeadsToGoal(row.Next, steps - 1));
}
