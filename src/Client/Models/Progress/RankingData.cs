namespace Kiv.Client.Models;

/// <summary>The ranking pages that the client has received so far, and the best players of past seasons.</summary>
public static class RankingData
{
    public sealed class ServerDataDef : ServerDataBase
    {
        public readonly DataField<SCMatchRanking> LastReceivedRankData = new(Manager.Callbacks.OnReceivedRankData, true);
    }

    public sealed class CustomDataDef : CustomDataBase
    {
        /// <summary>Contains only the rankings that the client has fetched.</summary>
        public readonly DataField<Dictionary<(RankingMode Mode, RankingType Type, RankingTimespan Span), SCMatchRanking>> RankData = new();

        private HallOfFame? _hall;

        /// <summary>
        /// The folder name contains the account and when it was registered, so that another server's winners never show up here.
        /// </summary>
        public string LocalHOFCachePath => Path.Combine(Host.Current.UserFolder, "cache",
            $"{DataManager.User.LoginIDHash}-{DataManager.User.ServerData.RegisterTime.Value}", "HofDatas.dat");

        /// <summary>The outer key is the number of the ranking mode, the inner key is the season.</summary>
        public Dictionary<int, Dictionary<int, SCPrevTopLadder>> CachedHofDatas => Hall.ByMode;

        private HallOfFame Hall => _hall ??= new HallOfFame(LocalHOFCachePath);

        public Dictionary<int, SCPrevTopLadder> GetHofDatas(RankingMode rankingMode) => CachedHofDatas.GetOrAdd((int)rankingMode);

        public void SaveHofDatasToPrefs() => Hall.Save();

        public override void Reset()
        {
            base.Reset();
            _hall = null;
        }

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
