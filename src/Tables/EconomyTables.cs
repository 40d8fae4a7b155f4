/*
 * Puts the economy tables together into one TableSet. Set hands over Create as a delegate, so
 * TableSet decides when the tables are constructed, and gets an empty PostProcess list, so no
 * further step is registered for them. A table belongs to this set only if Create lists it.
 */
using Kiv.Tables.Economy.Clubs;
using Kiv.Tables.Economy.Events;
using Kiv.Tables.Economy.Passes;
using Kiv.Tables.Economy.Rankings;
using Kiv.Tables.Economy.Rewards;

namespace Kiv.Tables;

/// <summary>The tables of what players own, buy and earn.</summary>
public static class EconomyTables
{
    /// <summary>
    /// The initializer runs once, so all readers of this property share the same TableSet. A getter
    /// that built a new one on each read would give them separate sets.
    /// </summary>
    public static TableSet Set { get; } = new(Create, PostProcess: []);

    /// <summary>
    /// Each call constructs new table objects. A new economy table needs an entry here to join the
    /// set; PackageBoxTable and PackageBoxStepTable, which only the server reads, have none.
    /// </summary>
    private static TableDataBase[] Create() =>
    [
        new ContentsUnlockTable(),
        new ItemTable(),
        new BillingPIDTable(),
        new BillingShopItemTable(),
        new ConfigEventShopTable(),
        new ConfigPromotionTable(),
        new CoreGachaTable(),
        new DailyShopConfigTable(),
        new DailyShopTable(),
        new EnvMarketTable(),
        new GachaListTable(),
        new GachaTable(),
        new PaidPackageTable(),
        new ShopGachaListTable(),
        new ShopIconTable(),
        new ShopTable(),
        new AchievementTable(),
        new ConfigCoreGradeTable(),
        new ConfigPriceCorePageTable(),
        new CoreTable(),
        new GrowthGuideLevelTable(),
        new GrowthGuideVirirTable(),
        new HonorTable(),
        new UserExpTable(),
        new QuestConditionUITypesTable(),
        new QuestPackageNewbieTable(),
        new QuestsTable(),
        new RewardQuestBoxTable(),
        new ConfigBubblePassTable(),
        new RewardBubblePassBoxTable(),
        new RewardBubblePassTable(),
        new LadderTable(),
        new RewardWeeklyRankingPointTable(),
        new RewardWeeklyRankingTable(),
        new SeasonEventTable(),
        new SeasonTable(),
        new ClubExpTable(),
        new PartnerItemTable(),
        new PartnerTable(),
        new RewardClubAttendanceTable(),
        new RewardClubRankingTable(),
        new ConfigTimeRewardTable(),
        new RewardAchievementTable(),
        new RewardPatternAttendanceTable(),
        new RewardVirirTable(),
        new RewardZorevuroCoopTable(),
        new BingoConfigTable(),
        new BingoGameTable(),
        new BoxCenterTable(),
        new TreasureIslandGoldKeyTable(),
        new TreasureIslandMapTable(),
    ];
}
