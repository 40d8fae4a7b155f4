namespace Kiv.Tables.Chat;

/// <summary>Words in the chat that make a character do something.</summary>
public sealed class ChatSettingsCommandTable()
    : LanguageTable<ChatSettingsCommandTable, ChatSettingsCommandTable.ChatSettingsCommandData>("ChatSettingsCommand", "vk_chat_settings_command.json")
{
    /// <summary>Returns the first command that the line contains. Every line contains an empty command.</summary>
    public ChatSettingsCommandData? FindIn(string line) => Rows.FirstOrDefault(row => line.Contains(row.Command, StringComparison.Ordinal));

    public sealed class ChatSettingsCommandData
    {
        /// <summary>The word to look for in a line of the chat.</summary>
        public string Command { get; init; } = "";
        [ValueOf("JOVMeshCharacter.EState")] public string AnimationState { get; init; } = "";
        /// <summary>The sound of the command; empty for none.</summary>
        public string SoundClip { get; init; } = "";
        /// <summary>The number of the emoji among those of the character who speaks.</summary>
        public int EmojiID { get; init; }
    }
}
