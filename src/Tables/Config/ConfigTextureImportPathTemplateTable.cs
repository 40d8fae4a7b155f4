namespace Kiv.Tables.Config;

public sealed class ConfigTextureImportPathTemplateTable()
    : ListTable<ConfigTextureImportPathTemplateTable,
        ConfigTextureImportPathTemplateTable.ConfigTextureImportPathTemplateData>("ConfigTextureImportPathTemplate",
        "vk_config_texture_import_path_template.json")
{
    public sealed class ConfigTextureImportPathTemplateData
    {
        public string TemplatePath { get; init; } = "";
        [RowOf<ConfigTexturePresetsTable>] public string TexturePreset { get; init; } = "";
        public string PackingTagSuffix { get; init; } = "";
    }
}
