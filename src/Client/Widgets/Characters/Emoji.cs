using Kiv.Engine.Drawing;
using Kiv.Tables.Chat;

namespace Kiv.Client.Widgets;

/// <summary>The pictures of an emotion from the chat, or of an emoji that appears automatically.</summary>
public sealed record Emoji(string Folder, float FrameInterval, int FrameCount)
{
    public static Emoji Of(ChatBubbleEmojisTable.ChatBubbleEmojisData row) =>
        new($"Ingame/Emoji/images/{row.RootPath}/{row.EmojiPath}", row.FrameInterval, row.FrameCount);

    public static Emoji Of(AutoEmojiTable.AutoEmojiData row) => new(row.EmojiPath, row.FrameInterval, row.FrameCount);

    /// <param name="frameNo">The number of the picture, counting from 1.</param>
    public string GetFramePath(int frameNo) => $"{Folder}/{frameNo}";

    public Sprite? LoadSingleFrame(int frameNo) => JOVResources.Load<Sprite>(GetFramePath(frameNo));

    public Sprite?[] LoadFrames() => [.. Enumerable.Range(1, Math.Max(0, FrameCount)).Select(LoadSingleFrame)];
}
