using System.Collections;
using System.Reflection;
using System.Text.RegularExpressions;
using Kiv.Tables;
using Kiv.Tables.Texts;

namespace Kiv.Check;

/// <summary>Texts: every key in use has a text in every language, translations are translated and have the same placeholders.</summary>
internal sealed partial class TextCheck(Findings findings)
{
    private static readonly I18N.Localization[] _languages = [.. Enum.GetValues<I18N.Localization>().Where(language => language != I18N.Localization.kMaxLocal)];

    [Check("texts")]
    public static void Run(Findings findings)
    {
        var check = new TextCheck(findings);
        check.LookAtCode();
        check.LookAtTables();
        check.LookAtTranslations();
    }

    private void LookAtCode()
    {
        var files = from folder in new[] { "src", "content" }
                    from file in Directory.EnumerateFiles(Path.Combine(findings.Root, folder), "*.*", SearchOption.AllDirectories)
                    where Path.GetExtension(file) is ".cs" or ".ui"
                    where !file.Contains($"{Path.DirectorySeparatorChar}obj{Path.DirectorySeparatorChar}")
                    select file;
        foreach (var file in files)
        {
            var line = 0;
            foreach (var text in File.ReadLines(file))
            {
                line++;
                // Comments explain what a key looks like.
                if (!text.TrimStart().StartsWith("//"))
                    foreach (Match key in (file.EndsWith(".cs") ? KeyInCode() : KeyInTemplate()).Matches(text))
                        LookAtUse(key.Groups[1].Value, file, line);
            }
        }
    }

    private void LookAtTables()
    {
        foreach (var table in DataTableLoader.Instance.Tables)
        {
            var path = table.GetLocalDataPath();
            var lines = new Lazy<string[]>(() => File.ReadAllLines(findings.Texts.FindFile(path)!));
            foreach (var row in table.AllRows)
                foreach (var column in row.GetType().GetProperties().Where(column => column.IsDefined(typeof(TextKeyAttribute))))
                    foreach (var key in Keys(column, row).Where(key => key.Length > 0 && !IsWhole(key)))
                        LookAtUse(key, path, 1 + Math.Max(0, Array.FindIndex(lines.Value, line => line.Contains($"\"{key}\""))));
        }
    }

    private void LookAtUse(string key, string file, int line)
    {
        if (!I18N.Contains(key))
            findings.Add(file, line, $"\"{key}\" has no text; add a row to Tables/Json/I18N_All/{key.Split(':')[0].ToLowerInvariant()} or another file there");
        else if (_languages.Where(language => Find(key)?[language] == null).ToList() is { Count: > 0 } missing)
            findings.Add(file, line, $"\"{key}\" has no text in {string.Join(", ", missing.Select(Name))}");
    }

    private void LookAtTranslations()
    {
        var folder = I18NAllTable.Get()?.GetLocalDataPath() + "/";
        foreach (var path in findings.Texts.PathsBelow(folder).Append("Tables/Json/I18N_Bootup"))
            foreach (var json in LocatedJson.Parse(findings.Texts.Read(path)!).Items)
                if (Find(json.Members.Find(member => member.Name == "Key").Value?.Text ?? "") is { English: { } english } row)
                    foreach (var language in _languages.Where(language => language != I18N.Localization.kEnglish && !string.IsNullOrEmpty(row[language])))
                    {
                        if (row[language] == row[I18N.Localization.kEnglish] && !row.IsName)
                            findings.Add(path, json.Line, $"{Name(language)} of \"{row.Key}\" equals the English text; translate it, or say \"IsName\": true");
                        if (!Placeholders(row[language]!).SetEquals(Placeholders(english)))
                            findings.Add(path, json.Line, $"{Name(language)} of \"{row.Key}\" must have the placeholders of the English text: {english}");
                    }
    }

    private static TextData? Find(string key) => I18NAllTable.GetTableRow(key) ?? I18NBootupTable.GetTableRow(key) ?? I18NMailTable.GetTableRow(key);

    private static bool IsWhole(string key) => Find(key) is { } row && _languages.All(language => row[language] != null);

    private static HashSet<string> Placeholders(string text) => [.. Placeholder().Matches(text).Select(match => match.Value)];

    private static string Name(I18N.Localization language) => language.ToString()[1..];

    private static IEnumerable<string> Keys(PropertyInfo column, object row) => column.GetValue(row) switch
    {
        string key => [key],
        IEnumerable keys => keys.OfType<string>(),
        _ => [],
    };

    [GeneratedRegex("\"([A-Z][A-Z0-9]+:[A-Z0-9]+_[A-Z0-9_]*[A-Z0-9](?:_\\{0\\})?)\"")]
    private static partial Regex KeyInCode();

    [GeneratedRegex(@"[\s=""]([A-Z][A-Z0-9]+:[A-Z0-9]+_[A-Z0-9_]*[A-Z0-9])(?=$|[\s""])")]
    private static partial Regex KeyInTemplate();

    [GeneratedRegex(@"\{\d|\[[A-Za-z]+\d*\]")]
    private static partial Regex Placeholder();
}
