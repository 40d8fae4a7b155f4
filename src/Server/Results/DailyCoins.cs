using Kiv.Tables.Economy.Passes;

namespace Kiv.Server;

/// <summary>Limits how many coins a player can earn in matches each day.</summary>
public static class DailyCoins
{
    private const string Claim = "match-coins";

    /// <summary>The daily limit without the increase from the pass, since clients add that themselves.</summary>
    private static int Limit => ConfigGlobalTable.GetInt("MatchReward:DailyVirirLimit");

    public static int EarnedBy(Account account) => account.CountClaims(Claim, account.Call.Calendar.Day);

    /// <summary>Counts the coins for today and returns how many of them the daily limit allows.</summary>
    public static int Admit(Account account, int coins)
    {
        var raise = account.Call.Server.Service<ServedTables>().Get<ConfigBubblePassTable>().GetVirirLimitRaise(
            account.Inventory.Count((int)EBubblePassIds.kVirirLimitToken1) > 0, account.Inventory.Count((int)EBubblePassIds.kVirirLimitToken2) > 0);
        var admitted = Math.Clamp(Limit + raise - EarnedBy(account), 0, coins);
        account.TryClaim(Claim, account.Call.Calendar.Day, int.MaxValue, admitted);
        return admitted;
    }

    [Listener]
    private static void Describe(Call call, LoggedIn login)
    {
        login.User.daily_earned_virir = EarnedBy(login.Account);
        login.User.daily_virir_limit = Limit;
        login.User.virir_limit_next_reset_ts = call.Calendar.Day.End;
    }
}
