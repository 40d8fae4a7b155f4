using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Kiv.Check;

/// <summary>Writes a text in all nine languages into a file of texts, and replaces the old row with the same key.</summary>
internal static class TextRows
{
    public const string Usage = "./check text FILE KEY ENGLISH [KOREAN SIMPLIFIED TRADITIONAL VIETNAMESE THAI INDONESIAN SPANISH PORTUGUESE]";

    private static readonly string[] Languages =
        ["English", "Korean", "SimplifiedChinese", "TraditionalChinese", "Vietnamese", "Thai", "Indonesian", "Spanish", "Portuguese"];

    private static readonly JsonSerializerOptions Format = new() { WriteIndented = true, Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping };

    /// <param name="texts">
    /// The texts, with English first. A language without a text is left out, so that players see the English one.
    /// </param>
    public static void Write(string root, string name, string key, string[] texts)
    {
        var file = Path.Combine(root, "content", "tables", "json", "i18n_all", Path.GetFileName(name).ToLowerInvariant() + ".json");
        if (!File.Exists(file))
            Console.WriteLine($"{Path.GetRelativePath(root, file)} is a new file.");
        var rows = File.Exists(file) ? JsonNode.Parse(File.ReadAllBytes(file))!.AsArray() : [];
        var row = rows.FirstOrDefault(row => (string?)row?["Key"] == key);
        if (row == null)
            rows.Add(row = new JsonObject { ["Key"] = key });
        foreach (var (language, text) in Languages.Zip(texts).Where(pair => pair.Second != ""))
            row[language] = text;
        // The JSON writer escapes no-break spaces. This puts them back, so that other rows don't change.
        File.WriteAllText(file, rows.ToJsonString(Format).Replace("\\u00A0", "\u00A0") + "\n");
    }
}
