namespace Kiv.Client.Widgets;

/// <summary>What players type is shown as they typed it, never read as markup.</summary>
public static class TypedText
{
    /// <summary>For a name or message inside a text that may hold tags. A space without width keeps its brackets from opening one.</summary>
    public static string Plain(string typed) => typed.Replace("<", "<\u200B");

    /// <summary>The same, with emoji codes such as %12 turned into their pictures; for an <c>emoji</c> text.</summary>
    public static string WithEmoji(string typed) => JOVEmojiText.FromCodes(Plain(typed));
}
