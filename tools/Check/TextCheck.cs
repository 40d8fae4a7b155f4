using System.Text.RegularExpressions;
using Kiv.Tables.Texts;

namespace Kiv.Check;

/// <summary>Checks that every text in use exists in all languages, with the same placeholders.</summary>
internal sealed partial class TextCheck(Findings findings)
{
    /// <summary>The languages that players can choose, besides English.</summary>
    private static readonly string[] Languages = ["Korean", "SimplifiedChinese", "TraditionalChinese", "Vietnamese", "Thai", "Indonesian"];

    [Check("texts")]
    public static void Run(Findings findings)
    {
        var check = new TextCheck(findings);
        foreach (var path in findings.Texts.PathsBelow("Tables/Json/I18N_All/").Append("Tables/Json/I18N_Bootup"))
            if (findings.Texts.Read(path) is { } text)
                foreach (var row in LocatedJson.Parse(text).Items)
                    check.LookAtRow(path, row);
        check.LookAtCode();
    }

    private void LookAtRow(string path, LocatedJson row)
    {
        var columns = row.Members.ToDictionary(member => member.Name, member => member.Value.Text);
        var key = columns.GetValueOrDefault("Key", "");
        var english = columns.GetValueOrDefault("English", "");
        // Players don't see the texts of lab scenes.
        if (key.StartsWith("LAB:"))
            return;
        if (english == "")
            findings.Add(path, row.Line, $"{key} has no English text");
        foreach (var (language, _) in columns.Where(column => column.Value == "" && column.Key != "English"))
            findings.Add(path, row.Line, $"{key}: {language} is empty, so players see nothing; leave it out, and they see the English text");
        // Only counts texts without any translation, since screens are written in English first and translated later.
        if (english != "" && Languages.All(language => columns.GetValueOrDefault(language, "") == ""))
        {
            findings.AddUntranslated(path, row.Line, key);
            return;
        }

        foreach (var language in Languages)
        {
            if (!columns.TryGetValue(language, out var text))
                findings.Add(path, row.Line, $"{key} has no {language} text");
            else if (text == english && columns.GetValueOrDefault("IsName") != "true")
                findings.Add(path, row.Line, $"{key}: {language} is the English text; translate it, or mark a name with \"IsName\": true");
            else if (!GetPlaceholders(text).SetEquals(GetPlaceholders(english)))
                findings.Add(path, row.Line, $"{key}: {language} has other {{places}} for numbers than English");
        }
        // Thai has no full stops.
        if (Hint().IsMatch(key))
            foreach (var (language, text) in columns.Where(static column => column.Key is not ("Key" or "IsName" or "Thai")))
                if (!SentenceEnd().IsMatch(text))
                    findings.Add(path, row.Line, $"{key}: {language} has no full stop at the end, as the other hints have");
    }

    private static HashSet<string> GetPlaceholders(string text) => [.. Placeholder().Matches(text).Select(match => match.Value)];

    /// <summary>Looks for the keys of texts in the game's code and templates.</summary>
    private void LookAtCode()
    {
        var root = findings.Root;
        var files = findings.SourceFiles("src")
            .Concat(Directory.EnumerateFiles(Path.Combine(root, "content"), "*.ui", SearchOption.AllDirectories));
        foreach (var file in files)
            foreach (var (index, line) in File.ReadLines(file).Index().Where(line => !line.Item.TrimStart().StartsWith("//")))
                foreach (Match match in Key().Matches(line))
                    if (!I18N.Contains(match.Groups[1].Value))
                        findings.Add(Path.GetRelativePath(root, file), index + 1, $"no text has the key {match.Groups[1].Value}");
    }

    [GeneratedRegex(@"\{\d")]
    private static partial Regex Placeholder();

    // Texts of one kind appear in the same box, so all of them need a full stop or none.
    [GeneratedRegex(@"^(BEGINNER|TIP):MSG_|:MSG_HOW_|^GOAL:.*_(HOW|TEXT)$|^GAMEMODE:RULE_|^HELP:.*_(INTRO|TEXT)|^LOADINGTUTO:DESC_")]
    private static partial Regex Hint();

    [GeneratedRegex("""[.!?。！？…]["”」）]?$""")]
    private static partial Regex SentenceEnd();

    // Matches whole keys. Keys with placeholders or from several parts are known only at run time.
    [GeneratedRegex("""(?:"|=)([A-Z][A-Z0-9_]+:[A-Z][A-Z0-9_]*[A-Z0-9])(?:"|\s|$)""")]
    private static partial Regex Key();
}
