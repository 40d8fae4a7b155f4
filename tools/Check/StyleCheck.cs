/*
 * Reads source files as plain text and reports layout problems, without parsing any C#. Run makes
 * two passes: LookAt goes over src, tools and tests, and CheckNamespace over the client and the
 * server alone. LookAt hands FindProblem each line together with the one before it, so a layout
 * rule must be decidable from those two lines. FindProblem returns the first problem it meets, so
 * a line gets at most one finding from that pass.
 */
using System.Text.RegularExpressions;

namespace Kiv.Check;

/// <summary>Checks those rules for the layout of code that can be seen line by line.</summary>
internal static partial class StyleCheck
{
    private const int Columns = 160;
    private const int Indent = 4;

    [Check("style")]
    public static void Run(Findings findings)
    {
        foreach (var file in findings.SourceFiles("src", "tools", "tests"))
            LookAt(findings, Path.GetRelativePath(findings.Root, file), File.ReadAllLines(file));
        foreach (var file in findings.SourceFiles("src/Client", "src/Server"))
            CheckNamespace(findings, Path.GetRelativePath(findings.Root, file).Replace('\\', '/'), File.ReadAllLines(file));
    }

    /// <summary>In the client, each folder has its own namespace. In the server, all files share one.</summary>
    private static void CheckNamespace(Findings findings, string file, string[] lines)
    {
        // The third part of the path is the folder right below src/Client, so
        // src/Client/Ui/Menu/A.cs needs Kiv.Client.Ui and deeper folders add nothing. The split
        // relies on Run having turned backslashes into slashes.
        var expected = file.StartsWith("src/Server/") ? "namespace Kiv.Server;" : $"namespace Kiv.Client.{file.Split('/')[2]};";
        var line = Array.FindIndex(lines, static line => line.StartsWith("namespace "));
        if (line >= 0 && lines[line] != expected)
            findings.Add(file, line + 1, $"this file belongs to {expected}");
    }

    private static void LookAt(Findings findings, string file, string[] lines)
    {
        var isInRawText = false;
        for (var i = 0; i < lines.Length; i++)
        {
            if (!isInRawText && FindProblem(lines[i], i > 0 ? lines[i - 1] : "") is { } problem)
                findings.Add(file, i + 1, problem);
            // An odd number of quote runs opens or closes a raw string, while two on one line
            // cancel out. Since this comes after the check, the opening line is still checked and
            // the closing one is not.
            isInRawText ^= RawQuotes().Count(lines[i]) % 2 == 1;
        }
    }

    private static string? FindProblem(string line, string before)
    {
        if (line.Length > Columns && !LongText().IsMatch(line))
            return $"the line is longer than {Columns} columns";
        if (line.Contains('\t') || line.EndsWith(' '))
            return "a tab, or blanks at the end of the line";
        if (line == "")
            return null;
        if (Test().IsMatch(before) && RunTogether().Match(line) is { Success: true } name)
            return $"the name of a test reads like a sentence: Like_this, not {name.Groups[1].Value}";
        var step = IndentOf(line) - IndentOf(before);
        // After a lone brace, a line must be exactly one step deeper, or level if it closes the
        // block at once. After a finished statement it may stay or go back, but not go deeper: 8
        // to 12 blanks is wrong, 8 to 4 is fine. After any other line, such as part of a wrapped
        // expression, every indentation passes.
        var isWrong = before.Trim() == "{" ? step != (line.TrimStart().StartsWith('}') ? 0 : Indent) : EndsStatement(before) && step > 0;
        return isWrong ? "the line is not indented like its block" : null;
    }

    /// <summary>
    /// A wrapped "for (" header can end with a semicolon and still go on, deeper, on the next line.
    /// In a line with a comment, the semicolon may belong to the comment.
    /// </summary>
    private static bool EndsStatement(string line) => line.EndsWith(';') && !line.Contains("//") && !line.TrimStart().StartsWith("for (");

    private static int IndentOf(string line) => line.Length - line.TrimStart().Length;

    // A line may exceed the limit if it holds a long string literal that can't be wrapped.
    [GeneratedRegex("\"[^\"]{90,}\"|\\$\".{120,}\"")]
    private static partial Regex LongText();

    [GeneratedRegex(@"^\s*\[(Fact|Theory|Journey|InlineData|MemberData)\b")]
    private static partial Regex Test();

    /// <summary>
    /// Finds a name with a second capital and no underscore right before the parenthesis:
    /// ShowsMenu( matches, Shows_menu( does not.
    /// </summary>
    [GeneratedRegex(@"^[^=(]* ([A-Z][a-z\d]*([A-Z][a-z\d]*)+)(<\w+>)?\(")]
    private static partial Regex RunTogether();

    [GeneratedRegex("\"{3,}")]
    private static partial Regex RawQuotes();
}
