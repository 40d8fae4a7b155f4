namespace Kiv.Client.Models;

/// <summary>The weeks of the weekly ranking, and the player's result in the last week that brought a reward.</summary>
public static class WeeklyRankingData
{
    public sealed class ServerDataDef : ServerDataBase
    {
        public readonly DataField<long> StartTs = new();
        public readonly DataField<long> EndTs = new();
        public readonly DataField<long> NextStartTs = new();
        public readonly DataField<long> NextEndTs = new();
        public readonly DataField<bool> HasReward = new();
        public readonly DataField<List<SCCheckWeeklyRankingReward.RewardItem>> Rewards = new();
        public readonly DataField<int> Rank = new();
        public readonly DataField<int> Score = new();
    }

    public sealed class CustomDataDef : CustomDataBase;

    public sealed class Manager : DataManagerImplBase<ServerDataDef, CustomDataDef>;
}
