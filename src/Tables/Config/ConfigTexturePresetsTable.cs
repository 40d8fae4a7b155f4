/*
 * Holds texture settings under a preset name, with a separate dithering switch and format for AOS,
 * IOS and PC.
 */
namespace Kiv.Tables.Config;

[MayBeEmpty("The forge makes pictures in their final form.")]
public sealed class ConfigTexturePresetsTable()
    : KeyedTable<ConfigTexturePresetsTable, string,
        ConfigTexturePresetsTable.ConfigTexturePresetsData>("ConfigTexturePresets", "vk_config_texture_presets.json", row => row.PresetName)
{
    public sealed class ConfigTexturePresetsData
    {
        /// <summary>
        /// The key of the row. The TexturePreset columns of the two texture import tables refer to
        /// it, so a rename must be made there too.
        /// </summary>
        public string PresetName { get; init; } = "";
        public string TextureType { get; init; } = "";
        public bool DitheringAOS { get; init; }
        public string FormatAOS { get; init; } = "";
        public bool SplitalphaAOS { get; init; }
        public bool DitheringIOS { get; init; }
        public string FormatIOS { get; init; } = "";
        public bool DitheringPC { get; init; }
        public string FormatPC { get; init; } = "";
    }
}
