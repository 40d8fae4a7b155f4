namespace Kiv.Tables.Texts;

/// <summary>Words that are replaced by asterisks in chats.</summary>
public sealed class KivmbannedWordsClientTable()
    : ListTable<KivmbannedWordsClientTable, KivmbannedWordsClientTable.KivmbannedWordsClientData>("kivmbanned_words_client", "vk_kivmbanned_words_client.json")
{
    public sealed class KivmbannedWordsClientData
    {
        public string BannedWords { get; init; } = "";
    }
}
