using Kiv.Tables.Texts;

namespace Kiv.Tables.Chat;

/// <summary>Chat macros that every player has. Each reader sees them in their own language.</summary>
public sealed class ChatSettingsFixedPresetTable()
    : ListTable<ChatSettingsFixedPresetTable,
        ChatSettingsFixedPresetTable.ChatSettingsFixedPresetData>("ChatSettingsFixedPreset", "vk_chat_settings_fixed_preset.json")
{
    public static string? GetText(int id) => Get()?.Rows.FirstOrDefault(row => row.ID == id) is { } row ? I18N.Get(row.TextKey) : null;

    public sealed class ChatSettingsFixedPresetData
    {
        /// <summary>Always above 0. The client sends this number instead of the text.</summary>
        public int ID { get; init; }
        [TextKey] public string TextKey { get; init; } = "";
    }
}
