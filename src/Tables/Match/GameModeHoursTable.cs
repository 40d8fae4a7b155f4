namespace Kiv.Tables.Match;

/// <summary>When the modes with <see cref="GameModesTable.GameModesData.PeriodLimit"/> are open. Several rows may name the same mode.</summary>
public sealed class GameModeHoursTable()
    : KeyedTable<GameModeHoursTable, int, GameModeHoursTable.GameModeHoursData>("GameModeHours", "vk_game_mode_hours.json", row => row.ID)
{
    /// <param name="time">In the server's time zone.</param>
    public bool IsOpen(GameModesTable.GameModesData mode, DateTimeOffset time) => Rows.Any(row => (row.Mode == mode.ID || row.Mode == mode.ModeGroup)
        && row.Weekdays.Contains((int)time.DayOfWeek) && time.Hour >= row.From && time.Hour < row.To);

    public sealed class GameModeHoursData
    {
        public int ID { get; init; }

        /// <summary>A mode, or a group for all its modes with hours.</summary>
        public int Mode { get; init; }

        /// <summary>0 is Sunday.</summary>
        public int[] Weekdays { get; init; } = [];

        /// <summary>The hours of the day at which it opens and closes, 0 to 24.</summary>
        public int From { get; init; }

        public int To { get; init; }
    }
}
