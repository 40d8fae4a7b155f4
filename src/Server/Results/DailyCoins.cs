using Kiv.Tables.Economy.Passes;

namespace Kiv.Server;

/// <summary>Matches pay only so many coins a day.</summary>
public static class DailyCoins
{
    private const string Claim = "match-coins";

    /// <summary>Without the raise of the pass, which clients add themselves.</summary>
    private static int Limit => ConfigGlobalTable.GetInt("MatchReward:DailyVirirLimit");

    public static int EarnedBy(Account account) => account.CountClaims(Claim, account.Call.Calendar.Day);

    /// <summary>Counts as many of the coins as the day has room for, and returns that number.</summary>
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
