using Kiv.Engine.Drawing;
using Kiv.Tables.Chat;

namespace Kiv.Client.Ui;

/// <summary>The small pictures of chat texts, in the order of their table.</summary>
public static class JOVEmojiSpriteProvider
{
    /// <summary>Emoticons from here on are the system's own and not offered to players.</summary>
    public const int FirstSystemEmoji = 1000;

    public const int Megaphone = 1000;

    private const string Folder = "UI/Icons/Emoticons/image/slice/";

    /// <param name="Name">The id in decimal, as texts name it.</param>
    public readonly record struct IconName(string Name, Sprite? Sprite);

    public static IEnumerable<IconName> AllEmojis => Emojis(static _ => true);

    public static IEnumerable<IconName> UserPermittedEmojis => Emojis(static id => id < FirstSystemEmoji);

    public static Sprite? LoadSprite(string tableEmotePath) => Host.Current.Resources.Load<Sprite>(Folder + tableEmotePath);

    /// <summary>The picture of that name; the first one when there is none of it.</summary>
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
