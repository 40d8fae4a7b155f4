using System.IO.Enumeration;

namespace Kiv.Tables.Config;

[MayBeEmpty("The forge makes pictures in their final form.")]
public sealed class ConfigTextureImportSettingsTable()
    : ListTable<ConfigTextureImportSettingsTable,
        ConfigTextureImportSettingsTable.ConfigTextureImportSettingsData>("ConfigTextureImportSettings", "vk_config_texture_import_settings.json")
{
    /// <summary>Returns the first row whose pattern matches the path.</summary>
    public ConfigTextureImportSettingsData? LookupByPath(string path) => Rows.FirstOrDefault(row => TestWildcardMatch(row.FolderPath, path));

    public string? GetAtlasName(string path) => LookupByPath(path)?.PackingTag.Trim() is { Length: > 0 } tag ? tag : null;

    public static bool TestWildcardMatch(string pattern, string path) =>
        pattern.Length > 0 && FileSystemName.MatchesSimpleExpression(pattern, path, ignoreCase: false);

    public sealed class ConfigTextureImportSettingsData
    {
        /// <summary>The pattern of a path, in which * stands for any characters.</summary>
        public string FolderPath { get; init; } = "";
        /// <summary>The name of the texture atlas.</summary>
        public string PackingTag { get; init; } = "";
        [RowOf<ConfigTexturePresetsTable>] public string TexturePreset { get; init; } = "";
    }
}
