namespace Kiv.Tables.Economy.Events;

[Served(AtLogin = true)]
public sealed class BingoConfigTable()
    : RecordTable<BingoConfigTable, BingoConfigTable.DataData>("BingoConfig", "vk_bingo_config.json", "data")
{
    public sealed class DataData
    {
        public int DailyTicketBuyLimit { get; init; }
        public int[] DailyTicketBuyPrice { get; init; } = [];
        public int WeeklyResetTicketCount { get; init; }
        /// <summary>The price of each reset on one day. The last entry is also the price of all further resets.</summary>
        public int[] DailyResetPrice { get; init; } = [];

        /// <summary>The reward for each line on the easy board: the id of an item and its count.</summary>
        public int[][] LineRewards { get; init; } = [];

        /// <summary>
        /// The rewards for reaching a number of lines, of which there are four. Each has up to three pairs of an item id and a count.
        /// </summary>
        public int[][][] GoalRewards { get; init; } = [];

        public int GetKeyPrice(int boughtCount, int buyingCount) => DailyTicketBuyPrice.Skip(boughtCount).Take(buyingCount).Sum();

        public int GetResetPrice(int resetCount) =>
            DailyResetPrice.Length == 0 ? 0 : DailyResetPrice[Math.Clamp(resetCount, 0, DailyResetPrice.Length - 1)];
    }
}
