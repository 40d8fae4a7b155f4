/*
 * Collects the names of the content files once and then looks up the paths that tables and
 * templates mention. Tables are searched as JSON trees by LookAt, templates line by line by
 * LookAtTemplate, and both hand their paths to LookFor, which reports the missing ones.
 */
using System.Text.RegularExpressions;

namespace Kiv.Check;

/// <summary>Every picture, model and sound that a table or a template names exists.</summary>
internal sealed partial class ContentCheck(Findings findings)
{
    /// <summary>
    /// Names are relative to their root and have no extension, as in the tables:
    /// content/UI/Shop/Coin.png becomes UI/Shop/Coin. Both roots share one set, and case is
    /// ignored.
    /// </summary>
    private readonly HashSet<string> _content = new(
        from root in new[] { "content", "artifacts/content" }
        let folder = Path.Combine(findings.Root, root)
        where Directory.Exists(folder)
        from file in Directory.EnumerateFiles(folder, "*", SearchOption.AllDirectories)
        select Path.ChangeExtension(Path.GetRelativePath(folder, file), null).Replace('\\', '/'), StringComparer.OrdinalIgnoreCase);

    [Check("content")]
    public static void Run(Findings findings)
    {
        var check = new ContentCheck(findings);
        // Without the made content, nearly every path could be reported as missing, so one finding
        // takes the place of them all.
        if (!Directory.Exists(Path.Combine(findings.Root, "artifacts", "content")))
        {
            findings.Add("artifacts/content/.", 1, "nothing is made yet: run tools/Forge first");
            return;
        }
        foreach (var path in findings.Texts.PathsBelow("Tables/Json/"))
            if (findings.Texts.Read(path) is { } text)
                check.LookAt(path, LocatedJson.Parse(text));
        foreach (var file in Directory.EnumerateFiles(Path.Combine(findings.Root, "content"), "*.ui", SearchOption.AllDirectories))
            check.LookAtTemplate(Path.GetRelativePath(findings.Root, file), File.ReadAllLines(file));
    }

    /// <summary>
    /// Descends through arrays and objects, so a path is found in any column and at any depth.
    /// </summary>
    private void LookAt(string path, LocatedJson value)
    {
        foreach (var item in value.Items)
            LookAt(path, item);
        foreach (var (_, member) in value.Members)
            LookAt(path, member);
        if (ContentPath().IsMatch(value.Text))
            LookFor(value.Text, path, value.Line);
    }

    private void LookAtTemplate(string file, string[] lines)
    {
        for (var i = 0; i < lines.Length; i++)
            foreach (Match match in TemplateSprite().Matches(lines[i]))
                LookFor(match.Groups[1].Value, file, i + 1);
    }

    private void LookFor(string content, string path, int line)
    {
        if (!_content.Contains(content))
            findings.Add(path, line, $"there is no {content}");
    }

    /// <summary>
    /// The whole text must be a path. A sentence that mentions one, or a name with a dot in it, is
    /// not looked up.
    /// </summary>
    [GeneratedRegex(@"^(UI|Ingame|Models|Sounds|Effects)/[\w/-]+$", RegexOptions.IgnoreCase)]
    private static partial Regex ContentPath();

    /// <summary>
    /// A name needs a slash to count: sprite=UI/Coin is looked up, sprite=Coin is not.
    /// </summary>
    [GeneratedRegex(@"\b(?:sprite|texture)=([\w/-]+/[\w/-]+)")]
    private static partial Regex TemplateSprite();
}
