/*
 * Pairs path templates with texture presets, as a plain list without a key, so rows are reached by
 * going through them.
 */
namespace Kiv.Tables.Config;

[MayBeEmpty("The forge makes pictures in their final form.")]
public sealed class ConfigTextureImportPathTemplateTable()
    : ListTable<ConfigTextureImportPathTemplateTable,
        ConfigTextureImportPathTemplateTable.ConfigTextureImportPathTemplateData>("ConfigTextureImportPathTemplate",
        "vk_config_texture_import_path_template.json")
{
    public sealed class ConfigTextureImportPathTemplateData
    {
        public string TemplatePath { get; init; } = "";
        /// <summary>
        /// The PresetName of a row in ConfigTexturePresetsTable, which is that table's key.
        /// </summary>
        [RowOf<ConfigTexturePresetsTable>] public string TexturePreset { get; init; } = "";
        public string PackingTagSuffix { get; init; } = "";
    }
}
