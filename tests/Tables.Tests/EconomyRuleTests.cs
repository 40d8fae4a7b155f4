/*
 * Pins down the rules of the economy tables with small cases worked out by hand. Most tests parse
 * a short JSON text into a new table through Register, then compare what the table answers with
 * the expected numbers. Some rules are static and take no table, as with SkillChoice and
 * QuestsTable.GetVisits, so the rows they read must be registered before the call. The private
 * Player at the end stands for both the skills and the money of a player.
 */
using Kiv.Tables.Economy;
using Kiv.Tables.Economy.Clubs;
using Kiv.Tables.Economy.Growth;
using Kiv.Tables.Economy.Passes;
using Kiv.Tables.Economy.Quests;
using Kiv.Tables.Economy.Rankings;
using Kiv.Tables.Economy.Rewards;
using Kiv.Tables.Economy.Shops;
using Kiv.Tables.Items;
using Kiv.Tables.Skills;
using Xunit;
using static Kiv.Tables.Economy.ContentsUnlockTable;
using static Kiv.Tables.Tests.ProjectTables;

namespace Kiv.Tables.Tests;

/// <summary>
/// xUnit runs the classes of one collection one after another. That matters here because the loaded
/// tables are shared, and a class running alongside could swap rows in the middle of a test.
/// </summary>
[Collection("Loaded tables")]
public sealed class EconomyRuleTests
{
    /// <summary>
    /// xUnit makes a new instance for each test case, so this runs ahead of each one, and the rows
    /// a test registers come after it.
    /// </summary>
    public EconomyRuleTests() => ProjectTables.Load();

    [Fact]
    public void The_first_choice_decides_on_a_deal()
    {
        // The first choice costs 90 instead of 100, which makes the row a deal, so the second goes
        // at its sale price of 170. Number 4 falls back to the 90 of the first choice.
        var deal = new ShopTable.ShopData { SalePrice1 = 90, OriginalPrice1 = 100, SalePrice2 = 170, OriginalPrice2 = 200 };
        // Here the first choice has equal prices, so there is no deal and the second costs its
        // original 200, although its own sale price is 170.
        var plain = new ShopTable.ShopData { SalePrice1 = 100, OriginalPrice1 = 100, SalePrice2 = 170, OriginalPrice2 = 200, SalePriceType = 2 };

        Assert.Equal((170, 90), (deal.GetTotalPrice(2), deal.GetTotalPrice(4)));
        Assert.Equal((200, 200), (plain.GetTotalPrice(2), plain.GetOption(2).Price));
        Assert.Equal(20, plain.GetIncrementIntimacy(2));
    }

    [Fact]
    public void Contents_open_by_level_or_skill()
    {
        // Data id 7 has two rows, told apart by category: one asks for level 10, the other for a
        // skill. The row for level 7 has category 0 and is passed over below, where level 5 is
        // followed by 10.
        var table = Register(new ContentsUnlockTable(), """
            [{"Id":1,"Data_Id":7,"Category":1,"Condition":1,"Value":10,"UnlockNotify":true,"VisualizationPriority":2},
             {"Id":2,"Data_Id":7,"Category":3,"Condition":3,"Value":1101011,"UnlockNotify":true},
             {"Id":3,"Data_Id":8,"Category":1,"Condition":1,"Value":5,"UnlockNotify":true},
             {"Id":4,"Data_Id":9,"Category":1,"Condition":1,"Value":10,"UnlockNotify":true,"VisualizationPriority":1},
             {"Id":5,"Data_Id":10,"Category":0,"Condition":1,"Value":7,"UnlockNotify":true}]
            """);
        var player = new Player { SuperSkill = 1101011 };

        Assert.False(table.IsUnlock(EContentType.kContents, 7, 9, player));
        Assert.True(table.IsUnlock(EContentType.kContents, 7, 10, player));
        Assert.Equal(5, table.GetNextUnlockLevelByCurrentLevel(1));
        Assert.True(table.IsUnlock(EContentType.kSkill, 7, 1, player));
        // Level 99 does not make up for the missing skill.
        Assert.False(table.IsUnlock(EContentType.kSkill, 7, 99, new Player()));
        // Neither row of id 7 belongs to this category, and content without a row counts as open,
        // even at level 1.
        Assert.True(table.IsUnlock(EContentType.kGameMode, 7, 1, player));
        Assert.Equal(2, table.GetContentsUnlock(7)?.Id);
        // The second row has a skill's id in place of a level, and the id must not appear here.
        Assert.Equal([5, 10, 0], new[] { 3, 5, 10 }.Select(table.GetNextUnlockLevelByCurrentLevel));
        // Row 4 comes before row 1 because its VisualizationPriority is 1 against 2.
        Assert.Equal([4, 1], table.GetUnlockContentsByLevel(10).Select(row => row.Id));
    }

    [Fact]
    public void Basic_skills_can_be_taken_by_who_owns_or_can_pay_them()
    {
        Register(new SkillDescriptionTable(), """
            [{"ID":1,"ClassType":2,"IngamePurchaseMoneyType":1,"IngamePurchasePrice":300},{"ID":2,"ClassType":1},{"ID":3,"ClassType":3}]
            """);

        // The first player is asked for skills and the second for money. At a price of 300, a
        // wallet of 299 fails and 300 is enough, while one owned copy needs no money.
        Assert.False(SkillChoice.IsSelectableSkill(1, new Player(), new Player { Virir = 299 }));
        Assert.True(SkillChoice.IsSelectableSkill(1, new Player(), new Player { Virir = 300 }));
        Assert.True(SkillChoice.IsSelectableSkill(1, new Player { SkillCount = 1 }, new Player()));
        // ClassType 1 is open to a player with nothing, ClassType 3 is not, and id 4 has no row,
        // which gives false instead of an error.
        Assert.Equal([true, false, false], new[] { 2, 3, 4 }.Select(id => SkillChoice.IsSelectableSkill(id, new Player(), new Player())));
    }

    [Fact]
    public void Icons_of_items_are_followed_to_their_end()
    {
        // Item 1 leads over 2 to 3, where the chain ends. Item 4 points at a missing row, and 5
        // and 6 point at each other; both cases give null, so the walk has to notice a ring.
        var items = Register(new ItemTable(), """
            [{"ID":1,"OverrideIconID":2},{"ID":2,"OverrideIconID":3},{"ID":3},{"ID":4,"OverrideIconID":9},{"ID":5,"OverrideIconID":6},{"ID":6,"OverrideIconID":5}]
            """);

        Assert.Equal([3, 3, null, null], new[] { 1, 3, 4, 5 }.Select(id => items.GetIconItem(id)?.ID));
    }

    [Fact]
    public void Opening_a_screen_fulfils_each_condition_once()
    {
        Register(new QuestsTable(), """
            [{"ID":1,"Type":301,"Cond1":1},{"ID":2,"Type":301,"Cond1":1},{"ID":3,"Type":301,"Cond1":2},{"ID":4,"Type":103,"Cond1":1}]
            """);
        Register(new QuestConditionUITypesTable(), """[{"ID":1,"StageImplName":"Shop","SubID":-1},{"ID":2,"StageImplName":"Shop","SubID":2}]""");

        // The numbers returned are ids of conditions, not of quests. Quests 1 and 2 share
        // condition 1, which is given once, and id 5 has no quest and is skipped.
        Assert.Equal([1], QuestsTable.GetVisits([1, 2, 3, 4, 5], "Shop"));
        // SubID -1 accepts a visit with or without a sub id, while condition 2 is met only when
        // the visit names 2.
        Assert.Equal([1, 2], QuestsTable.GetVisits([1, 2, 3, 4, 5], "Shop", 2).Order());
        Assert.Empty(QuestsTable.GetVisits([1, 2, 3], "Skills"));
    }

    [Fact]
    public void Places_in_rankings_find_their_reward()
    {
        // The lower bound belongs to a row and the upper does not; -1 as the upper bound means no
        // limit. RankType 2 compares the place and RankType 3 the second number.
        var table = Register(new RewardWeeklyRankingTable(), """
            [{"Index":1,"RankType":2,"RankValueMin":1,"RankValueMax":4},{"Index":2,"RankType":3,"RankValueMin":0,"RankValueMax":10},
             {"Index":3,"RankType":3,"RankValueMin":10,"RankValueMax":-1}]
            """);

        // Place 3 gets row 1 although 50 would also fit row 3. Place 4 is already outside 1 to 4,
        // so the second number decides: 9.9 gives row 2 and 10 gives row 3.
        Assert.Equal([1, 2, 3], new[] { (3, 50f), (4, 9.9f), (4, 10f) }.Select(player => table.GetRow(player.Item1, player.Item2)?.Index));
        // Place 0 earns nothing, even though 5 would fit row 2.
        Assert.Null(table.GetRow(0, 5f));
        // The text shows the last place that counts, so an upper bound of 11 is written as 10.
        Assert.Equal("4-10", new RewardWeeklyRankingTable.RewardWeeklyRankingData { RankType = 2, RankValueMin = 4, RankValueMax = 11 }.GetText());
    }

    /// <summary>
    /// A full tier keeps its stars until the next one is earned: 5 stars are tier 1 with 5, and 7
    /// are tier 2 with 2. No stars, or more than the tiers hold, give no tier.
    /// </summary>
    [Theory]
    [InlineData(0, null, 0)]
    [InlineData(5, 1, 5)]
    [InlineData(7, 2, 2)]
    [InlineData(10, 2, 5)]
    [InlineData(11, null, 0)]
    public void Stars_lie_in_one_tier(int total, int? tier, int stars)
    {
        // Tier 16 has slots too but is not reached by counting on: 11 stars find nothing after the
        // 10 of tiers 1 and 2.
        var table = Register(new LadderTable(), """[{"Id":0},{"Id":1,"StarSlot":5},{"Id":2,"StarSlot":5},{"Id":16,"StarSlot":5}]""");

        var found = table.GetStars(total);

        Assert.Equal((tier, stars), (found?.Tier.Id, found?.Stars ?? 0));
    }

    [Fact]
    public void Attendance_patterns_repeat_and_may_have_gaps()
    {
        var table = Register(new RewardPatternAttendanceTable(), """
            [{"ID":1,"PatternID":1,"RewardIndex":0,"RewardItemID":5},{"ID":2,"PatternID":1,"RewardIndex":1,"RewardItemID":6},{"ID":3,"PatternID":1,"RewardIndex":3,"RewardItemID":7}]
            """);

        // The highest index is 3, so the pattern is four days long and day five starts again with
        // item 5. Index 2 has no row and gives item 0, which keeps the later days in place.
        Assert.Equal([5, 6, 0, 7, 5, 6], table.GetDays(1, 6).Select(day => day.ItemID));
        // An unknown pattern still returns as many days as were asked for, each with item 0.
        Assert.Equal([0, 0], table.GetDays(2, 2).Select(day => day.ItemID));
    }

    [Fact]
    public void A_season_without_dates_is_over()
    {
        var pass = Register(new ConfigBubblePassTable(), """[{"ID":"StartDate","StringValue":"soon"},{"ID":"NeedBubblePoint","IntValue":100}]""");

        // An unreadable start becomes the latest date and a missing end the earliest, so no moment
        // lies between them.
        Assert.Equal((DateTime.MaxValue, DateTime.MinValue), (pass.GetStart(), pass.GetEnd()));
        // The 100 in NeedBubblePoint is not enough by itself to set the points for a box.
        Assert.Equal(int.MaxValue, pass.GetPointsPerBox());
    }

    [Fact]
    public void Growth_ends_at_the_highest_level()
    {
        var levels = Register(new UserExpTable(), """[{"level":1},{"level":2,"need_exp":10,"accrue_exp":10},{"level":3,"need_exp":20,"accrue_exp":30}]""");
        var partners = Register(new PartnerTable(),
            """[{"PartnerLevel":23,"NeedPartnerExp":40,"AccumPartnerExp":50},{"PartnerLevel":24,"NeedPartnerExp":50,"AccumPartnerExp":100}]""");
        var core = new ConfigCoreGradeTable.ConfigCoreGradeData { MaxLevel = 2, LevelupCoreCount = [1, 2, 3], LevelupPriceType = 9, LevelupPrice = [0, 5, 5] };

        // Level 2 begins at 10 and the step to level 3 takes 20, so 15 points are 5 of 20, or
        // 0.25. The last level is always full.
        Assert.Equal([0.25f, 1f], new[] { levels.GetProgress(2, 15), levels.GetProgress(3, 500) });
        // Points below zero still give level 1, and 30 is the first value that reaches level 3.
        Assert.Equal([1, 2, 3], new[] { -1, 29, 30 }.Select(levels.Rows.GetLevel));
        // 70 points at level 23 are 20 past its 50, measured against the 50 of the next row. Level
        // 24 has no next row and uses its own 50. Level 25 has no row at all, so the points stay
        // whole and there is no goal.
        Assert.Equal([(20, 50), (20, 50), (120, null)],
            new (long, int?)[] { partners.GetProgress(23, 70), partners.GetProgress(24, 120), partners.GetProgress(25, 120) });
        // The price is looked up by level, so level 1 pays the 5 at index 1, taken from Diamond.
        // Level 2 is the maximum and cannot rise whatever the player owns.
        Assert.Equal([true, false], new[] { 1, 2 }.Select(level => core.CanLevelUp(level, 9, new Player { Diamond = 5 })));
        Assert.False(core.CanLevelUp(1, 9, new Player { Diamond = 4 }));
    }

    /// <summary>
    /// Amounts a test does not set are 0, so each test names just the one thing that should decide.
    /// </summary>
    private sealed class Player : ISkillInventory, IWallet
    {
        public int SuperSkill { get; init; }
        public int SkillCount { get; init; }
        public long Virir { get; init; }
        public long Cash => 0;
        public long SkillPowder => 0;
        public long CharacterPowder => 0;
        public long CorePowder => 0;
        public long Diamond { get; init; }
        public long PetPowder => 0;

        public bool HasSuperSkill(int skillId) => skillId == SuperSkill;
        /// <summary>
        /// The count is the same for every id, so a test with SkillCount owns whichever skill it
        /// asks about.
        /// </summary>
        public int GetSkillCount(int skillId) => SkillCount;
        public bool IsInFreePass(int skillId) => false;
    }
}
