using System.Text.RegularExpressions;

namespace Kiv.Tables.Config;

[MayBeEmpty("The forge makes pictures in their final form.")]
public sealed class ConfigTextureImportSettingsTable()
    : ListTable<ConfigTextureImportSettingsTable,
        ConfigTextureImportSettingsTable.ConfigTextureImportSettingsData>("ConfigTextureImportSettings", "vk_config_texture_import_settings.json")
{
    public sealed class ConfigTextureImportSettingsData
    {
        /// <summary>The pattern of a path, in which * stands for any characters.</summary>
        public string FolderPath { get; init; } = "";
        /// <summary>The name of the texture atlas.</summary>
        public string PackingTag { get; init; } = "";
        [RowOf<ConfigTexturePresetsTable>] public string TexturePreset { get; init; } = "";
    }
}

public static class ConfigTextureImportSettingsTableExtension
{
    /// <summary>Returns the first row whose pattern matches the path.</summary>
    public static ConfigTextureImportSettingsTable.ConfigTextureImportSettingsData? LookupByPath(this ConfigTextureImportSettingsTable table, string path) =>
        table.Rows.FirstOrDefault(row => TestWildcardMatch(row.FolderPath, path));

    public static string? GetAtlasName(this ConfigTextureImportSettingsTable table, string path) =>
        table.LookupByPath(path)?.PackingTag.Trim() is { Length: > 0 } tag ? tag : null;

    /// <summary>
    /// A pattern such as "Art/Maps/*" matches paths that begin with the text before the star. Any other pattern is a regular expression,
    /// except that * stands for any characters, and can match a part of the path.
    /// </summary>
    public static bool TestWildcardMatch(string pattern, string path) => pattern switch
    {
        "" => false,
        [_, _, .., '*'] => path.StartsWith(pattern[..^1], StringComparison.Ordinal),
        _ => Regex.IsMatch(path, pattern.Replace("*", ".*", StringComparison.Ordinal)),
    };
}
