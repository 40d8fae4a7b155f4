using Kiv.Protocol;

namespace Kiv.Client.Models;

/// <summary>The pages of rankings that have come so far, and the best players of past seasons.</summary>
public static class RankingData
{
    public sealed class ServerDataDef : ServerDataBase
    {
        public readonly DataField<SCMatchRanking> LastReceivedRankData = new(Manager.Callbacks.OnReceivedRankData, true);
    }

    public sealed class CustomDataDef : CustomDataBase
    {
        /// <summary>Holds only the rankings that were fetched.</summary>
        public readonly DataField<Dictionary<(RankingMode Mode, RankingType Type, RankingTimespan Span), SCMatchRanking>> RankData = new();

        public SCMatchRanking? GetRanking(RankingMode mode, RankingType type, RankingTimespan span) => RankData.Value.GetValueOrDefault((mode, type, span));
    }

    public sealed class Manager : DataManagerImplBase<ServerDataDef, CustomDataDef>
    {
        internal static class Callbacks
        {
            public static void OnReceivedRankData(SCMatchRanking page)
            {
                if (page.result != ErrorCode.EC_OK)
                    return;
                var entries = page.ranks.Where(entry => entry.level >= 1).OrderBy(entry => entry.rank).ToList();
                page.ranks.Clear();
                page.ranks.AddRange(entries);
                var rankings = DataManager.Ranking.CustomData.RankData.Value;
                var key = (page.rank_mode, page.rank_type, page.time_span);
                if (!rankings.TryAdd(key, page))
                    rankings[key].ranks.AddRange(entries);
            }
        }
    }
}
