namespace Kiv.Tables.Match;

/// <summary>
/// The hours in which modes with <see cref="GameModesTable.GameModesData.PeriodLimit"/> are open. A mode can have several rows.
/// </summary>
public sealed class GameModeHoursTable()
    : KeyedTable<GameModeHoursTable, int, GameModeHoursTable.GameModeHoursData>("GameModeHours", "vk_game_mode_hours.json", row => row.ID)
{
    /// <param name="time">In the server's time zone.</param>
    public bool IsOpen(GameModesTable.GameModesData mode, DateTimeOffset time) => Rows.Any(row => (row.Mode == mode.ID || row.Mode == mode.ModeGroup)
        && row.Weekdays.Contains((int)time.DayOfWeek) && time.Hour >= row.From && time.Hour < row.To);

    public sealed class GameModeHoursData
    {
        public int ID { get; init; }

        /// <summary>A mode. It can also be a group, for all modes in it that have hours.</summary>
        public int Mode { get; init; }

        /// <summary>The days of the week, with 0 for Sunday.</summary>
        public int[] Weekdays { get; init; } = [];

        /// <summary>The hour at which the mode opens, from 0 to 24. The next column is the hour at which it closes.</summary>
        public int From { get; init; }

        public int To { get; init; }
    }
}
