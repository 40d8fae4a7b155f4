namespace Kiv.Tables.Chat;

/// <summary>Words that make a character act.</summary>
public sealed class ChatSettingsCommandTable()
    : LanguageTable<ChatSettingsCommandTable, ChatSettingsCommandTable.ChatSettingsCommandData>("ChatSettingsCommand", "vk_chat_settings_command.json")
{
    /// <summary>The first command that the line contains.</summary>
    public ChatSettingsCommandData? FindIn(string line) =>
        Rows.FirstOrDefault(row => row.Command.Length > 0 && line.Contains(row.Command, StringComparison.Ordinal));

    public sealed class ChatSettingsCommandData
    {
        /// <summary>A chat line that contains it makes the character act.</summary>
        public string Command { get; init; } = "";
        /// <summary>Name of a JOVMeshCharacter.EState member, letter case ignored.</summary>
        public string AnimationState { get; init; } = "";
        /// <summary>Emote sound, empty for none.</summary>
        public string SoundClip { get; init; } = "";
        /// <summary>Number of the emoji among those of the speaking character.</summary>
        public int EmojiID { get; init; }
    }
}
