/*
 * Simulates months of visits and checks that the free and paid offers keep working over that time.
 * Only one match is really played; Note stores its MatchEnded in the Outcomes service, and the
 * test raises that same event again for the later matches, which keeps a long run short. Each
 * visit replays matches, claims rewards, draws, buys and then checks the stock of pet food, before
 * the clock moves on to the next one.
 */
using Kiv.Tables.Characters;
using Kiv.Tables.Economy.Quests;
using Kiv.Tables.Economy.Shops;
using static Kiv.Protocol.TimedEventType;

namespace Kiv.Server.Tests;

/// <summary>
/// A player visits at about the same hour, plays three matches each time, claims what there is, and buys every offer that they can pay.
/// </summary>
public sealed class EconomyTests : ServerTest
{
    private const int Bounty = 2201, MatchesAVisit = 3, Pim = 1;

    /// <summary>
    /// The fixed seed gives the same visiting hours on each run, so a failure can be repeated.
    /// </summary>
    private readonly Random _dice = new(1);

    [Theory]
    [InlineData(1, 120)]
    [InlineData(7, 364)]
    [InlineData(1, 1000, Explicit = true)]
    public void Each_visit_finds_free_draws_each_lucky_sale_has_goods_and_pet_food_keeps_its_room(int daysBetween, int days)
    {
        World.Server.Options.HoldsEvents = true;
        var ann = World.AddPlayer("Ann", account =>
        {
            account.AtLevel(10).InClub().With(Pets.Food, 20).Inventory.Edit(PetTable.GetTableRow(Pim)!.PieceId).Grade = 1;
            account.Get<Loadout>().Pet = Pim;
        });
        World.Server.Run(call => call.Raise(new MatchFound(Bounty, [new(ann.OpenId, 0)], 0)));
        Play(ann, new(Type: 1, Time: 0, Level: 3));
        // Single must come before the replays, since Note adds an entry for each event raised.
        // After a day of three replays the list would hold four and Single would throw.
        var (match, sales) = (World.Server.Service<Outcomes>().Single(), 0);
        for (var day = 0; day < days; day += daysBetween)
        {
            // The upper bound is exclusive, so a visit is from 60 minutes early to 59 minutes
            // late. The end of the loop subtracts the delay again, which stops the hours from
            // drifting: 30 minutes late is followed by a step of 23 and a half hours.
            var delay = TimeSpan.FromMinutes(_dice.Next(-60, 60));
            World.MoveClock(delay);
            for (var played = 0; played < MatchesAVisit; played++)
                World.Server.Run(call => call.Raise(match));
            // This progress must be reported before Claim, which asks for each quest's reward only
            // once per visit.
            With(ann, static account =>
            {
                account.Report(EQuestType.kKillEnemy, 12);
                account.Report(EQuestType.kWinningMatch, 2);
                return account;
            });
            Claim(ann);
            foreach (var machine in GachaTable.Get()!.Rows.Where(row => row.FreeInterval > 0))
                Assert.True(ann.Succeed<SCDrawShopGacha>(new CSDrawShopGacha { gacha_type = (ShopGachaType)machine.ID }).last_free_core_updated_ts > 0);
            // Ask accepts a refusal where Succeed would not, so an offer that the player can't pay
            // doesn't fail the test.
            foreach (var slot in ann.Succeed<SCDailyShopInfo>(new CSDailyShopInfo()).infos)
                ann.Ask<SCDailyShopBuy>(new CSDailyShopBuy { slot = slot.slot });

            var sale = ann.Succeed<SCShowEventShop>(new CSShowEventShop()).data;
            // A discount of zero marks a sale whose rate has not been drawn yet. Drawing it below
            // keeps later visits from counting the same sale again.
            if (sale.discount == 0)
            {
                sales++;
                var items = sale.products.ConvertAll(product => ShopTable.GetTableRow(product.shop_id)!.ItemID);
                Assert.Equal(8, With(ann, account => items.Count(item => account.Inventory.CanHold(item, 1))));
                ann.Succeed<SCDrawDiscountRate>(new CSDrawDiscountRate { is_first = true });
            }
            foreach (var product in sale.products)
                ann.Ask<SCBuyEventShop>(new CSBuyEventShop { shop_id = product.shop_id });
            // Food must neither run out nor pile up beyond 900, whatever the visits use, win and
            // buy.
            Assert.InRange(With(ann, static account => account.Inventory.Count(Pets.Food)), 1, 900);
            ann.Inbox.Clear();
            World.MoveClock(TimeSpan.FromDays(daysBetween) - delay);
        }
        // One new sale a week: 120 days allow 17 or 18. With 364 days in steps of seven there are
        // 52 visits, so each one must find a new sale.
        Assert.InRange(sales, days / 7, days / 7 + 1);
    }

    [Listener]
    private static void Note(Call call, MatchEnded end) => call.Server.Service<Outcomes>().Add(end);

    /// <summary>
    /// Rewards that aren't due are simply refused here. ClaimEvents gets a new empty set each time,
    /// so it can't notice a reward that repeats on another visit.
    /// </summary>
    private static void Claim(ProtocolClient player)
    {
        foreach (var quest in player.Succeed<SCShowQuest>(new CSShowQuest()).daily_quest.daily_quests)
            player.Ask<SCGetQuestReward>(new CSGetQuestReward { quest_id = quest.quest_id });
        foreach (var type in (TimedEventType[])[TET_ATTEND_CUMULATIVE, TET_ATTEND_CONSECUTIVE, TET_HOTTIME_QUEST])
            DailyPlayerTests.ClaimEvents(player, type, []);
        player.Ask<SCClubAttendance>(new CSClubAttendance());
        player.Ask<SCGetTimeReward>(new CSGetTimeReward());
        // The request in the condition does the work: each box is opened until the server refuses,
        // hence the empty body.
        foreach (var box in player.Succeed<SCShowBoxCenter>(new CSShowBoxCenter()).box_slot)
            while (player.Ask<SCOpenBox>(new CSOpenBox { box_slot_id = box.box_slot_id }).result == EC_OK)
            {
            }
    }

    private sealed class Outcomes : List<MatchEnded>;
}
