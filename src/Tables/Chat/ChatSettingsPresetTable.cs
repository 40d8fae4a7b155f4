namespace Kiv.Tables.Chat;

/// <summary>Texts of chat macros that a player hasn't changed.</summary>
public sealed class ChatSettingsPresetTable()
    : LanguageTable<ChatSettingsPresetTable, ChatSettingsPresetTable.ChatSettingsPresetData>("ChatSettingsPreset", "vk_chat_settings_preset.json")
{
    public sealed class ChatSettingsPresetData
    {
        public int ID { get; init; }
        /// <summary>In the language of its list.</summary>
        public string Text { get; init; } = "";
    }
}
