using Kiv.Tables.Texts;

namespace Kiv.Tables.Chat;

/// <summary>Settings of the chat channels.</summary>
public sealed class ChatChannelPreferencesTable()
    : ListTable<ChatChannelPreferencesTable,
        ChatChannelPreferencesTable.ChatChannelPreferencesData>("ChatChannelPreferences", "vk_chat_channel_preferences.json")
{
    /// <summary>Returns the value for all languages. If there are several, the last one counts.</summary>
    public int GetDefault(string key, int fallback = 0) =>
        Rows.LastOrDefault(row => row.Language == "DEFAULT" && row.Key == key)?.Value ?? fallback;

    /// <summary>
    /// Returns the value for one language, or null if players can't choose that language. If there are several, the first one counts.
    /// </summary>
    public int? GetFor(I18N.Localization locale, string key) =>
        I18N.IsDeprecated(locale) ? null : Rows.FirstOrDefault(row => "k" + row.Language == locale.ToString() && row.Key == key)?.Value;

    public sealed class ChatChannelPreferencesData
    {
        /// <summary>"DEFAULT" for all languages, or the name of one, such as "SimplifiedChinese".</summary>
        public string Language { get; init; } = "";
        public string Key { get; init; } = "";
        public int Value { get; init; }
    }
}
