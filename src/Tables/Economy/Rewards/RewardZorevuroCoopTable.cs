namespace Kiv.Tables.Economy.Rewards;

/// <summary>The rewards of the cooperative survival mode.</summary>
public sealed class RewardZorevuroCoopTable()
    : KeyedTable<RewardZorevuroCoopTable, int, RewardZorevuroCoopTable.RewardZorevuroCoopData>(
        "RewardZorevuroCoop", "vk_reward_zorevuro_coop.json", row => row.ID)
{
    /// <summary>Returns the steps that reward a new record, each with the score that the player has to pass.</summary>
    public IEnumerable<(int Score, RewardZorevuroCoopData Step)> GetRecordSteps() =>
        Rows.Zip(Rows.Skip(1), (before, step) => (before.SurviveTime, step)).Where(pair => pair.step.RecordVirirReward >= 1);

    /// <summary>Returns how much of the way to the last step a record has reached, from 0 to 1.</summary>
    public float GetProgress(int record)
    {
        var last = Rows.Select(row => row.SurviveTime).DefaultIfEmpty().Max();
        return last < 1 ? 0 : Math.Clamp(record / (float)last, 0, 1);
    }

    public sealed class RewardZorevuroCoopData
    {
        public int ID { get; init; }
        /// <summary>The highest score of this step. The next step begins one second later.</summary>
        public int SurviveTime { get; init; }
        /// <summary>The money for a new record that is higher than the step before.</summary>
        public int RecordVirirReward { get; init; }
        public int VirirReward { get; init; }
        public int ExpReward { get; init; }
    }
}
