using Kiv.Tables.Economy.Growth;

namespace Kiv.Server;

/// <summary>
/// Once, level 3 opened the pass, level 8 opened what only level 14 opens now, and the highest levels needed less experience. An account
/// from that time gets the experience with which it keeps its level, its pass, its slots and its skills.
/// </summary>
internal static class OldLevels
{
    public static void Keep(Account account)
    {
        var profile = account.Profile;
        if (profile.HasNewLevels)
            return;
        profile.HasNewLevels = true;
        var level = profile.Level switch { >= 3 and < 6 => 6, 6 => 9, 7 => 11, >= 8 and < 14 => 14, var same => same };
        var missing = UserExpTable.GetTableRow(level)!.AccrueExp - account.Inventory.Count(EMoneyType.kExp);
        if (missing > 0)
            account.Inventory.Grant(EMoneyType.kExp.ToItemID(), missing);
    }
}
