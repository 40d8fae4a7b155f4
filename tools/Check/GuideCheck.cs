using System.Text.RegularExpressions;
using Kiv.Tables.Guides;

namespace Kiv.Check;

/// <summary>Tutorials: every control that a script looks for is in some template, and every line that it speaks has a speaker.</summary>
internal static partial class GuideCheck
{
    [Check("guides")]
    public static void Run(Findings findings)
    {
        var templates = Directory.EnumerateFiles(Path.Combine(findings.Root, "content", "ui"), "*.ui", SearchOption.AllDirectories);
        var names = templates.SelectMany(file => GivenName().Matches(File.ReadAllText(file))).Select(match => match.Groups[1].Value).ToHashSet();
        foreach (var file in findings.SourceFiles("src/Client/Tutorials"))
            foreach (var (index, line) in File.ReadLines(file).Index())
                foreach (var problem in FindProblems(line, names))
                    findings.Add(Path.GetRelativePath(findings.Root, file), index + 1, problem);
    }

    // A part that is used several times numbers its controls, as in Set_$n.
    private static IEnumerable<string> FindProblems(string line, HashSet<string> names) =>
        SoughtName().Matches(line).Select(match => match.Groups[1].Value)
            .Where(name => !names.Contains(name) && !names.Contains($"{name.TrimEnd("0123456789".ToCharArray())}$n"))
            .Select(name => $"no template has a control or tag '{name}'")
            .Concat(Speech().Matches(line).SelectMany(match => match.Groups[1].Captures).Select(key => key.Value)
                .Where(key => SpeechTableTable.GetTableRow(key) == null).Select(key => $"the line {key} has no row in the speech table"));

    [GeneratedRegex(@"(?:#| =|\bname=|\btag=)([\w$]+)")]
    private static partial Regex GivenName();

    [GeneratedRegex("""\b(?:Click|Find|SetTarget\w+|GetTargetScrollItem|FocusToUI|AddFocusOnlyToUI|ShowGuidePoint|ShowGuideArrow)\("(\w+)"[,)]""")]
    private static partial Regex SoughtName();

    [GeneratedRegex("""\bSpeak\((?:"([\w:]+)"(?:, )?)+""")]
    private static partial Regex Speech();
}
