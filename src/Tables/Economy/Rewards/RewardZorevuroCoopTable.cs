namespace Kiv.Tables.Economy.Rewards;

/// <summary>Rewards of the cooperative survival mode.</summary>
public sealed class RewardZorevuroCoopTable()
    : KeyedTable<RewardZorevuroCoopTable, int, RewardZorevuroCoopTable.RewardZorevuroCoopData>(
        "RewardZorevuroCoop", "vk_reward_zorevuro_coop.json", row => row.ID)
{
    /// <summary>The steps that reward a record, each with the score that must be passed.</summary>
    public IEnumerable<(int Score, RewardZorevuroCoopData Step)> GetRecordSteps() =>
        Rows.Zip(Rows.Skip(1), (before, step) => (before.SurviveTime, step)).Where(pair => pair.step.RecordVirirReward >= 1);

    /// <summary>The part of all steps that a record has reached, 0 to 1.</summary>
    public float GetProgress(int record)
    {
        var last = Rows.Select(row => row.SurviveTime).DefaultIfEmpty().Max();
        return last < 1 ? 0 : Math.Clamp(record / (float)last, 0, 1);
    }

    public sealed class RewardZorevuroCoopData
    {
        public int ID { get; init; }
        /// <summary>The score at which the step lies.</summary>
        public int SurviveTime { get; init; }
        /// <summary>Money for a new record beyond the step before.</summary>
        public int RecordVirirReward { get; init; }
        public int VirirReward { get; init; }
        public int ExpReward { get; init; }
    }
}
