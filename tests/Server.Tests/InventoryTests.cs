/*
 * Tests the inventory: what a grant adds and reports, which charges are refused, which deeds
 * spending and earning raise, and how timed items run out. Most tests call Inventory directly on
 * the account through With, and the test of the timed hat also looks at what the client is told.
 * The listener and the stored Tally at the end add up the deeds in the account, where a test can
 * read them.
 */
using Kiv.Tables.Economy.Quests;

namespace Kiv.Server.Tests;

public sealed class InventoryTests : ServerTest
{
    private const int Hat = 120001, Megaphone = 5000001, Experience = 1004, Gems = 1009, FreeGems = 1010;

    [Fact]
    public void Grants_tell_totals_give_what_fits_and_raise_the_level()
    {
        var ann = World.AddPlayer("Ann");
        (int Item, long Count, int Id, int Total, int Delta)[] cases =
        [
            (Coins, 20, Coins, 520, 20), (FreeGems, 5, Gems, 35, 5), (Megaphone, 990, Megaphone, 990, 990), (Megaphone, long.MaxValue, Megaphone, 999, 9),
            (Pets.Food, 990, Pets.Food, 990, 990), (Pets.Food, 10, Coins, 620, 100),
        ];
        // The cases build on each other in one account. Coins go from 500 to 520, and free gems
        // are reported under Gems. Of the second grant of megaphones only 9 fit below 999,
        // although long.MaxValue were offered. Ten more Food no longer fit and become 100 coins,
        // which makes 620.
        foreach (var (item, count, id, total, delta) in cases)
        {
            var added = With(ann, one => one.Inventory.Grant(item, count)).item;
            Assert.Equal((id, total, delta, false), (added.item_id, added.item_count, added.count_delta, added.ShouldSerializeexpires()));
        }
        // The grants above have filled the stock to 999, so not even one more fits.
        Assert.False(With(ann, one => one.Inventory.CanHold(Megaphone, 1)));
        // Adding this to the 620 coins would overflow a long, and the answer must still be no.
        Assert.False(With(ann, one => one.Inventory.CanHold(Coins, long.MaxValue)));

        var grown = With(ann, one => one.Inventory.Grant(Experience, 150));
        // 150 experience lift a new player from level 1 to 3, which is two levels at once.
        Assert.Equal((3, 2, 3), (grown.user_level, grown.level_delta, With(ann, one => one.Profile.Level)));
    }

    /// <summary>
    /// A new account has 500 coins, so 501 is one too many. 1L &lt;&lt; 32 would become 0 if it
    /// were cut to an int, and the purchase would be free. A negative price would hand out money,
    /// and kNone is nothing to pay with.
    /// </summary>
    [Theory]
    [InlineData(EMoneyType.kVirir, 501, EC_SHOP_NOT_ENOUGH_VIRIR)]
    [InlineData(EMoneyType.kFreeDiamond, 1L << 32, EC_SHOP_NOT_ENOUGH_DIAMOND)]
    [InlineData(EMoneyType.kVirir, -1, EC_WRONG_ARGUMENT)]
    [InlineData(EMoneyType.kNone, 1, EC_ITEM_INVALID)]
    public void A_charge_that_cannot_be_paid_is_refused(EMoneyType money, long price, ErrorCode code) =>
        Assert.Equal(code, Assert.Throws<Refusal>(() => With(World.AddPlayer("Ann"), one => one.Inventory.Charge(money, price))).Code);

    [Fact]
    public void Spending_and_earning_are_deeds()
    {
        var ann = World.AddPlayer("Ann", one => one.With(Coins, 7));
        var paid = With(ann, one => one.Inventory.Charge(EMoneyType.kDiamond, 30));

        // The price takes all 30 gems of a new account, so none are left.
        Assert.Equal((ShopPriceType.SPT_DIAMOND, 0, -30), (paid.type, paid.count, paid.delta));
        // Only the seven granted coins are counted. The 500 that each account begins with are no
        // deed.
        Assert.Equal(new() { [EQuestType.kAcquisitionVirir] = 7, [EQuestType.kUseJewel] = 30 }, With(ann, one => one.Get<Tally>().Deeds));
    }

    [Fact]
    public void A_timed_hat_is_extended_runs_out_once_and_never_shortens_one_for_good()
    {
        // Two grants of 60 minutes add up to 120, which are the 7200 seconds checked below. The
        // hat is also put on character 1, to show later that it is taken off.
        var ann = World.AddPlayer("Ann", one => one.With(Hat, 60).With(Hat, 60).Get<Loadout>().Outfits[1] = new() { Worn = { [SlotType.ST_HAT] = Hat } });
        Assert.Equal(ann.User.register_ts + 7200, ann.User.current_character.item_hat.expires);
        Assert.Equal([1], Assert.Single(ann.User.inven).equipped_char_id);

        World.MoveClock(TimeSpan.FromHours(2));
        // The first list after the end reports the hat with a count of 0. The second one below no
        // longer mentions it.
        Assert.Equal(0, Assert.Single(ann.Succeed<SCInventoryList>(new CSInventoryList()).expired_list).item.item_count);
        Assert.Null(ann.Login(ann.OpenId).current_character.item_hat);
        Assert.Empty(ann.Succeed<SCInventoryList>(new CSInventoryList()).expired_list);

        // The hat is first timed and then owned for good. The 60 minutes granted last must not
        // give it an end again.
        Assert.False(With(ann, one => one.With(Hat, 5).With(Hat).Inventory.Grant(Hat, 60)).item.ShouldSerializeexpires());
    }

    /// <summary>
    /// Receives each deed the server raises and adds its amount to the account's Tally. Without it,
    /// the test couldn't see the deeds.
    /// </summary>
    [Listener]
    private static void Count(Call call, Deed deed)
    {
        var deeds = deed.Account.Get<Tally>().Deeds;
        // GetValueOrDefault yields 0 for a type that comes up for the first time, so no entry has
        // to exist before.
        deeds[deed.Type] = deeds.GetValueOrDefault(deed.Type) + deed.Amount;
    }

    /// <summary>
    /// Stored with the account under its own key, so that Get finds the same sums in a later call.
    /// </summary>
    [Stored("test-tally")]
    private sealed class Tally
    {
        public Dictionary<EQuestType, long> Deeds { get; set; } = [];
    }
}
