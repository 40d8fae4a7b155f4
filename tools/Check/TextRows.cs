using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Kiv.Check;

/// <summary>Writes a text's row with all nine languages into a file of texts, in place of the row that has its key.</summary>
internal static class TextRows
{
    public const string Usage = "./check text FILE KEY ENGLISH [KOREAN SIMPLIFIED TRADITIONAL VIETNAMESE THAI INDONESIAN SPANISH PORTUGUESE]";

    private static readonly JsonSerializerOptions Format = new() { WriteIndented = true, Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping };

    /// <param name="texts">English first. Languages that aren't given get empty places to fill in.</param>
    public static void Write(string root, string name, string key, string[] texts)
    {
        var file = Path.Combine(root, "content", "tables", "json", "i18n_all", Path.GetFileName(name).ToLowerInvariant() + ".json");
        var rows = File.Exists(file) ? JsonNode.Parse(File.ReadAllBytes(file))!.AsArray() : [];
        var row = rows.FirstOrDefault(row => (string?)row?["Key"] == key);
        if (row == null)
            rows.Add(row = new JsonObject { ["Key"] = key });
        foreach (var (index, language) in TextCheck.Languages.Prepend("English").Index())
            row[language] = texts.ElementAtOrDefault(index) ?? (string?)row[language] ?? "";
        // The writer escapes no-break spaces, which would change the rows that have one.
        File.WriteAllText(file, rows.ToJsonString(Format).Replace("\\u00A0", "\u00A0") + "\n");
    }
}
