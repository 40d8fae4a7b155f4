namespace Kiv.Tables.Config;

/// <summary>Web pages that the lobby's menu can open.</summary>
[MayBeEmpty("Kiv has no web pages. People who run a server can add their own.")]
public sealed class URLsTable()
    : KeyedTable<URLsTable, int, URLsTable.URLsData>("URLs", "vk_urls.json", row => row.ID)
{
    /// <summary>Returns the page, or null if it isn't an ordinary web address.</summary>
    public static Uri? GetPage(int id) =>
        Uri.TryCreate(GetTableRow(id)?.URL, UriKind.Absolute, out var page) && page.Scheme is "http" or "https" ? page : null;

    public sealed class URLsData
    {
        public int ID { get; init; }
        public string URL { get; init; } = "";
    }
}
