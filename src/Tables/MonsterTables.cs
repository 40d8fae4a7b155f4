/*
 * Groups the tables of the mode into one TableSet, which gets the Create method itself rather than
 * finished tables.
 */
using Kiv.Tables.Monster;

namespace Kiv.Tables;

/// <summary>The tables of the Monster Mode. Times are in milliseconds, distances in thousandths of a cell, ratios in thousandths.</summary>
public static class MonsterTables
{
    /// <summary>
    /// Built once and then shared by all readers. PostProcess is empty, so this set adds no step of
    /// its own.
    /// </summary>
    public static TableSet Set { get; } = new(Create, PostProcess: []);

    /// <summary>
    /// Makes new instances on each call. The order is alphabetical, not by reference:
    /// MMMonsterTable precedes MMWeaponsTable, although its rows point there.
    /// </summary>
    private static TableDataBase[] Create() =>
    [
        new MMAccountAddOnPriceTable(),
        new MMAccountAddOnTable(),
        new MMAddOnDescriptionTable(),
        new MMAddOnTable(),
        new MMAddOnTypeTable(),
        new MMAddonEventTable(),
        new MMBulletsTable(),
        new MMChaptersTable(),
        new MMConfigGeneralTable(),
        new MMCoreGachaTable(),
        new MMFirstClearRewardTable(),
        new MMGameItemTable(),
        new MMInGameExpTable(),
        new MMMapObjectsTable(),
        new MMMapTilesTable(),
        new MMMonsterStatesTable(),
        new MMMonsterTable(),
        new MMPartsTable(),
        new MMPlayerCharacterTable(),
        new MMPlayerSkillTable(),
        new MMRouletteRewardTable(),
        new MMShopGachaListTable(),
        new MMShopTable(),
        new MMShotDescriptionTable(),
        new MMStagesTable(),
        new MMUserExpTable(),
        new MMWeaponsTable(),
    ];
}
