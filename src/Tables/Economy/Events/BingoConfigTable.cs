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

        public int GetResetPrice(int resetCount) =>
            DailyResetPrice.Length == 0 ? 0 : DailyResetPrice[Math.Clamp(resetCount, 0, DailyResetPrice.Length - 1)];
    }
}
