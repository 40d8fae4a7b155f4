/*
 * Checks the rules of the monster mode: which add-ons and drops are offered, when parts can grow,
 * and what shop packages hold. There is no common loading step, so each test registers the tables
 * it reads, including those reached through another table. Owned amounts are passed in as
 * functions from an id to a count, which lets a test describe an inventory in one expression.
 */
using Kiv.Tables.Economy.Shops;
using Kiv.Tables.Items;
using Kiv.Tables.Monster;
using Xunit;
using static Kiv.Tables.Tests.ProjectTables;

namespace Kiv.Tables.Tests;

[Collection("Loaded tables")]
public sealed class MonsterRuleTests
{
    [Fact]
    public void Add_ons_are_offered_by_chapter_count_and_weight()
    {
        var table = Register(new MMAddonEventTable(), """
            [{"ID":1,"AddOnID":8,"LevupChapters":[1],"LevupMaxApplyCount":2,"LevupWeight":3,"AngelChapters":[1],"AngelMaxApplyCount":3,"AngelWeight":1},
             {"ID":2,"AddOnID":8,"LevupChapters":[1,2],"LevupMaxApplyCount":2,"LevupWeight":1},
             {"ID":3,"AddOnID":9,"LevupChapters":[2],"LevupMaxApplyCount":2,"LevupWeight":1}]
            """);

        // An id is repeated by its weight, so an even pick from the list is a weighted one: 3 from
        // row 1 and 1 from row 2 give four times 8. Row 3 is for another chapter.
        Assert.Equal([8, 8, 8, 8], table.GetCandidates(EMMAddOnEvent.LevelUp, 1, _ => 1));
        // A count of 2 has reached the limit of 2 for level-ups, while the angel's limit of 3
        // still leaves room.
        Assert.Empty(table.GetCandidates(EMMAddOnEvent.LevelUp, 1, _ => 2));
        Assert.Equal([8], table.GetCandidates(EMMAddOnEvent.Angel, 1, _ => 2));
    }

    [Fact]
    public void Drops_follow_their_weights()
    {
        var table = Register(new MMGameItemTable(), """[{"ItemType":1,"DropRateWeight":1},{"ItemType":2,"DropRateWeight":3}]""");

        // The weights add up to 4: roll 0 is the first item, 1 to 3 are the second, and a roll of
        // 4 is past the end and gives kNone.
        Assert.Equal(
            [EGameItemType.kHaeil, EGameItemType.kTurret, EGameItemType.kTurret, EGameItemType.kTurret, EGameItemType.kNone],
            Enumerable.Range(0, 5).Select(table.GetDrop));
    }

    [Fact]
    public void An_evolution_takes_a_copy_more_than_an_upgrade()
    {
        var upgrade = new MMPartsTable.MMPartsData { NextID = 2, NeedMaterialItem = 7, NeedMaterialCount = 1, NeedPriceType = 1014, NeedPrice = 1, Tier = 4,
            BaseAddOn = 5, AddOnTierS = 6 };
        var evolution = new MMPartsTable.MMPartsData { NextID = 2, NeedMaterialItem = 7, NeedMaterialCount = 1, IsEvolutionState = true };

        Assert.True(upgrade.CanGrow(_ => 1));
        // Only the material is owned here, so the upgrade fails on its price and passes once the
        // price is left out.
        Assert.Equal((false, true), (upgrade.CanGrow(id => id == 7 ? 1 : 0), upgrade.CanGrow(id => id == 7 ? 1 : 0, checkPrice: false)));
        // An evolution also uses up a further copy, so one of everything is too little and two are
        // enough.
        Assert.False(evolution.CanGrow(_ => 1));
        Assert.True(evolution.CanGrow(_ => 2));
        // Without a NextID there is nothing to grow into, however much is owned.
        Assert.False(new MMPartsTable.MMPartsData().CanGrow(_ => 9));
        Assert.Equal([(5, true), (6, false)], upgrade.GetAddOns());
    }

    [Fact]
    public void Packages_give_what_their_products_give()
    {
        Register(new ItemTable(), """[{"ID":6},{"ID":7}]""");
        Register(new BillingShopItemTable(), """[{"ID":3,"DiaAmount":50,"PackID":[6,7,8],"PackAmount":[1,0,1]}]""");
        var shop = Register(new MMShopTable(), """
            [{"ID":1,"PackID":[2,3,1,99]},{"ID":2,"ItemID":5,"ItemCount":2},{"ID":3,"BillingShopID":3},
             {"ID":4,"Category":1,"MMShopCategory":11,"IsOnSale":true,"ItemCount":10},
             {"ID":5,"Category":1,"MMShopCategory":11,"IsOnSale":true,"ItemCount":1},{"ID":6,"Category":1,"MMShopCategory":11,"ItemCount":5}]
            """);

        // Entry 2 gives item 5 twice, and entry 3 gives its 50 diamonds as item 1009 and one of
        // item 6. Item 7 has amount 0 and item 8 no row, so both are dropped. The package naming
        // itself and the unknown 99 add nothing and must not loop or fail.
        Assert.Equal([new ItemCount(5, 2), new ItemCount(1009, 50), new ItemCount(6, 1)], shop.GetGoods(shop.GetRow(1)!));
        // Tickets are sorted by ItemCount, 1, 5, 10, and row 6 is listed although it is not on
        // sale.
        Assert.Equal([5, 6, 4], shop.GetTickets().Select(row => row.ID));
    }

    [Fact]
    public void A_package_without_a_readable_period_never_ends()
    {
        var now = new DateTime(2026, 12, 26);

        // An end that cannot be read counts as no end, while a readable one two days before now
        // closes the package.
        Assert.True(new MMShopTable.MMShopData { Condition = 2, ConditionValue1 = "2026-12-01", ConditionValue2 = "later" }.IsActivatedPackage(now));
        Assert.False(new MMShopTable.MMShopData { Condition = 2, ConditionValue1 = "2026-12-01", ConditionValue2 = "2026-12-24" }.IsActivatedPackage(now));
    }
}
