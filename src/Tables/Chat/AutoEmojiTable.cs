using Kiv.Tables.Paths;

namespace Kiv.Tables.Chat;

/// <summary>Emojis that show by themselves when something happens in a match.</summary>
public sealed class AutoEmojiTable()
    : KeyedTable<AutoEmojiTable, int, AutoEmojiTable.AutoEmojiData>("AutoEmoji", "vk_auto_emoji.json", row => row.ItemID)
{
    public sealed class AutoEmojiData
    {
        /// <summary>Equipped in one of the auto-emoji slots.</summary>
        public int ItemID { get; init; }
        public int EmojiType { get; init; }
        /// <summary>The frames lie at "EmojiPath/1" and so on.</summary>
        public string EmojiPath { get; init; } = "";
        [RowOf<ResourcePathSoundClipsTable>] public string SoundClip { get; init; } = "";
        /// <summary>In seconds.</summary>
        public float FrameInterval { get; init; }
        public int FrameCount { get; init; }
        public string AnimationState { get; init; } = "";
    }
}
