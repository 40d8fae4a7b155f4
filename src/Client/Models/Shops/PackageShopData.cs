namespace Kiv.Client.Models;

/// <summary>Packages that are on sale for a limited time. A bought package gives its rewards step by step.</summary>
public static class PackageShopData
{
    public sealed class ServerDataDef : ServerDataBase
    {
        /// <summary>The packages that are on sale.</summary>
        public readonly DataField<SCPackageBoxData> PackageBoxData = new(Manager.Callbacks.OnPackageBoxDataReceived, false);

        /// <summary>The packages that the player has bought.</summary>
        public readonly DataField<SCShowPackageBox> MyPackageBox = new();
    }

    public sealed class CustomDataDef : CustomDataBase
    {
        /// <summary>The moment when the client has to fetch the list again, or 0 for never.</summary>
        public readonly DataField<long> NextUpdateRemainTimestamp = new();
    }

    public sealed class Manager : DataManagerImplBase<ServerDataDef, CustomDataDef>
    {
        private const string TagPrefix = "PKGSHOP_";

        private List<PbPackageInfo> OnSale => ServerData.PackageBoxData.Value.running_package_info;
        private List<PbPackageInfo> Bought => ServerData.MyPackageBox.Value.buying_package_info;
        private IEnumerable<PbPackageInfo> Available => OnSale.Where(package => DataManager.User.ServerData.Level >= package.min_level);

        public string MakeNewTagKey(PbPackageInfo package) => $"{TagPrefix}{package.package_id}_{package.start_ts}";

        public void AddNewTag(PbPackageInfo package) => StoredTag.Add(MakeNewTagKey(package));

        public void RemoveNewTag(PbPackageInfo package) => StoredTag.MarkSeen(MakeNewTagKey(package));

        /// <summary>True if the player hasn't seen the package yet, or can take one of its rewards.</summary>
        public bool IsShowNewTag(PbPackageInfo package) => StoredTag.IsUnseen(MakeNewTagKey(package)) || HasReward(package);

        public bool IsShowNewTag() => Available.Any(IsShowNewTag);

        /// <summary>True if the player can take a reward of a package now.</summary>
        public bool HasReward() => Available.Any(HasReward);

        /// <summary>Returns the moment when the first sale ends, or 0 when nothing is on sale.</summary>
        public long GetNextCloseRemainTimestamp() => OnSale.Select(package => package.end_ts).DefaultIfEmpty().Min();

        public bool IsClosePackageShop() => !Available.Any(package => package.end_ts > ServerTime.UtcNow.ToTimestamp());

        public void AddPurchasedPackageInfo(PbPackageInfo package)
        {
            Bought.Add(package);
            ServerData.MyPackageBox.Renotify();
        }

        public void UpdatePackageInfo(PbPackageInfo package)
        {
            Bought.ReplaceFirst(own => own.package_id == package.package_id, package);
            ServerData.MyPackageBox.Renotify();
        }

        public bool HasReward(PbPackageInfo package) => Available.Any(other => other.package_id == package.package_id)
            && Bought.Find(own => own.package_id == package.package_id) is { } bought
            && bought.reward_info.Exists(reward => !reward.is_received && bought.max_count >= reward.goal_count);

        internal static class Callbacks
        {
            public static void OnPackageBoxDataReceived(SCPackageBoxData sale)
            {
                var shop = DataManager.PackageShop;
                shop.CustomData.NextUpdateRemainTimestamp.Value = sale.result != ErrorCode.EC_OK || sale.package_remain_sec.Count == 0
                    ? 0
                    : Math.Min(ServerTime.UtcNow.ToTimestamp() + sale.package_remain_sec.Min(), sale.next_refresh_ts);
                if (sale.result != ErrorCode.EC_OK)
                    return;
                var running = shop.OnSale.Select(shop.MakeNewTagKey).ToHashSet();
                PlayerPreferences.RemoveAll(TagPrefix, key => !running.Contains(key));
                foreach (var package in shop.Available)
                    shop.AddNewTag(package);
            }
        }
    }
}
