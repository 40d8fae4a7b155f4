/*
 * Answers which modes are open, when they open or close, and to which group a mode belongs.
 * SetMatchSchedule stores the server's schedule and calls BuildGameModeOpenData, which has
 * ModeSchedule evaluate it for the current moment and spreads the results over several fields of
 * CustomData. The queries read those fields, and IsGameModeAvailableToday evaluates the schedule
 * again after its expiry. The time of the last evaluation, _scheduleBuiltAt, keeps that from
 * happening on each query.
 */
using Kiv.Tables.Match;
using static Kiv.Common.DateTimeExtension;

namespace Kiv.Client.Models;

/// <summary>
/// The first two states come from today's times. The other two apply when no turn is left today,
/// and differ in whether the schedule announces one for tomorrow.
/// </summary>
public enum EGameModeOpenState { kOpen, kOpenLater, kOpenTomorrow, kClosed }

public static partial class UserData
{
    /// <summary>The times at which modes are open. The server publishes a schedule for each day.</summary>
    public sealed partial class Manager
    {
        private DateTime _scheduleBuiltAt;

        public override void Reset()
        {
            base.Reset();
            // The earliest possible date is before any real expiry, so after a reset the next
            // check is free to evaluate the schedule again.
            _scheduleBuiltAt = default;
        }

        public bool IsGameModeGroup(GameMode targetMode) => targetMode is GameMode.GM_21_RANDOM_MODE
            or GameMode.GM_21_REVIVAL_MODE or GameMode.GM_21_SURVIVAL_MODE or GameMode.GM_21_CASUAL_MODE or GameMode.GM_21_EXPERIMENTAL_MODE;

        /// <summary>
        /// A group is its own group. A mode without a table row gives the value 0, which callers
        /// must expect.
        /// </summary>
        public GameMode GetGameModeGroupByGameMode(GameMode targetMode) =>
            IsGameModeGroup(targetMode) ? targetMode : (GameMode)(GameModesTable.GetTableRow((int)targetMode)?.ModeGroup ?? 0);

        /// <summary>
        /// Ranking modes that aren't listed fall into the revival group.
        /// </summary>
        public GameMode GetGameModeGroupByRankingMode(RankingMode targetMode) => targetMode switch
        {
            RankingMode.RM_LADDER_SURVIVAL => GameMode.GM_21_SURVIVAL_MODE,
            RankingMode.RM_LADDER_CASUAL => GameMode.GM_21_CASUAL_MODE,
            _ => GameMode.GM_21_REVIVAL_MODE,
        };

        /// <summary>
        /// The check for the random mode comes first, so its name is empty whatever group its table
        /// row gives. Unknown modes get an empty name too.
        /// </summary>
        public string GetModeGroupNamebyGameMode(int gameMode) => (GameMode?)GameModesTable.GetTableRow(gameMode)?.ModeGroup switch
        {
            _ when gameMode == (int)GameMode.GM_21_RANDOM_MODE => "",
            GameMode.GM_21_REVIVAL_MODE => I18N.Get("GAMEMODE:WORD_GROUP_REVIVAL"),
            GameMode.GM_21_SURVIVAL_MODE => I18N.Get("GAMEMODE:WORD_GROUP_SURVIVAL"),
            GameMode.GM_21_CASUAL_MODE => I18N.Get("GAMEMODE:WORD_GROUP_CASUAL"),
            GameMode.GM_21_EXPERIMENTAL_MODE => I18N.Get("GAMEMODE:WORD_GROUP_LAB"),
            _ => "",
        };

        public void SetMatchSchedule(SCMatchSchedule schedule)
        {
            CustomData.MatchScheduleData.Value = schedule;
            CustomData.MatchScheduleDataReceived.Value = true;
            // Must be set before the call below, which reads both the schedule and this list.
            // Distinct keeps one entry for a mode that has several turns.
            CustomData.PlayableGameModesToday.Value = [.. schedule.schedules.SelectMany(window => window.modes).Distinct()];
            BuildGameModeOpenData();
        }

        public void BuildGameModeOpenData()
        {
            // One moment is used for the whole evaluation and kept, so that it can be compared
            // with the expiry later.
            _scheduleBuiltAt = ServerTime.UtcNow;
            var day = new ModeSchedule(CustomData.MatchScheduleData, CustomData.PlayableGameModesToday, _scheduleBuiltAt);
            // Two different moments are stored: this one is the next opening or closing, at most a
            // day ahead, while Expiry below tells when the open times are out of date.
            CustomData.GameModeExpireTime.Value = day.NextChange;
            CustomData.CurrentGameModeGroups.Value = day.CurrentModes;
            CustomData.NextGameModeGroup.Value = day.NextModes;
            CustomData.GameModeToDateTimesExpireTime.Value = day.Expiry;
            CustomData.GameModeToDatetimes.Value = day.OpenTimes;
        }

        public bool IsGameModeAvailableToday(GameMode gameMode)
        {
            // An expired schedule is evaluated only once more, because it gives nothing new until the server sends the next one.
            var expiry = CustomData.GameModeToDateTimesExpireTime.Value;
            // With an expiry of 12:00 and an evaluation at 10:00, a check at 12:01 evaluates
            // again. If the expiry is still 12:00 afterwards, 12:01 is later than it and further
            // checks skip this.
            if (ServerTime.UtcNow > expiry && _scheduleBuiltAt <= expiry)
                BuildGameModeOpenData();
            return CustomData.GameModeToDatetimes.Value.ContainsKey(gameMode);
        }

        /// <summary>Returns the current moment twice for a mode that doesn't open today.</summary>
        public (DateTime Open, DateTime Close) GetGameModeOpenTimes(GameMode gameMode)
        {
            var now = ServerTime.UtcNow;
            return IsGameModeAvailableToday(gameMode) ? CustomData.GameModeToDatetimes.Value[gameMode] : (now, now);
        }

        /// <summary>A mode that the schedule doesn't name counts as open.</summary>
        public bool IsOpenedGameMode(GameMode gameMode) => !CustomData.GameModeToDatetimes.Value.TryGetValue(gameMode, out var times)
            || (times.Open <= ServerTime.UtcNow && ServerTime.UtcNow <= times.Close);

        /// <param name="showMessage">The time until the mode opens or closes, if that is less than a day.</param>
        public EGameModeOpenState GetGameModeOpenState(GameMode gameMode, out string showMessage)
        {
            var (open, close) = GetGameModeOpenTimes(gameMode);
            var now = ServerTime.UtcNow;
            var tomorrow = CustomData.MatchScheduleData.Value.tomorrows.Find(info => info.mode == gameMode) is { has_tomorrow_schedule: true } found
                ? found
                : null;
            // A mode without a turn today comes back with equal times and fails this test, because
            // its close isn't after now.
            if (open <= now && close > now)
            {
                // Such a mode stays in the list after its turn, to show that ratings still change. All turns end at the same time.
                if (GameModesTable.GetTableRow((int)gameMode) is { RestsInBreaks: true })
                    close = CustomData.CurrentGameModeGroups.Value.Values.Min(mode => CustomData.GameModeToDatetimes.Value[mode].Close);
                // A turn that ends exactly when tomorrow's begins counts as one. If today's ends
                // at midnight and tomorrow's runs from midnight to 06:00, the time left is counted
                // to 06:00.
                var runsOn = tomorrow != null && tomorrow.ShouldSerializeend_ts() && close == FromUtcTimestamp(tomorrow.start_ts);
                showMessage = RemainingText((runsOn ? FromUtcTimestamp(tomorrow!.end_ts) : close) - now);
                return EGameModeOpenState.kOpen;
            }
            // Equal times mean that no turn is left today, both from ModeSchedule and from
            // GetGameModeOpenTimes.
            if (open != close)
            {
                showMessage = RemainingText(open - now);
                return EGameModeOpenState.kOpenLater;
            }
            showMessage = tomorrow != null ? RemainingText(FromUtcTimestamp(tomorrow.start_ts) - now) : I18N.Get("COMMON:WORD_TIME_COMING_SOON");
            return tomorrow != null ? EGameModeOpenState.kOpenTomorrow : EGameModeOpenState.kClosed;
        }

        /// <summary>
        /// A span of 23 hours gives a text; one of 24 hours has Days equal to 1 and gives an empty
        /// string.
        /// </summary>
        private static string RemainingText(TimeSpan left) =>
            left.Days < 1 ? I18N.Format("COMMON:WORD_SHOWMODE_REMAINTIME", DateTimeUtility.LeftTimeToString(left)) : "";
    }
}
