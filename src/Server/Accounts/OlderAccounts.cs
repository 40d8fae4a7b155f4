using System.Globalization;
using Kiv.Tables.Economy.Growth;
using Kiv.Tables.Texts;

namespace Kiv.Server;

/// <summary>Gives accounts from earlier versions of the game what they would lack now.</summary>
internal static class OlderAccounts
{
    /// <summary>Call this at each login. Each change is made once.</summary>
    public static void PutRight(Account account)
    {
        var profile = account.Profile;
        if (!profile.HasNewLevels)
            KeepLevel(account);
        if (!profile.HasEarlyGifts)
        {
            SendMissedGift(account, level: 4, EItemType1.kPetPiece);
            SendMissedGift(account, level: 5, EItemType1.kCore);
        }
        (profile.HasNewLevels, profile.HasEarlyGifts) = (true, true);
    }

    /// <summary>The highest levels needed less experience once.</summary>
    private static void KeepLevel(Account account)
    {
        var missing = UserExpTable.GetTableRow(account.Profile.Level)!.AccrueExp - account.Inventory.Count(EMoneyType.kExp);
        if (missing > 0)
            account.Inventory.Grant(EMoneyType.kExp.ToItemID(), missing);
    }

    /// <summary>
    /// For some time, the gift of this level was without things of this kind. A player who claimed it then, and has none, gets them by mail.
    /// </summary>
    private static void SendMissedGift(Account account, int level, EItemType1 kind)
    {
        if (!account.Get<LevelQuests>().RewardedLevels.Contains(level) || account.Inventory.OfType(kind).Any())
            return;
        var language = I18N.ToClientType(account.Profile.Language);
        account.SendUnclaimed(LevelQuests.GetRewards(level).Where(item => ItemTable.GetItemType(item.ItemID) == kind),
            string.Format(CultureInfo.InvariantCulture, I18N.Get("QUEST:MSG_LEVEL", language), level));
    }
}
