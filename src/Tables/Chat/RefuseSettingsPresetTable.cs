namespace Kiv.Tables.Chat;

/// <summary>Texts with which players can decline an invitation.</summary>
public sealed class RefuseSettingsPresetTable()
    : LanguageTable<RefuseSettingsPresetTable, RefuseSettingsPresetTable.RefuseSettingsPresetData>("RefuseSettingsPreset", "vk_refuse_settings_preset.json")
{
    public sealed class RefuseSettingsPresetData
    {
        public int ID { get; init; }
        /// <summary>The text of the answer. Each language has its own list of texts.</summary>
        public string Text { get; init; } = "";
    }
}
