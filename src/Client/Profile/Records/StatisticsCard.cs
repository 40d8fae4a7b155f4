using Kiv.Client.Rankings;
using static Kiv.Client.Profile.StatisticsCard.EFigure;
using static Kiv.Protocol.GameMode;

namespace Kiv.Client.Profile;

/// <summary>Defines which numbers the statistics of each mode show, and how they are computed and written.</summary>
public static class StatisticsCard
{
    private static readonly EFigure[] Normal = [kPlays, kWins, kWinRate, kKillsPerDeath, kKills, kSaves, kCaptures, kStreak];
    private static readonly EFigure[] Arcade = [kPlays, kWins, kWinRate, kKillsPerDeath, kAverageScore, kBestScore, kStreak];
    private static readonly EFigure[] Survival = [kPlays, kWins, kWinRate, kKillsPerMatch, kAverageRank, kSurvivalTime, kKills];
    private static readonly EFigure[] TeamScoring = [kWins, kWinRate, kKillsPerDeath, kAverageScore, kBestScore, kTotalScore];
    private static readonly EFigure[] ScoringAlone = [kWins, kWinRate, kKillsPerDeath, kAverageRank, kAverageScore, kBestScore, kTotalScore];

    public enum EFigure
    {
        kPlays, kWins, kWinRate, kKillsPerDeath, kKillsPerMatch, kKills, kSaves, kCaptures, kStreak, kAverageScore, kBestScore, kTotalScore,
        kAverageRank, kSurvivalTime, kTier, kBestTier, kAverageStep, kBestStep, kEasyWins, kNormalWins, kHardWins,
    }

    public static EFigure[] For(GameMode mode) => mode switch
    {
        GM_STANDARD_1V1 => [.. Normal.Where(figure => figure != kSaves)],
        GM_AI_EASY => [kPlays, kEasyWins, kNormalWins, kHardWins, .. Normal[2..]],
        GM_STANDARD_LADDER => [kTier, kBestTier, .. Normal],
        GM_CLOVER or GM_WORM or GM_FLAG or GM_21_TEAM_RUGBY_4V4 => Arcade,
        GM_ZOREVURO or GM_ZOREVURO_COOP => [kPlays, kBestStep, kAverageStep, kSaves],
        GM_SURVIVAL_INDIV or GM_21_INDIV_SURVIVAL_16 => Survival,
        GM_SURVIVAL_TEAM or GM_21_TEAM_SURVIVAL => [.. Survival, kSaves],
        GM_21_BOUNTY_3V3 or GM_21_BOUNTY_4V4 or GM_21_TEAM_EAT_DUMPLING or GM_21_TEAM_MOVE_DUMPLING => TeamScoring,
        GM_21_INDIV_EAT_DUMPLING => ScoringAlone,
        _ => Normal,
    };

    public static EFigure[] For(ScoringMatchType type) => type switch
    {
        ScoringMatchType.SMT_INDIV_SURVIVAL => [kWins, kWinRate, kKillsPerDeath, kAverageRank, kSurvivalTime, kKills],
        ScoringMatchType.SMT_INDIV_EAT_DUMPLING => ScoringAlone,
        _ => TeamScoring,
    };

    public static string Write(EFigure figure, PbStatMatchMode stat)
    {
        var matches = (float)Math.Max(1, stat.play_count);
        var survived = TimeSpan.FromSeconds(stat.survival_time / Math.Max(1, stat.play_count));
        return figure switch
        {
            kPlays => I18N.Format("COMMON:WORD_COUNT_PLAY", stat.play_count),
            kStreak => I18N.Format("COMMON:WORD_COUNT_PLAY", stat.maximum_winning_streak),
            kWins => Count(stat.win),
            kEasyWins => Count(stat.ai_easy_win),
            kNormalWins => Count(stat.ai_normal_win),
            kHardWins => Count(stat.ai_hard_win),
            kKills => Count(stat.kill),
            kSaves => Count(stat.save),
            kCaptures => Count(stat.capture),
            kWinRate => $"{Number(stat.win / matches * 100, "00.0")}%",
            kKillsPerDeath => Count(Number((float)stat.kill / Math.Max(1, stat.death), "N1")),
            kKillsPerMatch => Count(Number(stat.kill / matches, "N1")),
            kAverageScore => Score(Number(stat.score / matches, "0.0")),
            kBestScore => Score(stat.maximum_score),
            kTotalScore => Score(stat.score),
            kAverageStep => Number(stat.score / matches, "F1"),
            kBestStep => $"{stat.maximum_score}",
            kAverageRank => I18N.Format("PROFILE:WORD_RANK", Number(stat.rank / matches, "0.0")),
            kSurvivalTime => $"{survived.Minutes:00} : {survived.Seconds:00}",
            _ => RankingModes.TierName((int)(figure == kTier ? stat.ladder_tier : stat.maximum_tier)),
        };

        static string Number(float number, string format) => number.ToString(format, I18N.Culture);
        static string Count(object number) => I18N.Format("COMMON:WORD_COUNT_NUMBER", number);
        static string Score(object number) => I18N.Format("PROFILE:WORD_ARCADE_SCORE", number);
    }
}
