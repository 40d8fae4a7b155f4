/*
 * Ties a table name and a JSON file to rows with one text column, which starts as an empty string.
 */
namespace Kiv.Tables.Texts;

/// <summary>Words that can't be in a nickname.</summary>
public sealed class KivmreservedWordsClientTable()
    : ListTable<KivmreservedWordsClientTable,
        KivmreservedWordsClientTable.KivmreservedWordsClientData>("kivmreserved_words_client", "vk_kivmreserved_words_client.json")
{
    public sealed class KivmreservedWordsClientData
    {
        public string ReservedWords { get; init; } = "";
    }
}
