/*
 * Gives ListTable the table's name, its JSON file and the row type, whose only column stays an
 * empty string instead of null when nothing sets it.
 */
namespace Kiv.Tables.Texts;

/// <summary>Words that are replaced by asterisks in chats.</summary>
[MayBeEmpty("The common list of banned words holds in every region.")]
public sealed class KivmbannedWordsVietnamClientTable()
    : ListTable<KivmbannedWordsVietnamClientTable,
        KivmbannedWordsVietnamClientTable.KivmbannedWordsVietnamClientData>("kivmbanned_words_vietnam_client", "vk_kivmbanned_words_vietnam_client.json")
{
    public sealed class KivmbannedWordsVietnamClientData
    {
        public string BannedWords { get; init; } = "";
    }
}
