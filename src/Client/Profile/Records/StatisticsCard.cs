/*
 * Maps a mode to its list of figures, and a figure to its text. For picks the list by the
 * StatisticsType of the mode's table row; Write computes a figure from the totals in a
 * PbStatMatchMode. The match statistics panel calls For when it builds a row and Write when it
 * draws one, and nothing is stored between the two.
 */
using Kiv.Client.Rankings;
using Kiv.Tables.Match;
using static Kiv.Client.Profile.StatisticsCard.EFigure;

namespace Kiv.Client.Profile;

/// <summary>Defines which numbers the statistics of each mode show, and how they are computed and written.</summary>
public static class StatisticsCard
{
    /// <summary>
    /// Also the base of the duel, computer and ladder lists. The computer's list cuts it by
    /// position with Normal[2..], so plays and wins must stay the first two.
    /// </summary>
    private static readonly EFigure[] Normal = [kPlays, kWins, kWinRate, kKillsPerDeath, kKills, kSaves, kCaptures, kStreak];
    private static readonly EFigure[] Arcade = [kPlays, kWins, kWinRate, kKillsPerDeath, kAverageScore, kBestScore, kStreak];
    private static readonly EFigure[] Survival = [kPlays, kWins, kWinRate, kKillsPerMatch, kAverageRank, kSurvivalTime, kKills];
    private static readonly EFigure[] TeamScoring = [kWins, kWinRate, kKillsPerDeath, kAverageScore, kBestScore, kTotalScore];
    private static readonly EFigure[] ScoringAlone = [kWins, kWinRate, kKillsPerDeath, kAverageRank, kAverageScore, kBestScore, kTotalScore];

    /// <summary>
    /// The names are part of translation keys, as in STATISTICS:kWins, so renaming a figure changes
    /// the key that is looked up.
    /// </summary>
    public enum EFigure
    {
        kPlays, kWins, kWinRate, kKillsPerDeath, kKillsPerMatch, kKills, kSaves, kCaptures, kStreak, kAverageScore, kBestScore, kTotalScore,
        kAverageRank, kSurvivalTime, kTier, kBestTier, kAverageStep, kBestStep, kEasyWins, kNormalWins, kHardWins,
    }

    /// <summary>
    /// The table's StatisticsType is cast to this enum, so the position of a name is its number. A
    /// new kind belongs at the end, or the existing numbers shift.
    /// </summary>
    public enum EKind { kNormal, kDuel, kAgainstComputer, kLadder, kArcade, kSpouts, kSurvival, kTeamSurvival, kTeamScoring, kScoringAlone }

    /// <summary>
    /// Several cases return the shared arrays themselves, so callers must not change the result. A
    /// number without a case falls back to Normal.
    /// </summary>
    public static EFigure[] For(GameModesTable.GameModesData mode) => (EKind)mode.StatisticsType switch
    {
        EKind.kDuel => [.. Normal.Where(figure => figure != kSaves)],
        EKind.kAgainstComputer => [kPlays, kEasyWins, kNormalWins, kHardWins, .. Normal[2..]],
        EKind.kLadder => [kTier, kBestTier, .. Normal],
        EKind.kArcade => Arcade,
        EKind.kSpouts => [kPlays, kBestStep, kAverageStep, kSaves],
        EKind.kSurvival => Survival,
        EKind.kTeamSurvival => [.. Survival, kSaves],
        EKind.kTeamScoring => TeamScoring,
        EKind.kScoringAlone => ScoringAlone,
        _ => Normal,
    };

    /// <summary>
    /// With a dot as the decimal separator, 7 wins in 12 matches are 7 / 12 * 100, written 58.3%, 1
    /// in 20 is 05.0%, and 10 kills without a death give 10.0. The last case serves kTier and
    /// kBestTier, so a new figure needs its own case, or it is written as the best tier.
    /// </summary>
    public static string Write(EFigure figure, PbStatMatchMode stat)
    {
        // At least 1, so a mode without matches gives zeros instead of a division by zero; a
        // float, so that wins / matches keeps its fraction.
        var matches = (float)Math.Max(1, stat.play_count);
        // The average per match: 600 seconds in 4 matches are 150, written 02 : 30.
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

        // Formats with the culture of I18N, so separators follow it rather than the current
        // thread's culture.
        static string Number(float number, string format) => number.ToString(format, I18N.Culture);
        // Takes an object because it gets both plain totals and numbers already formatted as
        // strings.
        static string Count(object number) => I18N.Format("COMMON:WORD_COUNT_NUMBER", number);
        static string Score(object number) => I18N.Format("PROFILE:WORD_ARCADE_SCORE", number);
    }
}
