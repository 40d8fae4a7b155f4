namespace Kiv.Tables.Config;

/// <summary>Which folders belong to a bundle of resources.</summary>
[MayBeEmpty("Content lies in plain files.")]
public sealed class ConfigAssetBundleTable()
    : ListTable<ConfigAssetBundleTable, ConfigAssetBundleTable.ConfigAssetBundleData>("ConfigAssetBundle", "vk_config_asset_bundle.json")
{
    public sealed class ConfigAssetBundleData
    {
        public string Name { get; init; } = "";
        public string[] FolderPath { get; init; } = [];
        /// <summary>How the bundle is loaded: 0 undefined, 1 decrypted in memory, 2 from a file, 3 decrypted from a stream.</summary>
        public int LoadMethodType { get; init; }
    }
}
