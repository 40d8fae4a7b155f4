/*
 * Assigns audio presets to paths. The rows form a plain list without a key, and the table may have
 * none at all.
 */
namespace Kiv.Tables.Config;

[MayBeEmpty("The forge makes sounds in their final form.")]
public sealed class ConfigAudioImportSettingsTable()
    : ListTable<ConfigAudioImportSettingsTable,
        ConfigAudioImportSettingsTable.ConfigAudioImportSettingsData>("ConfigAudioImportSettings", "vk_config_audio_import_settings.json")
{
    public sealed class ConfigAudioImportSettingsData
    {
        public string Path { get; init; } = "";
        /// <summary>
        /// The key of a preset row, as text.
        /// </summary>
        [RowOf<ConfigAudioPresetsTable>] public string Preset { get; init; } = "";
    }
}
