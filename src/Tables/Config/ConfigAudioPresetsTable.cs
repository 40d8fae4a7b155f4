/*
 * Holds audio settings in rows keyed by PresetName, so a preset is found by its name; the table
 * may have no rows, because sounds are already made in their final form.
 */
namespace Kiv.Tables.Config;

[MayBeEmpty("The forge makes sounds in their final form.")]
public sealed class ConfigAudioPresetsTable()
    : KeyedTable<ConfigAudioPresetsTable, string,
        ConfigAudioPresetsTable.ConfigAudioPresetsData>("ConfigAudioPresets", "vk_config_audio_presets.json", row => row.PresetName)
{
    public sealed class ConfigAudioPresetsData
    {
        public string PresetName { get; init; } = "";
        public string LoadType { get; init; } = "";
        public string CompressionFormat { get; init; } = "";
        public int SampleRate { get; init; }
        public int Quality { get; init; }
    }
}
