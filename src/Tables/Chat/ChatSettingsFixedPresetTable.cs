using Kiv.Tables.Texts;

namespace Kiv.Tables.Chat;

/// <summary>Macros that every player has, shown in each reader's own language.</summary>
public sealed class ChatSettingsFixedPresetTable()
    : ListTable<ChatSettingsFixedPresetTable,
        ChatSettingsFixedPresetTable.ChatSettingsFixedPresetData>("ChatSettingsFixedPreset", "vk_chat_settings_fixed_preset.json")
{
    public static string? GetText(int id) => Get()?.Rows.FirstOrDefault(row => row.ID == id) is { } row ? I18N.Get(row.TextKey) : null;

    public sealed class ChatSettingsFixedPresetData
    {
        /// <summary>Above 0; sent in place of the text.</summary>
        public int ID { get; init; }
        [TextKey] public string TextKey { get; init; } = "";
    }
}
