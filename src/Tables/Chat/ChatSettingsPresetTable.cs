namespace Kiv.Tables.Chat;

/// <summary>The texts of chat macros, until the player changes them.</summary>
public sealed class ChatSettingsPresetTable()
    : LanguageTable<ChatSettingsPresetTable, ChatSettingsPresetTable.ChatSettingsPresetData>("ChatSettingsPreset", "vk_chat_settings_preset.json")
{
    public sealed class ChatSettingsPresetData
    {
        public int ID { get; init; }
        /// <summary>The text of the macro. Each language has its own list of texts.</summary>
        public string Text { get; init; } = "";
    }
}
