using Kiv.Tables.Paths;

namespace Kiv.Tables.Chat;

/// <summary>Animated emojis that a character shows in a balloon.</summary>
public sealed class ChatBubbleEmojisTable()
    : ListTable<ChatBubbleEmojisTable, ChatBubbleEmojisTable.ChatBubbleEmojisData>("ChatBubbleEmojis", "vk_chat_bubble_emojis.json")
{
    private const int Emoticon = 12;

    /// <summary>
    /// The emoji that an item gives, by the item's three type columns. With a small second type the third is the emoji's id; a larger one is a
    /// character, and the third is its emoji number.
    /// </summary>
    public ChatBubbleEmojisData? FindOfItem(int type1, int type2, int type3) => type1 != Emoticon ? null
        : type2 <= Emoticon ? Rows.FirstOrDefault(row => row.ID == type3)
        : Rows.FirstOrDefault(row => row.CharacterID == type2 && row.EmojiID == type3);

    public sealed class ChatBubbleEmojisData
    {
        /// <summary>Unique over the table.</summary>
        public int ID { get; init; }
        [RowOf<CharacterTable>] public int CharacterID { get; init; }
        /// <summary>The frames lie at "Ingame/Emoji/images/RootPath/EmojiPath/1" and so on.</summary>
        public string RootPath { get; init; } = "";
        public string EmojiPath { get; init; } = "";
        /// <summary>Number of the emoji among those of its character.</summary>
        public int EmojiID { get; init; }
        /// <summary>In seconds.</summary>
        public float FrameInterval { get; init; }
        public int FrameCount { get; init; }
        [RowOf<ResourcePathSoundClipsTable>] public string SoundClip { get; init; } = "";
        /// <summary>Name of a JOVMeshCharacter.EState member, letter case ignored.</summary>
        public string AnimationState { get; init; } = "";
        /// <summary>Without it no balloon is shown, only the sound is heard.</summary>
        [TextKey] public string BubbleTextKey { get; init; } = "";
        /// <summary>Usable without owning it.</summary>
        public bool IsBuiltIn { get; init; }
    }
}
