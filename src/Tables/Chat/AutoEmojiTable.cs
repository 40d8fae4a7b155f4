using Kiv.Tables.Paths;

namespace Kiv.Tables.Chat;

/// <summary>Emojis that appear by themselves when something happens in a match.</summary>
public sealed class AutoEmojiTable()
    : KeyedTable<AutoEmojiTable, int, AutoEmojiTable.AutoEmojiData>("AutoEmoji", "vk_auto_emoji.json", row => row.ItemID)
{
    public sealed class AutoEmojiData
    {
        /// <summary>The item that the player has to put into an auto emoji slot.</summary>
        [RowOf<ItemTable>] public int ItemID { get; init; }
        public int EmojiType { get; init; }
        /// <summary>The pictures are at "EmojiPath/1", "EmojiPath/2" and so on.</summary>
        [ResourcePath("{0}/1")] public string EmojiPath { get; init; } = "";
        [RowOf<ResourcePathSoundClipsTable>] public string SoundClip { get; init; } = "";
        /// <summary>In seconds.</summary>
        public float FrameInterval { get; init; }
        public int FrameCount { get; init; }
        [ValueOf("JOVMeshCharacter.EState")] public string AnimationState { get; init; } = "";
    }
}
