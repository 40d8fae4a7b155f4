namespace Kiv.Tables.Config;

/// <summary>Which folders make up a resource bundle.</summary>
[MayBeEmpty("Content lies in plain files.")]
public sealed class ConfigAssetBundleTable()
    : ListTable<ConfigAssetBundleTable, ConfigAssetBundleTable.ConfigAssetBundleData>("ConfigAssetBundle", "vk_config_asset_bundle.json")
{
    public sealed class ConfigAssetBundleData
    {
        public string Name { get; init; } = "";
        public string[] FolderPath { get; init; } = [];
        /// <summary>0 undefined, 1 decrypted in memory, 2 from a file, 3 decrypted from a stream.</summary>
        public int LoadMethodType { get; init; }
    }
}
