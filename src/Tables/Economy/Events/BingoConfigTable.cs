namespace Kiv.Tables.Economy.Events;

public sealed class BingoConfigTable()
    : RecordTable<BingoConfigTable, BingoConfigTable.DataData>("BingoConfig", "vk_bingo_config.json", "data")
{
    public sealed class DataData
    {
        public int DailyTicketBuyLimit { get; init; }
        public int[] DailyTicketBuyPrice { get; init; } = [];
        public int WeeklyResetTicketCount { get; init; }
        /// <summary>By resets of the day; the last price holds for all further ones.</summary>
        public int[] DailyResetPrice { get; init; } = [];

        /// <summary>For each line an item and its count on the easy board.</summary>
        public int[][] LineRewards { get; init; } = [];

        /// <summary>Up to three such pairs for each of the four counts of lines.</summary>
        public int[][][] GoalRewards { get; init; } = [];

        public int GetKeyPrice(int boughtCount, int buyingCount) => DailyTicketBuyPrice.Skip(boughtCount).Take(buyingCount).Sum();

        public int GetResetPrice(int resetCount) =>
            DailyResetPrice.Length == 0 ? 0 : DailyResetPrice[Math.Clamp(resetCount, 0, DailyResetPrice.Length - 1)];
    }
}
