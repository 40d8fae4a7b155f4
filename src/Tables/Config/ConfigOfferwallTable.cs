/*
 * Holds the keys and switches of an offer wall, one row per environment, found by the
 * environment's name in Id; the table may be empty, so a lookup must allow for a missing row.
 */
namespace Kiv.Tables.Config;

[MayBeEmpty("There is no offer wall.")]
public sealed class ConfigOfferwallTable()
    : KeyedTable<ConfigOfferwallTable, string, ConfigOfferwallTable.ConfigOfferwallData>("ConfigOfferwall", "vk_config_offerwall.json", row => row.Id)
{
    public sealed class ConfigOfferwallData
    {
        /// <summary>The name of an environment, such as "OFFERWALL_LIVE".</summary>
        public string Id { get; init; } = "";
        public string AOSSdkKey { get; init; } = "";
        public string IOSSdkKey { get; init; } = "";
        public string GCMSenderKey { get; init; } = "";
        public bool IsDebugMode { get; init; }
        public bool TryToReconnect { get; init; }
    }
}
