namespace Kiv.Tables.Chat;

/// <summary>Texts with which invitations are refused.</summary>
public sealed class RefuseSettingsPresetTable()
    : LanguageTable<RefuseSettingsPresetTable, RefuseSettingsPresetTable.RefuseSettingsPresetData>("RefuseSettingsPreset", "vk_refuse_settings_preset.json")
{
    public sealed class RefuseSettingsPresetData
    {
        public int ID { get; init; }
        /// <summary>In the language of its list.</summary>
        public string Text { get; init; } = "";
    }
}
