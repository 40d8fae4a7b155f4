using System.Text.RegularExpressions;
using Kiv.Tables.Guides;

namespace Kiv.Check;

/// <summary>
/// Checks the tutorials: every control that a script looks for must exist in a template, and every spoken line must have a speaker.
/// </summary>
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

    // If a template is used several times on a screen, its controls are numbered. The template names such a control Set_$n, for example.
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
