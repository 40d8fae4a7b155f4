namespace Kiv.Client.Widgets;

/// <summary>Shows texts exactly as players have typed them, so that they can't contain tags.</summary>
public static class TypedText
{
    /// <summary>For a name or message inside a text that may contain tags. An invisible space after each "&lt;" prevents a tag.</summary>
    public static string Plain(string typed) => typed.Replace("<", "<\u200B");

    /// <summary>Does the same, and also converts emoji codes such as %12 to pictures. The result is for an <c>emoji</c> text.</summary>
    public static string WithEmoji(string typed) => JOVEmojiText.FromCodes(Plain(typed));
}
