/*
 * Passes the table name, the JSON file and the row type to ListTable; the attribute records why no
 * rows are acceptable, and a row's column starts empty.
 */
namespace Kiv.Tables.Texts;

/// <summary>Words that can't be in a nickname.</summary>
[MayBeEmpty("The common list of reserved words holds in every region.")]
public sealed class KivmreservedWordsVietnamClientTable()
    : ListTable<KivmreservedWordsVietnamClientTable,
        KivmreservedWordsVietnamClientTable.KivmreservedWordsVietnamClientData>("kivmreserved_words_vietnam_client",
        "vk_kivmreserved_words_vietnam_client.json")
{
    public sealed class KivmreservedWordsVietnamClientData
    {
        public string ReservedWords { get; init; } = "";
    }
}
