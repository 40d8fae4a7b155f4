namespace Kiv.Server;

/// <summary>Counts wins. After a certain number the player gets a gift by mail, and the count starts again.</summary>
[Stored("win-gauge")]
public sealed class WinGauge
{
    public int Wins { get; set; }

    public void Count(Account account, MatchResult entry)
    {
        entry.pre_win_exp_reward_point = Wins;
        if (entry.result == MatchResult.MatchResultType.MRT_WIN && ++Wins >= ConfigGlobalTable.GetInt("MatchReward:WinExpGoalPoint"))
        {
            (Wins, entry.has_win_exp_reward) = (0, true);
            var gift = new ItemCount(ConfigGlobalTable.GetInt("MatchReward:WinExpRewardItem"), ConfigGlobalTable.GetInt("MatchReward:WinExpRewardCount"));
            account.PostMail(RegularMailing.WIN_EXP_REWARD_MAIL, MailContentType.MCT_NONE, [gift]);
        }
        entry.cur_win_exp_reward_point = Wins;
    }
}
