using Kiv.Tables.Paths;

namespace Kiv.Tables.Chat;

/// <summary>Animated emojis that a character shows in a balloon.</summary>
public sealed class ChatBubbleEmojisTable()
    : ListTable<ChatBubbleEmojisTable, ChatBubbleEmojisTable.ChatBubbleEmojisData>("ChatBubbleEmojis", "vk_chat_bubble_emojis.json")
{
    private const int Emoticon = 12;

    /// <summary>
    /// Finds the emoji of an item by the item's three types. If the second type is small, the third is the id of the emoji. If it is
    /// larger, it is the id of a character, and the third is the emoji's number there.
    /// </summary>
    public ChatBubbleEmojisData? FindOfItem(int type1, int type2, int type3) => type1 != Emoticon ? null
        : type2 <= Emoticon ? Rows.FirstOrDefault(row => row.ID == type3)
        : Rows.FirstOrDefault(row => row.CharacterID == type2 && row.EmojiID == type3);

    public sealed class ChatBubbleEmojisData
    {
        /// <summary>Each emoji has its own id, also across characters.</summary>
        public int ID { get; init; }
        [RowOf<CharacterTable>] public int CharacterID { get; init; }
        /// <summary>The pictures are at "Ingame/Emoji/images/RootPath/EmojiPath/1" and so on.</summary>
        public string RootPath { get; init; } = "";
        public string EmojiPath { get; init; } = "";
        /// <summary>The number of the emoji among those of the same character.</summary>
        public int EmojiID { get; init; }
        /// <summary>In seconds.</summary>
        public float FrameInterval { get; init; }
        public int FrameCount { get; init; }
        [RowOf<ResourcePathSoundClipsTable>] public string SoundClip { get; init; } = "";
        [ValueOf("JOVMeshCharacter.EState")] public string AnimationState { get; init; } = "";
        /// <summary>The text in the balloon. If it is empty, there is only the sound and no balloon.</summary>
        [TextKey] public string BubbleTextKey { get; init; } = "";
        /// <summary>Whether players can use the emoji without owning it.</summary>
        public bool IsBuiltIn { get; init; }
    }
}
