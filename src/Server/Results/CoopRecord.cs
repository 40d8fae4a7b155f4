using Kiv.Tables.Economy.Rewards;

namespace Kiv.Server;

/// <summary>
/// The rewards of the cooperative mode. Each match pays for the step that the players reached.
/// Steps beyond the day's best result pay a bonus.
/// </summary>
internal static class CoopRecord
{
    private const string Claim = "coop-record";

    public static RewardZorevuroCoopTable.RewardZorevuroCoopData StepOf(MatchResult entry)
    {
        var steps = RewardZorevuroCoopTable.Get()!.Rows;
        return steps.FirstOrDefault(step => entry.mode_score <= step.SurviveTime) ?? steps[^1];
    }

    public static void Count(Account account, MatchResult entry)
    {
        var (best, score) = (BestOf(account), (int)entry.mode_score);
        var bonus = RewardZorevuroCoopTable.Get()!.GetRecordSteps().Where(one => best <= one.Score && one.Score < score).Sum(one => one.Step.RecordVirirReward);
        account.TryClaim(Claim, account.Call.Calendar.Day, int.MaxValue, Math.Max(0, score - best));
        if (bonus == 0)
            return;
        account.Inventory.Grant(EMoneyType.kVirir.ToItemID(), bonus);
        entry.record_reward.Add(new() { money_type = (ShopPriceType)EMoneyType.kVirir, money_value = bonus });
    }

    public static int BestOf(Account account) => account.CountClaims(Claim, account.Call.Calendar.Day);
}
