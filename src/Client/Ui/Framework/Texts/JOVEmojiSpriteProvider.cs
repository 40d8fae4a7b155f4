using Kiv.Engine.Drawing;
using Kiv.Tables.Chat;

namespace Kiv.Client.Ui;

/// <summary>The small pictures in chat texts, in the order of their table.</summary>
public static class JOVEmojiSpriteProvider
{
    /// <summary>Emoticons with this id or a higher one are only for the game's own messages. Players can't choose them.</summary>
    public const int FirstSystemEmoji = 1000;

    public const int Megaphone = 1000;

    private const string Folder = "UI/Icons/Emoticons/image/slice/";

    /// <param name="Name">The emoticon's id as a decimal number, as in texts.</param>
    public readonly record struct IconName(string Name, Sprite? Sprite);

    public static IEnumerable<IconName> AllEmojis => Emojis(static _ => true);

    public static IEnumerable<IconName> UserPermittedEmojis => Emojis(static id => id < FirstSystemEmoji);

    public static Sprite? LoadSprite(string tableEmotePath) => Host.Current.Resources.Load<Sprite>(Folder + tableEmotePath);

    /// <summary>Returns the picture with this name, or the first picture if there is none.</summary>
    internal static Sprite? Find(string name)
    {
        string? first = null;
        foreach (var row in ChatEmoticonsTable.Get()?.Rows ?? [])
        {
            if (row.Path.Length == 0)
                continue;
            first ??= row.Path;
            if (int.TryParse(name, out var id) && row.ID == id)
                return LoadSprite(row.Path);
        }
        return first == null ? null : LoadSprite(first);
    }

    private static IEnumerable<IconName> Emojis(Func<int, bool> isWanted) =>
        from row in ChatEmoticonsTable.Get()?.Rows ?? []
        where row.Path.Length > 0 && isWanted(row.ID)
        select new IconName(row.ID.ToString(), LoadSprite(row.Path));
}
